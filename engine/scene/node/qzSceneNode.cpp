/*
 * Builds a tree whose matrices are worked out on request and kept until something above or at the
 * node moves. A valid matrix implies valid ones in all parents, because asking for it asks them
 * first. Changes run the other way, down through the children.
 */
#include "engine/scene/node/qzSceneNode.h"

namespace QZ3D
{
qzSceneNode* qzSceneNode::CreateChild(uint32_t id)
{
    auto [place, isNew] = Children.try_emplace(id);
    if (!isNew)
    {
        return nullptr;
    }
    place->second = std::make_unique<qzSceneNode>();
    place->second->ID = id;
    place->second->Parent = this;
    return place->second.get();
}

bool qzSceneNode::DestroyChild(uint32_t id)
{
    return Children.erase(id) == 1;
}

qzSceneNode* qzSceneNode::GetChild(uint32_t id) const
{
    auto found = Children.find(id);
    return found == Children.end() ? nullptr : found->second.get();
}

glm::vec3 qzSceneNode::GetDerivedScale() const
{
    return Parent ? Parent->GetDerivedScale() * Local.Scale : Local.Scale;
}

glm::quat qzSceneNode::GetDerivedRotation() const
{
    // Its own rotation comes first, then the parent's, as in the world matrix.
    return Parent ? Multiply(Local.Rotation, Parent->GetDerivedRotation()) : Local.Rotation;
}

glm::vec3 qzSceneNode::GetDerivedPosition() const
{
    return Parent ? Parent->GetDerivedPosition() + Local.Translation : Local.Translation;
}

void qzSceneNode::UpdateWorldMatrix()
{
    glm::mat4 local = ComposeMatrix(Local);
    WorldMatrix = Parent ? Multiply(local, Parent->GetWorldMatrix()) : local;
    MatrixValid = true;
}

void qzSceneNode::UpdateWorldBounds()
{
    // Measuring asks for the world matrix and so makes it valid. Bounds marked valid beside an
    // invalid matrix would be missed by TransformChanged, which stops there.
    WorldBounds = MeasureObjects();
    BoundsValid = true;
}

void qzSceneNode::TransformChanged()
{
    if (!MatrixValid)
    {
        return; // and so none below it is
    }
    MatrixValid = false;
    BoundsValid = false;
    for (auto& [id, child] : Children)
    {
        child->TransformChanged();
    }
}

void qzSceneNode::Update(uint32_t ticks)
{
    if (Animation && Animation->Current < Animation->Tracks.size())
    {
        // Goes through SetTransform, so the nodes below become invalid too.
        SetTransform(Animation->Tracks[Animation->Current].Sample(ticks));
    }
}
}
