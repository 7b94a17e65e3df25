/*
 * Places what an entity carries. Neither update marks its result as valid, so matrix and bounds
 * are worked out at each request, and a bone or parent may move without telling this node.
 */
#include "engine/scene/node/qzAttachment.h"

#include "engine/scene/animation/qzSkinnedMeshCtrl.h"
#include "engine/scene/qzEntity.h"

namespace QZ3D
{
qzAttachment::~qzAttachment()
{
    if (Owner)
    {
        Owner->RemoveAttachment(*this);
    }
}

void qzAttachment::SetBone(const qzSkinnedMeshCtrl* controller, uint32_t bone)
{
    Controller = controller;
    Bone = bone;
}

glm::mat4 qzAttachment::GetBoneMatrix() const
{
    if (!Controller || Bone >= Controller->GetBones().size())
    {
        return IdentityMatrix;
    }
    return ToMatrix(Controller->GetBones()[Bone]);
}

void qzAttachment::UpdateWorldMatrix()
{
    // The order counts: first its own transformation, then the bone's, then the parent's.
    WorldMatrix = UseTransform ? Multiply(ComposeMatrix(Local), GetBoneMatrix()) : IdentityMatrix;
    if (AttachParent)
    {
        WorldMatrix = Multiply(WorldMatrix, AttachParent->GetWorldMatrix());
    }
}

void qzAttachment::UpdateWorldBounds()
{
    // The carrier's node goes before the parent; only without both are its own objects measured.
    qzNode* carrier = Owner ? Owner->GetAttachedNode() : nullptr;
    qzNode* followed = carrier ? carrier : AttachParent;
    WorldBounds = followed ? followed->GetWorldBounds() : MeasureObjects();
}
}
