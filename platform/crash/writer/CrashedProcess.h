#pragma once

#include "platform/crash/CrashRecord.h"

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <sys/user.h>
#include <vector>

// The process that crashed. Its memory is the standard input. Its threads stand still until this program ends.
class CrashedProcess
{
public:
    struct Thread
    {
        pid_t Id;
        user_regs_struct Registers;
    };
    struct Mapping
    {
        uint64_t Begin;
        uint64_t End;
        bool IsCode;
    };

    // Nothing when there is no record at that address.
    static std::optional<CrashedProcess> Open(uint64_t recordAddress);

    // The part before the first page that cannot be read; the rest stays as it is.
    static size_t Read(uint64_t address, std::span<std::byte> bytes);

    // Zeros where nothing can be read.
    template <typename Value>
    static Value Read(uint64_t address)
    {
        Value value{};
        Read(address, std::as_writable_bytes(std::span(&value, 1)));
        return value;
    }

    std::string ProcFile(const char* name) const { return "/proc/" + std::to_string(Record.Process) + '/' + name; }
    const Mapping* FindMapping(uint64_t address) const; // null when there is none

    CrashRecord Record;
    std::vector<Thread> Threads;   // the crashed one first, in the state of its crash
    std::vector<Mapping> Mappings; // the readable ones, in order

private:
    void StopThreads();
    void ListMappings();
};
