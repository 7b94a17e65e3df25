#include "Lib_Base/Inc/Output.h"

#include <cstdarg>
#include <cstdio>
#include <string>

namespace
{
constexpr size_t LongestLine = 1023;
std::string Waiting;
}

void PrintLine(const char* format, ...)
{
    char line[LongestLine + 1];
    va_list arguments;
    va_start(arguments, format);
    vsnprintf(line, sizeof line, format, arguments);
    va_end(arguments);
    Waiting.append(line) += '\n';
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
