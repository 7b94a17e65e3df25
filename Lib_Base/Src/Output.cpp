#include "Lib_Base/Inc/Output.h"

#include "Lib_Base/Inc/LogLines.h"

#include <algorithm>
#include <climits>
#include <mutex>
#include <poll.h>
#include <unistd.h>

namespace
{
constexpr size_t MostWaiting = 1 << 20;

std::string Waiting;
LogLines Lines;
}

void PrintLine(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    std::optional<std::string> line = Lines.Take(format, arguments);
    va_end(arguments);
    if (line && Waiting.size() < MostWaiting)
    {
        Waiting += *line + '\n';
    }
}

void FlushOutput()
{
    Waiting.erase(0, WriteAtOnce(STDOUT_FILENO, Waiting));
}

size_t WriteAtOnce(int stream, std::string_view text)
{
    static std::mutex lock; // both streams may lead into the same pipe, and another thread fill it in between
    std::scoped_lock guard(lock);
    size_t written = 0;
    pollfd place{stream, POLLOUT, 0};
    while (written < text.size() && poll(&place, 1, 0) == 1)
    {
        // A pipe that takes anything takes as much as this.
        ssize_t count = write(stream, text.data() + written, std::min<size_t>(text.size() - written, PIPE_BUF));
        if (count < 0)
        {
            return text.size(); // nobody will ever read it
        }
        written += size_t(count);
    }
    return written;
}
