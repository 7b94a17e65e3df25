#pragma once

#include "platform/d3d9/D3d9.h"

#include <array>
#include <epoxy/gl.h>

constexpr uint32_t StreamCount = 16;

class VertexDeclaration final : public IDirect3DVertexDeclaration9
{
public:
    // Null for a list that no vertex can have.
    static Ref<VertexDeclaration> Make(const D3DVERTEXELEMENT9* elements);
    ~VertexDeclaration();

    // A vertex array whose bindings are the streams.
    GLuint GetName() const { return Name; }
    // A bit for each stream that is read.
    uint32_t GetStreams() const { return Streams; }
    bool HasPositionT() const { return PositionT; }
    // Components of each TEXCOORD element; 0 without one.
    const std::array<uint8_t, 8>& GetCoordinateSizes() const { return CoordinateSizes; }

private:
    VertexDeclaration();
    bool Add(const D3DVERTEXELEMENT9& element);

    GLuint Name = 0;
    uint32_t Streams = 0;
    bool PositionT = false;
    std::array<uint8_t, 8> CoordinateSizes = {};
};
