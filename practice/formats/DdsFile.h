#pragma once

#include "practice/formats/Image.h"

#include <string>

// DXT1 keeps no alpha here, DXT3 sixteen steps of it, DXT5 smooth ones. The others name their channels and the bits of
// each from the highest on: L is the brightness, X nothing, and F a number with a point.
enum class DdsFormat
{
    Dxt1,
    Dxt3,
    Dxt5,
    L8,
    L16,
    A8,
    A4L4,
    A8L8,
    R5G6B5,
    A4R4G4B4,
    A1R5G5B5,
    R8G8B8,
    A8R8G8B8,
    A8B8G8R8,
    A2R10G10B10,
    A2B10G10R10,
    X8R8G8B8,
    X8B8G8R8,
    R3G3B2,
    A16B16G16R16,
    R16F,
    A16B16G16R16F,
    R32F,
    A32B32G32R32F
};

// The game draws the pixels of leaves and the like from this alpha on, and leaves out the others.
constexpr float AlphaTestLimit = 16 / 255.0f;

// The bytes of a DDS file with all levels down to 1 x 1, or with fewer. For the alpha test, what is left out keeps its
// share of the picture in all of them.
std::string MakeDdsFile(const PracticeImage& image, DdsFormat format, bool forAlphaTest = false,
                        uint32_t mostLevels = UINT32_MAX);
