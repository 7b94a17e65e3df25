#pragma once

#include <cstddef>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

// Whole files that one thread reads ahead for another one. Safe on every thread.
class FileBufferCache
{
public:
    static FileBufferCache& Instance();

    void Preload(const std::string& path);
    // It does not stay here. Nothing when nobody has read it ahead.
    std::optional<std::vector<std::byte>> Take(const std::string& path);
    void Clear();

private:
    std::mutex Lock; // never held while a file is read
    std::map<std::string, std::vector<std::byte>> Buffers;
};
