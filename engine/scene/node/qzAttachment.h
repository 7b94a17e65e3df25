#pragma once

#include "engine/scene/node/qzNode.h"

namespace QZ3D
{
class qzEntity;
class qzSkinnedMeshCtrl;

// The node of what an entity carries: it follows a bone of a skeleton, another node, or both. It is culled and sorted
// with the entity that carries it.
class qzAttachment final : public qzNode
{
public:
    qzAttachment() = default;
    // Leaves the entity that carries it.
    ~qzAttachment() override;

    // Null, or a bone that the skeleton does not have: none. The controller outlives the attachment or is taken away.
    void SetBone(const qzSkinnedMeshCtrl* controller, uint32_t bone = 0);
    // The node whose space the bone moves in; null for the world. It, too, is there as long as the attachment names it.
    void SetAttachParent(qzNode* node) { AttachParent = node; }
    // Without it neither the bone nor the attachment's own transformation counts: it is where its parent is.
    void SetUseTransform(bool use) { UseTransform = use; }

    // How the bone has moved; identity without one.
    glm::mat4 GetBoneMatrix() const;
    qzEntity* GetOwner() const { return Owner; }

private:
    friend class qzEntity;
    void UpdateWorldMatrix() override;
    void UpdateWorldBounds() override;

    qzEntity* Owner = nullptr;
    const qzSkinnedMeshCtrl* Controller = nullptr;
    uint32_t Bone = 0;
    qzNode* AttachParent = nullptr;
    bool UseTransform = false;
};
}
