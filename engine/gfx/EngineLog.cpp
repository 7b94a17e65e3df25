/*
 * Formats into a fixed buffer, cutting off longer text, and `puts` ends the line.
 */
#include "engine/gfx/EngineLog.h"

#include <cstdarg>
#include <cstdio>

namespace QZ3D
{
void PrintLine(const char* format, ...)
{
    char text[256];
    va_list arguments;
    va_start(arguments, format);
    vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    puts(text);
}
}
