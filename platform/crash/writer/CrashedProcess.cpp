/*
 * Looks into a crashed process from outside, with its memory as standard input. Open() reads the
 * crash record first, because it names the process and the thread that all else depends on. Then
 * it lists the readable mappings and stops the threads, whose registers are kept. What cannot be
 * read or stopped is left out, and the rest goes on.
 */
#include "platform/crash/writer/CrashedProcess.h"

#include <algorithm>
#include <cinttypes>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
// Nothing for a thread that does not stop within a tenth of a second, as one that hangs in a driver.
std::optional<user_regs_struct> StopThread(pid_t thread)
{
    if (ptrace(PTRACE_SEIZE, thread, 0, 0) != 0 || ptrace(PTRACE_INTERRUPT, thread, 0, 0) != 0)
    {
        return std::nullopt;
    }
    // The wait has to poll, since a blocking one could last for ever. If the thread still runs
    // after 100 rounds, reading its registers fails and the answer is empty.
    for (int i = 0; i < 100 && waitpid(thread, nullptr, __WALL | WNOHANG) != thread; ++i)
    {
        usleep(1000);
    }
    user_regs_struct registers;
    return ptrace(PTRACE_GETREGS, thread, 0, &registers) == 0 ? std::optional(registers) : std::nullopt;
}

// The thread has gone on into its signal handler; only the segments are still those of the crash.
user_regs_struct AtCrash(const gregset_t& crash, user_regs_struct registers)
{
    registers.r8 = crash[REG_R8];
    registers.r9 = crash[REG_R9];
    registers.r10 = crash[REG_R10];
    registers.r11 = crash[REG_R11];
    registers.r12 = crash[REG_R12];
    registers.r13 = crash[REG_R13];
    registers.r14 = crash[REG_R14];
    registers.r15 = crash[REG_R15];
    registers.rax = crash[REG_RAX];
    registers.rbx = crash[REG_RBX];
    registers.rcx = crash[REG_RCX];
    registers.rdx = crash[REG_RDX];
    registers.rsi = crash[REG_RSI];
    registers.rdi = crash[REG_RDI];
    registers.rbp = crash[REG_RBP];
    registers.rsp = crash[REG_RSP];
    registers.rip = crash[REG_RIP];
    registers.eflags = crash[REG_EFL];
    return registers;
}
}

std::optional<CrashedProcess> CrashedProcess::Open(uint64_t recordAddress)
{
    CrashedProcess process;
    process.Record = Read<CrashRecord>(recordAddress);
    // The record is all zeros until a crash fills it in.
    if (process.Record.Process == 0)
    {
        return std::nullopt;
    }
    process.ListMappings();
    process.StopThreads();
    return process;
}

size_t CrashedProcess::Read(uint64_t address, std::span<std::byte> bytes)
{
    ssize_t count = pread(STDIN_FILENO, bytes.data(), bytes.size(), off_t(address));
    return count > 0 ? size_t(count) : 0;
}

const CrashedProcess::Mapping* CrashedProcess::FindMapping(uint64_t address) const
{
    // The first mapping that ends beyond the address is the only candidate, as they are in
    // ascending order. With 1000-2000 and 3000-4000, address 2000 finds the second, which begins
    // too late: null.
    auto next = std::ranges::upper_bound(Mappings, address, {}, &Mapping::End);
    return next != Mappings.end() && next->Begin <= address ? &*next : nullptr;
}

void CrashedProcess::StopThreads()
{
    // The crashed thread comes first and is listed even if it cannot be stopped; then its segments
    // are 0.
    Threads.push_back(
        {Record.Thread, AtCrash(Record.Registers, StopThread(Record.Thread).value_or(user_regs_struct{}))});
    std::error_code error;
    for (std::filesystem::directory_iterator at(ProcFile("task"), error), end; !error && at != end; at.increment(error))
    {
        pid_t thread = std::stoi(at->path().filename());
        auto registers = thread != Record.Thread ? StopThread(thread) : std::nullopt;
        if (registers)
        {
            Threads.push_back({thread, *registers});
        }
    }
}

void CrashedProcess::ListMappings()
{
    std::ifstream file(ProcFile("maps"));
    for (std::string line; std::getline(file, line);)
    {
        Mapping mapping;
        char rights[3];
        // Takes three characters without a closing zero, such as "r-x" of "r-xp".
        if (sscanf(line.c_str(), "%" SCNx64 "-%" SCNx64 " %3c", &mapping.Begin, &mapping.End, rights) == 3 &&
            rights[0] == 'r')
        {
            mapping.IsCode = rights[2] == 'x';
            Mappings.push_back(mapping);
        }
    }
}
