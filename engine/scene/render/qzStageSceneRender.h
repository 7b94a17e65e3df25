#pragma once

#include "engine/scene/render/qzRenderStage.h"

#include <vector>

namespace QZ3D
{
class gfxRenderer;
class gfxTexture;
class qzEntity;
class qzRenderQueue;
struct gfxTechnique;

// Draws the entities of its queues, one queue after the other.
class qzStageSceneRender final : public qzRenderStage
{
public:
    qzStageSceneRender(std::string name, gfxRenderer& renderer) : qzRenderStage(std::move(name)), Renderer(renderer) {}

    void AddQueue(qzRenderQueue& queue) { Queues.push_back(&queue); }
    // All pixel shaders of the stage find it at texture stage 4. Null for none.
    void SetShadowTexture(const gfxTexture* texture) { ShadowTexture = texture; }

    void Draw(uint32_t elapsedMilliseconds) override;

private:
    void DrawEntity(qzEntity& entity);
    void DrawPasses(qzEntity& entity, const gfxTechnique& technique);

    gfxRenderer& Renderer;
    std::vector<qzRenderQueue*> Queues;
    const gfxTexture* ShadowTexture = nullptr;
    // Its only pass is the one that the renderer holds; null for none.
    const gfxTechnique* LastTechnique = nullptr;
};
}
