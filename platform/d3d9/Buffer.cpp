/*
 * Keeps the content of a vertex or index buffer in an OpenGL buffer object. Lock hands out either
 * the copy in main memory or a mapping of the object itself, and Unlock then uploads the written
 * range or ends the mapping. A second Lock before Unlock fails.
 */
#include "platform/d3d9/Buffer.h"

Buffer::Buffer(uint32_t size, D3DUSAGE usage, D3DPOOL pool)
    : Size(size), HasCopy(pool != D3DPOOL_DEFAULT && !(usage & D3DUSAGE_WRITEONLY))
{
    glCreateBuffers(1, &Name);
    if (HasCopy)
    {
        Copy.resize(size);
    }
    glNamedBufferData(Name, size, HasCopy ? Copy.data() : nullptr,
                      pool == D3DPOOL_DEFAULT ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW);
}

Buffer::~Buffer()
{
    glDeleteBuffers(1, &Name);
}

void* Buffer::Lock(uint32_t offset, uint32_t size, D3DLOCK flags)
{
    // Checking offset first keeps Size - offset from wrapping round.
    if (Locked || offset >= Size || size > Size - offset)
    {
        return nullptr;
    }
    LockedOffset = offset;
    // Size 0 means all from offset on: 100 bytes locked at 40 give 60.
    LockedSize = size == 0 ? Size - offset : size;
    Written = !(flags & D3DLOCK_READONLY);
    if (HasCopy)
    {
        Locked = true;
        return Copy.data() + offset;
    }
    GLbitfield access = Written ? GL_MAP_WRITE_BIT : GL_MAP_READ_BIT;
    if (flags & D3DLOCK_DISCARD)
    {
        access |= GL_MAP_INVALIDATE_BUFFER_BIT;
    }
    else if (flags & D3DLOCK_NOOVERWRITE)
    {
        access |= GL_MAP_UNSYNCHRONIZED_BIT;
    }
    void* mapped = glMapNamedBufferRange(Name, LockedOffset, LockedSize, access);
    Locked = mapped != nullptr;
    return mapped;
}

HRESULT Buffer::Unlock()
{
    if (!Locked)
    {
        return D3DERR_INVALIDCALL;
    }
    Locked = false;
    if (!HasCopy)
    {
        glUnmapNamedBuffer(Name);
    }
    else if (Written)
    {
        glNamedBufferSubData(Name, LockedOffset, LockedSize, Copy.data() + LockedOffset);
    }
    return D3D_OK;
}
