#pragma once

#include <array>
#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <vector>

// What a scene map file (.map) holds. The map is centred on the origin; rows run from +z to -z, columns from -x to +x.
struct PracticeMap
{
    static constexpr uint32_t ChunkCells = 8; // a chunk is a square of that many cells

    // A point of the ground where up to four cells meet.
    struct Point
    {
        float Height = 0;     // as it is drawn
        float WalkHeight = 0; // as figures stand on it
        uint32_t Colour = 0xFFFFFFFF;
        float WaterHeight = 0;
        uint32_t WaterColour = 0xFFFFFFFF;
    };
    struct Cell
    {
        std::array<uint8_t, 4> Textures{}; // the square that each layer shows of its atlas
        bool Water = false;
    };
    enum class Queue : uint32_t
    {
        Solid = 2,
        Transparent = 3,
        TransparentToo = 4
    };
    struct Doodad
    {
        uint32_t Model = 0; // in Models
        glm::vec3 Position{0.0f};
        glm::vec3 Rotation{0.0f}; // radians about x, y and z
        glm::vec3 Scale{1.0f};
        Queue DrawnIn = Queue::Solid;
        int8_t Category = 0; // 0 to 3
    };

    // Both numbers are multiples of ChunkCells.
    PracticeMap(uint16_t columns, uint16_t rows, float cellSize)
        : Columns(columns), Rows(rows), CellSize(cellSize), Points(size_t(columns + 1) * (rows + 1)),
          Cells(size_t(columns) * rows)
    {
    }

    Point& GetPoint(uint32_t row, uint32_t column) { return Points[size_t(row) * (Columns + 1) + column]; }
    const Point& GetPoint(uint32_t row, uint32_t column) const { return Points[size_t(row) * (Columns + 1) + column]; }
    Cell& GetCell(uint32_t row, uint32_t column) { return Cells[size_t(row) * Columns + column]; }
    const Cell& GetCell(uint32_t row, uint32_t column) const { return Cells[size_t(row) * Columns + column]; }

    float GetX(uint32_t column) const { return (float(column) - Columns * 0.5f) * CellSize; }
    float GetZ(uint32_t row) const { return (Rows * 0.5f - float(row)) * CellSize; }

    uint16_t Columns;
    uint16_t Rows;
    float CellSize;
    std::vector<Point> Points;
    std::vector<Cell> Cells;

    uint32_t SceneColour = 0xFFFFFFFF; // 0xAARRGGBB; the fog has it, too
    uint16_t FogStart = 40;
    uint16_t FogEnd = 80; // below 1000
    std::array<std::string, 4> LayerTextures;

    uint8_t WaterTexture = 0; // the frames are named by it, as in "001_00.dds"
    uint8_t WaterFrames = 0;
    uint16_t WaterFrameTime = 0; // milliseconds

    std::vector<std::string> Models; // file names inside the mesh folder
    std::vector<Doodad> Doodads;
};

// The bytes of the file.
std::string MakeMapFile(const PracticeMap& map);

// The name of a water frame's file: "001_00.dds".
std::string GetWaterFrameName(uint8_t waterTexture, uint32_t frame);
