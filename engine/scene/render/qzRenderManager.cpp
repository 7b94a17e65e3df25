#include "engine/scene/render/qzRenderManager.h"

#include <algorithm>

namespace QZ3D
{
bool qzRenderManager::AddRenderStage(qzRenderStage& stage, int32_t priority)
{
    bool taken = std::any_of(Stages.begin(), Stages.end(),
                             [&](const auto& entry) { return entry.second->GetName() == stage.GetName(); });
    return !taken && Stages.try_emplace(priority, &stage).second;
}

void qzRenderManager::Update(uint32_t elapsedMilliseconds)
{
    if (Rendering)
    {
        return;
    }
    Rendering = true;
    for (const auto& [priority, stage] : Stages)
    {
        if (stage->Enabled)
        {
            stage->Draw(elapsedMilliseconds);
        }
    }
    Rendering = false;
}
}
