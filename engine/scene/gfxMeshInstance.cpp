/*
 * Hands out ranges of one static mesh, one behind the other, by moving two counters forward. No
 * range is given back alone: Clear resets both counters, and later ranges then overlap the earlier
 * ones.
 */
#include "engine/scene/gfxMeshInstance.h"

namespace QZ3D
{
gfxMeshInstance::gfxMeshInstance(const gfxVertexFormat& format, uint32_t vertexCapacity, uint32_t indexCapacity)
    : Mesh(CreateMesh(vertexCapacity, gfxBufferKind::Static, format, indexCapacity, gfxBufferKind::Static)),
      VertexCapacity(vertexCapacity), IndexCapacity(indexCapacity)
{
}

std::optional<qzDrawRange> gfxMeshInstance::Allocate(uint32_t vertexCount, uint32_t indexCount)
{
    if (!HasRoom(vertexCount, indexCount))
    {
        return {};
    }
    // After 100 vertices and 300 indices, a model with 36 indices starts at vertex 100 and index
    // 300 and has 12 triangles.
    qzDrawRange range{.BaseVertexIndex = int32_t(UsedVertices),
                      .StartIndex = UsedIndices,
                      .StartVertex = UsedVertices,
                      .VertexCount = vertexCount,
                      .PrimitiveCount = indexCount / 3};
    UsedVertices += vertexCount;
    UsedIndices += indexCount;
    return range;
}

void gfxMeshInstance::Clear()
{
    UsedVertices = UsedIndices = 0;
}
}
