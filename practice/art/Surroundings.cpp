#include "practice/art/Surroundings.h"

#include "practice/art/Ground.h"
#include "practice/art/MeshBuilder.h"
#include "practice/art/Noise.h"
#include "practice/art/Rocks.h"
#include "practice/art/Water.h"
#include "practice/formats/MapFile.h"
#include "practice/land/Random.h"

namespace
{
constexpr float MapEdge = 48, Horizon = 106, CellSize = 1.5f;
}

PracticeMesh BuildHillsAround(const Land& land)
{
    // Squares around the map. The first one has the points of its edge, and where islands lie they are dense.
    constexpr std::array squares = {MapEdge, 50.0f, 54.0f, 59.0f, 63.0f, 68.0f,
                                    73.0f,   78.0f, 83.0f, 88.0f, 93.0f, Horizon};
    constexpr int side = int(2 * MapEdge / CellSize), around = 4 * side;
    constexpr glm::vec3 grass(0.56f, 0.69f, 0.33f), sand(1.0f, 0.92f, 0.72f), depth(0.30f, 0.46f, 0.50f);
    MeshBuilder mesh(RockTexture, PracticeMesh::Blend::Opaque, PracticeMesh::Cull::None);
    for (float square : squares)
    {
        for (int i = 0; i <= around; ++i)
        {
            constexpr glm::vec2 forward[] = {{1, 0}, {0, -1}, {-1, 0}, {0, 1}},
                                start[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
            int edge = i / side % 4;
            glm::vec2 position = (start[edge] + forward[edge] * (float(i % side) / side * 2 - 1)) * square;
            glm::vec3 light = MorningLight::Get(land.GetNormal(position), 1, 1);
            light *= 1 + 0.2f * LayeredNoise(position * 0.13f, Endless, 3, 51);
            float shore = land.GetShore(position);
            glm::vec3 colour = glm::mix(glm::mix(depth, sand, glm::smoothstep(-2.5f, 0.5f, shore)), grass,
                                        glm::smoothstep(1.0f, 3.5f, shore));
            mesh.Add({{position.x, land.GetHeight(position), position.y}, position * 0.17f, colour * light});
        }
    }
    mesh.AddSheet(0, uint32_t(squares.size() - 1), around);
    return mesh.Get();
}

PracticeMesh BuildLakeAround(const Land& land, float south)
{
    // It begins inside of the map, and is whole where the map's own water begins to fade.
    constexpr float begin = 39, step = 4.5f;
    const float height = land.GetWaterHeight({0, MapEdge}) + 0.03f;
    const glm::vec2 low(-Horizon, south), high(Horizon, 93);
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
            glm::vec3 half(random.Between(1.2f, 1.9f), random.Between(2.2f, 3.6f), random.Between(1.1f, 1.7f));
            if (land.GetNormal(place).y < 0.78f && land.GetPath(place) < -2 && land.GetShore(place) > 1)
            {
                AddCrag(mesh, {place.x, land.GetHeight(place) - 1.3f, place.y}, half, random.Next());
            }
        }
    }
    return mesh.Get();
}
