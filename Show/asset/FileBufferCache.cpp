#include "Show/asset/FileBufferCache.h"

#include "platform/Files.h"

FileBufferCache& FileBufferCache::Instance()
{
    static FileBufferCache& cache = *new FileBufferCache; // at the end of the process a thread may still use it
    return cache;
}

std::optional<std::vector<std::byte>> FileBufferCache::Take(const std::string& path)
{
    std::lock_guard guard(Lock);
    auto taken = Buffers.extract(path);
    return taken ? std::optional(std::move(taken.mapped())) : std::nullopt;
}

void FileBufferCache::Clear()
{
    std::lock_guard guard(Lock);
    Buffers.clear();
}

void FileBufferCache::Preload(const std::string& path)
{
    {
        std::lock_guard guard(Lock);
        if (Buffers.contains(path))
        {
            return;
        }
    }
    if (std::optional<std::vector<std::byte>> bytes = Files::Read(path))
    {
        std::lock_guard guard(Lock);
        Buffers.try_emplace(path, std::move(*bytes)); // another thread may have been faster
    }
}
