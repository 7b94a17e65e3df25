#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

using FileBuffer = std::shared_ptr<const std::vector<std::byte>>;

// Whole files that one thread reads ahead for another one. Safe on every thread.
class FileBufferCache
{
public:
    static FileBufferCache& Instance();

    // Null when the file cannot be read; the next request tries again.
    FileBuffer Preload(const std::string& path);
    // For who makes something of it that stays: the file does not. Null when nobody has read it ahead.
    FileBuffer Take(const std::string& path);
    void Clear();

private:
    std::mutex Lock; // never held while a file is read
    std::map<std::string, FileBuffer> Buffers;
};
