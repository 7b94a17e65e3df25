#pragma once

namespace QZ3D
{
// Tells on standard output which processor the engine runs on. Once, before the renderer is made.
void EngineStartup();
}
