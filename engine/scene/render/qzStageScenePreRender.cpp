/*
 * Recovers a lost device before using it, then sets target, viewport and camera matrices and opens
 * the scene, which a later stage has to end.
 */
#include "engine/scene/render/qzStageScenePreRender.h"

#include "engine/scene/qzCamera.h"

namespace QZ3D
{
void qzStageScenePreRender::Draw(uint32_t)
{
    if (!Renderer.IsDeviceOk())
    {
        RecoverDevice();
    }
    Renderer.SetRenderTarget(&Target);
    Renderer.SetViewport(Target.GetWhole());
    Renderer.Clear(ClearColour | ClearDepth, Background);
    Renderer.SetViewTransform(Camera.GetViewMatrix());
    Renderer.SetProjectionTransform(Camera.GetProjectionMatrix());
    Renderer.BeginScene();
}
}
