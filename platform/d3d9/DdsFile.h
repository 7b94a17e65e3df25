#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

// A picture in a DDS file, in any format that a texture has.
struct DdsFile
{
    uint32_t Width, Height;
    D3DFORMAT Format;
    std::vector<std::span<const std::byte>> Levels; // the largest first

    // The levels lie in `bytes`. Nothing when the file is damaged or holds something else.
    static std::optional<DdsFile> Read(std::span<const std::byte> bytes);
    // Nothing when the format has no place in such a file.
    std::optional<std::vector<std::byte>> Write() const;
};

// Such a file in memory.
struct TextureFile
{
    std::shared_ptr<const std::vector<std::byte>> Bytes;
    std::optional<DdsFile> Picture; // lies in the bytes; nothing when the file was missing or damaged
};

// A failure is logged. Safe on every thread.
TextureFile ReadTextureFile(const std::string& path);
