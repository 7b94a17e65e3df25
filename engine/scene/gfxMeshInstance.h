#pragma once

#include "engine/gfx/gfxMesh.h"

#include <optional>

namespace QZ3D
{
// One large mesh that many models share, so that drawing one after the other changes no buffers.
class gfxMeshInstance
{
public:
    struct Range
    {
        uint32_t FirstVertex, VertexCount;
        uint32_t FirstIndex, IndexCount;
    };

    // Indices have 16 bits and count from the first vertex of their model.
    gfxMeshInstance(const gfxVertexFormat& format, uint32_t vertexCapacity, uint32_t indexCapacity);

    // Null when the device refuses it.
    gfxMesh* GetMesh() const { return Mesh.get(); }

    // Room for one more model; nothing when it does not fit.
    std::optional<Range> Allocate(uint32_t vertexCount, uint32_t indexCount);
    // All models are gone.
    void Clear();

private:
    std::unique_ptr<gfxMesh> Mesh;
    uint32_t UsedVertices = 0, UsedIndices = 0;
};
}
