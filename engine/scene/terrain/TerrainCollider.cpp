/*
 * Finds where a ray first meets the ground, with one box and one tree for each chunk. Load cuts
 * the grid of points into patches, and Collide sorts those whose boxes the ray enters and tests
 * them from near to far. The points are not kept here, so Collide needs the same grid that Load
 * got.
 */
#include "engine/scene/terrain/TerrainCollider.h"

#include "engine/collide/MeshRayCollider.h"
#include "engine/scene/terrain/TerrainContent.h"

#include <algorithm>
#include <cmath>

namespace QZ3D
{
namespace
{
// Where the ray enters the box, unless that is beyond the limit.
std::optional<float> GetEntry(const qzBoundingBox& box, const qzRay& ray, float limit)
{
    float entry = 0.0f, exit = limit;
    for (int axis = 0; axis < 3; ++axis)
    {
        // When the ray does not move along this axis, this divides by zero. Beside the box both
        // results are infinite with the same sign and the interval becomes empty; between the
        // faces their signs differ and nothing changes.
        float a = (box.Min[axis] - ray.Origin[axis]) / ray.Direction[axis];
        float b = (box.Max[axis] - ray.Origin[axis]) / ray.Direction[axis];
        entry = std::fmax(entry, std::fmin(a, b)); // these leave out what is no number
        exit = std::fmin(exit, std::fmax(a, b));
    }
    return entry <= exit ? std::optional(entry) : std::nullopt;
}
}

void TerrainCollider::Load(std::span<const glm::vec3> points, uint32_t chunksAcross, uint32_t chunksAlong)
{
    const uint32_t rowLength = chunksAcross * ChunkCells + 1;
    Triangles.clear();
    for (uint32_t i = 0; i < CellsPerChunk; ++i)
    {
        // The numbers count from the first point of a patch but step by whole rows of the map, so
        // one list serves every patch. With two chunks across, a row has 17 points, and cell 9
        // gives 18, 19, 35 and 19, 36, 35.
        uint32_t top = i / ChunkCells * rowLength + i % ChunkCells, bottom = top + rowLength;
        Triangles.push_back({top, top + 1, bottom});
        Triangles.push_back({top + 1, bottom + 1, bottom});
    }
    PointCount = ChunkCells * rowLength + ChunkCells + 1;
    // Emptied first, since resize alone would keep the trees of the last map.
    Patches.clear();
    Patches.resize(chunksAcross * chunksAlong);
    for (uint32_t i = 0; i < Patches.size(); ++i)
    {
        Patch& patch = Patches[i];
        patch.FirstPoint = (i / chunksAcross * rowLength + i % chunksAcross) * ChunkCells;
        const glm::vec3* corner = &points[patch.FirstPoint];
        patch.Box = {*corner, *corner};
        for (uint32_t point = 0; point < WaterPointsPerChunk; ++point)
        {
            patch.Box.Include(corner[point / (ChunkCells + 1) * rowLength + point % (ChunkCells + 1)]);
        }
        // A little more, so that no ray gets lost between two patches.
        glm::vec3 margin = 1e-4f * (glm::max(glm::abs(patch.Box.Min), glm::abs(patch.Box.Max)) + 1.0f);
        patch.Box = {patch.Box.Min - margin, patch.Box.Max + margin};
    }
}

std::optional<float> TerrainCollider::Collide(std::span<const glm::vec3> points, const qzRay& ray, float maxDistance)
{
    std::vector<std::pair<float, Patch*>> entered;
    for (Patch& patch : Patches)
    {
        if (std::optional<float> entry = GetEntry(patch.Box, ray, maxDistance))
        {
            entered.emplace_back(*entry, &patch);
        }
    }
    std::ranges::sort(entered);

    StabbedFaceList faces;
    MeshRayCollider collider;
    collider.ClosestHit = true;
    collider.MaxDistance = maxDistance;
    collider.Faces = &faces;
    std::optional<float> nearest;
    for (const auto& [entry, patch] : entered)
    {
        // The boxes are sorted by entry, so no later one can hold a nearer hit.
        if (entry > collider.MaxDistance)
        {
            break;
        }
        std::span<const glm::vec3> vertices = points.subspan(patch->FirstPoint, PointCount);
        if (patch->Model.GetTree().index() == 0)
        {
            patch->Model.Build({.Triangles = Triangles, .Vertices = vertices});
        }
        collider.SetPointers(Triangles, vertices);
        collider.Collide(ray, &patch->Model);
        if (!faces.empty())
        {
            nearest = collider.MaxDistance = faces.front().Distance;
        }
    }
    return nearest;
}
}
