/*
 * Forks, lets the child run the function and write its bytes into a pipe, and reads them in the
 * parent until the pipe ends. Only then is the child waited for: a result larger than the pipe
 * holds would otherwise stall it. The bytes count only if the child exits with 0, so half a result
 * is never given.
 */
#include "platform/d3d9/RunIsolated.h"

#include <array>
#include <cerrno>
#include <csignal>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
constexpr unsigned SecondsToRun = 10;

[[noreturn]] void RunChild(const std::function<std::vector<std::byte>()>& function, int output)
{
    // A crash here is an answer, and no case for a report. The game would also wait until a core file of it is written.
    close(STDERR_FILENO);
    prctl(PR_SET_DUMPABLE, 0);
    // Handlers that the game set were copied by the fork; the defaults end the child, also when
    // the alarm rings.
    for (int signal : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT, SIGALRM})
    {
        std::signal(signal, SIG_DFL);
    }
    alarm(SecondsToRun);
    std::vector<std::byte> result = function();
    for (size_t sent = 0; sent < result.size();)
    {
        ssize_t count = write(output, result.data() + sent, result.size() - sent);
        if (count <= 0)
        {
            // Unlike exit, this runs none of the exit handlers and destructors copied from the
            // game.
            _exit(1);
        }
        sent += size_t(count);
    }
    _exit(0);
}

std::vector<std::byte> ReadAll(int input)
{
    std::vector<std::byte> result;
    std::array<std::byte, 4096> part;
    for (;;)
    {
        ssize_t count = read(input, part.data(), part.size());
        if (count > 0)
        {
            result.insert(result.end(), part.begin(), part.begin() + count);
        }
        else if (count == 0 || errno != EINTR)
        {
            return result;
        }
    }
}

bool EndedWell(pid_t child)
{
    int status = 0;
    while (waitpid(child, &status, 0) < 0)
    {
        if (errno != EINTR)
        {
            return false;
        }
    }
    return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}
}

std::optional<std::vector<std::byte>> RunIsolated(const std::function<std::vector<std::byte>()>& function)
{
    int ends[2];
    if (pipe(ends) != 0)
    {
        return {};
    }
    pid_t child = fork();
    if (child == 0)
    {
        close(ends[0]);
        RunChild(function, ends[1]);
    }
    // While the parent holds this end open, the read below never sees the pipe's end. After a
    // failed fork it ends at once with nothing.
    close(ends[1]);
    std::vector<std::byte> result = ReadAll(ends[0]);
    close(ends[0]);
    return child > 0 && EndedWell(child) ? std::optional(std::move(result)) : std::nullopt;
}
