#pragma once

#include "platform/http/HttpRequest.h"

#include <filesystem>

// Keeps a file on the disk, up to a size. What an earlier attempt has left there is gone on with, and a full disk is
// left alone.
class DLFile final : public IDLFile
{
public:
    DLFile(const std::filesystem::path& path, uint64_t largest);
    ~DLFile();
    DLFile(const DLFile&) = delete;
    DLFile& operator=(const DLFile&) = delete;

    uint64_t GetSize() const override { return Size; }
    bool Reset() override;
    DownloadErrorCode Write(std::span<const std::byte> bytes) override;

private:
    bool HasRoom();

    int File;
    uint64_t Size = 0;
    const uint64_t Largest;
    uint64_t Checked = 0; // up to which size the disk has room
};

// Keeps a small one in memory.
class DLMemory final : public IDLFile
{
public:
    explicit DLMemory(size_t largest) : Largest(largest) {}

    bool Reset() override;
    DownloadErrorCode Write(std::span<const std::byte> bytes) override;

    std::string Content;

private:
    const size_t Largest;
};
