/*
 * Builds the land beyond the map, and the crags on steep ground. Hills and coasts share one net of
 * nested squares in BuildAround and divide its pieces by IsBare. Woods and crags are strewn over
 * jittered grids where tests of the land allow, and the lake is a flat sheet whose colours are set
 * once its points are known. Heights come from the given Land, and the points are in the
 * coordinates of the scene.
 */
#include "practice/art/Surroundings.h"

#include "practice/art/Ground.h"
#include "practice/art/GroundMaterials.h"
#include "practice/art/MeshBuilder.h"
#include "practice/art/Noise.h"
#include "practice/art/Rocks.h"
#include "practice/art/Trees.h"
#include "practice/art/Water.h"
#include "practice/formats/MapFile.h"
#include "practice/land/Random.h"

namespace
{
// The map has 64 cells a side, so its edge is 64 * 1.5 / 2 = 48 from the middle.
constexpr float MapEdge = 48, Horizon = 106, CellSize = 1.5f;
}

namespace
{
// Squares around the map. The first one has the points of its edge.
constexpr std::array Squares = {MapEdge, 49.5f, 51.0f, 53.0f, 55.0f, 57.5f, 60.0f, 63.0f, 66.0f,
                                69.0f,   72.0f, 75.0f, 79.0f, 83.0f, 88.0f, 93.0f, 99.0f, Horizon};
constexpr int Side = int(2 * MapEdge / CellSize), Around = 4 * Side;

// Goes clockwise from the north-west corner: on the first square number 0 is (-48, 48), 32 is (0,
// 48) and 64 is (48, 48). Number 256 gives the first point again.
glm::vec2 GetPoint(size_t square, int number)
{
    constexpr glm::vec2 forward[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}}, start[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
    const int edge = number / Side % 4;
    return (start[edge] + forward[edge] * (float(number % Side) / Side * 2 - 1)) * Squares[square];
}

bool IsBare(const Land& land, const glm::vec2& position)
{
    return land.GetShore(position) < 4 || land.GetPath(position) > -1.9f;
}

// All points, and the pieces between them that are bare, or those that are not.
template <typename GetColour>
PracticeMesh BuildAround(const Land& land, bool bare, const char* texture, const glm::vec2& scale, GetColour getColour)
{
    MeshBuilder mesh(texture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::None);
    for (size_t square = 0; square < Squares.size(); ++square)
    {
        // One point more than pieces, so that i + 1 is there for the last piece without wrapping.
        // 18 squares of 257 points make 4626, well within 16 bits.
        for (int i = 0; i <= Around; ++i)
        {
            const glm::vec2 position = GetPoint(square, i);
            const glm::vec3 light = MorningLight::Get(land.GetNormal(position), 1, 1);
            const float patches = LayeredNoise(position * 0.13f, Endless, 3, 51); // those of the map go on
            mesh.Add({{position.x, land.GetHeight(position), position.y},
                      position * scale,
                      getColour(position) * light * (glm::vec3(0.92f) + patches * glm::vec3(0.30f, 0.18f, -0.06f))});
        }
    }
    for (size_t square = 0; square + 1 < Squares.size(); ++square)
    {
        for (int i = 0; i < Around; ++i)
        {
            const auto upper = uint16_t(square * (Around + 1) + size_t(i)), lower = uint16_t(upper + Around + 1);
            // Judged once for the whole piece, at the middle of its diagonal. Both models ask the
            // same question, so they neither overlap nor leave a hole.
            if (IsBare(land, (GetPoint(square, i) + GetPoint(square + 1, i + 1)) / 2.0f) == bare)
            {
                mesh.AddTriangle(upper, uint16_t(upper + 1), lower);
                mesh.AddTriangle(uint16_t(upper + 1), uint16_t(lower + 1), lower);
            }
        }
    }
    return mesh.Get();
}
}

PracticeImage PaintFarMeadow()
{
    const Canvas meadow = PaintMeadow();
    PracticeImage picture(512, 256);
    for (uint32_t i = 0; i < picture.Pixels.size(); ++i)
    {
        // 64 pixels to a cell, so the picture shows 8 by 4 cells. BuildHillsAround has the same 8
        // and 4 in its scale, and both must change together.
        picture.Pixels[i] = meadow.Sample((glm::vec2(i % picture.Width, i / picture.Width) + 0.5f) / 64.0f);
    }
    return picture;
}

PracticeMesh BuildHillsAround(const Land& land)
{
    constexpr glm::vec2 scale(1 / (8 * CellSize), -1 / (4 * CellSize));
    return BuildAround(land, false, FarMeadowTexture, scale, [](const glm::vec2&) { return glm::vec3(1); });
}

PracticeMesh BuildCoastsAround(const Land& land)
{
    return BuildAround(land, true, RockTexture, glm::vec2(0.17f),
                       [&](const glm::vec2& position)
                       {
                           constexpr glm::vec3 grass(0.66f, 0.76f, 0.38f), sand(1.0f, 0.92f, 0.72f),
                               depth(0.30f, 0.46f, 0.50f), earth(0.86f, 0.77f, 0.62f);
                           // Grass is reached at 3.5, before the limit of 4 in IsBare, so that the
                           // coast already has its colour where the meadow begins.
                           const float shore = land.GetShore(position);
                           const glm::vec3 colour = glm::mix(glm::mix(depth, sand, glm::smoothstep(-2.5f, 0.5f, shore)),
                                                             grass, glm::smoothstep(1.0f, 3.5f, shore));
                           return glm::mix(colour, earth, glm::smoothstep(-1.3f, 0.0f, land.GetPath(position)));
                       });
}

