#pragma once

#include "engine/math/Geometry.h"

#include <cstdint>

namespace QZ3D
{
class qzNode;

// What hangs from a node: it has a name and takes up room.
class qzAttachable
{
public:
    qzAttachable(const qzAttachable&) = delete;
    qzAttachable& operator=(const qzAttachable&) = delete;

    // Null while it hangs from none.
    qzNode* GetAttachedNode() const { return AttachedNode; }
    uint32_t GetName() const { return Name; }

    // In the space of the node.
    const qzBoundingBox& GetBoundingBox() const { return BoundingBox; }
    void SetBoundingBox(const qzBoundingBox& box);

protected:
    explicit qzAttachable(uint32_t name) : Name(name) {}
    // Leaves its node.
    ~qzAttachable();

private:
    friend class qzNode;

    qzNode* AttachedNode = nullptr;
    uint32_t Name;
    qzBoundingBox BoundingBox;
};
}
