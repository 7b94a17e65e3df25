/*
 * Writes a scene map as a head of fixed size and tables behind it, whose places the head names.
 * The ground cells and the water points are stored chunk by chunk rather than in rows across the
 * map, and ForEachChunk gives both the same order. Textures, models and doodads are plain lists
 * between them.
 */
#include "practice/formats/MapFile.h"

#include "Lib_Base/Inc/Format.h"
#include "practice/formats/FileWriter.h"

namespace
{
constexpr size_t HeadSize = 52;
constexpr size_t CellTailSize = 64;

// Calls back with the row and column of each chunk's first cell, in the order of the file.
template <typename Call>
void ForEachChunk(const PracticeMap& map, Call call)
{
    // Rows and columns have to be multiples of ChunkCells, as the callbacks visit whole chunks and
    // would otherwise read beyond the map.
    for (uint32_t row = 0; row < map.Rows; row += PracticeMap::ChunkCells)
    {
        for (uint32_t column = 0; column < map.Columns; column += PracticeMap::ChunkCells)
        {
            call(row, column);
        }
    }
}

void WriteCorner(PracticeFileWriter& file, const PracticeMap& map, uint32_t row, uint32_t column)
{
    const PracticeMap::Point& point = map.GetPoint(row, column);
    file.Write(map.GetX(column));
    file.Write(point.Height);
    file.Write(map.GetZ(row));
    file.Write(point.Colour);
    file.Write(point.WalkHeight);
}

// A cell brings its own four corners, so a point inside the map is written four times, once for
// each cell around it. The corners at row + 1 and column + 1 exist even for the last cell, since
// there is one more point than cells each way.
void WriteCell(PracticeFileWriter& file, const PracticeMap& map, uint32_t row, uint32_t column)
{
    WriteCorner(file, map, row, column);
    WriteCorner(file, map, row, column + 1);
    WriteCorner(file, map, row + 1, column);
    WriteCorner(file, map, row + 1, column + 1);
    const PracticeMap::Cell& cell = map.GetCell(row, column);
    file.WriteBytes(std::as_bytes(std::span(cell.Textures)));
    file.Write(uint32_t(cell.Water));
    file.WriteZeros(CellTailSize);
}

void WriteCells(PracticeFileWriter& file, const PracticeMap& map)
{
    file.BeginTable(16);
    ForEachChunk(map,
                 [&](uint32_t top, uint32_t left)
                 {
                     for (uint32_t i = 0; i < PracticeMap::ChunkCells * PracticeMap::ChunkCells; ++i)
                     {
                         // Row by row within the chunk: i = 11 is the cell one row down and three
                         // columns to the right.
                         WriteCell(file, map, top + i / PracticeMap::ChunkCells, left + i % PracticeMap::ChunkCells);
                     }
                 });
}

void WriteWater(PracticeFileWriter& file, const PracticeMap& map)
{
    // Eight cells have nine points along a side, so a chunk stores 81. Neighbouring chunks both
    // store the points of their common border.
    constexpr uint32_t points = PracticeMap::ChunkCells + 1;
    file.BeginTable(48);
    ForEachChunk(map,
                 [&](uint32_t top, uint32_t left)
                 {
                     for (uint32_t i = 0; i < points * points; ++i)
                     {
                         const PracticeMap::Point& point = map.GetPoint(top + i / points, left + i % points);
                         file.Write(point.WaterColour);
                         file.Write(point.WaterHeight);
                     }
                 });
}

void WriteDoodads(PracticeFileWriter& file, const std::vector<PracticeMap::Doodad>& doodads)
{
    file.Overwrite(40, uint32_t(doodads.size()));
    file.BeginTable(44);
    for (const PracticeMap::Doodad& doodad : doodads)
    {
        // The file has the scale first and the position last, unlike the struct.
        for (const glm::vec3& vector : {doodad.Scale, doodad.Rotation, doodad.Position})
        {
            file.WriteBytes(std::as_bytes(std::span(&vector, 1)));
        }
        file.Write(doodad.Model);
        file.Write(doodad.DrawnIn);
        file.Write(doodad.Category);
        // Fills up the single byte of the category, so that a doodad takes 48 bytes.
        file.WriteZeros(3);
    }
}

void WriteModelNames(PracticeFileWriter& file, const std::vector<std::string>& models)
{
    file.BeginTable(36);
    // Measured after the table was aligned, so that the length at 32 counts the names alone.
    size_t start = file.GetSize();
    file.WriteNames(models);
    file.Overwrite(32, uint32_t(file.GetSize() - start));
}
}

std::string MakeMapFile(const PracticeMap& map)
{
    PracticeFileWriter file(HeadSize);
    // The type of each member decides how many bytes are written: the fog takes two each at 4 and
    // 6, the cell size four at 12.
    file.Overwrite(0, map.SceneColour);
    file.Overwrite(4, map.FogStart);
    file.Overwrite(6, map.FogEnd);
    file.Overwrite(8, map.Rows);
    file.Overwrite(10, map.Columns);
    file.Overwrite(12, map.CellSize);
    file.Overwrite(24, map.WaterTexture);
    file.Overwrite(25, map.WaterFrames);
    file.Overwrite(26, map.WaterFrameTime);
    WriteCells(file, map);
    file.BeginTable(28);
    file.WriteNames(map.LayerTextures);
    WriteModelNames(file, map.Models);
    WriteDoodads(file, map.Doodads);
    WriteWater(file, map);
    return file.Finish();
}

std::string GetWaterFrameName(uint8_t waterTexture, uint32_t frame)
{
    // The numbers are filled up with zeros: texture 12 and frame 5 give "012_05.dds".
    return Format("%03d_%02d.dds", waterTexture, frame);
}
