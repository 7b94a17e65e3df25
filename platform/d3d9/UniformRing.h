#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <epoxy/gl.h>
#include <span>

// Memory for uniform blocks that the card reads while the next ones are written. A block stays bound, and as it was
// written, until Renew() gives true.
class UniformRing
{
public:
    UniformRing();
    ~UniformRing();
    UniformRing(const UniformRing&) = delete;
    UniformRing& operator=(const UniformRing&) = delete;

    // Ask before the blocks of a draw are written. True: each block must be written again, whether it changed or not.
    bool Renew()
    {
        if (Position + NeededForDraw <= PartSize)
        {
            return false;
        }
        BeginNextPart();
        return true;
    }
    // No block is larger than LargestBlock. Draws may read only what is given of it.
    void Write(GLuint binding, std::span<const std::byte> part, size_t blockSize)
    {
        size_t offset = Part * PartSize + Position;
        std::memcpy(Memory + offset, part.data(), part.size());
        glBindBufferRange(GL_UNIFORM_BUFFER, binding, Name, GLintptr(offset), GLsizeiptr(blockSize));
        Position += (part.size() + Alignment - 1) & -Alignment; // which is a power of 2
    }
    void Write(GLuint binding, std::span<const std::byte> block) { Write(binding, block, block.size()); }

    static constexpr size_t LargestBlock = 64 << 10;

private:
    void BeginNextPart();

    static constexpr size_t PartCount = 4;
    static constexpr size_t PartSize = 2 << 20;
    static constexpr size_t NeededForDraw = 8 * LargestBlock;

    GLuint Name = 0;
    std::byte* Memory = nullptr;
    size_t Alignment;
    size_t Part = 0, Position = 0;
    std::array<GLsync, PartCount> LastReads = {};
};
