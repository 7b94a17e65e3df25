#pragma once

namespace QZ3D
{
// Tells on standard output which processor the engine runs on, and starts the shader compiler, so that it is ready when
// the renderer is. Once, before the renderer is made.
void EngineStartup();
}
