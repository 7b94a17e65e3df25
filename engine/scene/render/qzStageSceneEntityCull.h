#pragma once

#include "engine/scene/render/qzRenderStage.h"

#include <vector>

namespace QZ3D
{
class qzCamera;
class qzEntity;
class qzRenderQueue;
class qzSceneManager;

// Lets the time of a scene run, and fills the queues with what the camera sees.
class qzStageSceneEntityCull final : public qzRenderStage
{
public:
    qzStageSceneEntityCull(std::string name, qzSceneManager& scene, const qzCamera& camera)
        : qzRenderStage(std::move(name)), Scene(scene), Camera(camera)
    {
    }

    // Every queue that entities of the scene name as theirs.
    void AddQueue(qzRenderQueue& queue) { Queues.push_back(&queue); }

    void Draw(uint32_t elapsedMilliseconds) override;

private:
    qzSceneManager& Scene;
    const qzCamera& Camera;
    std::vector<qzRenderQueue*> Queues;
    std::vector<qzEntity*> Effects; // the visible ones
};
}
