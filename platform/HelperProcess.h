#pragma once

#include <cstddef>
#include <sys/types.h>

// A program of the game that works on what comes from outside: that may crash it, keep it busy for ever or fill the
// memory. Both talk over a socket, with SendBlock() and ReceiveBlock(); it is the program's standard input.
class HelperProcess
{
public:
    // An answer that takes longer counts as none.
    HelperProcess(const char* program, int secondsOfPatience) : Program(program), Patience(secondsOfPatience) {}
    ~HelperProcess() { End(); }
    HelperProcess(const HelperProcess&) = delete;
    HelperProcess& operator=(const HelperProcess&) = delete;

    // Unless it runs already; does not wait until it is ready.
    void Start();
    // Whatever it does at that time.
    void End();
    // For another thread that waits at the socket: it hears at once that the program has ended.
    void HangUp();

    int GetSocket() const { return Socket; } // -1 while it does not run

private:
    const char* Program;
    int Patience;
    int Socket = -1;
    pid_t Process = 0;
};

// For the program itself, at its start: it ends with the game, however that ends, and takes no more memory than that.
// A crash is an answer to the game, and no case for a report.
void BeginHelper(size_t mostMemory);
