#pragma once

#include "engine/scene/terrain/TerrainCollider.h"
#include "engine/scene/terrain/TerrainContent.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace QZ3D
{
// Where things stand on a map: a grid of points, around the middle of the world, whose rows run along x and begin at
// +z. Heights and rays see the same two triangles in each of its cells. Without a map it is empty.
class TerrainGround
{
public:
    // The content must be sound.
    void Load(const TerrainContent& content);
    void Clear() { *this = {}; }

    // 0 beside the ground.
    float GetHeight(float x, float z) const;
    // Where the ray first meets the upper side of the ground, within so many lengths of its direction.
    std::optional<glm::vec3> Pick(const qzRay& ray, float maxDistance) const;

    struct CellRange
    {
        uint32_t FirstRow, EndRow, FirstColumn, EndColumn;
    };
    // All that the rectangle touches.
    CellRange FindCells(float minX, float maxX, float minZ, float maxZ) const;
    // Of a corner of the cells: there is one more than there are cells.
    const glm::vec3& GetPoint(uint32_t row, uint32_t column) const { return Points[row * (CellsAcross + 1) + column]; }

private:
    void MakePoints(const TerrainContent& content);

    uint32_t CellsAcross = 0, CellsAlong = 0;
    float HalfWidth = -1.0f, HalfDepth = -1.0f; // in units; less than nothing: no place is on the map
    float CellsPerUnit = 0.0f;
    std::vector<glm::vec3> Points;
    mutable TerrainCollider Collider;
};

// The game asks for every object in every step.
inline float TerrainGround::GetHeight(float x, float z) const
{
    if (!(std::fabs(x) <= HalfWidth && std::fabs(z) <= HalfDepth))
    {
        return 0.0f;
    }
    float across = (x + HalfWidth) * CellsPerUnit, along = (HalfDepth - z) * CellsPerUnit;
    const uint32_t column = std::min(uint32_t(across), CellsAcross - 1),
                   row = std::min(uint32_t(along), CellsAlong - 1);
    across -= float(column);
    along -= float(row);
    const glm::vec3 *top = &GetPoint(row, column), *bottom = top + CellsAcross + 1;
    // Beyond the diagonal lies the other triangle. Nobody can foretell which of them it is, so there is no branch.
    const float toDiagonal = 1.0f - across - along, size = std::fabs(toDiagonal);
    const float before = (size + toDiagonal) * 0.5f, beyond = (size - toDiagonal) * 0.5f; // one of them is 0
    return before * top[0].y + beyond * bottom[1].y + (across - beyond) * top[1].y + (along - beyond) * bottom[0].y;
}
}
