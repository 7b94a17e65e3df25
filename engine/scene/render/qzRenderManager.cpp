/*
 * Keeps stages sorted by priority and draws a frame from a copy of that list, so a stage may add
 * or remove stages while it draws without upsetting the loop.
 */
#include "engine/scene/render/qzRenderManager.h"

#include <algorithm>

namespace QZ3D
{
bool qzRenderManager::AddRenderStage(qzRenderStage& stage, int32_t priority)
{
    // A pointer with an empty owner deletes nothing: the caller has to keep the stage alive.
    return AddRenderStage({std::shared_ptr<void>(), &stage}, priority);
}

bool qzRenderManager::AddRenderStage(std::shared_ptr<qzRenderStage> stage, int32_t priority)
{
    bool taken =
        std::ranges::any_of(Stages, [&](const auto& entry) { return entry.second->GetName() == stage->GetName(); });
    return !taken && Stages.try_emplace(priority, std::move(stage)).second;
}

void qzRenderManager::RemoveRenderStage(const qzRenderStage& stage)
{
    std::erase_if(Stages, [&](const auto& entry) { return entry.second.get() == &stage; });
}

int32_t qzRenderManager::FindFreePriorities(int32_t first, int32_t count) const
{
    for (auto taken = Stages.lower_bound(first); taken != Stages.end() && taken->first < first + count; ++taken)
    {
        // A taken priority inside the span moves the start behind it: for two from 5 on, with 5
        // and 7 taken, it goes to 6 and then to 8.
        first = taken->first + 1;
    }
    return first;
}

bool qzRenderManager::Contains(const qzRenderStage& stage) const
{
    return std::ranges::any_of(Stages, [&](const auto& entry) { return entry.second.get() == &stage; });
}

void qzRenderManager::Update(uint32_t elapsedMilliseconds)
{
    if (!Frame.empty())
    {
        return;
    }
    for (const auto& [priority, stage] : Stages)
    {
        Frame.push_back(stage);
    }
    for (const std::shared_ptr<qzRenderStage>& stage : Frame)
    {
        // The copy still holds a stage that was removed meanwhile.
        if (Contains(*stage) && stage->Enabled)
        {
            stage->Draw(elapsedMilliseconds);
        }
    }
    Frame.clear();
}
}
