#pragma once

#include "engine/gfx/Codes.h"
#include "engine/gfx/gfxBuffer.h"
#include "engine/gfx/gfxVertexFormat.h"

#include <memory>
#include <vector>

namespace QZ3D
{
// The geometry that a draw takes its range from: a vertex buffer for each stream, and indices or none.
class gfxMesh
{
public:
    gfxMesh(gfxVertexFormat format, std::vector<std::unique_ptr<gfxVertexBuffer>> vertexBuffers,
            std::unique_ptr<gfxIndexBuffer> indexBuffer);
    gfxMesh(const gfxMesh&) = delete;
    gfxMesh& operator=(const gfxMesh&) = delete;
    ~gfxMesh();

    size_t GetVertexBufferCount() const { return VertexBuffers.size(); }
    gfxVertexBuffer* GetVertexBuffer(size_t stream = 0) const;
    gfxIndexBuffer* GetIndexBuffer() const { return IndexBuffer.get(); }
    gfxVertexFormat& GetVertexFormat() { return Format; }

    gfxPrimitive PrimitiveType = gfxPrimitive::TriangleList;

private:
    gfxVertexFormat Format;
    std::vector<std::unique_ptr<gfxVertexBuffer>> VertexBuffers;
    std::unique_ptr<gfxIndexBuffer> IndexBuffer;
};

// One stream. Null without vertices or when the device refuses them; an index count of 0 makes a mesh without indices.
std::unique_ptr<gfxMesh> CreateMesh(uint32_t vertexCount, gfxBufferKind vertexKind, const gfxVertexFormat& format,
                                    uint32_t indexCount, gfxBufferKind indexKind);
}
