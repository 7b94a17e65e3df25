#pragma once

#include "engine/collide/CollisionModel.h"
#include "engine/scene/terrain/TerrainContent.h"

#include <algorithm>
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
    float GetWidth() const { return float(CellsAcross) * CellSize; }
    float GetDepth() const { return float(CellsAlong) * CellSize; }
    void MakePoints(const TerrainContent& content);
    void MakeTriangles();

    uint32_t CellsAcross = 0, CellsAlong = 0;
    float CellSize = 0.0f;
    std::vector<glm::vec3> Points;
    std::vector<glm::uvec3> Triangles;
    CollisionModel Model;
};

// The game asks for every object in every step.
inline float TerrainGround::GetHeight(float x, float z) const
{
    float fromLeft = x + GetWidth() * 0.5f, fromTop = GetDepth() * 0.5f - z;
    if (Points.empty() || !(fromLeft >= 0.0f && fromTop >= 0.0f && fromLeft <= GetWidth() && fromTop <= GetDepth()))
    {
        return 0.0f;
    }
    float across = fromLeft / CellSize, along = fromTop / CellSize;
    uint32_t column = std::min(uint32_t(across), CellsAcross - 1), row = std::min(uint32_t(along), CellsAlong - 1);
    across -= float(column);
    along -= float(row);
    const glm::vec3 *top = &GetPoint(row, column), *bottom = &GetPoint(row + 1, column);
    if (across + along <= 1.0f)
    {
        return top[0].y + across * (top[1].y - top[0].y) + along * (bottom[0].y - top[0].y);
    }
    return bottom[1].y + (1.0f - across) * (bottom[0].y - bottom[1].y) + (1.0f - along) * (top[1].y - bottom[1].y);
}
}
