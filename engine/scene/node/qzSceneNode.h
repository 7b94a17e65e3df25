#pragma once

#include "engine/scene/animation/qzAnimationCtrl.h"
#include "engine/scene/node/qzNode.h"
#include "Lib_Base/Inc/PoolBase.h"

#include <map>
#include <memory>

namespace QZ3D
{
// A node of the scene's tree. It moves with its parent and owns its children.
class alignas(64) qzSceneNode final : public qzNode, public PoolBase<qzSceneNode, 256>
{
public:
    // A root.
    qzSceneNode() = default;

    uint32_t GetID() const { return ID; }
    qzSceneNode* GetParent() const { return Parent; }

    // Null when there is a child with that number already.
    qzSceneNode* CreateChild(uint32_t id);
    // With all that is below it. False when there is no such child.
    bool DestroyChild(uint32_t id);
    qzSceneNode* GetChild(uint32_t id) const;
    size_t GetChildCount() const { return Children.size(); }

    // What the parents' values and its own give for each part alone: a parent's rotation does not move the derived
    // position. The true place is in the world matrix.
    glm::vec3 GetDerivedScale() const;
    glm::quat GetDerivedRotation() const;
    glm::vec3 GetDerivedPosition() const;

    // Moves the node at each Update; null for none.
    void SetAnimationCtrl(std::unique_ptr<qzAnimationCtrl> ctrl) { Animation = std::move(ctrl); }
    qzAnimationCtrl* GetAnimationCtrl() const { return Animation.get(); }
    // Takes the transformation that the animation has at this tick.
    void Update(uint32_t ticks);

private:
    // Valid bounds need a valid matrix, and that the matrices of all parents.
    void UpdateWorldMatrix() override;
    void UpdateWorldBounds() override;
    void TransformChanged() override;
    void ObjectsChanged() override { BoundsValid = false; }

    uint32_t ID = 0;
    qzSceneNode* Parent = nullptr;
    std::map<uint32_t, std::unique_ptr<qzSceneNode>> Children;
    std::unique_ptr<qzAnimationCtrl> Animation;
};
}
