#pragma once

#include "engine/gfx/gfxRenderer.h"
#include "engine/scene/render/qzRenderStage.h"

namespace QZ3D
{
// Ends what the stage before the drawing has begun.
class qzStageScenePostRender final : public qzRenderStage
{
public:
    qzStageScenePostRender(std::string name, gfxRenderer& renderer) : qzRenderStage(std::move(name)), Renderer(renderer)
    {
    }

    void Draw(uint32_t) override { Renderer.EndScene(); }

private:
    gfxRenderer& Renderer;
};
}