std::array<PracticeMesh, 3> GrowWoodsAround(const Land& land)
{
    constexpr glm::vec2 strips[][2] = {{{-98, -60}, {-66, 80}}, {{-70, -98}, {70, -57}}, {{62, -60}, {98, 80}}};
    constexpr float step = 6.5f;
    std::array<PracticeMesh, 3> woods;
    for (uint32_t i = 0; i < woods.size(); ++i)
    {
        // A seed for each wood, so a change in one strip leaves the others alone.
        PracticeRandom random(40 + i);
        std::vector<glm::vec3> feet;
        const auto& [low, high] = strips[i];
        for (float x = low.x; x < high.x; x += step)
        {
            for (float z = low.y; z < high.y; z += step)
            {
                const glm::vec2 place = random.Within({x, z}, {x + step, z + step});
                if (Noise(place * 0.07f, Endless, 52) > -0.05f && land.GetShore(place) > 6 && land.GetPath(place) < -4)
                {
                    feet.emplace_back(place.x, land.GetHeight(place), place.y);
                }
            }
        }
        woods[i] = BuildWood(feet, i);
    }
    return woods;
}

PracticeMesh BuildLakeAround(const Land& land, float south)
{
    // It begins inside of the map, and is whole where the map's own water begins to fade.
    constexpr float begin = 39, step = 4.5f;
    const float height = land.GetWaterHeight({0, MapEdge}) + 0.03f;
    const glm::vec2 low(-Horizon, south), high(Horizon, 93);
    // Whole steps only: with south at 6 there are 47 by 19, so the sheet ends at x = 105.5 and z =
    // 91.5, a little short of high.
    const glm::ivec2 cells((high - low) / step);
    MeshBuilder mesh(GetWaterFrameName(WaterTexture, 0), PracticeMesh::Blend::Transparent, PracticeMesh::Cull::None);
    for (int i = 0; i < (cells.x + 1) * (cells.y + 1); ++i)
    {
        glm::vec2 place = low + step * glm::vec2(i % (cells.x + 1), i / (cells.x + 1));
        mesh.Add({{place.x, height, place.y}, glm::vec2(place.x, -place.y) / CellSize, {}});
    }
    mesh.AddSheet(0, uint32_t(cells.y), uint32_t(cells.x));

    PracticeMesh lake = mesh.Get();
    for (size_t i = 0; i < lake.Positions.size(); ++i)
    {
        const glm::vec2 place(lake.Positions[i].x, lake.Positions[i].z);
        // Up to 39 from the middle the share is 0. WaterFade has to stay below 9, or the two
        // limits of smoothstep change order. z keeps its sign, as the lake lies in the north.
        float share = glm::smoothstep(begin, MapEdge - WaterFade, std::max(std::abs(place.x), place.y));
        lake.Colours[i] = GetWaterColour(place, height - land.GetHeight(place), share);
    }
    return lake;
}

PracticeMesh PileCrags(const Land& land, const glm::vec2& low, uint32_t seed)
{
    constexpr float step = 1.4f, size = 46;
    PracticeRandom random(seed);
    MeshBuilder mesh(RockTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::CounterClockwise);
    for (float x = 0; x < size; x += step)
    {
        for (float z = 0; z < size; z += step)
        {
            glm::vec2 place = low + random.Within({x, z}, {x + step, z + step});
            const glm::vec3 normal = land.GetNormal(place);
            const glm::vec2 half = random.Within({1.2f, 1.1f}, {1.9f, 1.7f});
            // From here on low is the height of a small crag, no longer the corner of the area.
            const float above = random.Between(-0.6f, 1.2f), low = random.Between(0.9f, 2.6f);
            // Goes on only where the ground is steeper than about 39 degrees. This has to come
            // before down, which couldn't be normalised on level ground.
            if (normal.y > 0.78f || land.GetPath(place) > -2 || land.GetShore(place) < 1)
            {
                continue;
            }
            // Up to the top of the cliff, so that nothing of the ground is left between it and the next one; a small
            // one lies before it.
            const glm::vec2 down = glm::normalize(glm::vec2(normal.x, normal.z)), before = place + 1.5f * down;
            // With the ground at 3 here and at 5.5 uphill, and above at 0.2, foot is 1.7 and
            // height is 5.5 + 0.2 - 1.7 = 4.
            const float foot = land.GetHeight(place) - 1.3f,
                        height = land.GetHeight(place - 2.2f * down) + above - foot;
            AddCrag(mesh, {place.x, foot, place.y}, {half.x, std::max(height, 2.2f), half.y}, random.Next());
            // The small crag stands 1.5 units downhill, so it needs a test of its own against the
            // path.
            if (random.Next() % 2 == 0 && land.GetPath(before) < -2)
            {
                AddCrag(mesh, {before.x, land.GetHeight(before) - 0.4f, before.y}, {0.6f * half.x, low, 0.6f * half.y},
                        random.Next());
            }
        }
    }
    return mesh.Get();
}
