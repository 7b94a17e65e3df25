/*
 * Presents a swap chain that it merely refers to, so the swap chain has to outlive the stage; the
 * elapsed time is ignored.
 */
#pragma once

#include "engine/gfx/gfxSwapChain.h"
#include "engine/scene/render/qzRenderStage.h"

namespace QZ3D
{
// Shows the picture in the window.
class qzStagePresent final : public qzRenderStage
{
public:
    qzStagePresent(std::string name, gfxSwapChain& swapChain) : qzRenderStage(std::move(name)), SwapChain(swapChain) {}

    void Draw(uint32_t) override { SwapChain.Present(); }

private:
    gfxSwapChain& SwapChain;
};
}
