#pragma once

#include "platform/crash/writer/CrashedProcess.h"

#include <elfutils/libdwfl.h>
#include <functional>
#include <string>

// The crashed process in the terms of its sources, as far as its binaries tell.
class DebugInfo
{
public:
    explicit DebugInfo(const CrashedProcess& process);
    ~DebugInfo() { dwfl_end(Session); }
    DebugInfo(const DebugInfo&) = delete;
    DebugInfo& operator=(const DebugInfo&) = delete;

    struct Place
    {
        std::string File; // empty for an address outside all binaries
        uint32_t Section;
        uint32_t Offset;
    };
    Place FindPlace(uint64_t address) const;

    struct Frame
    {
        uint64_t Address;
        uint64_t StackPointer;
    };
    // From the crash outwards, as long as the visitor says true.
    void WalkStack(const std::function<bool(const Frame&)>& visit) const;

    // The function, or else the binary, and the line.
    std::string Describe(const Frame& frame) const;

private:
    const CrashedProcess& Process;
    Dwfl* Session;
};
