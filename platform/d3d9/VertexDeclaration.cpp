/*
 * Builds an OpenGL vertex array from a Direct3D list of vertex elements. Make passes the elements
 * to Add one by one and gives up the whole declaration at the first refusal. Add describes one
 * attribute and ties it to the binding with its stream's number, so buffers can change without a
 * new format.
 */
#include "platform/d3d9/VertexDeclaration.h"

#include "platform/d3d9/VertexAttributes.h"

namespace
{
struct ElementType
{
    GLint Size; // GL_BGRA counts as a size
    GLenum Type;
    GLboolean Normalised;
    uint8_t Components;
};
// In the order of D3DDECLTYPE.
constexpr ElementType ElementTypes[] = {
    {1, GL_FLOAT, GL_FALSE, 1},
    {2, GL_FLOAT, GL_FALSE, 2},
    {3, GL_FLOAT, GL_FALSE, 3},
    {4, GL_FLOAT, GL_FALSE, 4},
    {GL_BGRA, GL_UNSIGNED_BYTE, GL_TRUE, 4},
    {4, GL_UNSIGNED_BYTE, GL_FALSE, 4},
    {2, GL_SHORT, GL_FALSE, 2},
    {4, GL_SHORT, GL_FALSE, 4},
};
constexpr uint16_t EndOfList = 0xFF;
constexpr uint16_t LargestOffset = 2047; // what every OpenGL accepts
}

VertexDeclaration::VertexDeclaration()
{
    glCreateVertexArrays(1, &Name);
}

VertexDeclaration::~VertexDeclaration()
{
    glDeleteVertexArrays(1, &Name);
}

Ref<VertexDeclaration> VertexDeclaration::Make(const D3DVERTEXELEMENT9* elements)
{
    Ref declaration(new VertexDeclaration);
    // Only the end mark stops the loop, so the list must have one.
    for (; elements->Stream != EndOfList; ++elements)
    {
        if (!declaration->Add(*elements))
        {
            return nullptr;
        }
    }
    return declaration;
}

bool VertexDeclaration::Add(const D3DVERTEXELEMENT9& element)
{
    // The types behind SHORT4 are refused here, which also keeps the index within ElementTypes.
    if (element.Stream >= StreamCount || element.Offset > LargestOffset || element.Type >= std::size(ElementTypes))
    {
        return false;
    }
    const ElementType& type = ElementTypes[element.Type];
    PositionT |= element.Usage == D3DDECLUSAGE_POSITIONT;
    if (element.Usage == D3DDECLUSAGE_TEXCOORD && element.UsageIndex < CoordinateSizes.size())
    {
        CoordinateSizes[element.UsageIndex] = type.Components;
    }
    int location = VertexAttributes::GetLocation(element.Usage, element.UsageIndex);
    // No program can read it, so its stream is not asked for, but PositionT and the coordinate
    // size stay noted.
    if (location < 0)
    {
        return true;
    }
    Streams |= 1u << element.Stream;
    glEnableVertexArrayAttrib(Name, GLuint(location));
    glVertexArrayAttribBinding(Name, GLuint(location), element.Stream);
    glVertexArrayAttribFormat(Name, GLuint(location), type.Size, type.Type, type.Normalised, element.Offset);
    return true;
}
