#pragma once

#include "engine/gfx/gfxTexture.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzFlushQueue.h"
#include "engine/scene/render/qzRenderManager.h"
#include "engine/scene/render/qzStagePresent.h"
#include "engine/scene/render/qzStageSceneEntityCull.h"
#include "engine/scene/render/qzStageScenePostRender.h"
#include "engine/scene/render/qzStageScenePreRender.h"
#include "engine/scene/render/qzStageSceneRender.h"
#include "engine/scene/render/qzStageSceneShadowMapRender.h"
#include "engine/scene/render/qzStageSolidFirst.h"

#include <memory>
#include <string_view>

namespace QZ3D
{
// The game's world on its way to the window: its scene, the queues that its entities are drawn with, and the stages
// that draw a frame.
class ScenePipeline
{
public:
    // The camera outlives it.
    ScenePipeline(gfxRenderer& renderer, qzCamera& camera);

    qzCamera& GetCamera() { return Camera; }
    qzSceneManager& GetScene() { return Scene; }
    // Takes the stages of other pictures, too; those with a priority below FirstPriority come before the world.
    qzRenderManager& GetRenderManager() { return Manager; }
    static constexpr int32_t FirstPriority = 100;

    // Null when there is no queue of that name.
    qzRenderQueue* GetQueue(std::string_view name) const;
    // The same for those that are filled anew for each frame.
    qzOverlayFlushQueue* GetFlushQueue(std::string_view name) const;

    // In place of drawing a frame that nobody sees: its time passes, and what was handed in for it is left out.
    void SkipFrame(uint32_t elapsedMilliseconds);

    // Of the sky behind everything.
    void SetClearColour(D3DCOLOR colour) { PreRender.Background = colour; }

    // 1 to 3, ever finer; a map that the device refuses leaves the one before. Anything else stops the drawing of
    // shadows, and the last shadow map stays. False when no shadows are drawn. Between frames.
    bool SetShadowLevel(uint32_t level);
    // Texels along each side of the shadow map.
    uint32_t GetShadowTextureSize() const { return ShadowTexture ? ShadowTexture->GetWidth() : 0; }
    const glm::mat4& GetLightViewProjection() const { return ShadowMap.GetLightViewProjection(); }

private:
    void MakeShadowTexture(uint32_t size);

    qzCamera& Camera;
    std::vector<std::unique_ptr<qzRenderQueue>> Queues; // first: entities tell their queue when they end
    qzSceneManager Scene{"WorldScene"};

    std::unique_ptr<gfxTexture> ShadowTexture;
    std::unique_ptr<gfxRenderTarget> ShadowTarget;

    qzStageSceneEntityCull EntityCull;
    qzStageSceneShadowMapRender ShadowMap;
    qzStageScenePreRender PreRender;
    qzStageSceneRender Terrain, Solid, Render;
    qzStageSolidFirst SolidFirst{"SolidFirst", Solid, Terrain};
    qzStageScenePostRender PostRender;
    qzStagePresent Present;
    qzRenderManager Manager;
};
}
