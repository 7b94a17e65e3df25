#include "Lib_Base/Inc/Output.h"

#include "Lib_Base/Inc/LogLines.h"

#include <algorithm>
#include <cerrno>
#include <climits>
#include <fcntl.h>
#include <mutex>
#include <poll.h>
#include <unistd.h>

namespace
{
constexpr size_t MostWaiting = 1 << 20;

std::string Waiting;
LogLines Lines;

// A terminal may wait for its reader in the middle of a write, unless it is opened not to. The shell has it open, too,
// so this is a way of our own. -1 when the stream is no terminal.
int OpenTerminal(int stream)
{
    std::string name = "/proc/self/fd/" + std::to_string(stream);
    return isatty(stream) ? open(name.c_str(), O_WRONLY | O_NONBLOCK | O_NOCTTY | O_CLOEXEC) : -1;
}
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
    if (!Waiting.empty())
    {
        Waiting.erase(0, WriteAtOnce(STDOUT_FILENO, Waiting));
    }
}

size_t WriteAtOnce(int stream, std::string_view text)
{
    static std::mutex lock; // both streams may lead into the same pipe, and another thread fill it in between
    std::scoped_lock guard(lock);
    const int terminal = OpenTerminal(stream);
    pollfd place{terminal < 0 ? stream : terminal, POLLOUT, 0};
    size_t written = 0;
    while (written < text.size() && poll(&place, 1, 0) == 1)
    {
        // A pipe that takes anything takes as much as this.
        ssize_t count = write(place.fd, text.data() + written, std::min<size_t>(text.size() - written, PIPE_BUF));
        if (count < 0)
        {
            written = errno == EAGAIN ? written : text.size(); // otherwise nobody will ever read it
            break;
        }
        written += size_t(count);
    }
    close(terminal);
    return written;
}
