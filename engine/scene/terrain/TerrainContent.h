#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <array>
#include <cstdint>
#include <vector>

namespace QZ3D
{
constexpr uint32_t ChunkCells = 8; // along each side of a chunk
constexpr uint32_t CellsPerChunk = ChunkCells * ChunkCells;
constexpr uint32_t WaterPointsPerChunk = (ChunkCells + 1) * (ChunkCells + 1);
constexpr uint32_t MaxTerrainChunks = 1024;
constexpr uint32_t TerrainLayerCount = 4;

struct TerrainCorner
{
    float Height = 0.0f; // as it is drawn
    D3DCOLOR Colour = 0xFFFFFFFF;
    float GroundHeight = 0.0f; // where things stand
};

struct TerrainCell
{
    // At -x +z, +x +z, -x -z, +x -z. Neighbours give the same heights to a corner that they share.
    std::array<TerrainCorner, 4> Corners;
    // Which square of its texture each layer shows: 64 of the first, 32 of the others. Any other number counts as 0.
    std::array<uint8_t, TerrainLayerCount> TextureSquares{};
    bool HasWater = false;
};

struct TerrainWaterPoint
{
    D3DCOLOR Colour = 0xFFFFFFFF; // its alpha is that of the water
    float Height = 0.0f;
};

struct TerrainPlace
{
    uint32_t Row, Column;
};

// The ground of a map, around the middle of the world. Chunks, the cells of a chunk and its points of water all stand
// in rows: the first row lies at +z, and each begins at -x.
struct TerrainContent
{
    uint32_t ChunksAcross = 0, ChunksAlong = 0; // along x and z
    float CellSize = 0.0f;
    std::vector<TerrainCell> Cells{};             // 64 for each chunk
    std::vector<TerrainWaterPoint> WaterPoints{}; // 81 for each chunk

    uint32_t ChunkCount() const { return ChunksAcross * ChunksAlong; }
    // In the grid of all cells.
    TerrainPlace GetPlace(uint32_t chunk, uint32_t cell) const
    {
        return {chunk / ChunksAcross * ChunkCells + cell / ChunkCells,
                chunk % ChunksAcross * ChunkCells + cell % ChunkCells};
    }
    // Has chunks, but not too many, all that belongs to them, and neither heights nor cells that are out of all
    // measure.
    bool IsSound() const;
};
}
