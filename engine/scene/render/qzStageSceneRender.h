#pragma once

#include "engine/scene/render/qzRenderStage.h"

#include <vector>

namespace QZ3D
{
class gfxRenderer;
class gfxTexture;
class qzEntity;
class qzRenderQueue;
struct gfxPass;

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
    void Prepare(const gfxPass& pass, qzEntity& entity);
    void Apply(const gfxPass& pass);
    bool HasConstants(const gfxPass& pass, const qzEntity& entity) const;

    gfxRenderer& Renderer;
    std::vector<qzRenderQueue*> Queues;
    const gfxTexture* ShadowTexture = nullptr;
    const gfxPass* Applied = nullptr; // what the renderer holds; null for something else
    const qzEntity* Last = nullptr;   // was drawn with it
    bool TexturesMoved = false;       // controllers may have changed those of any pass since
};
}
