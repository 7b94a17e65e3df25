#pragma once

#include <cstddef>
#include <memory>

// From now on the first crash of the process leaves a dump and a report in the folder "Dump" and starts the crash
// reporter, when the game folder has one. Then the process ends as it would have without. Later calls change nothing.
void InstallCrashHandler();

// As long as it lives, a crash of this thread is reported even when the thread has used up its stack.
class CrashStack
{
public:
    CrashStack();
    ~CrashStack();
    CrashStack(const CrashStack&) = delete;
    CrashStack& operator=(const CrashStack&) = delete;

private:
    std::unique_ptr<std::byte[]> Memory; // none when the thread had such a stack already
};
