#pragma once

#include "engine/math/Geometry.h"
#include "engine/math/Transform.h"

#include <cstdint>
#include <vector>

namespace QZ3D
{
class qzAttachable;

// A place in the world that entities hang from. Matrices and boxes are worked out when they are asked for: ask anew
// before each use instead of keeping their address.
class qzNode
{
public:
    qzNode(const qzNode&) = delete;
    qzNode& operator=(const qzNode&) = delete;
    // Lets go of what is attached.
    virtual ~qzNode();

    const glm::vec3& GetScale() const { return Local.Scale; }
    const glm::quat& GetRotation() const { return Local.Rotation; }
    const glm::vec3& GetPosition() const { return Local.Translation; }
    void SetScale(const glm::vec3& scale);
    void SetRotation(const glm::quat& rotation);
    void SetPosition(const glm::vec3& position);

    void Scale(const glm::vec3& factors) { SetScale(Local.Scale * factors); }
    // Turns further, after the rotation that is there.
    void Rotate(const glm::quat& rotation) { SetRotation(Multiply(Local.Rotation, rotation)); }
    void Translate(const glm::vec3& offset) { SetPosition(Local.Translation + offset); }

    const glm::mat4& GetWorldMatrix()
    {
        if (!MatrixValid)
        {
            UpdateWorldMatrix();
        }
        return WorldMatrix;
    }
    // Around all that is attached; without anything a point.
    const qzBoundingBox& GetWorldBounds()
    {
        if (!BoundsValid)
        {
            UpdateWorldBounds();
        }
        return WorldBounds;
    }

    // False when the object hangs somewhere already, or when its name is taken here.
    bool AttachObject(qzAttachable& object);
    bool DetachObject(uint32_t name);
    void DetachAllObjects();
    // Null when there is none of that name.
    qzAttachable* GetAttachedObject(uint32_t name) const;

protected:
    qzNode() = default;

    void SetTransform(const MatrixParts& local);
    qzBoundingBox MeasureObjects();

    // What each frame reads comes first. Who cannot know when it changes leaves it invalid, and is asked each time.
    bool MatrixValid = false;
    bool BoundsValid = false;
    qzBoundingBox WorldBounds;
    glm::mat4 WorldMatrix = IdentityMatrix;
    MatrixParts Local;

private:
    friend class qzAttachable;
    virtual void UpdateWorldMatrix() = 0;
    virtual void UpdateWorldBounds() = 0;
    virtual void TransformChanged() {}
    virtual void ObjectsChanged() {}

    std::vector<qzAttachable*> Objects;
};
}
