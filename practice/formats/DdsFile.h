#pragma once

#include "practice/formats/Image.h"

#include <string>

// DXT1 keeps no alpha here, DXT3 sixteen steps of it, DXT5 smooth ones.
enum class DdsFormat
{
    Dxt1,
    Dxt3,
    Dxt5
};

// The game draws the pixels of leaves and the like from this alpha on, and leaves out the others.
constexpr float AlphaTestLimit = 16 / 255.0f;

// The bytes of a DDS file with all levels down to 1 x 1, or with fewer. For the alpha test, what is left out keeps its
// share of the picture in all of them.
std::string MakeDdsFile(const PracticeImage& image, DdsFormat format, bool forAlphaTest = false,
                        uint32_t mostLevels = UINT32_MAX);
