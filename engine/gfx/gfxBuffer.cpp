/*
 * Creates vertex and index buffers and guards their locking and their life across a device reset.
 * The two Create functions get the device buffer from MakeBuffer, wrap it and register the wrapper
 * with AddResource. For a reset a dynamic buffer is released, and Restore later makes one of the
 * same size without the old contents. Locked is true only while Buffer exists, and one lock must
 * end before the next begins.
 */
#include "engine/gfx/gfxBuffer.h"

#include "engine/gfx/gfxRenderer.h"

namespace QZ3D
{
namespace
{
constexpr D3DUSAGE DynamicUsage = D3DUSAGE_DYNAMIC | D3DUSAGE_WRITEONLY;

struct KindEntry
{
    D3DUSAGE VertexUsage, IndexUsage;
    D3DPOOL Pool;
};
// The number of the kind picks the row. Direct3D wants buffers of the default pool released before
// a reset, which is why ReleaseForReset lets go of dynamic ones alone.
constexpr KindEntry Kinds[] = {
    {DynamicUsage, DynamicUsage, D3DPOOL_DEFAULT},
    {D3DUSAGE_WRITEONLY, D3DUSAGE_NONE, D3DPOOL_MANAGED},
    {DynamicUsage, D3DUSAGE_DYNAMIC, D3DPOOL_SYSTEMMEM},
};

void Make(IDirect3DDevice9& device, uint32_t size, const KindEntry& kind, Ref<IDirect3DVertexBuffer9>& buffer)
{
    buffer = device.CreateVertexBuffer(size, kind.VertexUsage, kind.Pool);
}

void Make(IDirect3DDevice9& device, uint32_t size, const KindEntry& kind, Ref<IDirect3DIndexBuffer9>& buffer)
{
    buffer = device.CreateIndexBuffer(size, kind.IndexUsage, D3DFMT_INDEX16, kind.Pool);
}

template <typename D3DBuffer>
Ref<D3DBuffer> MakeBuffer(uint32_t elementSize, uint32_t count, gfxBufferKind kind)
{
    Ref<D3DBuffer> buffer;
    // Multiplied in 64 bits, since 65536 elements of 65536 bytes would wrap to 0 in 32 bits. The
    // size check below then refuses them, and the sizes computed in the constructors cannot
    // overflow.
    uint64_t size = uint64_t(elementSize) * count;
    if (GetRenderer() && size > 0 && size <= UINT32_MAX && size_t(kind) < std::size(Kinds))
    {
        Make(GetRenderer()->GetDevice(), uint32_t(size), Kinds[size_t(kind)], buffer);
    }
    return buffer;
}

D3DLOCK LockFlags(gfxBufferKind kind, uint32_t offset, gfxLock mode)
{
    if (mode == gfxLock::Read)
    {
        return D3DLOCK_READONLY;
    }
    if (kind != gfxBufferKind::Dynamic)
    {
        return D3DLOCK_NONE;
    }
    // Writing from offset 0 gets fresh memory, and writing at offset 4096 afterwards appends to it
    // without waiting for the draws that use the earlier part.
    return mode == gfxLock::NoOverwrite || offset != 0 ? D3DLOCK_NOOVERWRITE : D3DLOCK_DISCARD;
}
}

template <typename D3DBuffer>
void* gfxBuffer<D3DBuffer>::Lock(uint32_t offset, uint32_t size, gfxLock mode)
{
    if (Locked || !Buffer)
    {
        return nullptr;
    }
    void* data = Buffer->Lock(offset, size, LockFlags(Kind, offset, mode));
    Locked = data != nullptr;
    return data;
}

template <typename D3DBuffer>
void gfxBuffer<D3DBuffer>::Unlock()
{
    if (Locked)
    {
        Buffer->Unlock();
        Locked = false;
    }
}

template <typename D3DBuffer>
void gfxBuffer<D3DBuffer>::ReleaseForReset()
{
    if (Kind == gfxBufferKind::Dynamic)
    {
        ReleaseAll();
    }
}

template <typename D3DBuffer>
bool gfxBuffer<D3DBuffer>::Restore()
{
    if (!Buffer)
    {
        Buffer = MakeBuffer<D3DBuffer>(1, Size, Kind);
    }
    return bool(Buffer);
}

template <typename D3DBuffer>
void gfxBuffer<D3DBuffer>::ReleaseAll()
{
    // Comes first because Unlock needs the buffer, and because a Locked flag left behind would
    // make Lock refuse the restored buffer.
    Unlock();
    Buffer = nullptr;
}

template class gfxBuffer<IDirect3DVertexBuffer9>;
template class gfxBuffer<IDirect3DIndexBuffer9>;

std::unique_ptr<gfxVertexBuffer> CreateVertexBuffer(uint32_t stride, gfxBufferKind kind, uint32_t count)
{
    auto buffer = MakeBuffer<IDirect3DVertexBuffer9>(stride, count, kind);
    if (!buffer)
    {
        return nullptr;
    }
    auto made = std::make_unique<gfxVertexBuffer>(buffer, stride, count, kind);
    AddResource(*made);
    return made;
}

std::unique_ptr<gfxIndexBuffer> CreateIndexBuffer(uint32_t count, gfxBufferKind kind)
{
    auto buffer = MakeBuffer<IDirect3DIndexBuffer9>(sizeof(uint16_t), count, kind);
    if (!buffer)
    {
        return nullptr;
    }
    auto made = std::make_unique<gfxIndexBuffer>(buffer, count, kind);
    AddResource(*made);
    return made;
}
}
