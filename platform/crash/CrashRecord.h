#pragma once

#include <csignal>
#include <cstdint>
#include <sys/ucontext.h>

// What a crashed process keeps in its memory for the crash writer.
struct CrashRecord
{
    pid_t Process;
    pid_t Thread;
    int64_t Time; // calendar seconds
    siginfo_t Signal;
    gregset_t Registers;
};
