/*
 * Keeps a shader compiler running and exchanges blocks with it over a socket. IsReady must succeed
 * before Ask, since the first block of a new process is its sign of readiness and not an answer.
 */
#include "platform/d3d9/CompilerProcess.h"

#include "platform/BlockSocket.h"

#include <sys/socket.h>

bool CompilerProcess::IsReady()
{
    // Somebody may have ended it while it had nothing to do.
    if (std::byte next; Ready && recv(Compiler.GetSocket(), &next, 1, MSG_PEEK | MSG_DONTWAIT) == 0)
    {
        End();
    }
    Start();
    if (!Ready)
    {
        Ready = ReceiveBlock(Compiler.GetSocket()).has_value(); // an empty one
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
    if (SendBlock(Compiler.GetSocket(), question))
    {
        answer = ReceiveBlock(Compiler.GetSocket());
    }
    // The replacement starts at once, but the next IsReady does the waiting.
    if (!answer)
    {
        End();
        Start();
    }
    return answer;
}

void CompilerProcess::End()
{
    Compiler.End();
    Ready = false;
}
