#pragma once

#include "engine/scene/terrain/TerrainContent.h"

#include <cmath>
#include <glm/vec3.hpp>

// A smooth hilly ground with a cell size of 2 and one pond.
inline float GetHillHeight(float x, float z)
{
    return 2.0f + 1.5f * std::sin(x * 0.35f) * std::cos(z * 0.3f) + x * 0.1f;
}

inline QZ3D::TerrainContent MakeHills(uint32_t chunksAcross, uint32_t chunksAlong)
{
    using namespace QZ3D;
    TerrainContent hills{.ChunksAcross = chunksAcross, .ChunksAlong = chunksAlong, .CellSize = 2.0f};
    hills.Cells.resize(hills.ChunkCount() * CellsPerChunk);
    hills.WaterPoints.resize(hills.ChunkCount() * WaterPointsPerChunk);
    for (uint32_t i = 0; i < hills.Cells.size(); ++i)
    {
        uint32_t chunk = i / CellsPerChunk, cell = i % CellsPerChunk;
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            uint32_t column = chunk % chunksAcross * ChunkCells + cell % ChunkCells + corner % 2;
            uint32_t row = chunk / chunksAcross * ChunkCells + cell / ChunkCells + corner / 2;
            float height = GetHillHeight(float(column) * 2.0f - float(chunksAcross * ChunkCells),
                                         float(chunksAlong * ChunkCells) - float(row) * 2.0f);
            hills.Cells[i].Corners[corner] = {.Height = height, .GroundHeight = height};
        }
    }
    return hills;
}
