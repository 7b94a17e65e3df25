#pragma once

#include "platform/d3d9/D3d9.h"

#include <initializer_list>
#include <vector>

namespace QZ3D
{
enum class gfxElementType : uint8_t
{
    Float1,
    Float2,
    Float3,
    Float4,
    Colour, // 0xAARRGGBB
    UByte4,
    Short2,
    Short4 = 8
};

enum class gfxElementUsage : uint8_t
{
    Position,
    Normal,
    Diffuse,
    Specular,
    TexCoord, // numbered in the order in which they are added
    Tangent,
    Binormal,
    BlendWeight,
    BlendIndices,
    PositionT // x, y in pixels, z, 1 / w
};

struct gfxVertexElem
{
    gfxElementType Type;
    gfxElementUsage Usage;
    uint8_t Stream = 0;
};

// What a vertex consists of. The elements of a stream follow each other without gaps.
class gfxVertexFormat
{
public:
    gfxVertexFormat() = default;
    gfxVertexFormat(std::initializer_list<gfxVertexElem> elements) : Elements(elements) {}

    void AddElement(const gfxVertexElem& element);
    uint32_t GetVertexSize(uint8_t stream = 0) const;

    // Made when it is first needed; null when the device refuses it.
    IDirect3DVertexDeclaration9* GetDeclaration(IDirect3DDevice9& device);

private:
    std::vector<gfxVertexElem> Elements;
    Ref<IDirect3DVertexDeclaration9> Declaration;
};
}
