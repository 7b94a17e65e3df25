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

// The bytes of a DDS file with all levels down to 1 x 1.
std::string MakeDdsFile(const PracticeImage& image, DdsFormat format);
