#include "platform/d3d9/CompilerProcess.h"

#include "platform/d3d9/BlockSocket.h"
#include "platform/Program.h"

#include <csignal>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

void CompilerProcess::Start()
{
    int ends[2];
    if (Socket >= 0 || socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
    {
        return;
    }
    Socket = ends[0];
    Process = StartProgram(FindOwnProgram("shader-compiler"), {"shader-compiler"}, ends[1]);
    close(ends[1]);
    constexpr timeval patience = {10, 0};
    setsockopt(Socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    setsockopt(Socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
}

bool CompilerProcess::IsReady()
{
    // Somebody may have ended it while it had nothing to do.
    if (std::byte next; Ready && recv(Socket, &next, 1, MSG_PEEK | MSG_DONTWAIT) == 0)
    {
        End();
    }
    Start();
    if (!Ready)
    {
        Ready = ReceiveBlock(Socket).has_value(); // an empty one
    }
    if (!Ready)
    {
        End();
    }
    return Ready;
}

std::optional<std::vector<std::byte>> CompilerProcess::Ask(std::span<const std::byte> question)
{
    std::optional<std::vector<std::byte>> answer;
    if (SendBlock(Socket, question))
    {
        answer = ReceiveBlock(Socket);
    }
    if (!answer)
    {
        End();
        Start();
    }
    return answer;
}

void CompilerProcess::End()
{
    if (Socket >= 0)
    {
        close(std::exchange(Socket, -1));
    }
    // Where the host ignores its children's ends, nobody is left to be killed or waited for.
    if (Process != 0 && waitpid(Process, nullptr, WNOHANG) == 0)
    {
        kill(Process, SIGKILL);
        waitpid(Process, nullptr, 0);
    }
    Process = 0;
    Ready = false;
}
