/*
 * Puts the entities of a queue in drawing order, by depth or by kind of material, or leaves them
 * as they are. Both sorts go through a buffer that is kept between calls and end with NotePlaces,
 * because entities have moved. Null entries stay in the list and count as depth 0 or shelf 0.
 */
#include "engine/scene/render/qzComplexRenderQueue.h"

#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <glm/geometric.hpp>
#include <numeric>

namespace QZ3D
{
float qzComplexRenderQueue::GetDepth(const qzEntity& entity) const
{
    qzNode* node = entity.GetAttachedNode();
    if (!node)
    {
        return 0.0f;
    }
    const qzBoundingBox& bounds = node->GetWorldBounds();
    // Measured along the look, not straight to the box: from the origin looking along z, a box
    // from z 4 to 8 has depth 6 whatever its x. Behind the camera it is negative.
    float depth = glm::dot(Camera.GetLook(), (bounds.Min + bounds.Max) * 0.5f - Camera.GetPosition());
    return std::isnan(depth) ? 0.0f : depth; // a damaged place would confuse the order of all others
}

void qzComplexRenderQueue::Sort()
{
    switch (Mode)
    {
    case qzSortMode::None: break;
    case qzSortMode::ByKind: SortByKind(); break;
    case qzSortMode::FrontToBack: SortByDepth(1.0f); break;
    case qzSortMode::BackToFront: SortByDepth(-1.0f); break;
    }
}

void qzComplexRenderQueue::SortByDepth(float sign)
{
    ByDepth.clear();
    for (qzEntity* entity : Entities)
    {
        // With sign -1, depths 3 and 9 become -3 and -9, so the ascending sort puts the farther
        // one first.
        ByDepth.emplace_back(entity ? sign * GetDepth(*entity) : 0.0f, entity);
    }
    std::sort(ByDepth.begin(), ByDepth.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::transform(ByDepth.begin(), ByDepth.end(), Entities.begin(), [](const auto& entry) { return entry.second; });
    NotePlaces();
}

// Counts how many there are of each kind, so it needs no comparisons.
void qzComplexRenderQueue::SortByKind()
{
    // Kinds 1 and 1025 share shelf 1.
    constexpr size_t shelves = 1024; // kinds that share one are drawn mixed
    auto shelfOf = [](const qzEntity* entity)
    { return entity && entity->Material ? entity->Material->Kind % shelves : 0; };
    std::array<size_t, shelves + 1> starts{};
    bool sorted = true;
    size_t last = 0;
    for (const qzEntity* entity : Entities)
    {
        const size_t shelf = shelfOf(entity);
        // Counted one place higher, so that the running sum gives where each shelf starts: shelves
        // 0, 1, 1, 3 lead to starts 0, 1, 3, 3.
        ++starts[shelf + 1];
        sorted &= last <= shelf;
        last = shelf;
    }
    if (sorted)
    {
        // Nothing has moved, so the noted places still hold.
        return;
    }
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    Sorted.resize(Entities.size());
    for (qzEntity* entity : Entities)
    {
        // Takes the next place on the shelf, which keeps entities of one shelf in their former
        // order.
        Sorted[starts[shelfOf(entity)]++] = entity;
    }
    Entities.swap(Sorted);
    NotePlaces();
}
}
