/*
 * Writes the report of a crash as text. FindKind turns the signal into an exception code and name,
 * and DebugInfo names the place and the callers. What the record tells is written before DebugInfo
 * opens the binaries, and the call stack comes last.
 */
#include "platform/crash/writer/Report.h"

#include "platform/Clock.h"
#include "platform/crash/writer/DebugInfo.h"

#include <cinttypes>
#include <cstdlib>
#include <cstring>

namespace
{
constexpr int MostFrames = 100;

struct ExceptionKind
{
    int Signal;
    int Cause; // 0 for all others
    uint32_t Code;
    const char* Name;
};

constexpr ExceptionKind StackOverflow{SIGSEGV, 0, 0xC00000FD, "STACK_OVERFLOW"};
// The first match counts, so a row with cause 0 must follow the others of its signal: SIGBUS with
// BUS_ADRALN is a misalignment, any other SIGBUS an IN_PAGE_ERROR. SIGFPE has no such row, so a
// cause not listed falls through to the end of FindKind.
constexpr ExceptionKind Exceptions[] = {
    {SIGSEGV, 0, 0xC0000005, "ACCESS_VIOLATION"},
    {SIGBUS, BUS_ADRALN, 0x80000002, "DATATYPE_MISALIGNMENT"},
    {SIGBUS, 0, 0xC0000006, "IN_PAGE_ERROR"},
    {SIGILL, ILL_PRVOPC, 0xC0000096, "PRIV_INSTRUCTION"},
    {SIGILL, 0, 0xC000001D, "ILLEGAL_INSTRUCTION"},
    {SIGFPE, FPE_INTDIV, 0xC0000094, "INT_DIVIDE_BY_ZERO"},
    {SIGFPE, FPE_INTOVF, 0xC0000095, "INT_OVERFLOW"},
    {SIGFPE, FPE_FLTDIV, 0xC000008E, "FLT_DIVIDE_BY_ZERO"},
    {SIGFPE, FPE_FLTOVF, 0xC0000091, "FLT_OVERFLOW"},
    {SIGFPE, FPE_FLTUND, 0xC0000093, "FLT_UNDERFLOW"},
    {SIGFPE, FPE_FLTRES, 0xC000008F, "FLT_INEXACT_RESULT"},
    {SIGFPE, FPE_FLTINV, 0xC0000090, "FLT_INVALID_OPERATION"},
    {SIGFPE, FPE_FLTSUB, 0xC000008C, "ARRAY_BOUNDS_EXCEEDED"},
};

// The address that cannot be used lies where the stack would go on.
bool IsStackOverflow(const CrashRecord& record)
{
    constexpr int64_t reach = 64 * 1024;
    int64_t distance = int64_t(record.Signal.si_addr) - record.Registers[REG_RSP];
    // With a code of 0 or less a process sent the signal, and si_addr holds no fault address. With
    // the stack pointer at 0x70000010 and the fault at 0x6FFFFFF8 the distance is -24, an
    // overflow; a null pointer is far out of reach.
    return record.Signal.si_signo == SIGSEGV && record.Signal.si_code > 0 && std::abs(distance) < reach;
}

ExceptionKind FindKind(const CrashRecord& record)
{
    if (IsStackOverflow(record))
    {
        return StackOverflow;
    }
    for (const ExceptionKind& kind : Exceptions)
    {
        if (kind.Signal == record.Signal.si_signo && (kind.Cause == 0 || kind.Cause == record.Signal.si_code))
        {
            return kind;
        }
    }
    // A signal without a row stands for itself: SIGABRT gives code 00000006.
    return {record.Signal.si_signo, 0, uint32_t(record.Signal.si_signo), strsignal(record.Signal.si_signo)};
}

void WriteRegisters(const user_regs_struct& at, FILE* file)
{
    fprintf(file, "\r\nRegisters:\r\n");
    fprintf(file, "RAX:%016llX\tRBX:%016llX\r\nRCX:%016llX\tRDX:%016llX\r\n", at.rax, at.rbx, at.rcx, at.rdx);
    fprintf(file, "RSI:%016llX\tRDI:%016llX\r\n", at.rsi, at.rdi);
    fprintf(file, "R8: %016llX\tR9: %016llX\r\nR10:%016llX\tR11:%016llX\r\n", at.r8, at.r9, at.r10, at.r11);
    fprintf(file, "R12:%016llX\tR13:%016llX\r\nR14:%016llX\tR15:%016llX\r\n", at.r12, at.r13, at.r14, at.r15);
    fprintf(file, "CS:RIP:%04llX:%016llX\r\n", at.cs, at.rip);
    fprintf(file, "SS:RSP:%04llX:%016llX  RBP:%016llX\r\n", at.ss, at.rsp, at.rbp);
    fprintf(file, "DS:%04llX  ES:%04llX  FS:%04llX  GS:%04llX\r\n", at.ds, at.es, at.fs, at.gs);
    fprintf(file, "Flags:%08llX\r\n", at.eflags);
}

void WriteCallStack(const DebugInfo& info, FILE* file)
{
    fprintf(file, "\r\nCall stack:\r\nAddress           Frame             Function\r\n");
    // The counter lives in the visitor, which WalkStack passes on by reference, so it counts over
    // the whole walk and stops it after the 100th frame.
    info.WalkStack(
        [&, count = 0](const DebugInfo::Frame& frame) mutable
        {
            fprintf(file, "%016" PRIX64 "  %016" PRIX64 "  ", frame.Address, frame.StackPointer);
            fprintf(file, "%s\r\n", info.Describe(frame).c_str());
            return ++count < MostFrames;
        });
}
}

void WriteReport(const CrashedProcess& process, FILE* file)
{
    // Must come before the first output to the file, as setvbuf demands.
    setvbuf(file, nullptr, _IONBF, 0);
    const CrashRecord& record = process.Record;
    tm time = Clock::LocalTime(record.Time).value_or(tm{});
    fprintf(file, "\n________________________________________\n\n");
    // tm counts years from 1900 and months from 0. If the local time is unknown, the zeros print
    // as 0:0:0 (1900-1-0).
    fprintf(file, "\nException Time: %d:%d:%d (%d-%d-%d)\n\n", time.tm_hour, time.tm_min, time.tm_sec,
            time.tm_year + 1900, time.tm_mon + 1, time.tm_mday);
    fprintf(file, "Process ID=%d, Thread ID=%d\n", record.Process, record.Thread);
    ExceptionKind kind = FindKind(record);
    fprintf(file, "Exception code: %08X %s\r\n", kind.Code, kind.Name);

    const user_regs_struct& registers = process.Threads[0].Registers;
    fprintf(file, "Fault address:  %016llX ", registers.rip);

    DebugInfo info(process);
    DebugInfo::Place place = info.FindPlace(registers.rip);
    // Outside all binaries this prints 00:00000000 and an empty file name.
    fprintf(file, "%02X:%08X\r\nFile: %s\r\n", place.Section, place.Offset, place.File.c_str());
    WriteRegisters(registers, file);
    WriteCallStack(info, file);
}
