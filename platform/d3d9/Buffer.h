#pragma once

#include "platform/d3d9/D3d9.h"

#include <epoxy/gl.h>

// The content of a vertex or index buffer.
class Buffer
{
public:
    Buffer(uint32_t size, D3DUSAGE usage, D3DPOOL pool);
    ~Buffer();
    Buffer(const Buffer&) = delete;
    Buffer& operator=(const Buffer&) = delete;

    GLuint GetName() const { return Name; }
    uint32_t GetSize() const { return Size; }
    void* Lock(uint32_t offset, uint32_t size, D3DLOCK flags);
    HRESULT Unlock();

private:
    GLuint Name = 0;
    uint32_t Size;
    // Buffers of the default pool and those that are only written go straight into the card's memory. The others can be
    // read at any time, so they are kept here too.
    bool HasCopy;
    std::vector<std::byte> Copy;

    bool Locked = false;
    bool Written = false;
    uint32_t LockedOffset = 0, LockedSize = 0;
};

template <typename Interface>
class BufferObject final : public Interface
{
public:
    BufferObject(uint32_t size, D3DUSAGE usage, D3DPOOL pool) : Content(size, usage, pool) {}

    GLuint GetName() const { return Content.GetName(); }
    uint32_t GetSize() const override { return Content.GetSize(); }
    void* Lock(uint32_t offset, uint32_t size, D3DLOCK flags) override { return Content.Lock(offset, size, flags); }
    HRESULT Unlock() override { return Content.Unlock(); }

private:
    Buffer Content;
};
using VertexBuffer = BufferObject<IDirect3DVertexBuffer9>;
using IndexBuffer = BufferObject<IDirect3DIndexBuffer9>;
