/*
 * Runs a helper program at the far end of a socket pair. Start() gives the child one end as its
 * standard input and keeps the other; End() closes that and kills and reaps a child that still
 * runs. In the child, BeginHelper() sets limits and starts a thread that waits for the game's end.
 */
#include "platform/HelperProcess.h"

#include "platform/Program.h"

#include <csignal>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <utility>

void HelperProcess::Start()
{
    int ends[2];
    if (Socket >= 0 || socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
    {
        return;
    }
    Socket = ends[0];
    Process = StartProgram(FindOwnProgram(Program), {Program}, ends[1]);
    // The child must be the sole holder of this end: with a copy open here, its death would not
    // show as end of file on Socket.
    close(ends[1]);
    const timeval patience = {Patience, 0};
    setsockopt(Socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    setsockopt(Socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
}

void HelperProcess::End()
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
}

void HelperProcess::HangUp()
{
    shutdown(Socket, SHUT_RDWR);
}

static void EndWithGame()
{
    // Without POLLIN, requests that arrive do not wake this thread; a close or HangUp() at the
    // game's side does.
    pollfd game = {STDIN_FILENO, POLLRDHUP, 0};
    while (poll(&game, 1, -1) <= 0)
    {
    }
    // Ends the whole process even while another thread is stuck in its work, and runs no
    // destructors beneath it.
    _exit(0);
}

void BeginHelper([[maybe_unused]] size_t mostMemory)
{
    prctl(PR_SET_DUMPABLE, 0);
#ifndef __SANITIZE_ADDRESS__
    const rlimit memory = {mostMemory, mostMemory};
    setrlimit(RLIMIT_DATA, &memory);
#endif
    std::thread(EndWithGame).detach();
}
