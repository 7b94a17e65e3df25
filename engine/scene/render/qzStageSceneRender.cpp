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
        queue->Sort();
        for (queue->BeginIterate(); qzEntity* entity = queue->Next();)
        {
            DrawEntity(*entity);
        }
        queue->EndIterate();
    }
    LastTechnique = nullptr;
}

void qzStageSceneRender::DrawEntity(qzEntity& entity)
{
    entity.UpdateControllers(); // an entity that ends in here has no material any more
    const gfxTechnique* technique = entity.Material ? entity.Material->GetCurrentTechnique() : nullptr;
    if (!technique || technique->Passes.empty())
    {
        return;
    }
    if (!technique->Passes.front().VertexShader)
    {
        qzNode* node = entity.GetAttachedNode();
        Renderer.SetWorldTransform(node ? node->GetWorldMatrix() : IdentityMatrix);
    }
    DrawPasses(entity, *technique);
}

void qzStageSceneRender::DrawPasses(qzEntity& entity, const gfxTechnique& technique)
{
    qzRenderOp op;
    for (const gfxPass& pass : technique.Passes)
    {
        if (pass.VertexShader || pass.PixelShader)
        {
            entity.ApplyShaderConstants(pass);
        }
        if (&technique == LastTechnique)
        {
            pass.ApplyTextures(Renderer); // each entity may have moved them on
        }
        else
        {
            pass.Apply(Renderer);
            if (ShadowTexture)
            {
                Renderer.SetTexture(4, ShadowTexture);
                Renderer.SetTextureAddress(4, gfxAddress::Clamp, gfxAddress::Clamp, gfxAddress::Clamp);
            }
        }
        entity.FillRenderOp(op);
        pass.ApplyDrawRange(op);
        Renderer.Draw(op);
    }
    LastTechnique = technique.Passes.size() == 1 ? &technique : nullptr;
}
}
