#pragma once

#include "engine/scene/qzModule.h"
#include "engine/scene/render/qzRenderStage.h"

#include <map>

namespace QZ3D
{
// Draws a frame: all enabled stages, the lowest priority first. The stages live as long as the manager draws.
class qzRenderManager final : public qzModule
{
public:
    // False when another stage has that priority or the same name.
    bool AddRenderStage(qzRenderStage& stage, int32_t priority);
    // Where stages of other pictures find a free priority.
    size_t GetStageCount() const { return Stages.size(); }

    // Inside a call of its own it draws nothing.
    void Update(uint32_t elapsedMilliseconds) override;

private:
    std::map<int32_t, qzRenderStage*> Stages;
    bool Rendering = false;
};
}
