#include "engine/scene/gfxMeshInstance.h"

namespace QZ3D
{
gfxMeshInstance::gfxMeshInstance(const gfxVertexFormat& format, uint32_t vertexCapacity, uint32_t indexCapacity)
    : Mesh(CreateMesh(vertexCapacity, gfxBufferKind::Static, format, indexCapacity, gfxBufferKind::Static))
{
}

std::optional<gfxMeshInstance::Range> gfxMeshInstance::Allocate(uint32_t vertexCount, uint32_t indexCount)
{
    if (!Mesh || vertexCount > Mesh->GetVertexBuffer()->GetVertexCount() - UsedVertices ||
        indexCount > Mesh->GetIndexBuffer()->GetIndexCount() - UsedIndices)
    {
        return {};
    }
    Range range{UsedVertices, vertexCount, UsedIndices, indexCount};
    UsedVertices += vertexCount;
    UsedIndices += indexCount;
    return range;
}

void gfxMeshInstance::Clear()
{
    UsedVertices = UsedIndices = 0;
}
}
