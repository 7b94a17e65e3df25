/*
 * Draws the casters into the shadow map with one shader pair of its own. Each frame it measures
 * the box around the casters, aims the light at its middle, clears the target and draws them.
 * LightViewProjection is the result that others read, so this stage has to run before they do. The
 * queues are walked twice in a frame and therefore must keep their entities past EndIterate.
 */
#include "engine/scene/render/qzStageSceneShadowMapRender.h"

#include "engine/scene/animation/qzBoneMatrix.h"
#include "engine/scene/animation/SMShaderConstListener.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzEntity.h"
#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
qzStageSceneShadowMapRender::qzStageSceneShadowMapRender(std::string name, gfxRenderer& renderer,
                                                         const qzShadowLight& light, gfxVertexShader* vertexShader,
                                                         gfxPixelShader* pixelShader)
    : qzRenderStage(std::move(name)), Renderer(renderer), Light(light), VertexShader(vertexShader),
      PixelShader(pixelShader), Constant(vertexShader ? vertexShader->GetConstant("mData") : nullptr)
{
    // Fewer than ten registers have no room for what stands before the bones; the null makes Draw
    // leave early.
    if (Constant && Constant->GetRegisters().size() < FirstBone)
    {
        Constant = nullptr;
    }
}

void qzStageSceneShadowMapRender::SetRenderTarget(const gfxRenderTarget& target)
{
    Target = &target;
    ClearTarget();
}

void qzStageSceneShadowMapRender::ClearTarget()
{
    Renderer.SetRenderTarget(Target);
    Renderer.SetViewport(Target->GetWhole());
    Renderer.Clear(ClearColour | ClearDepth, 0xFFFFFFFF);
}

void qzStageSceneShadowMapRender::Draw(uint32_t)
{
    qzBoundingBox casters;
    if (!Target || !Constant || !PixelShader || !MeasureCasters(casters))
    {
        // The target keeps its old picture here, but this matrix sends all points to 0, 0, 0, so
        // what the picture holds no longer matters.
        LightViewProjection = Unshadowed;
        return;
    }
    LookAt(casters);
    ClearTarget();
    // A node may have moved since the last frame though its pointer is the same. As a caster's
    // node is never null, the first one now writes the constants, whatever LastPose still holds.
    LastNode = nullptr;
    Renderer.BeginScene();
    ApplyState();
    for (qzRenderQueue* queue : Queues)
    {
        for (queue->BeginIterate(); qzEntity* entity = queue->Next();)
        {
            DrawCaster(*entity);
        }
        queue->EndIterate();
    }
    Renderer.EndScene();
}

bool qzStageSceneShadowMapRender::MeasureCasters(qzBoundingBox& casters) const
{
    bool any = false;
    for (qzRenderQueue* queue : Queues)
    {
        for (queue->BeginIterate(); qzEntity* entity = queue->Next();)
        {
            qzNode* node = entity->GetAttachedNode();
            if (!node || !entity->Material || !entity->Material->GetFirstPass())
            {
                continue;
            }
            const qzBoundingBox& bounds = node->GetWorldBounds();
            // The first box is taken as it is, so the result does not depend on what a fresh
            // qzBoundingBox contains.
            casters = any ? casters : bounds;
            casters.Include(bounds);
            any = true;
        }
        queue->EndIterate();
    }
    return any;
}

void qzStageSceneShadowMapRender::LookAt(const qzBoundingBox& casters)
{
    glm::vec3 middle = (casters.Min + casters.Max) * 0.5f;
    // The direction must not be parallel to the up vector, or the view has no sideways axis.
    glm::mat4 view = glm::lookAtLH(middle - Light.Direction * Light.Distance, middle, AxisY);
    float right = Light.BoxWidth / 2, top = Light.BoxHeight / 2;
    // The size comes from the light and not from the casters: a BoxWidth of 200 covers -100 to 100
    // around their middle.
    LightViewProjection = Multiply(view, glm::orthoLH_ZO(-right, right, -top, top, Light.Near, Light.Far));
}

void qzStageSceneShadowMapRender::ApplyState()
{
    Renderer.SetVertexShader(VertexShader);
    Renderer.SetPixelShader(PixelShader);
    Renderer.SetFillMode(gfxFillMode::Solid);
    Renderer.SetZEnable(true);
    Renderer.SetZWrite(true);
    Renderer.SetZFunc(gfxCompare::LessEqual);
    Renderer.SetStencilEnable(false);
    Renderer.SetClipRectEnable(false);
    Renderer.SetFog(gfxFogMode::Off, 0, 0.0f, 0.0f, 0.0f);
    // One and Zero store the shader's output unchanged; blending would mix the distances of two
    // casters.
    Renderer.SetBlend(gfxBlend::One, gfxBlend::Zero);
    Renderer.SetAlphaTest(gfxCompare::Never, 0);
    Renderer.SetMultisampleAA(false);
}

void qzStageSceneShadowMapRender::DrawCaster(qzEntity& entity)
{
    // Controllers run first because they may take away the material, which is read afterwards.
    entity.UpdateControllers();
    const gfxPass* pass = entity.Material ? entity.Material->GetFirstPass() : nullptr;
    qzNode* node = entity.GetAttachedNode();
    if (!pass || !node)
    {
        return;
    }
    if (node != LastNode || entity.Pose != LastPose) // parts of one figure share them
    {
        std::span<glm::vec4> registers = Constant->GetRegisters();
        WriteRows(node->GetWorldMatrix(), &registers[0]);
        WriteRows(LightViewProjection, &registers[4]);
        // Counted in registers: when the bones fill 60, the shader takes 70.
        Constant->TakeRegisters(FirstBone + WriteBones(entity, registers.subspan(FirstBone)));
        LastNode = node;
        LastPose = entity.Pose;
    }
    Renderer.SetCullMode(pass->CullMode);
    qzRenderOp op;
    // The height in the world that one row of the map covers: 100 over 1000 rows gives 0.1.
    const float texel = Light.BoxHeight / float(Target->GetHeight());
    entity.FillRenderOp(op, texel);
    pass->ApplyDrawRange(op);
    Renderer.Draw(op);
}
}
