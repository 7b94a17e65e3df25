/*
 * Ties an entity to its node, render queue, controllers and attachments, and turns its mesh and
 * draw range into a render op. Before a draw the controllers are updated with the index and time
 * of their bindings; the op then comes from the render controller if there is one, otherwise from
 * a coarser range or the mesh. Links to attachments run both ways, so they are set and cleared on
 * both sides.
 */
#include "engine/scene/qzEntity.h"

#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxShader.h"
#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/node/qzAttachment.h"
#include "engine/scene/render/qzRenderQueue.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace QZ3D
{
qzEntity::~qzEntity()
{
    LeaveScene();
}

// The destructor calls this again after qzSceneManager::DestroyEntity has, so each step must bear
// being repeated on an entity that has already left.
void qzEntity::LeaveScene()
{
    if (qzNode* node = GetAttachedNode())
    {
        node->DetachObject(GetName());
    }
    SetRenderQueue(nullptr);
    Material = nullptr;
    ClearControllers();
    for (qzAttachment* attachment : Attachments)
    {
        // Cleared directly, because RemoveAttachment would erase from the vector that this loop
        // walks.
        attachment->Owner = nullptr;
    }
    Attachments.clear();
}

void qzEntity::SetRenderQueue(qzRenderQueue* queue)
{
    if (RenderQueue && RenderQueue != queue)
    {
        RenderQueue->Remove(*this);
    }
    RenderQueue = queue;
}

void qzEntity::AddController(qzModifierCtrl& controller)
{
    Bindings.push_back({&controller});
    // The static_cast rests on GetType alone. A pose that is already set, even one that another
    // entity drives, is kept.
    if (!Pose && controller.GetType() == qzCtrlType::SkinnedMesh)
    {
        Pose = static_cast<const qzSkinnedMeshCtrl*>(&controller);
    }
}

void qzEntity::RemoveController(const qzModifierCtrl& controller)
{
    std::erase_if(Bindings, [&](const qzControllerBinding& binding) { return binding.Controller == &controller; });
    if (RenderController == &controller)
    {
        RenderController = nullptr;
    }
    if (Pose == &controller)
    {
        Pose = nullptr;
    }
}

void qzEntity::ClearControllers()
{
    Bindings.clear();
    RenderController = nullptr;
    Pose = nullptr;
}

void qzEntity::UpdateBoundControllers()
{
    // By index and with the size read anew, since a listener may change Bindings while a
    // controller runs, which would invalidate iterators.
    for (size_t i = 0; i < Bindings.size(); ++i)
    {
        qzModifierCtrl* controller = Bindings[i].Controller;
        controller->SetIndex(Bindings[i].Index);
        controller->SetTime(Bindings[i].Time);
        if (i < Bindings.size() && Bindings[i].Controller == controller) // a listener may have taken it away
        {
            controller->Update(*this);
        }
    }
}

void qzEntity::AddAttachment(qzAttachment& attachment)
{
    if (attachment.Owner)
    {
        // This clears Owner, so the new owner is written afterwards. Adding to the same entity
        // again moves the attachment to the end instead of listing it twice.
        attachment.Owner->RemoveAttachment(attachment);
    }
    attachment.Owner = this;
    Attachments.push_back(&attachment);
}

void qzEntity::RemoveAttachment(qzAttachment& attachment)
{
    if (std::erase(Attachments, &attachment) != 0)
    {
        attachment.Owner = nullptr;
    }
}

void qzEntity::ApplyShaderConstants(const gfxPass& pass)
{
    for (const ShaderConstant& constant : ShaderConstants)
    {
        if (size_t count = constant.Listener->SetData(*this, pass, constant.Constant->GetRegisters()))
        {
            constant.Constant->TakeRegisters(count);
        }
    }
}

// Line strips and triangle fans are only drawn with a count of the entity's own.
static uint32_t CountPrimitives(gfxPrimitive type, uint32_t corners)
{
    switch (type)
    {
    case gfxPrimitive::PointList: return corners;
    case gfxPrimitive::LineList: return corners / 2;
    case gfxPrimitive::TriangleList: return corners / 3;
    // 5 corners give 3 triangles. Below 2 the unsigned subtraction would wrap to a huge count.
    case gfxPrimitive::TriangleStrip: return corners < 2 ? 0 : corners - 2;
    default: return 0;
    }
}

// Null when only the shape itself will do.
const qzCoarserRange* qzEntity::FindCoarserRange(float unseenSize) const
{
    const qzCoarserRange* found = nullptr;
    if (qzNode* node = CoarserRanges && unseenSize > 0 ? GetAttachedNode() : nullptr)
    {
        // The length of the first column is the scale along the model's x axis; it stands for all
        // three.
        const float scale = glm::length(glm::vec3(node->GetWorldMatrix()[0]));
        for (const qzCoarserRange& coarser : *CoarserRanges)
        {
            // The last match wins, and the list runs from fine to coarse. At scale 2 and an unseen
            // size of 0.05, errors of 0.01, 0.02 and 0.04 become 0.02, 0.04 and 0.08, so the
            // second is taken.
            found = coarser.Error * scale <= unseenSize ? &coarser : found;
        }
    }
    return found;
}

void qzEntity::FillRenderOp(qzRenderOp& op, float unseenSize)
{
    if (RenderController)
    {
        RenderController->FillRenderOp(op, *this);
        return;
    }
    const qzCoarserRange* coarser = FindCoarserRange(std::max(UnseenSize, unseenSize));
    const qzDrawRange& range = coarser ? coarser->Range : DrawRange;
    op = {.StartIndex = range.StartIndex,
          .BaseVertexIndex = range.BaseVertexIndex,
          .StartVertex = range.StartVertex,
          .PrimitiveCount = range.PrimitiveCount,
          .VertexCount = range.VertexCount,
          .Mesh = coarser ? coarser->Mesh : Mesh};
    if (!Mesh)
    {
        return;
    }
    // The type, and counts left at 0, come from the entity's own mesh even when a coarser one is
    // drawn, so coarser ranges need the same type and counts of their own.
    op.PrimitiveType = Mesh->PrimitiveType;
    if (op.VertexCount == 0 && Mesh->GetVertexBuffer())
    {
        op.VertexCount = Mesh->GetVertexBuffer()->GetVertexCount();
    }
    if (op.PrimitiveCount == 0)
    {
        const gfxIndexBuffer* indices = Mesh->GetIndexBuffer();
        op.PrimitiveCount = CountPrimitives(op.PrimitiveType, indices ? indices->GetIndexCount() : op.VertexCount);
    }
}
}
