#include "engine/scene/render/qzFlushQueue.h"

#include "engine/scene/qzEntity.h"

namespace QZ3D
{
void qzOverlayFlushQueue::AddItem(qzEntity& entity)
{
    entity.SetRenderQueue(this); // which tells the queue when the entity ends
    Entities.push_back(&entity);
}

void qzUIFlushQueue::BeginIterate()
{
    std::erase_if(Entities, [](const qzEntity* entity) { return !entity || !entity->Visible; });
    qzOverlayFlushQueue::BeginIterate();
}
}
