#pragma once

#include "platform/d3d9/D3d9Types.h"

#include <array>
#include <cstddef>
#include <epoxy/gl.h>

// How the texels of a Direct3D format lie in main memory, and as what OpenGL keeps them.
struct TextureFormat
{
    D3DFORMAT Format;
    GLenum Storage;
    GLenum Layout, Type; // of the texels in main memory; Layout is 0 for compressed blocks
    uint32_t BlockSize;  // texels in a row and a column of a block; 1 when nothing is compressed
    uint32_t BlockBytes;
    std::array<GLint, 4> Channels; // what a program reads as red, green, blue and alpha

    bool IsCompressed() const { return Layout == 0; }
    bool Allows(D3DUSAGE usage) const;
    uint32_t RowsOf(uint32_t height) const { return (height + BlockSize - 1) / BlockSize; }
    size_t RowBytes(uint32_t width) const { return size_t(width + BlockSize - 1) / BlockSize * BlockBytes; }
    size_t Bytes(uint32_t width, uint32_t height) const { return RowBytes(width) * RowsOf(height); }
};

// Null for formats that no texture has.
const TextureFormat* FindTextureFormat(D3DFORMAT format);

// Levels of a full chain, down to 1 × 1.
uint32_t FullChainOf(uint32_t width, uint32_t height);
