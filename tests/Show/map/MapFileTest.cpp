/*
 * Turns practice maps into the bytes of a map file and checks what ReadMapFile makes of them.
 * MakeMap gives points and cells values that can be told apart, so the first test can follow one
 * cell of the second chunk all the way. The other tests spoil the same map: cut bytes and
 * excessive sizes must be refused, wrong numbers must be survived, and single bad objects are left
 * out and counted.
 */
#include "practice/formats/MapFile.h"
#include "Show/map/MapFile.h"
#include "tests/Damage.h"

#include <cfloat>
#include <cmath>
#include <gtest/gtest.h>

using namespace QZ3D;

namespace
{
PracticeMap MakeMap()
{
    PracticeMap map(16, 8, 2.0f);
    for (uint32_t i = 0; i < map.Points.size(); ++i)
    {
        // The values grow with the index, so a point that lands in the wrong place is noticed.
        // Point 60 has height 60, ground height 60.5, colour 60, water at -40 and water colour 61.
        map.Points[i] = {float(i), float(i) + 0.5f, i, float(i) - 100, i + 1};
    }
    map.GetCell(3, 9) = {{63, 31, 5, 7}, true};
    map.Points[0].WaterHeight = -FLT_MAX; // there is none
    map.SceneColour = 0xFF112233;
    map.FogEnd = 300;
    map.LayerTextures = {"Grass.dds", "Sand.dds", "", "Path.dds"};
    map.WaterTexture = 7;
    map.WaterFrames = 2;
    map.WaterFrameTime = 50;
    map.Models = {"Tree.msh", "Rock.msh"};
    using Queue = PracticeMap::Queue;
    map.Doodads = {{1, {1, 2, 3}, {4, 5, 6}, {7, 8, 9}, Queue::Solid, 3},
                   {0, {0, 0, 0}, {0, 0, 0}, {1, 1, 1}, Queue::TransparentToo, 0}};
    return map;
}

TEST(MapFileTest, HoldsWhatWasWritten)
{
    const PracticeMap map = MakeMap();
    std::optional<MapFile> file = ReadMapFile(AsBytes(MakeMapFile(map)));
    ASSERT_TRUE(file);
    EXPECT_EQ(file->FogColour, 0xFF112233);
    EXPECT_EQ(file->FogBegin, 40u);
    EXPECT_EQ(file->FogEnd, 300u);
    EXPECT_EQ(file->LayerTextures, map.LayerTextures);
    EXPECT_EQ(file->WaterFrames, (std::vector<std::string>{"007_00.dds", "007_01.dds"}));
    EXPECT_EQ(file->WaterFrameTime, 50u);
    EXPECT_EQ(file->Models, map.Models);

    const TerrainContent& ground = file->Ground;
    EXPECT_EQ(ground.ChunksAcross, 2u);
    EXPECT_EQ(ground.ChunksAlong, 1u);
    EXPECT_EQ(ground.CellSize, 2.0f);
    // The 64 cells of a chunk lie together. Column 9 is column 1 of the second chunk, so the cell
    // is number 64 + 24 + 1 = 89.
    const TerrainCell& cell = ground.Cells[64 + 3 * 8 + 1];
    EXPECT_EQ(cell.TextureSquares, (std::array<uint8_t, 4>{63, 31, 5, 7}));
    EXPECT_TRUE(cell.HasWater);
    EXPECT_FALSE(ground.Cells[0].HasWater);
    // A row of 16 cells has 17 points, which makes the corners 60, 61, 77 and 78.
    const uint32_t points[] = {3 * 17 + 9, 3 * 17 + 10, 4 * 17 + 9, 4 * 17 + 10};
    for (size_t i = 0; i < 4; ++i)
    {
        EXPECT_EQ(cell.Corners[i].Height, float(points[i]));
        EXPECT_EQ(cell.Corners[i].GroundHeight, float(points[i]) + 0.5f);
        EXPECT_EQ(cell.Corners[i].Colour, points[i]);
    }
    // Water has 9 * 9 = 81 points in each chunk, so this one is number 81 + 27 + 1 = 109.
    EXPECT_EQ(ground.WaterPoints[81 + 3 * 9 + 1].Height, float(points[0]) - 100);
    EXPECT_EQ(ground.WaterPoints[81 + 3 * 9 + 1].Colour, points[0] + 1);

    ASSERT_EQ(file->Objects.size(), 2u);
    EXPECT_EQ(file->Objects[0].Model, 1u);
    EXPECT_EQ(file->Objects[0].Position, glm::vec3(1, 2, 3));
    EXPECT_EQ(file->Objects[0].Rotation, glm::vec3(4, 5, 6));
    EXPECT_EQ(file->Objects[0].Scale, glm::vec3(7, 8, 9));
}

TEST(MapFileTest, RefusesWhatIsDamagedOrTooLarge)
{
    const std::string bytes = MakeMapFile(MakeMap());
    // The full length is not tried, as it would be read.
    for (size_t size = 0; size < bytes.size(); size += size < 100 ? 1 : 7)
    {
        EXPECT_FALSE(ReadMapFile(CutShort(bytes, size))) << size;
    }
    // What comes out does not matter here; the reader only has to return.
    ForEachWrongNumber(bytes, [](std::span<const std::byte> damaged) { ReadMapFile(damaged); });

    auto reads = [](const PracticeMap& map) { return ReadMapFile(AsBytes(MakeMapFile(map))).has_value(); };
    // 256 cells are 32 chunks, and a single chunk more is refused.
    EXPECT_TRUE(reads(PracticeMap(256, 256, 1.0f)));
    EXPECT_FALSE(reads(PracticeMap(264, 256, 1.0f)));
    PracticeMap map = MakeMap();
    map.WaterFrames = 46;
    EXPECT_FALSE(reads(map));
    map = MakeMap();
    map.Models.resize(257);
    EXPECT_FALSE(reads(map));
}

TEST(MapFileTest, LeavesOutSingleObjectsThatMakeNoSense)
{
    PracticeMap map = MakeMap();
    const PracticeMap::Doodad sound = map.Doodads[0];
    // Entries 0 and 8 stay as they are, so two of the seven altered ones must be kept as well to
    // make four.
    map.Doodads.assign(9, sound);
    map.Doodads[1].Model = 2;
    map.Doodads[2].Category = 4;
    map.Doodads[3].DrawnIn = PracticeMap::Queue(5);
    map.Doodads[4].Category = -1;
    map.Doodads[5].Position.x = NAN;
    map.Doodads[6].DrawnIn = PracticeMap::Queue(0); // as in files that count from there
    map.Doodads[7].DrawnIn = PracticeMap::Queue(1);
    std::optional<MapFile> file = ReadMapFile(AsBytes(MakeMapFile(map)));
    ASSERT_TRUE(file);
    EXPECT_EQ(file->Objects.size(), 4u);
    EXPECT_EQ(file->ObjectsLeftOut, 5u);
}
}
