#include "practice/art/Ground.h"

#include "practice/art/GroundTextures.h"
#include "practice/art/Landscape.h"
#include "practice/art/Light.h"
#include "practice/art/Random.h"

namespace
{
constexpr uint16_t Columns = 96, Rows = 112;
constexpr glm::ivec2 Endless(4096);

using GroundTextures::Half;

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
    explicit GroundBuilder(std::span<const ShadowCaster> casters) : Casters(casters)
    {
        for (uint32_t i = 0; i < Map.Points.size(); ++i)
        {
            uint32_t row = i / (Columns + 1), column = i % (Columns + 1);
            glm::vec2 position(Map.GetX(column), Map.GetZ(row));
            Map.Points[i] = MakePoint(position);
            Covers.push_back(FindCover(position));
        }
        for (uint32_t i = 0; i < Map.Cells.size(); ++i)
        {
            Map.Cells[i] = MakeCell(i / Columns, i % Columns);
        }
    }

    PracticeMap Map{Columns, Rows, 1};

private:
    // How much of the sky and of the sun reach the ground.
    struct Daylight
    {
        float Open = 1;
        float Sun = 1;
    };
    Daylight GetDaylight(const glm::vec2& position) const
    {
        const glm::vec3 sun = MorningLight::ToSun;
        Daylight light;
        for (const ShadowCaster& caster : Casters)
        {
            glm::vec2 shadow = caster.Position - glm::vec2(sun.x, sun.z) / sun.y * caster.Height;
            float dark = glm::smoothstep(1.25f, 0.55f, glm::distance(position, shadow) / caster.Radius);
            light.Sun *= 1 - 0.85f * dark;
            float above = glm::smoothstep(1.3f, 0.3f, glm::distance(position, caster.Position) / caster.Radius);
            float foot = glm::smoothstep(2.2f, 0.8f, glm::distance(position, caster.Position) / caster.FootRadius);
            light.Open *= (1 - 0.25f * above) * (1 - 0.35f * foot);
        }
        return light;
    }

    PracticeMap::Point MakePoint(const glm::vec2& position) const
    {
        PracticeMap::Point point;
        point.Height = point.WalkHeight = Landscape::GetHeight(position);
        Daylight light = GetDaylight(position);
        glm::vec3 colour = MorningLight::Get(Landscape::GetNormal(position), light.Open, light.Sun);
        // Broad patches, some warmer, some cooler.
        float patches = LayeredNoise(position * 0.13f, Endless, 3, 51);
        colour *= glm::vec3(1) + patches * glm::vec3(0.22f, 0.10f, -0.10f);
        float land = Landscape::GetLand(position);
        float wet = glm::smoothstep(1.1f, 0.3f, land);
        colour *= glm::mix(glm::vec3(1), glm::vec3(0.72f, 0.70f, 0.68f), wet);
        point.Colour = PackColour(colour);

        float depth = Landscape::WaterHeight - point.Height;
        float far = glm::smoothstep(0.0f, 1.6f, depth);
        float streaks = 0.12f * LayeredNoise(position * glm::vec2(0.07f, 0.30f), Endless, 3, 61);
        point.WaterHeight = Landscape::WaterHeight;
        point.WaterColour =
            PackColour(glm::mix(glm::vec3(0.98f, 1.0f, 0.92f), glm::vec3(0.80f, 0.92f, 0.98f), far) * (1 + streaks),
                       glm::smoothstep(-0.05f, 0.9f, depth) * 0.9f);
        return point;
    }

    Cover FindCover(const glm::vec2& position) const
    {
        float land = Landscape::GetLand(position);
        Cover cover{};
        cover.Sand = land < 2.3f;
        cover.Rock = Landscape::GetNormal(position).y < 0.86f && land > 4;
        cover.Path = Landscape::GetPath(position) > 0 && land > 1;
        cover.Paving = Landscape::GetPaving(position) > 0;
        cover.Undergrowth = GetDaylight(position).Open < 0.8f && land > 4 && Landscape::GetPath(position) < -1.5f;
        return cover;
    }

