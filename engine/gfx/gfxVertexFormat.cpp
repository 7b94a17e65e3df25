/*
 * Turns a list of vertex elements into a Direct3D 9 vertex declaration and computes vertex sizes
 * from the same table, so that offsets and sizes agree. The declaration is kept until another
 * element is added.
 */
#include "engine/gfx/gfxVertexFormat.h"

#include <map>

namespace QZ3D
{
namespace
{
// Indexed by gfxElementType, so the order must match. The unused entry fills place 7, which has no
// enumerator, and keeps Short4 at 8.
constexpr struct
{
    uint32_t Size;
    D3DDECLTYPE Type;
} Types[] = {
    {4, D3DDECLTYPE_FLOAT1},  {8, D3DDECLTYPE_FLOAT2},   {12, D3DDECLTYPE_FLOAT3},
    {16, D3DDECLTYPE_FLOAT4}, {4, D3DDECLTYPE_D3DCOLOR}, {4, D3DDECLTYPE_UBYTE4},
    {4, D3DDECLTYPE_SHORT2},  {0, D3DDECLTYPE_UNUSED},   {8, D3DDECLTYPE_SHORT4},
};

constexpr struct
{
    D3DDECLUSAGE Usage;
    uint8_t Index;
} Usages[] = {
    {D3DDECLUSAGE_POSITION, 0},  {D3DDECLUSAGE_NORMAL, 0},      {D3DDECLUSAGE_COLOR, 0},
    {D3DDECLUSAGE_COLOR, 1},     {D3DDECLUSAGE_TEXCOORD, 0},    {D3DDECLUSAGE_TANGENT, 0},
    {D3DDECLUSAGE_BINORMAL, 0},  {D3DDECLUSAGE_BLENDWEIGHT, 0}, {D3DDECLUSAGE_BLENDINDICES, 0},
    {D3DDECLUSAGE_POSITIONT, 0},
};

constexpr D3DVERTEXELEMENT9 EndMark{0xFF, 0, D3DDECLTYPE_UNUSED, D3DDECLUSAGE_POSITION, 0};
}

void gfxVertexFormat::AddElement(const gfxVertexElem& element)
{
    Elements.push_back(element);
    // The cached declaration lacks the new element; the next GetDeclaration builds another.
    Declaration = nullptr;
}

uint32_t gfxVertexFormat::GetVertexSize(uint8_t stream) const
{
    uint32_t size = 0;
    for (const gfxVertexElem& element : Elements)
    {
        size += element.Stream == stream ? Types[size_t(element.Type)].Size : 0;
    }
    return size;
}

IDirect3DVertexDeclaration9* gfxVertexFormat::GetDeclaration(IDirect3DDevice9& device)
{
    if (Declaration)
    {
        return Declaration.Get();
    }
    std::vector<D3DVERTEXELEMENT9> list;
    // The next free byte of each stream, starting at 0. Float3, Float3 and Float2 in one stream
    // get offsets 0, 12 and 24, and the vertex has 32 bytes.
    std::map<uint8_t, uint32_t> ends;
    uint8_t texCoords = 0;
    for (const gfxVertexElem& element : Elements)
    {
        const auto& type = Types[size_t(element.Type)];
        const auto& usage = Usages[size_t(element.Usage)];
        // Texture coordinates are counted across all streams, not within each.
        uint8_t index = element.Usage == gfxElementUsage::TexCoord ? texCoords++ : usage.Index;
        uint32_t& offset = ends[element.Stream];
        list.push_back({element.Stream, uint16_t(offset), type.Type, usage.Usage, index});
        offset += type.Size;
    }
    list.push_back(EndMark);
    // After a refusal this stays null, so the next call tries again.
    Declaration = device.CreateVertexDeclaration(list.data());
    return Declaration.Get();
}
}
