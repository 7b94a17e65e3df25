#include "platform/crash/CrashHandler.h"

#include "platform/Clock.h"
#include "platform/crash/CrashRecord.h"
#include "platform/Program.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <execinfo.h>
#include <fcntl.h>
#include <poll.h>
#include <string>
#include <sys/prctl.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

// A crashed process can rely on little: its heap may be damaged and its locks held. So it only notes what has happened
// and starts the crash writer, a program of its own that looks into this one.

namespace
{
constexpr std::array Signals = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
constexpr unsigned SecondsToWrite = 10;
constexpr size_t StackSize = 64 * 1024;

struct Installation
{
    std::string Writer;
    std::string RecordAddress;
    std::array<struct sigaction, Signals.size()> Before;
    CrashStack Stack;
};

Installation* Installed; // never deleted: the process may crash in its last steps
CrashRecord Record;
std::atomic<bool> HasCrashed;
std::atomic<bool> IsReported;

// Without the writer, at least the addresses.
void WriteAddresses()
{
    mkdir("Dump", 0777);
    int file = open("Dump/Error.log", O_WRONLY | O_CREAT | O_APPEND, 0666);
    std::array<void*, 100> frames;
    backtrace_symbols_fd(frames.data(), backtrace(frames.data(), frames.size()), file);
    close(file);
}

[[noreturn]] void BecomeWriter(int memory)
{
    bool hasMemory = dup2(memory, STDIN_FILENO) == STDIN_FILENO; // not when the game has used up its files
    close_range(STDERR_FILENO + 1, ~0u, 0); // above all the connection: the server has to see that the game is gone
    std::signal(SIGALRM, SIG_DFL);
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    alarm(SecondsToWrite); // outlives the change of program
    if (hasMemory)
    {
        execl(Installed->Writer.c_str(), Installed->Writer.c_str(), Installed->RecordAddress.c_str(), nullptr);
    }
    WriteAddresses();
    _exit(1);
}

void WriteReport()
{
    prctl(PR_SET_PTRACER, PR_SET_PTRACER_ANY);
    int memory = open("/proc/self/mem", O_RDONLY | O_CLOEXEC);
    pid_t writer = _Fork(); // unlike fork() it takes no locks
    if (writer == 0)
    {
        BecomeWriter(memory);
    }
    if (writer < 0)
    {
        WriteAddresses();
        return;
    }
    while (waitpid(writer, nullptr, 0) < 0 && errno == EINTR)
    {
    }
}

void RestoreHandlers()
{
    for (size_t i = 0; i < Signals.size(); ++i)
    {
        sigaction(Signals[i], &Installed->Before[i], nullptr);
    }
}

void OnCrash(int signal, siginfo_t* info, void* context)
{
    if (!HasCrashed.exchange(true))
    {
        Record = {getpid(), gettid(), Clock::CalendarSeconds(), *info, {}};
        std::ranges::copy(static_cast<ucontext_t*>(context)->uc_mcontext.gregs, Record.Registers);
        WriteReport();
        RestoreHandlers();
        IsReported = true;
    }
    while (!IsReported) // another thread has crashed first
    {
        poll(nullptr, 0, 10);
    }
    // A faulty instruction runs again and meets whoever handled the signal before; a sent signal is sent once more.
    if (info->si_code <= 0)
    {
        raise(signal);
    }
}
}

void InstallCrashHandler()
{
    if (Installed)
    {
        return;
    }
    std::array<char, 20> address;
    snprintf(address.data(), address.size(), "%p", static_cast<void*>(&Record));
    Installed = new Installation{FindOwnProgram("crash-writer"), address.data(), {}, {}};

    void* frame;
    backtrace(&frame, 1); // the first call loads a library

    struct sigaction action = {};
    action.sa_sigaction = OnCrash;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    sigfillset(&action.sa_mask);
    for (size_t i = 0; i < Signals.size(); ++i)
    {
        sigaction(Signals[i], &action, &Installed->Before[i]);
    }
}

CrashStack::CrashStack()
{
    stack_t present;
    if (sigaltstack(nullptr, &present) == 0 && (present.ss_flags & SS_DISABLE))
    {
        Memory = std::make_unique_for_overwrite<std::byte[]>(StackSize);
        stack_t own{Memory.get(), 0, StackSize};
        sigaltstack(&own, nullptr);
    }
}

CrashStack::~CrashStack()
{
    if (Memory)
    {
        stack_t none{nullptr, SS_DISABLE, 0};
        sigaltstack(&none, nullptr);
    }
}
