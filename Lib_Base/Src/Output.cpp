#include "Lib_Base/Inc/Output.h"

#include "Lib_Base/Inc/LogLines.h"

#include <cstdio>

namespace
{
std::string Waiting;
LogLines Lines;
}

void PrintLine(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    if (std::optional<std::string> line = Lines.Take(format, arguments))
    {
        Waiting += *line + '\n';
    }
    va_end(arguments);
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
