#include "engine/scene/render/qzComplexRenderQueue.h"

#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzEntity.h"

#include <algorithm>
#include <glm/geometric.hpp>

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
    return glm::dot(Camera.GetLook(), (bounds.Min + bounds.Max) * 0.5f - Camera.GetPosition());
}

void qzComplexRenderQueue::Sort()
{
    if (Mode == qzSortMode::None || Entities.size() < 2)
    {
        return;
    }
    float sign = Mode == qzSortMode::FrontToBack ? 1.0f : -1.0f;
    ByDepth.clear();
    for (qzEntity* entity : Entities)
    {
        ByDepth.emplace_back(entity ? sign * GetDepth(*entity) : 0.0f, entity);
    }
    std::sort(ByDepth.begin(), ByDepth.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::transform(ByDepth.begin(), ByDepth.end(), Entities.begin(), [](const auto& entry) { return entry.second; });
}
}
