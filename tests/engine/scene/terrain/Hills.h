/*
 * Makes terrain whose heights follow a formula, so that tests can compare what the engine says
 * about the ground with GetHillHeight at the same place. The map is centred on the origin: columns
 * run towards larger x and rows towards smaller z.
 */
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
        // Cells are stored chunk after chunk, so the running number is first turned into a row and
        // column of the whole map.
        const auto [row, column] = hills.GetPlace(i / CellsPerChunk, i % CellsPerChunk);
        for (uint32_t corner = 0; corner < 4; ++corner)
        {
            // Bit 0 of the corner steps one column on, bit 1 one row. With one chunk of 8 by 8
            // cells, column 0 is x = -8 and row 0 is z = 8. Neighbours compute a shared corner
            // from the same place, so no gaps open between them.
            float height = GetHillHeight(float(column + corner % 2) * 2.0f - float(chunksAcross * ChunkCells),
                                         float(chunksAlong * ChunkCells) - float(row + corner / 2) * 2.0f);
            hills.Cells[i].Corners[corner] = {.Height = height, .GroundHeight = height};
        }
    }
    return hills;
}
