/*
 * Checks the content of a terrain and the vertices, indices and chunks that are written from it.
 * One part breaks sound content in one way at a time and asks IsSound; the other runs the writers
 * for ground and water into plain vectors and reads the result back as a draw call would.
 */
#include "engine/scene/terrain/TerrainSurface.h"
#include "tests/engine/scene/terrain/Hills.h"

#include <functional>
#include <glm/vector_relational.hpp>
#include <gtest/gtest.h>

using namespace QZ3D;

TEST(TerrainContent, SaysWhatIsBroken)
{
    // Some cases get past simpler checks. With two chunks along, 0x80000002 across gives a product
    // that wraps to 4 in 32 bits, just the number of chunks there are cells for. 33 by 32 chunks
    // come with arrays of the right size, so their number alone is at fault. 1e-40f is neither
    // zero nor NaN, yet far too small to divide by.
    const struct
    {
        const char* Name;
        std::function<void(TerrainContent&)> Change;
        bool Sound;
    } cases[] = {
        {"nothing", [](TerrainContent&) {}, true},
        {"no chunks", [](TerrainContent& c) { c.ChunksAcross = 0; }, false},
        {"more cells than chunks", [](TerrainContent& c) { c.ChunksAlong = 1; }, false},
        {"as many again after the largest number", [](TerrainContent& c) { c.ChunksAcross = 0x80000002; }, false},
        {"too many chunks", [](TerrainContent& c) { c = MakeHills(33, 32); }, false},
        {"flat cells", [](TerrainContent& c) { c.CellSize = 0; }, false},
        {"cells of no size", [](TerrainContent& c) { c.CellSize = NAN; }, false},
        {"cells that nothing fits into", [](TerrainContent& c) { c.CellSize = 1e-40f; }, false},
        {"a cell is missing", [](TerrainContent& c) { c.Cells.pop_back(); }, false},
        {"a point of water is missing", [](TerrainContent& c) { c.WaterPoints.pop_back(); }, false},
        {"no height", [](TerrainContent& c) { c.Cells.back().Corners[3].Height = NAN; }, false},
        {"endless ground", [](TerrainContent& c) { c.Cells[0].Corners[0].GroundHeight = INFINITY; }, false},
        {"water without height", [](TerrainContent& c) { c.WaterPoints.back().Height = NAN; }, false},
    };
    for (const auto& [name, change, sound] : cases)
    {
        // Made anew for each case, so that one change does not reach the next.
        TerrainContent content = MakeHills(2, 2);
        change(content);
        EXPECT_EQ(content.IsSound(), sound) << name;
    }
}

namespace
{
// What a writer fills, kept together so that a test can follow the indices of a chunk to its
// vertices.
template <typename Vertex>
struct Surface
{
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices;
    std::vector<TerrainChunk> Chunks;
};

// Runs either writer; the type of vertex follows from the function given. Both get buffers of the
// size for a full ground, which is also enough for water, and the ground is loaded from the same
// content because the writers take both.
template <typename Vertex>
Surface<Vertex> Write(std::vector<TerrainChunk> (&write)(const TerrainContent&, const TerrainGround&, Vertex*,
                                                         uint16_t*),
                      const TerrainContent& content)
{
    Surface<Vertex> surface;
    surface.Vertices.resize(content.ChunkCount() * GroundVerticesPerChunk);
    surface.Indices.resize(content.ChunkCount() * IndicesPerChunk);
    TerrainGround ground;
    ground.Load(content);
    surface.Chunks = write(content, ground, surface.Vertices.data(), surface.Indices.data());
    return surface;
}
}

TEST(TerrainSurface, LayersShowTheSquaresOfTheirTextures)
{
    // Numbers run through blocks of four by four squares, row by row inside a block. In layer 0,
    // 31 is the last square of the second block: row 3, column 3 + 4 = 7. Layer 0 has four blocks
    // and the others have two, so 64 and 32 are the first numbers past the end, and these show the
    // first square.
    constexpr struct
    {
        uint32_t Layer;
        uint8_t Number;
        uint32_t Row, Column;
    } cases[] = {{0, 0, 0, 0},  {0, 5, 1, 1},  {0, 16, 0, 4}, {0, 31, 3, 7}, {0, 32, 4, 0}, {0, 63, 7, 7},
                 {0, 64, 0, 0}, {1, 15, 3, 3}, {2, 16, 0, 4}, {3, 31, 3, 7}, {1, 32, 0, 0}, {3, 255, 0, 0}};
    for (const auto& [layer, number, row, column] : cases)
    {
        TerrainContent content = MakeHills(1, 1);
        content.Cells[0].TextureSquares[layer] = number;
        const Surface<TerrainVertex> surface = Write(WriteGroundSurface, content);
        // The first four vertices are the corners of cell 0: 0 is at the top left and 3 at the
        // bottom right.
        glm::vec2 topLeft = surface.Vertices[0].Coordinates[layer],
                  bottomRight = surface.Vertices[3].Coordinates[layer];
        // Scaling by the number of squares makes one square one unit, so the corners should lie at
        // place and at place + 1. The tolerance leaves room for a slight inset from the
        // neighbouring squares.
        const glm::vec2 squares(8, layer == 0 ? 8 : 4), place(column, row);
        EXPECT_TRUE(glm::all(glm::lessThan(glm::abs(topLeft * squares - place), glm::vec2(0.02f)))) << int(number);
        EXPECT_TRUE(glm::all(glm::lessThan(glm::abs(bottomRight * squares - place - 1.0f), glm::vec2(0.02f))))
            << int(number);
    }
}

// Every third cell has water, and one chunk has none.
TEST(TerrainSurface, ChunksHoldWhatTheyDraw)
{
    TerrainContent content = MakeHills(3, 2);
    for (uint32_t i = 0; i < content.Cells.size(); ++i)
    {
        // Of the 384 cells 128 have a number divisible by 3, and 21 of those are in chunk 1, which
        // leaves 107 with water.
        content.Cells[i].HasWater = i % 3 == 0 && i / CellsPerChunk != 1;
    }
    for (uint32_t i = 0; i < content.WaterPoints.size(); ++i)
    {
        content.WaterPoints[i].Height = float(i % 7);
    }
    // Goes through the indices of each chunk: they count from its BaseVertexIndex, must stay below
    // its VertexCount and must lead to positions inside its box.
    auto check = [](const auto& surface, size_t chunks, size_t triangles)
    {
        EXPECT_EQ(surface.Chunks.size(), chunks);
        size_t found = 0;
        for (const auto& [range, box] : surface.Chunks)
        {
            found += range.PrimitiveCount;
            for (uint32_t i = 0; i < 3 * range.PrimitiveCount; ++i)
            {
                uint32_t index = surface.Indices.at(range.StartIndex + i);
                ASSERT_LT(index, range.VertexCount);
                const glm::vec3& position = surface.Vertices.at(uint32_t(range.BaseVertexIndex) + index).Position;
                ASSERT_TRUE(glm::all(glm::lessThanEqual(box.Min, position)));
                ASSERT_TRUE(glm::all(glm::greaterThanEqual(box.Max, position)));
            }
        }
        EXPECT_EQ(found, triangles);
    };
    // Ground has two triangles for each of the 64 cells of a chunk. The chunk without water is
    // left out of the list, so five remain.
    check(Write(WriteGroundSurface, content), 6, 6 * 128);
    check(Write(WriteWaterSurface, content), 5, 2 * 107);
}
