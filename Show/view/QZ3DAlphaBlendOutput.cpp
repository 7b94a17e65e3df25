/*
 * Draws a textured rectangle on the screen, blended by alpha. Two layers each hold a texture and
 * the part of it that shows. With each update the registry calls Draw, which computes four
 * corners, writes them into a dynamic mesh and queues the entity, so what the setters change is
 * seen from the next Draw on.
 */
#include "Show/view/QZ3DAlphaBlendOutput.h"

#include "engine/gfx/gfxMesh.h"
#include "engine/gfx/gfxTexture.h"
#include "engine/scene/render/qzFlushQueue.h"

#include <cstring>

using namespace QZ3D;

namespace
{
// Copied into the mesh as bytes, so order and sizes must match the elements in MakeMesh.
struct Vertex
{
    glm::vec4 Position;
    D3DCOLOR Colour;
    std::array<glm::vec2, 2> Coordinates;
};

std::unique_ptr<gfxMesh> MakeMesh()
{
    auto mesh = CreateMesh(4, gfxBufferKind::Dynamic,
                           {{gfxElementType::Float4, gfxElementUsage::PositionT},
                            {gfxElementType::Colour, gfxElementUsage::Diffuse},
                            {gfxElementType::Float2, gfxElementUsage::TexCoord},
                            {gfxElementType::Float2, gfxElementUsage::TexCoord}},
                           0, gfxBufferKind::Dynamic);
    if (mesh)
    {
        // As a strip, four corners make two triangles without indices.
        mesh->PrimitiveType = gfxPrimitive::TriangleStrip;
    }
    return mesh;
}

gfxPass MakePass()
{
    gfxPass pass;
    pass.State.SourceBlend = gfxBlend::SourceAlpha;
    pass.State.TargetBlend = gfxBlend::InverseSourceAlpha;
    // The rectangle lies on the screen, not in the world, so depth neither hides it nor is changed
    // by it.
    pass.State.ZEnable = pass.State.ZWrite = false;
    return pass;
}
}

QZ3DAlphaBlendOutput::QZ3DAlphaBlendOutput(qzOverlayFlushQueue& queue, std::u16string_view picture,
                                           std::u16string_view shape)
    : Queue(queue), Mesh(MakeMesh()), Material(MakePass()), Entity(Mesh.get(), 0)
{
    Entity.Material = &Material;
    Entity.DrawRange = {.VertexCount = 4, .PrimitiveCount = 2};
    SetTexture(picture);
    SetSecondTexture(shape);
    AlphaBlendOutputRegistry::Instance().Add(this);
}

QZ3DAlphaBlendOutput::~QZ3DAlphaBlendOutput()
{
    AlphaBlendOutputRegistry::Instance().Remove(this);
}

void QZ3DAlphaBlendOutput::SetTexture(std::u16string_view picture)
{
    LoadTexture(Layers[0], picture);
}

void QZ3DAlphaBlendOutput::SetSecondTexture(std::u16string_view shape)
{
    LoadTexture(Layers[1], shape);
    if (const gfxTexture* texture = Layers[1].Texture.get())
    {
        SetSecondRect({glm::vec2(0.0f), {texture->GetWidth(), texture->GetHeight()}});
    }
}

void QZ3DAlphaBlendOutput::LoadTexture(Layer& changed, std::u16string_view path)
{
    changed.Texture = CreateTextureFromFile(path);
    // Built anew for both layers: the units hold bare pointers, and the one to the replaced
    // texture must go.
    std::vector<gfxTextureUnit>& units = Material.GetFirstPass()->TextureUnits;
    units.clear();
    for (uint32_t i = 0; i < Layers.size(); ++i)
    {
        if (Layers[i].Texture)
        {
            gfxTextureUnit& unit = units.emplace_back();
            unit.Texture = Layers[i].Texture.get();
            // The index follows the layer, not the unit: a shape without a picture still uses the
            // second coordinates.
            unit.TexCoordIndex = i;
            unit.AddressU = unit.AddressV = gfxAddress::Clamp;
            unit.MinFilter = unit.MagFilter = gfxFilter::Linear;
            unit.Alpha = unit.Colour;
        }
    }
}

void QZ3DAlphaBlendOutput::SetRect(const Area& area, float scale)
{
    Size = area.RightBottom - area.LeftTop;
    // With an area from 0 to 100 and a scale of 2, the middle is 50 and the half 25: texels 25 to
    // 75 fill the same 100 pixels.
    glm::vec2 middle = (area.LeftTop + area.RightBottom) * 0.5f, half = Size * (0.5f / scale);
    Layers[0].Shown = {middle - half, middle + half};
}

void QZ3DAlphaBlendOutput::SetSecondRect(const Area& area)
{
    Layers[1].Shown = area;
}

void QZ3DAlphaBlendOutput::Draw()
{
    if (Entity.Visible && Layers[0].Texture && Mesh && WriteVertices())
    {
        Queue.AddItem(Entity);
    }
}

glm::vec2 QZ3DAlphaBlendOutput::Layer::GetCoordinates(const glm::vec2& corner) const
{
    if (!Texture)
    {
        return glm::vec2(0.0f);
    }
    // Texels 25 to 75 of a texture 200 wide become 0.125 to 0.375.
    return (Shown.LeftTop + corner * (Shown.RightBottom - Shown.LeftTop)) /
           glm::vec2(Texture->GetWidth(), Texture->GetHeight());
}

// In each frame: a lost device forgets them.
bool QZ3DAlphaBlendOutput::WriteVertices()
{
    std::array<Vertex, 4> vertices;
    for (uint32_t i = 0; i < vertices.size(); ++i)
    {
        // Gives left top, right top, left bottom, right bottom, the order that the strip needs.
        const glm::vec2 corner(i % 2, i / 2);
        const glm::vec2 place = Position + corner * Size - 0.5f; // pixels have their middles at whole numbers
        vertices[i] = {
            glm::vec4(place, 0, 1), Colour, {Layers[0].GetCoordinates(corner), Layers[1].GetCoordinates(corner)}};
    }
    // If locking fails, the false result keeps Draw from queueing the entity with old corners.
    void* target = Mesh->GetVertexBuffer()->Lock();
    if (target)
    {
        std::memcpy(target, vertices.data(), sizeof(vertices));
        Mesh->GetVertexBuffer()->Unlock();
    }
    return target;
}
