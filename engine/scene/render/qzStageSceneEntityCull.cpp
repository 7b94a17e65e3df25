#include "engine/scene/render/qzStageSceneEntityCull.h"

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
    for (qzEntity* entity : visible)
    {
        if (qzRenderQueue* queue = entity->GetRenderQueue())
        {
            queue->Push(*entity);
        }
    }
    // All bones take their places before anything is drawn: what a bone carries may come before the one that moves it.
    // Effects follow, since they leave their trace on the way of a bone up to this frame.
    for (bool areEffects : {false, true})
    {
        for (qzEntity* entity : visible)
        {
            if ((entity->RenderController != nullptr) == areEffects)
            {
                entity->UpdateControllers();
            }
        }
    }
}
}
