#pragma once

#include "engine/gfx/Codes.h"
#include "engine/gfx/gfxResource.h"
#include "platform/d3d9/D3d9.h"

#include <memory>

namespace QZ3D
{
enum class gfxLock : uint32_t
{
    Write = 2,
    Read = 4,
    NoOverwrite = 0x10000008 // the caller leaves alone what was drawn from
};

// What vertex and index buffers have in common. They are made by the functions below.
template <typename D3DBuffer>
class gfxBuffer : public gfxResource
{
public:
    // Size 0 is everything from the offset on. Null when it is locked already or a lost device has taken it. Read only
    // what is locked for reading. A dynamic buffer that is locked for writing from its start may lose its old contents.
    void* Lock(uint32_t offset = 0, uint32_t size = 0, gfxLock mode = gfxLock::Write);
    void Unlock();

    uint32_t GetSize() const { return Size; } // in bytes
    D3DBuffer* GetD3DBuffer() const { return Buffer.Get(); }

    void ReleaseForReset() override;
    bool Restore() override;
    void ReleaseAll() override;

protected:
    gfxBuffer(Ref<D3DBuffer> buffer, uint32_t size, gfxBufferKind kind) : Buffer(buffer), Size(size), Kind(kind) {}

private:
    Ref<D3DBuffer> Buffer;
    uint32_t Size;
    gfxBufferKind Kind;
    bool Locked = false;
};

class gfxVertexBuffer final : public gfxBuffer<IDirect3DVertexBuffer9>
{
public:
    gfxVertexBuffer(Ref<IDirect3DVertexBuffer9> buffer, uint32_t stride, uint32_t count, gfxBufferKind kind)
        : gfxBuffer(buffer, stride * count, kind), Stride(stride)
    {
    }

    uint32_t GetStride() const { return Stride; } // bytes for each vertex
    uint32_t GetVertexCount() const { return GetSize() / Stride; }
    const char* GetTypeName() const override { return "GFXRES_VERTEXBUFFER"; }

private:
    uint32_t Stride;
};

// 16-bit indices.
class gfxIndexBuffer final : public gfxBuffer<IDirect3DIndexBuffer9>
{
public:
    gfxIndexBuffer(Ref<IDirect3DIndexBuffer9> buffer, uint32_t count, gfxBufferKind kind)
        : gfxBuffer(buffer, count * uint32_t(sizeof(uint16_t)), kind)
    {
    }

    uint32_t GetIndexCount() const { return GetSize() / sizeof(uint16_t); }
    const char* GetTypeName() const override { return "GFXRES_INDEXBUFFER"; }
};

// Null when there is nothing to hold, the kind is unknown or the device refuses.
std::unique_ptr<gfxVertexBuffer> CreateVertexBuffer(uint32_t stride, gfxBufferKind kind, uint32_t count);
std::unique_ptr<gfxIndexBuffer> CreateIndexBuffer(uint32_t count, gfxBufferKind kind);
}
