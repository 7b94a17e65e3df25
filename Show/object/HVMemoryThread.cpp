/*
 * Reads the mesh files of figures into the cache on a thread of its own. Preload queues a request,
 * Run works through the queue in order, and TakeFinished hands back the numbers that are done. One
 * lock guards both lists, and is open while files are read, so callers do not wait for the disk.
 */
#include "Show/object/HVMemoryThread.h"

#include "platform/Files.h"
#include "Show/asset/FileBufferCache.h"
#include "Show/asset/IdxFile.h"

#include <utility>

namespace
{
void IDXPreload(const FigureModel& model)
{
    const std::optional<std::vector<std::byte>> bytes = Files::Read(model.Folder + model.File);
    const std::optional<IdxFile> file = bytes ? ReadIdxFile(*bytes) : std::nullopt;
    if (file)
    {
        for (const IdxFile::Part& part : file->Parts)
        {
            FileBufferCache::Instance().Preload(model.Folder + "Mesh/" + part.Mesh);
        }
    }
}
}

HVMemoryThread::~HVMemoryThread()
{
    {
        // The stop is requested under the lock, because Run tests for it and starts to wait
        // without letting go in between; otherwise the wake-up could come too early and be lost.
        // Join needs the lock open again, or Run could not return from its wait.
        std::scoped_lock guard(Lock);
        Stop();
    }
    Changed.notify_one();
    Join();
}

void HVMemoryThread::Preload(uint64_t who, const FigureModels& models)
{
    {
        std::scoped_lock guard(Lock);
        Requests.push_back({who, models});
    }
    Changed.notify_one();
}

std::vector<uint64_t> HVMemoryThread::TakeFinished()
{
    std::scoped_lock guard(Lock);
    return std::exchange(Finished, {});
}

void HVMemoryThread::Run()
{
    std::unique_lock guard(Lock);
    while (!IsStopRequested())
    {
        if (Requests.empty())
        {
            Changed.wait(guard);
            continue;
        }
        const Request request = std::move(Requests.front());
        Requests.pop_front();
        guard.unlock();
        for (const FigureModel& model : request.Models)
        {
            if (!model.Folder.empty())
            {
                IDXPreload(model);
            }
        }
        guard.lock();
        // Told even when files were absent, so that nobody waits for them for ever.
        Finished.push_back(request.Who);
    }
}
