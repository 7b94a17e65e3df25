#include "engine/scene/render/qzStageSceneEntityCull.h"

#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
void qzStageSceneEntityCull::Draw(uint32_t elapsedMilliseconds)
{
    Scene.AdvanceEntities(elapsedMilliseconds);
    const std::vector<qzEntity*>& visible = Scene.CullEntities(Camera);
    for (qzRenderQueue* queue : Queues)
    {
        queue->Clear();
    }
    Effects.clear();
    for (size_t i = 0; i < visible.size(); ++i)
    {
        FetchAhead(visible, i);
        qzEntity* entity = visible[i];
        if (entity->Coarseness > 0)
        {
            entity->UnseenSize = entity->Coarseness * Camera.GetUnseenSize(entity->GetAttachedNode()->GetWorldBounds());
        }
        if (qzRenderQueue* queue = entity->GetRenderQueue())
        {
            queue->Push(*entity);
        }
        // All bones take their places before anything is drawn: what a bone carries may come before the one that moves
        // it. An entity that ends in here leaves its queue.
        if (entity->RenderController)
        {
            Effects.push_back(entity);
        }
        else
        {
            entity->UpdateControllers();
        }
    }
    // They follow, since they leave their trace on the way of a bone up to this frame.
    for (qzEntity* effect : Effects)
    {
        effect->UpdateControllers();
    }
}
}
