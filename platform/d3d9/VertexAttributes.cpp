/*
 * Gives vertex elements their attribute locations through one table, where an entry's index is its
 * location. Both ways of asking search the same table, so a Direct3D usage and a shader's name for
 * the same element lead to one number: TEXCOORD with index 1 and "TEXCOORD1" both give 9.
 */
#include "platform/d3d9/VertexAttributes.h"

#include <algorithm>
#include <array>

namespace
{
struct Attribute
{
    D3DDECLUSAGE Usage;
    uint32_t Index;
    std::string_view Semantic;
};

// In the order of their locations
constexpr std::array<Attribute, VertexAttributes::Count> Attributes = {{
    {D3DDECLUSAGE_POSITION, 0, "POSITION0"},
    {D3DDECLUSAGE_NORMAL, 0, "NORMAL0"},
    {D3DDECLUSAGE_COLOR, 0, "COLOR0"},
    {D3DDECLUSAGE_COLOR, 1, "COLOR1"},
    {D3DDECLUSAGE_BLENDWEIGHT, 0, "BLENDWEIGHT0"},
    {D3DDECLUSAGE_BLENDINDICES, 0, "BLENDINDICES0"},
    {D3DDECLUSAGE_TANGENT, 0, "TANGENT0"},
    {D3DDECLUSAGE_BINORMAL, 0, "BINORMAL0"},
    {D3DDECLUSAGE_TEXCOORD, 0, "TEXCOORD0"},
    {D3DDECLUSAGE_TEXCOORD, 1, "TEXCOORD1"},
    {D3DDECLUSAGE_TEXCOORD, 2, "TEXCOORD2"},
    {D3DDECLUSAGE_TEXCOORD, 3, "TEXCOORD3"},
    {D3DDECLUSAGE_TEXCOORD, 4, "TEXCOORD4"},
    {D3DDECLUSAGE_TEXCOORD, 5, "TEXCOORD5"},
    {D3DDECLUSAGE_TEXCOORD, 6, "TEXCOORD6"},
    {D3DDECLUSAGE_TEXCOORD, 7, "TEXCOORD7"},
}};

template <typename Condition>
int Find(Condition condition)
{
    auto found = std::ranges::find_if(Attributes, condition);
    return found == Attributes.end() ? -1 : int(found - Attributes.begin());
}
}

int VertexAttributes::GetLocation(D3DDECLUSAGE usage, uint32_t usageIndex)
{
    // A transformed position shares the location of a plain one; without this it would not be
    // found in the table.
    if (usage == D3DDECLUSAGE_POSITIONT)
    {
        usage = D3DDECLUSAGE_POSITION;
    }
    return Find([&](const Attribute& one) { return one.Usage == usage && one.Index == usageIndex; });
}

int VertexAttributes::GetLocation(std::string_view semantic)
{
    return Find([&](const Attribute& one) { return one.Semantic == semantic; });
}

std::string_view VertexAttributes::GetSemantic(int location)
{
    // Throws for a location outside the table, also for the -1 of a failed search, which becomes a
    // huge size_t.
    return Attributes.at(size_t(location)).Semantic;
}
