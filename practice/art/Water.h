#pragma once

#include "practice/formats/Image.h"

constexpr uint8_t WaterTexture = 1; // in the names of its frames
constexpr uint32_t WaterFrameCount = 24;

// Ripples that repeat in every cell, and from the last frame go on with the first.
PracticeImage PaintWater(uint32_t frame);
