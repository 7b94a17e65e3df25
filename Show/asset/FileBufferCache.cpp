#include "Show/asset/FileBufferCache.h"

#include "platform/Files.h"

FileBufferCache& FileBufferCache::Instance()
{
    static FileBufferCache& cache = *new FileBufferCache; // at the end of the process a thread may still use it
    return cache;
}

FileBuffer FileBufferCache::Take(const std::string& path)
{
    std::lock_guard guard(Lock);
    const auto taken = Buffers.extract(path);
    return taken ? taken.mapped() : nullptr;
}

void FileBufferCache::Clear()
{
    std::lock_guard guard(Lock);
    Buffers.clear();
}

FileBuffer FileBufferCache::Preload(const std::string& path)
{
    {
        std::lock_guard guard(Lock);
        if (auto found = Buffers.find(path); found != Buffers.end())
        {
            return found->second;
        }
    }
    std::optional<std::vector<std::byte>> bytes = Files::Read(path);
    if (!bytes)
    {
        return nullptr;
    }
    auto buffer = std::make_shared<const std::vector<std::byte>>(std::move(*bytes));
    std::lock_guard guard(Lock);
    return Buffers.try_emplace(path, std::move(buffer)).first->second; // another thread may have been faster
}
