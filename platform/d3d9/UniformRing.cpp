/*
 * Fills the parts of one persistently mapped buffer in turn and sets a fence behind each, so that
 * a part is written again only after the card has read it.
 */
#include "platform/d3d9/UniformRing.h"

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

void UniformRing::BeginNextPart()
{
    LastReads[Part] = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    Part = (Part + 1) % PartCount;
    Position = 0;
    // Null until the ring has come round: with four parts, the first three changes go on without a
    // wait.
    if (LastReads[Part])
    {
        glClientWaitSync(LastReads[Part], GL_SYNC_FLUSH_COMMANDS_BIT, GL_TIMEOUT_IGNORED);
        glDeleteSync(LastReads[Part]);
        LastReads[Part] = nullptr;
    }
}
