/*
 * Fills the points of a map with height, light and water, and its cells with four layers of ground
 * textures. GroundBuilder does this in its constructor in two passes: the first makes the points
 * and notes in Covers what lies on each, the second chooses textures for a cell from the covers at
 * its four corners. Rows count from the highest z downwards, columns from the lowest x upwards.
 */
#include "practice/art/Ground.h"

#include "practice/art/GroundTextures.h"
#include "practice/art/Light.h"
#include "practice/art/Noise.h"
#include "practice/land/Random.h"

namespace
{
using GroundTextures::Detail, GroundTextures::Half;

using Corners = std::array<bool, 4>;
// The corners are in the order of GetCorners: upper left, upper right, lower left, lower right.
constexpr Corners Nowhere{}, Everywhere = {true, true, true, true};

// What covers the ground at a point.
struct Cover
{
    bool Sand;
    bool Rock;
    bool Path;
    bool Undergrowth;
    bool Paving;
};

class GroundBuilder
{
public:
    GroundBuilder(PracticeMap& map, const Land& land, std::span<const Crown> crowns)
        : Map(map), Shape(land), Crowns(crowns)
    {
        // Points and Cells must already have their full size, since the loops fill what is there
        // and add nothing. There is one more point than cells in a row: with 64 columns, point 65
        // is the first of row 1.
        for (uint32_t i = 0; i < Map.Points.size(); ++i)
        {
            uint32_t row = i / (Map.Columns + 1), column = i % (Map.Columns + 1);
            glm::vec2 position(Map.GetX(column), Map.GetZ(row));
            Map.Points[i] = MakePoint(position);
            Covers.push_back(FindCover(position));
        }
        // A second loop, because a cell reads heights and covers from the row below it, which must
        // be finished by then.
        for (uint32_t i = 0; i < Map.Cells.size(); ++i)
        {
            Map.Cells[i] = MakeCell(i / Map.Columns, i % Map.Columns);
        }
    }

private:
    // The share of the sky that the ground sees.
    float GetOpenSky(const glm::vec2& position) const
    {
        float open = 1;
        for (const Crown& crown : Crowns)
        {
            // A crown takes a quarter of the light at most, and crowns multiply: right under two
            // of them 0.5625 is left.
            open *= 1 - 0.25f * glm::smoothstep(1.3f, 0.3f, glm::distance(position, crown.Position) / crown.Radius);
        }
        return open;
    }

    PracticeMap::Point MakePoint(const glm::vec2& position) const
    {
        PracticeMap::Point point;
        point.Height = Shape.GetHeight(position);
        point.WalkHeight = Shape.GetFloor(position);
        point.Colour = PackColour(GetGroundColour(position));
        point.WaterHeight = Shape.GetWaterHeight(position);
        // The distance to the nearest edge, which holds for a map centred on the origin.
        const float toEdge = std::min(Map.GetX(Map.Columns) - std::abs(position.x), Map.GetZ(0) - std::abs(position.y));
        // The water goes from an opacity of 0.9 to 0 over the last WaterFade units: 2.25 before
        // the edge it is 0.45. On dry land the depth is negative and GetWaterColour hides the
        // water.
        point.WaterColour =
            GetWaterColour(position, point.WaterHeight - point.Height, 0.9f * glm::smoothstep(0.0f, WaterFade, toEdge));
        return point;
    }

    glm::vec3 GetGroundColour(const glm::vec2& position) const
    {
        constexpr glm::vec3 wetSand(0.72f, 0.70f, 0.68f);
        const glm::vec3 normal = Shape.GetNormal(position);
        glm::vec3 colour = Shape.GetLampLight
                               ? Shape.GetLampLight({position.x, Shape.GetHeight(position), position.y}, normal)
                               : MorningLight::Get(normal, GetOpenSky(position), 1);
        // Broad patches, some warmer, some cooler.
        float patches = LayeredNoise(position * 0.13f, Endless, 3, 51);
        // Noise of 0.5 gives the factors 1.07, 1.01 and 0.89: more noise means more red and green
        // and less blue.
        colour *= glm::vec3(0.92f) + patches * glm::vec3(0.30f, 0.18f, -0.06f);
        return colour * glm::mix(glm::vec3(1), wetSand, glm::smoothstep(1.1f, 0.3f, Shape.GetShore(position)));
    }

    Cover FindCover(const glm::vec2& position) const
    {
        float land = Shape.GetShore(position);
        Cover cover{};
        // Under lamps the ground is rock with paths; sand, undergrowth and paving keep the false
        // from the braces above.
        if (Shape.GetLampLight)
        {
            cover.Rock = true;
            cover.Path = Shape.GetPath(position) > 0;
            return cover;
        }
        cover.Sand = land < 2.3f;
        // Rock where the slope is steeper than about 39 degrees, away from the shore.
        cover.Rock = Shape.GetNormal(position).y < 0.78f && land > 4;
        cover.Path = Shape.GetPath(position) > 0 && land > 1;
        cover.Paving = Shape.GetPaving(position) > 0;
        // One crown is enough: deep under it the sky is 0.75.
        cover.Undergrowth = GetOpenSky(position) < 0.8f && land > 4 && Shape.GetPath(position) < -1.5f;
        return cover;
    }

    Corners GetCorners(uint32_t row, uint32_t column, bool Cover::*kind) const
    {
        auto at = [&](uint32_t r, uint32_t c) { return Covers[r * (Map.Columns + 1) + c].*kind; };
        return {at(row, column), at(row, column + 1), at(row + 1, column), at(row + 1, column + 1)};
    }

