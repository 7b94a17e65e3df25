#pragma once

#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"
#include "engine/scene/render/qzStageSceneEntityCull.h"
#include "engine/scene/render/qzStageScenePostRender.h"
#include "engine/scene/render/qzStageScenePreRender.h"
#include "engine/scene/render/qzStageSceneRender.h"
#include "Show/asset/IDXModel.h"

#include <optional>

// A small world beside the game's, for a figure whose picture goes into a texture.
class PreviewWorld
{
public:
    explicit PreviewWorld(QZ3D::gfxRenderer& renderer);

    // For figures that end before this world does. The camera looks at them from -z; a hero of usual size fills its
    // picture from 0, 0, 0 up.
    const FigureStage& GetStage() const { return Stage; }

    // On a dark ground. The texture is a render target, and stays until another one is drawn into.
    void Draw(QZ3D::gfxTexture& picture, uint32_t elapsedMilliseconds);

private:
    void SetPicture(QZ3D::gfxTexture& picture);

    QZ3D::gfxRenderer& Renderer;
    QZ3D::qzCamera Camera;
    QZ3D::qzComplexRenderQueue PickQueue, ObjectQueue, EffectQueue; // first: entities tell their queue when they end
    QZ3D::qzSceneManager Scene{"3DUIPreview"};
    FigureStage Stage;

    QZ3D::gfxTexture* Picture = nullptr;
    std::unique_ptr<QZ3D::gfxRenderTarget> Target;
    QZ3D::qzStageSceneEntityCull EntityCull;
    std::optional<QZ3D::qzStageScenePreRender> PreRender; // without a target there is none
    QZ3D::qzStageSceneRender Render;
    QZ3D::qzStageScenePostRender PostRender;
};
