#include "platform/d3d9/UniformRing.h"

#include <cstring>

UniformRing::UniformRing()
{
    constexpr GLbitfield access = GL_MAP_WRITE_BIT | GL_MAP_PERSISTENT_BIT | GL_MAP_COHERENT_BIT;
    glCreateBuffers(1, &Name);
    glNamedBufferStorage(Name, PartCount * PartSize, nullptr, access);
    Memory = static_cast<std::byte*>(glMapNamedBufferRange(Name, 0, PartCount * PartSize, access));
    GLint alignment = 0;
    glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &alignment);
    Alignment = size_t(alignment);
}

UniformRing::~UniformRing()
{
    for (GLsync read : LastReads)
    {
        glDeleteSync(read);
    }
    glDeleteBuffers(1, &Name);
}

bool UniformRing::Renew()
{
    if (Position + NeededForDraw <= PartSize)
    {
        return false;
    }
    LastReads[Part] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    Part = (Part + 1) % PartCount;
    Position = 0;
    if (LastReads[Part])
    {
        glClientWaitSync(LastReads[Part], GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
        glDeleteSync(LastReads[Part]);
        LastReads[Part] = nullptr;
    }
    return true;
}

void UniformRing::Write(GLuint binding, std::span<const std::byte> block)
{
    size_t offset = Part * PartSize + Position;
    std::memcpy(Memory + offset, block.data(), block.size());
    glBindBufferRange(GL_UNIFORM_BUFFER, binding, Name, GLintptr(offset), GLsizeiptr(block.size()));
    Position += (block.size() + Alignment - 1) / Alignment * Alignment;
}
