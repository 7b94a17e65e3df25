#pragma once

#include "engine/gfx/gfxRenderer.h"
#include "engine/scene/render/qzRenderStage.h"

namespace QZ3D
{
class qzCamera;

// Begins a picture: its target, cleared, as the camera sees it.
class qzStageScenePreRender final : public qzRenderStage
{
public:
    qzStageScenePreRender(std::string name, gfxRenderer& renderer, const qzCamera& camera,
                          const gfxRenderTarget& target)
        : qzRenderStage(std::move(name)), Renderer(renderer), Camera(camera), Target(target)
    {
    }

    D3DCOLOR Background = 0xFF000000;

    // A lost device is brought back first.
    void Draw(uint32_t elapsedMilliseconds) override;

private:
    gfxRenderer& Renderer;
    const qzCamera& Camera;
    const gfxRenderTarget& Target;
};
}
