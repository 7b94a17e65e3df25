#pragma once

#include "practice/formats/Image.h"

#include <array>
#include <cstdint>

// The four layers of the ground, each a sheet of squares of which a cell shows one. The lowest has 8 x 8 and covers
// everything, the others have 8 x 4 and show what lies below through their gaps.
namespace GroundTextures
{
// Squares of the lowest layer. Each kind is one large picture, of which a cell takes the part for its place.
uint8_t GetMeadow(uint32_t row, uint32_t column);
uint8_t GetSand(uint32_t row, uint32_t column);
uint8_t GetMosaic(uint32_t row, uint32_t column); // four rows and columns, in the middle of paving

// The other layers hold two kinds each, with a square for every choice of covered corners.
enum class Half : uint8_t
{
    Left,
    Right
};
// Corners in the order of a map's cell.
uint8_t GetPatch(Half half, const std::array<bool, 4>& covered);

// Shows only what lies below.
uint8_t GetNothing();

// Single things in the middle of a square, four of each kind.
enum class Detail : uint8_t
{
    Flowers,
    Tuft,
    Pebbles,
    Petals
};
uint8_t GetDetail(Detail kind, uint32_t variant);

PracticeImage PaintBase();   // meadow, sand, mosaic
PracticeImage PaintShore();  // patches of sand; of rock
PracticeImage PaintPath();   // of earth; of undergrowth
PracticeImage PaintDetail(); // of paving; details
}
