#pragma once

#include "engine/collide/CollisionModel.h"

#include <vector>

namespace QZ3D
{
// Rays against the ground. It is cut into the chunks of the map: the tree of a chunk is built when the first ray comes
// near it, so that a map appears at once.
class TerrainCollider
{
public:
    // The grid of a map: see TerrainGround. It stays with its owner, who hands it over again for each ray.
    void Load(std::span<const glm::vec3> points, uint32_t chunksAcross, uint32_t chunksAlong);

    // How many lengths of its direction the ray goes until it meets the upper side of the ground; nothing when that is
    // not less than the maximum.
    std::optional<float> Collide(std::span<const glm::vec3> points, const qzRay& ray, float maxDistance);

private:
    struct Patch
    {
        uint32_t FirstPoint;
        qzBoundingBox Box;
        CollisionModel Model; // empty until it is needed
    };

    std::vector<Patch> Patches;
    std::vector<glm::uvec3> Triangles; // of any patch, from its first point
    uint32_t PointCount = 0;           // that a patch reaches over
};
}
