#pragma once

#include "platform/d3d9/DdsFile.h"
#include "Show/asset/FileBufferCache.h"

#include <string>

// A DDS file in memory.
struct TextureFile
{
    FileBuffer Bytes;
    std::optional<DdsFile> Picture; // lies in the bytes; nothing when the file was missing or damaged
};

// A failure is logged. Safe on every thread.
TextureFile ReadTextureFile(const std::string& path);
