/*
 * Ties vertex and index buffers to the format of their vertices and owns them until the mesh dies.
 * CreateMesh makes the buffers first and builds the mesh only when what was asked for is there.
 */
#include "engine/gfx/gfxMesh.h"

#include "engine/gfx/gfxRenderer.h"

namespace QZ3D
{
gfxMesh::gfxMesh(gfxVertexFormat format, std::vector<std::unique_ptr<gfxVertexBuffer>> vertexBuffers,
                 std::unique_ptr<gfxIndexBuffer> indexBuffer)
    : Format(std::move(format)), VertexBuffers(std::move(vertexBuffers)), IndexBuffer(std::move(indexBuffer))
{
}

gfxMesh::~gfxMesh()
{
    // The body runs before the members are destroyed, so the renderer unbinds the buffers while
    // they still exist.
    if (gfxRenderer* renderer = GetRenderer())
    {
        renderer->Forget(*this);
    }
}

gfxVertexBuffer* gfxMesh::GetVertexBuffer(size_t stream) const
{
    return stream < VertexBuffers.size() ? VertexBuffers[stream].get() : nullptr;
}

std::unique_ptr<gfxMesh> CreateMesh(uint32_t vertexCount, gfxBufferKind vertexKind, const gfxVertexFormat& format,
                                    uint32_t indexCount, gfxBufferKind indexKind)
{
    std::vector<std::unique_ptr<gfxVertexBuffer>> vertexBuffers;
    vertexBuffers.push_back(CreateVertexBuffer(format.GetVertexSize(), vertexKind, vertexCount));
    std::unique_ptr<gfxIndexBuffer> indexBuffer = CreateIndexBuffer(indexCount, indexKind);
    // CreateIndexBuffer also returns null for a count of 0, so the count tells a mesh without
    // indices from a failure.
    if (!vertexBuffers.front() || (indexCount != 0 && !indexBuffer))
    {
        return nullptr;
    }
    return std::make_unique<gfxMesh>(format, std::move(vertexBuffers), std::move(indexBuffer));
}
}