    std::array<bool, 4> GetCorners(uint32_t row, uint32_t column, bool Cover::*kind) const
    {
        auto at = [&](uint32_t r, uint32_t c) { return Covers[r * (Columns + 1) + c].*kind; };
        return {at(row, column), at(row, column + 1), at(row + 1, column), at(row + 1, column + 1)};
    }

    // The second kind shows where there is none of the first.
    uint8_t ChoosePatch(uint32_t row, uint32_t column, bool Cover::*left, bool Cover::*right) const
    {
        constexpr std::array<bool, 4> none{};
        std::array<bool, 4> corners = GetCorners(row, column, left);
        return corners != none ? GroundTextures::GetPatch(Half::Left, corners)
                               : GroundTextures::GetPatch(Half::Right, GetCorners(row, column, right));
    }

    PracticeMap::Cell MakeCell(uint32_t row, uint32_t column) const
    {
        constexpr std::array<bool, 4> all = {true, true, true, true}, none{};
        constexpr uint32_t mosaicRow = Rows / 2 - 2, mosaicColumn = Columns / 2 - 2;
        PracticeMap::Cell cell;
        bool isMosaic = row - mosaicRow < 4 && column - mosaicColumn < 4;
        bool isSand = GetCorners(row, column, &Cover::Sand) == all;
        cell.Textures[0] = isMosaic ? GroundTextures::GetMosaic(row - mosaicRow, column - mosaicColumn)
                           : isSand ? GroundTextures::GetSand(row, column)
                                    : GroundTextures::GetMeadow(row, column);
        if (isMosaic)
        {
            uint8_t nothing = GroundTextures::GetPatch(Half::Left, none);
            cell.Textures[1] = cell.Textures[2] = cell.Textures[3] = nothing;
            return cell;
        }
        cell.Textures[1] =
            isSand ? GroundTextures::GetPatch(Half::Left, none) : ChoosePatch(row, column, &Cover::Sand, &Cover::Rock);
        cell.Textures[2] = ChoosePatch(row, column, &Cover::Path, &Cover::Undergrowth);
        std::array<bool, 4> paving = GetCorners(row, column, &Cover::Paving);
        cell.Textures[3] = paving == none ? ChooseDetail(row, column) : GroundTextures::GetPatch(Half::Left, paving);
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            cell.Water |= Map.GetPoint(row + corner / 2, column + corner % 2).Height < Landscape::WaterHeight;
        }
        return cell;
    }

    uint8_t ChooseDetail(uint32_t row, uint32_t column) const
    {
        enum Kind : uint32_t
        {
            Flowers,
            Tuft,
            Pebbles,
            Petals
        };
        PracticeRandom random(row * 977 + column);
        uint32_t variant = random.Next() % 4;
        auto show = [&](Kind kind) { return GroundTextures::GetDetail(variant * 4 + kind); };
        float chance = random.Between(0, 1);
        glm::vec2 position(Map.GetX(column) + 0.5f, Map.GetZ(row) - 0.5f);
        for (const ShadowCaster& caster : Casters)
        {
            if (caster.DropsPetals && chance < 0.8f && glm::distance(position, caster.Position) < caster.Radius * 1.5f)
            {
                return show(Petals);
            }
        }
        constexpr std::array<bool, 4> none{};
        if (GetCorners(row, column, &Cover::Sand) != none || GetCorners(row, column, &Cover::Path) != none)
        {
            return chance < 0.16f ? show(Pebbles) : GroundTextures::GetPatch(Half::Left, none);
        }
        float flowers = 0.10f + 0.5f * Noise(position * 0.3f, Endless, 81);
        return chance < flowers          ? show(Flowers)
               : chance < flowers + 0.2f ? show(Tuft)
                                         : GroundTextures::GetPatch(Half::Left, none);
    }

    std::span<const ShadowCaster> Casters;
    std::vector<Cover> Covers; // of the points
};
}

PracticeMap BuildGround(std::span<const ShadowCaster> casters)
{
    return GroundBuilder(casters).Map;
}
