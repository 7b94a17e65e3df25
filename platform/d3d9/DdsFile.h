#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

// A picture in a DDS file: DXT1 to DXT5 or texels of 32 bits.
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
