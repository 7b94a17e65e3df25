/*
 * Times the game's lookup of ground heights against four plain reads from a flat grid. Both sides
 * build the same hills from HeightAt and answer the same 50,000 places through AskEverywhere, so
 * the ratio tells what the lookup costs beyond touching memory.
 */
#include "benchmarks/Compare.h"
#include "engine/scene/terrain/TerrainGround.h"

#include <cmath>
#include <random>

using namespace QZ3D;

namespace
{
constexpr uint32_t Chunks = 32, Points = Chunks * ChunkCells + 1; // along each side
constexpr float CellSize = 2.0f, HalfWidth = float(Chunks * ChunkCells) * CellSize / 2;

float HeightAt(uint32_t row, uint32_t column)
{
    return 8.0f * std::sin(float(column) * 0.1f) * std::cos(float(row) * 0.13f);
}

// Where objects stand around the player: so many that the processor cannot learn their order.
std::vector<glm::vec2> MakePlaces()
{
    // The fixed seed gives both sides the same places.
    std::mt19937 random(1);
    std::uniform_real_distribution<float> near(-100.0f, 100.0f);
    std::vector<glm::vec2> places(50000);
    for (glm::vec2& place : places)
    {
        place = {near(random), near(random)};
    }
    return places;
}

template <typename GetHeight>
void AskEverywhere(benchmark::State& state, GetHeight getHeight)
{
    const std::vector<glm::vec2> places = MakePlaces();
    for (auto _ : state)
    {
        for (const glm::vec2& place : places)
        {
            benchmark::DoNotOptimize(getHeight(place.x, place.y));
        }
    }
}

void Query(benchmark::State& state)
{
    TerrainContent content{.ChunksAcross = Chunks, .ChunksAlong = Chunks, .CellSize = CellSize};
    content.Cells.resize(content.ChunkCount() * CellsPerChunk);
    for (uint32_t i = 0; i < content.Cells.size(); ++i)
    {
        const auto [row, column] = content.GetPlace(i / CellsPerChunk, i % CellsPerChunk);
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            // Corners 0 and 1 lie on the cell's own row, 2 and 3 on the next, so corner 3 takes
            // row + 1 and column + 1.
            content.Cells[i].Corners[corner].GroundHeight = HeightAt(row + corner / 2, column + corner % 2);
        }
    }
    TerrainGround ground;
    ground.Load(content);
    AskEverywhere(state, [&](float x, float z) { return ground.GetHeight(x, z); });
}

void ReadFourHeights(benchmark::State& state)
{
    std::vector<float> heights(Points * Points);
    for (uint32_t i = 0; i < heights.size(); ++i)
    {
        heights[i] = HeightAt(i / Points, i % Points);
    }
    AskEverywhere(
        state,
        [&](float x, float z)
        {
            // Rows count against z. With 8 cells to a chunk, HalfWidth is 256 and a row has 257
            // points: x = 10, z = 20 gives row 118, column 133. Places stay within 100 of the
            // middle, so rows and columns stay between 78 and 178.
            const float* corner =
                &heights[uint32_t((HalfWidth - z) / CellSize) * Points + uint32_t((x + HalfWidth) / CellSize)];
            return corner[0] + corner[1] + corner[Points] + corner[Points + 1];
        });
}

const bool Registered = Compare("ground", Query, ReadFourHeights);
}
