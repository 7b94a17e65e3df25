#pragma once

#include "Lib_Base/Inc/IQ4Thread.h"
#include "Lib_Base/Inc/Singleton.h"

#include <memory>
#include <vector>

// The game's own threads. Threads join before the first of them could ask for StopAll(); destroyed once all have
// ended, or left alone.
class ThreadManager : public Singleton<ThreadManager>
{
public:
    // Starts it; false when that fails.
    bool Add(std::unique_ptr<IQ4Thread> thread);

    // Does not wait.
    void StopAll();

    size_t CountRunning() const;

private:
    std::vector<std::unique_ptr<IQ4Thread>> Threads;
};
