#include "practice/art/GroundTextures.h"

#include "practice/art/GroundMaterials.h"
#include "practice/art/Noise.h"

#include <algorithm>
#include <glm/common.hpp>

namespace
{
constexpr uint32_t SquarePixels = 128;
// The game shows a square without its outermost texels.
constexpr float HiddenMargin = 1.4f;

constexpr uint32_t Columns = 8;
constexpr uint32_t HalfSquares = 16;
constexpr uint32_t LowerHalf = 32;

// Covered corners, laid so that each choice of four neighbours occurs once and squares that touch in the sheet also
// fit together. So nothing foreign shows at their borders, however small the level is.
constexpr bool Corners[4][4] = {{1, 1, 1, 0}, {1, 1, 0, 1}, {0, 1, 0, 0}, {1, 0, 0, 0}};

bool IsCovered(int row, int column)
{
    return Corners[row & 3][column & 3];
}

// How far a position lies on the side of the covered corners: 0.5 and more inside, 0.5 and less outside. The line
// between them is straight in each square, so that borders that run along the cells or across them have no steps.
float GetCover(const glm::vec2& position)
{
    glm::vec2 corner = glm::floor(position), share = position - corner;
    int row = int(corner.y), column = int(corner.x);
    float a = IsCovered(row, column), b = IsCovered(row, column + 1);
    float c = IsCovered(row + 1, column), d = IsCovered(row + 1, column + 1);
    // A square can be folded along either of its diagonals.
    float first = share.x + share.y < 1 ? a + (b - a) * share.x + (c - a) * share.y
                                        : d + (c - d) * (1 - share.x) + (b - d) * (1 - share.y);
    float second =
        share.x > share.y ? a + (b - a) * share.x + (d - b) * share.y : a + (c - a) * share.y + (d - c) * share.x;
    return a + b + c + d < 2 ? std::min(first, second) : std::max(first, second);
}

// Calls back with the position in squares for each texel of a sheet.
template <typename Paint>
PracticeImage PaintSheet(uint32_t rows, Paint paint)
{
    PracticeImage sheet(Columns * SquarePixels, rows * SquarePixels);
    auto place = [](uint32_t pixel)
    {
        float inside = float(pixel % SquarePixels) + 0.5f - HiddenMargin;
        return float(pixel / SquarePixels) + inside / (SquarePixels - 2 * HiddenMargin);
    };
    for (uint32_t y = 0; y < sheet.Height; ++y)
    {
        for (uint32_t x = 0; x < sheet.Width; ++x)
        {
            // The margin belongs to the square, though its position lies beyond it.
            glm::uvec2 square(x / SquarePixels, y / SquarePixels);
            sheet.At(x, y) = paint(glm::vec2(place(x), place(y)), square);
        }
    }
    return sheet;
}

// A material with a ragged edge where the covered corners end.
struct Patches
{
    const Canvas& Material;
    float Raggedness;
    float Softness;

    glm::vec4 operator()(const glm::vec2& position) const
    {
        float cover = GetCover(position);
        float ragged = Raggedness * std::min(1.0f, 4 * std::min(cover, 1 - cover)); // whole squares have no gaps
        float lobes = LayeredNoise(position * 3.0f, {3, 3}, 3, 7);
        float blades = Noise(position * glm::vec2(18, 6), {18, 6}, 8); // what grows at the edge
        float edge = cover - 0.5f + ragged * (0.6f * lobes + 0.5f * blades);
        glm::vec4 colour = Material.Sample(position);
        return {glm::vec3(colour), colour.a * glm::smoothstep(-Softness, Softness, edge)};
    }
};

// Two kinds of patches side by side.
PracticeImage PaintPatches(const Patches& left, const Patches& right)
{
    return PaintSheet(4, [&](const glm::vec2& position, const glm::uvec2& square)
                      { return square.x < Columns / 2 ? left(position) : right(position); });
}
}

uint8_t GroundTextures::GetMeadow(uint32_t row, uint32_t column)
{
    return uint8_t(LowerHalf + row % 4 * 8 + column % 8);
}

uint8_t GroundTextures::GetSand(uint32_t row, uint32_t column)
{
    return uint8_t(HalfSquares + row % 4 * 4 + column % 4);
}

uint8_t GroundTextures::GetMosaic(uint32_t row, uint32_t column)
{
    return uint8_t(row * 4 + column);
}

uint8_t GroundTextures::GetPatch(Half half, const std::array<bool, 4>& covered)
{
    for (int square = 0; square < int(HalfSquares); ++square)
    {
        int row = square / 4, column = square % 4;
        if (covered == std::array{IsCovered(row, column), IsCovered(row, column + 1), IsCovered(row + 1, column),
                                  IsCovered(row + 1, column + 1)})
        {
            return uint8_t(square + (half == Half::Right ? HalfSquares : 0));
        }
    }
    return 0;
}

uint8_t GroundTextures::GetNothing()
{
    return GetPatch(Half::Left, {});
}

uint8_t GroundTextures::GetDetail(Detail kind, uint32_t variant)
{
    return uint8_t(HalfSquares + variant % 4 * 4 + uint32_t(kind));
}

PracticeImage GroundTextures::PaintBase()
{
    Canvas meadow = PaintMeadow(), sand = PaintSeaFloor(), mosaic = PaintMosaic();
    return PaintSheet(8,
                      [&](const glm::vec2& position, const glm::uvec2& square)
                      {
                          if (square.y >= 4)
                          {
                              return meadow.Sample(position);
                          }
                          return (square.x < 4 ? mosaic : sand).Sample(position);
                      });
}

PracticeImage GroundTextures::PaintShore()
{
    Canvas sand = PaintSand(), rock = PaintRock();
    return PaintPatches({sand, 0.45f, 0.30f}, {rock, 0.6f, 0.12f});
}

PracticeImage GroundTextures::PaintPath()
{
    Canvas earth = PaintEarth(), undergrowth = PaintUndergrowth();
    return PaintPatches({earth, 0.6f, 0.30f}, {undergrowth, 0.7f, 0.25f});
}

PracticeImage GroundTextures::PaintDetail()
{
    Canvas paving = PaintPaving(), details = PaintDetails();
    Patches patches{paving, 0, 0.06f};
    return PaintSheet(4, [&](const glm::vec2& position, const glm::uvec2& square)
                      { return square.x < Columns / 2 ? patches(position) : details.Sample(position); });
}
