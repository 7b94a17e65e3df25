#pragma once

#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
class qzCamera;

enum class qzSortMode
{
    None,   // as they come
    ByKind, // what has the same material follows each other, as it comes
    FrontToBack,
    BackToFront
};

// What the scene shows in this frame.
class qzComplexRenderQueue final : public qzRenderQueue
{
public:
    qzComplexRenderQueue(std::string name, const qzCamera& camera, qzSortMode mode)
        : qzRenderQueue(std::move(name)), Camera(camera), Mode(mode)
    {
    }

    void Clear() override { Entities.clear(); }
    void Push(qzEntity& entity) override { Append(entity); }
    // Depth is the distance of their middles along the camera's view; equal ones come in any order.
    void Sort() override;

private:
    void SortByKind();
    void SortByDepth(float sign);
    float GetDepth(const qzEntity& entity) const;

    const qzCamera& Camera;
    qzSortMode Mode;
    std::vector<std::pair<float, qzEntity*>> ByDepth;
    std::vector<qzEntity*> Sorted;
};
}
