/*
 * Walks the queues in the order they were added and draws the passes of each entity's current
 * technique, leaving out state that the last draw has already set. Applied, Last and TexturesMoved
 * carry that knowledge from one draw to the next, so Prepare has to run before each draw. Both
 * pointers are dropped at the end, since other stages may change the renderer before the next
 * frame.
 */
#include "engine/scene/render/qzStageSceneRender.h"

#include "engine/gfx/gfxRenderer.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/node/qzNode.h"
#include "engine/scene/qzEntity.h"
#include "engine/scene/render/qzRenderQueue.h"

namespace QZ3D
{
void qzStageSceneRender::Draw(uint32_t)
{
    for (qzRenderQueue* queue : Queues)
    {
        // An empty queue leaves the depth alone, so later queues still test against what was drawn
        // before.
        if (queue->ClearsDepth && !queue->IsEmpty())
        {
            Renderer.Clear(gfxClear::ClearDepth, 0);
        }
        queue->Sort();
        for (queue->BeginIterate(); qzEntity* entity = queue->Next();)
        {
            DrawEntity(*entity);
        }
        queue->EndIterate();
    }
    Applied = nullptr;
    Last = nullptr;
}

void qzStageSceneRender::DrawEntity(qzEntity& entity)
{
    // The flag stays set when the entity turns out to have nothing to draw, and so reaches the
    // next pass that is prepared.
    TexturesMoved |= !entity.GetControllers().empty();
    entity.UpdateControllers(); // an entity that ends in here has no material any more
    const gfxTechnique* technique = entity.Material ? entity.Material->GetCurrentTechnique() : nullptr;
    if (!technique)
    {
        return;
    }
    for (const gfxPass& pass : technique->Passes)
    {
        Prepare(pass, entity);
        qzRenderOp op;
        entity.FillRenderOp(op);
        pass.ApplyDrawRange(op);
        Renderer.Draw(op);
    }
}

void qzStageSceneRender::Prepare(const gfxPass& pass, qzEntity& entity)
{
    if (!pass.VertexShader)
    {
        qzNode* node = entity.GetAttachedNode();
        Renderer.SetWorldTransform(node ? node->GetWorldMatrix() : IdentityMatrix);
    }
    if ((pass.VertexShader || pass.PixelShader) && !HasConstants(pass, entity))
    {
        entity.ApplyShaderConstants(pass);
    }
    if (&pass != Applied)
    {
        Apply(pass);
    }
    else if (TexturesMoved)
    {
        pass.ApplyTextures(Renderer);
    }
    TexturesMoved = false;
    Last = &entity;
}

// From the last draw, unless controllers ran since: they may even have ended the entity that was drawn.
bool qzStageSceneRender::HasConstants(const gfxPass& pass, const qzEntity& entity) const
{
    // Last is set after Applied, so testing it first covers both pointers; TexturesMoved has to be
    // tested before Last is followed.
    return Last && !TexturesMoved && entity.SharesShaderConstants(*Last) && !pass.TextureUnits.empty() &&
           !Applied->TextureUnits.empty() && pass.TextureUnits.front().Matrix == Applied->TextureUnits.front().Matrix;
}

void qzStageSceneRender::Apply(const gfxPass& pass)
{
    pass.Apply(Renderer);
    if (ShadowTexture)
    {
        Renderer.SetTexture(4, ShadowTexture);
        Renderer.SetTextureAddress(4, gfxAddress::Clamp, gfxAddress::Clamp, gfxAddress::Clamp);
    }
    Applied = &pass;
}
}
