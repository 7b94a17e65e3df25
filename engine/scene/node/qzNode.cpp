/*
 * Holds a node's own transformation and the list of what hangs from it, without owning the
 * objects. Changes go through the hooks TransformChanged and ObjectsChanged, by which a derived
 * node learns that its matrix or box is out of date. List and back pointer change together, for an
 * object's destructor relies on that pointer.
 */
#include "engine/scene/node/qzNode.h"

#include "engine/scene/node/qzAttachable.h"

#include <algorithm>

namespace QZ3D
{
qzNode::~qzNode()
{
    // Clears the pointers directly: the derived part is gone by now, and its ObjectsChanged can no
    // longer be reached.
    for (qzAttachable* object : Objects)
    {
        object->AttachedNode = nullptr;
    }
}

void qzNode::SetTransform(const MatrixParts& local)
{
    Local = local;
    TransformChanged();
}

void qzNode::SetScale(const glm::vec3& scale)
{
    Local.Scale = scale;
    TransformChanged();
}

void qzNode::SetRotation(const glm::quat& rotation)
{
    Local.Rotation = rotation;
    TransformChanged();
}

void qzNode::SetPosition(const glm::vec3& position)
{
    Local.Translation = position;
    TransformChanged();
}

bool qzNode::AttachObject(qzAttachable& object)
{
    if (object.AttachedNode || GetAttachedObject(object.Name))
    {
        return false;
    }
    Objects.push_back(&object);
    object.AttachedNode = this;
    ObjectsChanged();
    return true;
}

bool qzNode::DetachObject(uint32_t name)
{
    auto found = std::find_if(Objects.begin(), Objects.end(),
                              [name](const qzAttachable* object) { return object->Name == name; });
    if (found == Objects.end())
    {
        return false;
    }
    (*found)->AttachedNode = nullptr;
    // Comes after the pointer is cleared, since erasing makes the iterator invalid.
    Objects.erase(found);
    ObjectsChanged();
    return true;
}

void qzNode::DetachAllObjects()
{
    while (!Objects.empty())
    {
        DetachObject(Objects.back()->Name);
    }
}

qzAttachable* qzNode::GetAttachedObject(uint32_t name) const
{
    for (qzAttachable* object : Objects)
    {
        if (object->Name == name)
        {
            return object;
        }
    }
    return nullptr;
}

qzBoundingBox qzNode::MeasureObjects()
{
    qzBoundingBox box;
    if (!Objects.empty())
    {
        // Starts from a real box, so that the default one does not widen the result.
        box = Objects.front()->BoundingBox;
    }
    for (const qzAttachable* object : Objects)
    {
        box.Include(object->BoundingBox);
    }
    return TransformBox(GetWorldMatrix(), box);
}
}
