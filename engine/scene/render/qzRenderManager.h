#pragma once

#include "engine/scene/qzModule.h"
#include "engine/scene/render/qzRenderStage.h"

#include <map>
#include <memory>
#include <vector>

namespace QZ3D
{
// Draws a frame: all enabled stages, the lowest priority first. Stages may come and go inside it: who comes is drawn
// from the next frame on, and who goes is not drawn any more.
class qzRenderManager final : public qzModule
{
public:
    // False when another stage has that priority or the same name. The stage lives as long as it is in here.
    bool AddRenderStage(qzRenderStage& stage, int32_t priority);
    // For a stage that may go inside a frame, even in its own call. The pointer can own a whole picture, with scene,
    // queues and target: it ends after that frame, when nobody else holds it.
    bool AddRenderStage(std::shared_ptr<qzRenderStage> stage, int32_t priority);
    void RemoveRenderStage(const qzRenderStage& stage);

    // The lowest priority from `first` on that begins `count` free ones.
    int32_t FindFreePriorities(int32_t first, int32_t count) const;

    // Inside a call of its own it draws nothing.
    void Update(uint32_t elapsedMilliseconds) override;

private:
    bool Contains(const qzRenderStage& stage) const;

    std::map<int32_t, std::shared_ptr<qzRenderStage>> Stages;
    std::vector<std::shared_ptr<qzRenderStage>> Frame; // those that the current one began with
};
}