    PracticeMap::Cell MakeCell(uint32_t row, uint32_t column) const
    {
        const uint32_t mosaicRow = Map.Rows / 2 - 2, mosaicColumn = Map.Columns / 2 - 2;
        PracticeMap::Cell cell;
        // The numbers are unsigned, so a row before the mosaic wraps to a huge value and one
        // comparison checks both ends. With 64 rows the mosaic takes rows 30 to 33; row 29 gives
        // 4294967295.
        if (row - mosaicRow < 4 && column - mosaicColumn < 4 && Shape.GetPaving({0, 0}) > 0)
        {
            cell.Textures.fill(GroundTextures::GetNothing());
            cell.Textures[0] = GroundTextures::GetMosaic(row - mosaicRow, column - mosaicColumn);
            return cell;
        }
        // Sand becomes the lowest layer where all four corners have it. Elsewhere it is a patch
        // over the meadow, so that its edge can be drawn.
        bool isSand = GetCorners(row, column, &Cover::Sand) == Everywhere;
        cell.Textures = {isSand ? GroundTextures::GetSand(row, column) : GroundTextures::GetMeadow(row, column),
                         isSand ? GroundTextures::GetNothing() : ChoosePatch(row, column, &Cover::Sand, &Cover::Rock),
                         ChoosePatch(row, column, &Cover::Path, &Cover::Undergrowth), ChooseTop(row, column)};
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            const PracticeMap::Point& point = Map.GetPoint(row + corner / 2, column + corner % 2);
            // One corner under water is enough for the whole cell to have water, so the shoreline
            // is not cut off.
            cell.Water |= point.Height < point.WaterHeight;
        }
        return cell;
    }

    // The second kind shows where there is none of the first.
    uint8_t ChoosePatch(uint32_t row, uint32_t column, bool Cover::*left, bool Cover::*right) const
    {
        // The layer has room for one patch. A single corner of the first kind wins, and the second
        // kind is then left out of this cell.
        Corners corners = GetCorners(row, column, left);
        return corners != Nowhere ? GroundTextures::GetPatch(Half::Left, corners)
                                  : GroundTextures::GetPatch(Half::Right, GetCorners(row, column, right));
    }

    uint8_t ChooseTop(uint32_t row, uint32_t column) const
    {
        // Paving and small details share the last layer, so no flowers or pebbles lie on paving or
        // its edges.
        Corners paving = GetCorners(row, column, &Cover::Paving);
        return paving != Nowhere ? GroundTextures::GetPatch(Half::Left, paving) : ChooseDetail(row, column);
    }

    uint8_t ChooseDetail(uint32_t row, uint32_t column) const
    {
        // The cell seeds its own generator, so its detail does not depend on the cells done
        // before.
        PracticeRandom random(row * 977 + column);
        uint32_t variant = random.Next();
        auto show = [variant](Detail kind) { return GroundTextures::GetDetail(kind, variant); };
        float chance = random.Between(0, 1);
        glm::vec2 position = glm::vec2(Map.GetX(column), Map.GetZ(row)) + Map.CellSize * glm::vec2(0.5f, -0.5f);
        for (const Crown& crown : Crowns)
        {
            // The same chance is used again below. A cell this near to such a crown that gets no
            // petals has 0.8 or more, so it gets no pebbles either.
            if (crown.DropsPetals && chance < 0.8f && glm::distance(position, crown.Position) < crown.Radius * 1.5f)
            {
                return show(Detail::Petals);
            }
        }
        constexpr bool Cover::*bare[] = {&Cover::Sand, &Cover::Rock, &Cover::Path};
        if (std::ranges::any_of(bare, [&](auto kind) { return GetCorners(row, column, kind) != Nowhere; }))
        {
            return chance < 0.16f ? show(Detail::Pebbles) : GroundTextures::GetNothing();
        }
        // Noise of 0.4 makes the limit 0.30: below it flowers, from there to 0.50 a tuft, above
        // that nothing.
        float flowers = 0.10f + 0.5f * Noise(position * 0.3f, Endless, 81);
        return chance < flowers          ? show(Detail::Flowers)
               : chance < flowers + 0.2f ? show(Detail::Tuft)
                                         : GroundTextures::GetNothing();
    }

    PracticeMap& Map;
    const Land& Shape;
    std::span<const Crown> Crowns;
    std::vector<Cover> Covers; // of the points
};
}

uint32_t GetWaterColour(const glm::vec2& position, float depth, float opacity)
{
    constexpr glm::vec3 shallow(0.98f, 1.0f, 0.92f), deep(0.80f, 0.92f, 0.98f);
    // The noise changes almost four times as fast along z as along x, which draws the streaks out
    // along x. It depends on the place alone, so water beyond a map's edge can go on with the same
    // streaks.
    float streaks = 1 + 0.22f * LayeredNoise(position * glm::vec2(0.09f, 0.34f), Endless, 3, 61);
    // The colour is that of deep water from 1.6 on. The opacity starts at a depth of -0.05, has
    // half its value at 0.425 and all of it at 0.9.
    return PackColour(glm::mix(shallow, deep, glm::smoothstep(0.0f, 1.6f, depth)) * streaks,
                      opacity * glm::smoothstep(-0.05f, 0.9f, depth));
}

void BuildGround(PracticeMap& map, const Land& land, std::span<const Crown> crowns)
{
    GroundBuilder(map, land, crowns);
}
