#pragma once

namespace QZ3D
{
// One line on standard output, of at most 255 characters, for whoever watches the engine start.
[[gnu::format(printf, 1, 2)]] void PrintLine(const char* format, ...);
}
