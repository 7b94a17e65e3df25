#include "Lib_Base/Inc/Output.h"

#include "Lib_Base/Inc/LineLimit.h"

#include <cstdarg>
#include <cstdio>
#include <string>

namespace
{
constexpr size_t LongestLine = 1023;
std::string Waiting;
LineLimit Limit;
}

void PrintLine(const char* format, ...)
{
    char text[LongestLine + 1];
    va_list arguments;
    va_start(arguments, format);
    vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    if (std::string line = text; Limit.Admits(line))
    {
        Waiting += line + '\n';
    }
}

void FlushOutput()
{
    if (!Waiting.empty())
    {
        fwrite(Waiting.data(), 1, Waiting.size(), stdout);
        fflush(stdout);
        Waiting.clear();
    }
}
