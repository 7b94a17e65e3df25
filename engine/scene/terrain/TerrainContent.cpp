/*
 * Checks a map before others index into it: its size, the lengths of its lists and the range of
 * its numbers.
 */
#include "engine/scene/terrain/TerrainContent.h"

#include "engine/math/Geometry.h"

#include <algorithm>

namespace QZ3D
{
bool TerrainContent::IsSound() const
{
    // Dividing keeps the product from wrapping round: with 3 chunks along, at most 341 may lie
    // across. ChunksAlong is tested first, so the divisor is not zero.
    bool isSize = ChunksAcross >= 1 && ChunksAlong >= 1 && ChunksAcross <= MaxTerrainChunks / ChunksAlong &&
                  CellSize > 0.0f && IsInReach(CellSize) && IsInReach(1.0f / CellSize);
    return isSize && Cells.size() == ChunkCount() * CellsPerChunk &&
           WaterPoints.size() == ChunkCount() * WaterPointsPerChunk &&
           std::ranges::all_of(WaterPoints, [](const TerrainWaterPoint& point) { return IsInReach(point.Height); }) &&
           std::ranges::all_of(Cells,
                               [](const TerrainCell& cell)
                               {
                                   return std::ranges::all_of(
                                       cell.Corners, [](const TerrainCorner& corner)
                                       { return IsInReach(corner.Height) && IsInReach(corner.GroundHeight); });
                               });
}
}
