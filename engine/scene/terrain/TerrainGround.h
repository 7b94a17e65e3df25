#pragma once

#include "engine/collide/CollisionModel.h"
#include "engine/math/Geometry.h"
#include "engine/scene/terrain/TerrainContent.h"

#include <optional>
#include <vector>

namespace QZ3D
{
// Where things stand on a map: the same triangles for heights and for rays. Without a map it is empty.
class TerrainGround
{
public:
    // False, and nothing changes, when a height is no finite number.
    bool Load(const TerrainContent& content);
    void Clear();

    // 0 beside the map.
    float GetHeight(float x, float z) const;
    std::optional<glm::vec3> Pick(const qzRay& ray, float maxDistance) const;
};
}
