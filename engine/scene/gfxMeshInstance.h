#pragma once

#include "engine/gfx/gfxMesh.h"
#include "engine/scene/qzEntity.h"

#include <optional>

namespace QZ3D
{
// One large mesh that many models share, so that drawing one after the other changes no buffers.
class gfxMeshInstance
{
public:
    gfxMeshInstance(const gfxVertexFormat& format, uint32_t vertexCapacity, uint32_t indexCapacity);

    // Null when the device refuses it.
    gfxMesh* GetMesh() const { return Mesh.get(); }

    bool HasRoom(size_t vertexCount, size_t indexCount) const
    {
        return Mesh && vertexCount <= VertexCapacity - UsedVertices && indexCount <= IndexCapacity - UsedIndices;
    }
    // Room for one more model of triangles, whose indices count from its own first vertex. Nothing when it is full.
    std::optional<qzDrawRange> Allocate(uint32_t vertexCount, uint32_t indexCount);
    // All models are gone.
    void Clear();

private:
    std::unique_ptr<gfxMesh> Mesh;
    uint32_t VertexCapacity, IndexCapacity;
    uint32_t UsedVertices = 0, UsedIndices = 0;
};
}
