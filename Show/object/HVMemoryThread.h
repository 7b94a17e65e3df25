#pragma once

#include "Lib_Base/Inc/IQ4Thread.h"
#include "Show/object/FigureModels.h"

#include <condition_variable>
#include <deque>
#include <mutex>

// Reads the files of figures ahead, so that no frame waits for the disk when they come into view. Each figure goes by a
// number of its own, as it may have left by then.
class HVMemoryThread final : public IQ4Thread
{
public:
    ~HVMemoryThread();

    void Preload(uint64_t who, const FigureModels& models);
    // The figures whose files have come into memory since the last call.
    std::vector<uint64_t> TakeFinished();

private:
    struct Request
    {
        uint64_t Who;
        FigureModels Models;
    };

    void Run() override;

    std::mutex Lock;
    std::condition_variable Changed;
    std::deque<Request> Requests;
    std::vector<uint64_t> Finished;
};
