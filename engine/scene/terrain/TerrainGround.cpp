/*
 * Turns the cells of a map into one grid of points, and tells from it which cells a rectangle
 * touches and where a ray lands. Load sets the measures first, because MakePoints needs them, and
 * then gives the finished points to the collider, which takes its boxes from them.
 */
#include "engine/scene/terrain/TerrainGround.h"

namespace QZ3D
{
void TerrainGround::Load(const TerrainContent& content)
{
    CellsAcross = content.ChunksAcross * ChunkCells;
    CellsAlong = content.ChunksAlong * ChunkCells;
    HalfWidth = float(CellsAcross) * content.CellSize * 0.5f;
    HalfDepth = float(CellsAlong) * content.CellSize * 0.5f;
    CellsPerUnit = 1.0f / content.CellSize;
    MakePoints(content);
    Collider.Load(Points, content.ChunksAcross, content.ChunksAlong);
}

void TerrainGround::MakePoints(const TerrainContent& content)
{
    const uint32_t rowLength = CellsAcross + 1;
    Points.resize(rowLength * (CellsAlong + 1));
    for (uint32_t i = 0; i < Points.size(); ++i)
    {
        Points[i].x = float(i % rowLength) * content.CellSize - HalfWidth;
        Points[i].z = HalfDepth - float(i / rowLength) * content.CellSize;
    }
    // Up to four cells write the same point and the last one stays, so neighbours have to agree on
    // its height.
    for (uint32_t i = 0; i < content.Cells.size(); ++i)
    {
        const auto [row, column] = content.GetPlace(i / CellsPerChunk, i % CellsPerChunk);
        glm::vec3* corner = &Points[row * rowLength + column];
        corner[0].y = content.Cells[i].Corners[0].GroundHeight;
        corner[1].y = content.Cells[i].Corners[1].GroundHeight;
        corner[rowLength].y = content.Cells[i].Corners[2].GroundHeight;
        corner[rowLength + 1].y = content.Cells[i].Corners[3].GroundHeight;
    }
}

// The ends are one past the last cell. With cells of size 1 and a half width of 4, x from -1.5 to
// 0.5 gives 2.5 and 5.5, thus columns 2 to 4. A rectangle beside the map gives an empty range.
TerrainGround::CellRange TerrainGround::FindCells(float minX, float maxX, float minZ, float maxZ) const
{
    // The limits come before the conversion, which is undefined for a negative number.
    auto clamp = [](float cell, uint32_t count) { return uint32_t(std::min(std::max(0.0f, cell), float(count))); };
    return {clamp((HalfDepth - maxZ) * CellsPerUnit, CellsAlong),
            clamp((HalfDepth - minZ) * CellsPerUnit + 1.0f, CellsAlong),
            clamp((minX + HalfWidth) * CellsPerUnit, CellsAcross),
            clamp((maxX + HalfWidth) * CellsPerUnit + 1.0f, CellsAcross)};
}

std::optional<glm::vec3> TerrainGround::Pick(const qzRay& ray, float maxDistance) const
{
    std::optional<float> distance = Collider.Collide(Points, ray, maxDistance);
    return distance ? std::optional(ray.Origin + *distance * ray.Direction) : std::nullopt;
}
}
