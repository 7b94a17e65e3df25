#include "engine/scene/render/qzFlushQueue.h"

#include <algorithm>

namespace QZ3D
{
void qzOverlayFlushQueue::AddItem(qzEntity& entity)
{
    entity.SetRenderQueue(this); // which tells the queue when the entity ends
    Append(entity);
}

void qzUIFlushQueue::BeginIterate()
{
    std::ranges::replace_if(
        Entities, [](const qzEntity* entity) { return entity && !entity->Visible; }, nullptr);
    qzOverlayFlushQueue::BeginIterate();
}
}
