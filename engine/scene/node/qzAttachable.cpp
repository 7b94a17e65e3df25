/*
 * Keeps the link to the node true from the object's side: it detaches itself by name when
 * destroyed and reports a new box.
 */
#include "engine/scene/node/qzAttachable.h"

#include "engine/scene/node/qzNode.h"

namespace QZ3D
{
qzAttachable::~qzAttachable()
{
    if (AttachedNode)
    {
        AttachedNode->DetachObject(Name);
    }
}

void qzAttachable::SetBoundingBox(const qzBoundingBox& box)
{
    BoundingBox = box;
    if (AttachedNode)
    {
        AttachedNode->ObjectsChanged();
    }
}
}
