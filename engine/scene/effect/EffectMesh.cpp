/*
 * Makes and fills the meshes that effects write anew for each draw. A caller asks EffectRoom how
 * much fits, opens that much with EffectMeshLock and writes vertices and indices, which the end of
 * the lock hands back to the device.
 */
#include "engine/scene/effect/EffectMesh.h"

#include <algorithm>

namespace QZ3D
{
// As many as an index can name.
constexpr uint32_t MaxVertices = 0x10000;

// Must follow the members of EffectVertex in order and size.
gfxVertexFormat MakeEffectFormat()
{
    return {{gfxElementType::Float3, gfxElementUsage::Position},
            {gfxElementType::Colour, gfxElementUsage::Diffuse},
            {gfxElementType::Float2, gfxElementUsage::TexCoord}};
}

std::unique_ptr<gfxMesh> CreateEffectMesh(uint32_t vertexCount, uint32_t indexCount)
{
    return CreateMesh(vertexCount, gfxBufferKind::Dynamic, MakeEffectFormat(), indexCount, gfxBufferKind::Dynamic);
}

void WriteQuads(uint16_t* indices, size_t quadCount)
{
    // Quad 1 gets 4, 5, 6 and 5, 7, 6. At most 16384 quads fit, as the last corner is then 65535.
    for (size_t i = 0; i < quadCount; ++i, indices += 6)
    {
        auto first = uint16_t(4 * i);
        indices[0] = first;
        indices[1] = indices[3] = first + 1;
        indices[2] = indices[5] = first + 2;
        indices[4] = first + 3;
    }
}

EffectRoom::EffectRoom(const gfxMesh& mesh)
{
    const gfxVertexBuffer* vertices = mesh.GetVertexBuffer();
    const gfxIndexBuffer* indices = mesh.GetIndexBuffer();
    if (vertices && indices && vertices->GetStride() == sizeof(EffectVertex))
    {
        VertexCount = std::min(vertices->GetVertexCount(), MaxVertices);
        IndexCount = indices->GetIndexCount();
    }
}

EffectMeshLock::EffectMeshLock(gfxMesh& mesh, uint32_t vertexCount, uint32_t indexCount) : Mesh(mesh)
{
    EffectRoom room(mesh);
    if (vertexCount == 0 || indexCount == 0 || vertexCount > room.VertexCount || indexCount > room.IndexCount)
    {
        return;
    }
    auto* vertices =
        static_cast<EffectVertex*>(mesh.GetVertexBuffer()->Lock(0, vertexCount * uint32_t(sizeof(EffectVertex))));
    if (!vertices)
    {
        return;
    }
    Indices = static_cast<uint16_t*>(mesh.GetIndexBuffer()->Lock(0, indexCount * uint32_t(sizeof(uint16_t))));
    if (!Indices)
    {
        // Vertices is still null here, so the destructor will not unlock this buffer.
        mesh.GetVertexBuffer()->Unlock();
        return;
    }
    // Set last: a value here tells the destructor that both buffers are locked.
    Vertices = vertices;
}

EffectMeshLock::~EffectMeshLock()
{
    if (Vertices)
    {
        Mesh.GetVertexBuffer()->Unlock();
        Mesh.GetIndexBuffer()->Unlock();
    }
}
}
