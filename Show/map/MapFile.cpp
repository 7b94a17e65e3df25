/*
 * Turns the bytes of a map file into a MapFile, or into nothing when they do not hold together.
 * The head at the start says where the tables lie and how long they are; ReadMapFile checks its
 * counts and then lets one TableReader fetch cells, water points, names and objects. A fault found
 * on the way is marked in that reader and the reading goes on with empty results, until Ok()
 * decides at the end about the whole file.
 */
#include "Show/map/MapFile.h"

#include "engine/math/Geometry.h"
#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/Format.h"
#include "Show/asset/TableReader.h"

using namespace QZ3D;

namespace
{
constexpr size_t MaxModels = 256;
// Checked before the table is read, so a damaged count cannot ask for a huge one.
constexpr uint32_t MaxObjects = 0x10000;
constexpr uint32_t MaxWaterFrames = 45;

// Filled straight from the first bytes of the file, so the order and width of the fields are the
// format itself. Cells, LayerTextures, Models, Objects and WaterPoints are places of tables in the
// file.
struct Head
{
    uint32_t Colour;
    uint16_t FogBegin, FogEnd;
    uint16_t CellsAlong, CellsAcross;
    float CellSize;
    uint32_t Cells;
    uint32_t Unused;
    uint8_t WaterTexture, WaterFrameCount;
    uint16_t WaterFrameTime;
    uint32_t LayerTextures;
    uint32_t ModelBytes, Models; // the names fill the bytes
    uint32_t ObjectCount, Objects;
    uint32_t WaterPoints;
};
static_assert(sizeof(Head) == 52);

struct CornerRecord
{
    float X;
    float Height;
    float Z;
    D3DCOLOR Colour;
    float GroundHeight;
};

// Four corners of 20 bytes make 80, and with the texture squares, the water flag and the 64 bytes
// that nobody reads the record has 152.
struct CellRecord
{
    std::array<CornerRecord, 4> Corners;
    std::array<uint8_t, TerrainLayerCount> TextureSquares;
    uint32_t HasWater;
    std::array<std::byte, 64> Unused;
};
static_assert(sizeof(CellRecord) == 152);

struct ObjectRecord
{
    glm::vec3 Scale, Rotation, Position;
    uint32_t Model;
    uint32_t Queue; // some files count from 0 and some from 2: how a model mixes with its background says more
    int8_t Category;
    std::array<std::byte, 3> Unused;
};
static_assert(sizeof(ObjectRecord) == 48);

std::vector<TerrainCell> ReadCells(TableReader& tables, const Head& head, size_t count)
{
    std::span<const std::byte> table = tables.Find(head.Cells, count, sizeof(CellRecord));
    std::vector<TerrainCell> cells(table.size() / sizeof(CellRecord));
    for (size_t i = 0; i < cells.size(); ++i)
    {
        auto record = EntryOf<CellRecord>(table, i);
        for (size_t corner = 0; corner < record.Corners.size(); ++corner)
        {
            // X and Z are dropped: a corner keeps only its heights and its colour.
            const CornerRecord& from = record.Corners[corner];
            cells[i].Corners[corner] = {from.Height, from.Colour, from.GroundHeight};
        }
        cells[i].TextureSquares = record.TextureSquares;
        cells[i].HasWater = record.HasWater != 0;
    }
    return cells;
}

TerrainContent ReadGround(TableReader& tables, const Head& head)
{
    TerrainContent ground;
    ground.ChunksAcross = head.CellsAcross / ChunkCells;
    ground.ChunksAlong = head.CellsAlong / ChunkCells;
    ground.CellSize = head.CellSize;
    // The ground consists of whole chunks. A side that does not divide evenly would lose its rest
    // in the divisions above, and the number of chunks is bounded before it sizes the tables
    // below.
    if (head.CellsAcross % ChunkCells != 0 || head.CellsAlong % ChunkCells != 0 ||
        ground.ChunkCount() > MaxTerrainChunks)
    {
        tables.Fail();
        return {};
    }
    ground.Cells = ReadCells(tables, head, size_t(ground.ChunkCount()) * CellsPerChunk);
    ground.WaterPoints =
        tables.Read<TerrainWaterPoint>(head.WaterPoints, size_t(ground.ChunkCount()) * WaterPointsPerChunk);
    for (TerrainWaterPoint& point : ground.WaterPoints)
    {
        point.Height = IsInReach(point.Height) ? point.Height : 0.0f; // without water, anything may stand there
    }
    return ground;
}

std::vector<std::string> NameWaterFrames(const Head& head)
{
    std::vector<std::string> names;
    for (uint32_t frame = 0; frame < head.WaterFrameCount; ++frame)
    {
        names.push_back(Format("%03u_%02u.dds", head.WaterTexture, frame));
    }
    return names;
}

std::vector<std::string> ReadModelNames(TableReader& tables, const Head& head)
{
    std::span<const std::byte> names = tables.Find(head.Models, head.ModelBytes, 1);
    // Each name ends with a zero byte, so the zeros count the names: the five bytes of "a", 0,
    // "bc", 0 hold two. The last byte must be a zero, or the last name would run on into whatever
    // follows the table.
    auto count = size_t(std::ranges::count(names, std::byte()));
    if (count > MaxModels || (!names.empty() && names.back() != std::byte()))
    {
        tables.Fail();
        return {};
    }
    return tables.ReadNames(head.Models, count);
}

std::vector<MapObject> ReadObjects(TableReader& tables, const Head& head, size_t modelCount)
{
    constexpr uint32_t lastQueue = 4;
    constexpr int8_t lastCategory = 3;
    std::vector<MapObject> objects;
    for (const ObjectRecord& record : tables.Read<ObjectRecord>(head.Objects, head.ObjectCount))
    {
        // The test of the model number lets ReadModels and SceneObjectSet index their lists
        // without a check of their own. Queue and category are tested, too, but not kept.
        bool isSound = IsInReach(record.Scale) && IsInReach(record.Rotation) && IsInReach(record.Position) &&
                       record.Model < modelCount && record.Queue <= lastQueue && record.Category >= 0 &&
                       record.Category <= lastCategory;
        if (isSound)
        {
            objects.push_back({record.Scale, record.Rotation, record.Position, record.Model});
        }
    }
    return objects;
}
}

std::optional<MapFile> ReadMapFile(std::span<const std::byte> bytes)
{
    ByteReader reader(bytes);
    Head head{};
    reader.ReadInto(std::span(&head, 1));
    if (!reader.Ok() || head.WaterFrameCount > MaxWaterFrames || head.ObjectCount > MaxObjects)
    {
        return {};
    }
    TableReader tables(bytes);
    MapFile file{.FogColour = head.Colour,
                 .FogBegin = head.FogBegin,
                 .FogEnd = head.FogEnd,
                 .Ground = ReadGround(tables, head),
                 .LayerTextures = {},
                 .WaterFrames = NameWaterFrames(head),
                 .WaterFrameTime = head.WaterFrameTime,
                 .Models = ReadModelNames(tables, head),
                 .Objects = {},
                 .ObjectsLeftOut = 0};
    std::ranges::move(tables.ReadNames(head.LayerTextures, TerrainLayerCount), file.LayerTextures.begin());
    // Only now, as each object is checked against the number of model names. What the head counts
    // and the list lacks was left out: 500 in the head and 497 kept make 3.
    file.Objects = ReadObjects(tables, head, file.Models.size());
    file.ObjectsLeftOut = head.ObjectCount - uint32_t(file.Objects.size());
    return tables.Ok() && file.Ground.IsSound() ? std::optional(std::move(file)) : std::nullopt;
}
