#pragma once

#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
// What its users hand in anew for each frame, drawn in that order. The first stage that walks the queue empties it.
class qzOverlayFlushQueue : public qzRenderQueue
{
public:
    using qzRenderQueue::qzRenderQueue;

    // It becomes the queue of the entity.
    void AddItem(qzEntity& entity);
    void EndIterate() override { Entities.clear(); }
};

// The same, but what is hidden when the walk begins is left out.
class qzUIFlushQueue final : public qzOverlayFlushQueue
{
public:
    using qzOverlayFlushQueue::qzOverlayFlushQueue;

    void BeginIterate() override;
};
}
