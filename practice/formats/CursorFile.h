#pragma once

#include "practice/formats/Image.h"

#include <array>
#include <span>
#include <string>

// The bytes of a ".cur" file. The pixel in that column and row points.
std::string MakeCursorFile(const PracticeImage& picture, const std::array<uint32_t, 2>& hot);

// Those of an ".ani" file, which shows such files one after the other, each for that long.
std::string MakeAnimatedCursorFile(std::span<const std::string> pictures, uint32_t milliseconds);
