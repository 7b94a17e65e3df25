#pragma once

#include "Show/asset/EffFile.h"
#include "Show/asset/ModelInstance.h"

namespace QZ3D
{
class qzOverlayFlushQueue;
}

// Where effects are shown. What lies flat on the ground and hides behind nothing has a queue of its own, which comes
// before all that stands there.
struct EffectStage : ModelStage
{
    QZ3D::qzRenderQueue& GroundQueue;
};

// An effect file that plays somewhere, until this object ends. Its owner places it and lets its time pass.
class GameMdlAnimInstance
{
public:
    // The file outlives it. A model whose mesh is missing is left out. Nothing is shown when the stage is null, but it
    // takes its time.
    GameMdlAnimInstance(const EffFile& file, const EffectStage* stage, bool loop, float scale = 1.0f);

    void Place(const glm::vec3& position, const glm::quat& orientation);
    // Stays at its last frame, unless it loops.
    void Advance(uint32_t milliseconds);
    bool IsOver() const { return !Loop && Time >= File.GetLength(); }
    // For queues that are filled anew in each frame.
    void HandTo(QZ3D::qzOverlayFlushQueue& queue) const;
    // What has happened since the last call, one after the other; then null.
    const EffFile::Event* TakeEvent();

private:
    struct Part
    {
        const EffFile::Model& Model;
        std::unique_ptr<ModelInstance> Shown;
    };

    void ShowMoment();

    const EffFile& File;
    const bool Loop;
    uint32_t Time = 0;
    size_t EventsTaken = 0;
    std::vector<Part> Parts;
};
