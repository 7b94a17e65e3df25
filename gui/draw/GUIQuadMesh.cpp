/*
 * Copies the runs of a canvas into one dynamic vertex buffer and queues one entity for each draw.
 * Show() writes only when the canvas or its position has changed; otherwise it queues the parts of
 * the last write again. Write() gets a large enough buffer from MakeRoom() and has AddParts()
 * split the runs into draws that 16-bit indices can reach.
 */
#include "gui/draw/GUIQuadMesh.h"

#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/material/gfxMaterial.h"
#include "engine/scene/render/qzFlushQueue.h"

#include <algorithm>
#include <bit>

using namespace QZ3D;

namespace UI
{
namespace
{
constexpr uint32_t MostQuadsOfDraw = 0x4000; // whose vertices an index of 16 bits can name

gfxPass MakePass()
{
    gfxPass pass;
    pass.CullMode = gfxCull::None; // a turned quad
    pass.State.SourceBlend = gfxBlend::SourceAlpha;
    pass.State.TargetBlend = gfxBlend::InverseSourceAlpha;
    pass.State.ZEnable = pass.State.ZWrite = false;
    gfxTextureUnit& unit = pass.TextureUnits.emplace_back();
    unit.AddressU = unit.AddressV = gfxAddress::Clamp;
    unit.MinFilter = unit.MagFilter = gfxFilter::Linear;
    unit.Alpha = unit.Colour;
    return pass;
}
}

GUIQuadMesh::Part::Part()
{
    static gfxMaterial shared(MakePass());
    Entity.Material = &shared;
    Entity.AddController(*this);
}

void GUIQuadMesh::Part::Update(qzEntity& entity)
{
    // Replaces what another part has put into the shared material, so it has to run for each part
    // before its draw.
    entity.Material->GetFirstPass()->TextureUnits[0].Texture = Texture;
}

void GUIQuadMesh::Show(GUICanvas& canvas, GUIPoint position, qzOverlayFlushQueue& queue)
{
    if (canvas.IsChanged || position != Position)
    {
        Position = position;
        // Without a buffer the canvas stays marked as changed, and the next frame tries again.
        canvas.IsChanged = !Write(canvas);
    }
    for (size_t i = 0; i < Used; ++i)
    {
        // Fetched in every frame, also for unchanged vertices, as GUIRenderManager::MakeRoom() may
        // have let the engine's texture go since the last write.
        Parts[i].Texture = Parts[i].Source->GetEngineTexture();
        queue.AddItem(Parts[i].Entity);
    }
}

bool GUIQuadMesh::Write(const GUICanvas& canvas)
{
    // Comes before the early returns, so that an empty canvas or a missing buffer leaves no old
    // parts to queue.
    Used = 0;
    size_t count = 0;
    canvas.ForEachRun([&](const GUICanvas::Run& run) { count += run.Vertices.size(); });
    if (count == 0)
    {
        return true;
    }
    gfxVertexBuffer* buffer = MakeRoom(uint32_t(count / 4));
    auto* vertices = buffer ? static_cast<GUIVertex*>(buffer->Lock(0, uint32_t(count * sizeof(GUIVertex)))) : nullptr;
    if (!vertices)
    {
        return false;
    }
    const GUIPoint shift = Position - GUIPoint{0.5f, 0.5f}; // pixels have their middles at whole numbers
    uint32_t quads = 0;
    canvas.ForEachRun(
        [&](const GUICanvas::Run& run)
        {
            AddParts(run, quads);
            // Counts the quads of the runs so far, which tells AddParts() where the next run
            // begins in the buffer.
            quads += uint32_t(run.Vertices.size() / 4);
            for (GUIVertex vertex : run.Vertices)
            {
                vertex.X += shift.X;
                vertex.Y += shift.Y;
                *vertices++ = vertex;
            }
        });
    buffer->Unlock();
    return true;
}

gfxVertexBuffer* GUIQuadMesh::MakeRoom(uint32_t quadCount)
{
    if (!Mesh || Mesh->GetVertexBuffer()->GetVertexCount() < 4 * quadCount)
    {
        // Room for 5 quads becomes room for 8, so a canvas that grows slowly does not need a new
        // mesh each time. The mesh never shrinks.
        quadCount = std::bit_ceil(quadCount);
        // Later draws use the same indices with another base vertex, so more than these are not
        // needed.
        const uint32_t named = std::min(quadCount, MostQuadsOfDraw);
        Mesh = CreateMesh(4 * quadCount, gfxBufferKind::Dynamic,
                          {{gfxElementType::Float4, gfxElementUsage::PositionT},
                           {gfxElementType::Colour, gfxElementUsage::Diffuse},
                           {gfxElementType::Float2, gfxElementUsage::TexCoord}},
                          6 * named, gfxBufferKind::Static);
        void* indices = Mesh ? Mesh->GetIndexBuffer()->Lock() : nullptr;
        if (indices)
        {
            WriteQuads(static_cast<uint16_t*>(indices), named);
            Mesh->GetIndexBuffer()->Unlock();
        }
    }
    return Mesh ? Mesh->GetVertexBuffer() : nullptr;
}

void GUIQuadMesh::AddParts(const GUICanvas::Run& run, uint32_t firstQuad)
{
    const auto end = firstQuad + uint32_t(run.Vertices.size() / 4);
    // A first run of 20000 quads becomes two parts: 16384 quads from vertex 0 and 3616 from vertex
    // 65536.
    for (; firstQuad < end; firstQuad += MostQuadsOfDraw)
    {
        if (Used == Parts.size())
        {
            Parts.emplace_back();
        }
        Part& part = Parts[Used++];
        part.Source = run.Texture;
        const uint32_t count = std::min(end - firstQuad, MostQuadsOfDraw);
        part.Entity.Mesh = Mesh.get();
        part.Entity.DrawRange = {
            .BaseVertexIndex = int32_t(4 * firstQuad), .VertexCount = 4 * count, .PrimitiveCount = 2 * count};
    }
}
}
