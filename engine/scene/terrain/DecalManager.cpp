/*
 * Collects decals per batch and turns them once a frame into quads that follow the ground.
 * BuildGeometry drapes one batch after the other into the shared Vertices, gives each batch's
 * entity its own range of them, and copies the whole into the one mesh at the end. Init has to
 * come before CreateBatch, and the decals of a frame before BuildGeometry, which empties the
 * batches.
 */
#include "engine/scene/terrain/DecalManager.h"

#include "engine/math/FastSin.h"
#include "engine/scene/qzSceneManager.h"
#include "engine/scene/terrain/TerrainGround.h"

#include <algorithm>

namespace QZ3D
{
static gfxPass MakeDecalPass(gfxTexture* texture)
{
    gfxPass pass;
    pass.CullMode = gfxCull::None;
    gfxTextureUnit& unit = pass.TextureUnits.emplace_back();
    unit.Texture = texture;
    unit.AddressU = unit.AddressV = gfxAddress::Clamp;
    unit.MinFilter = unit.MagFilter = gfxFilter::Linear;
    unit.Colour = unit.Alpha = {gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
    // Decals may overlap at the same height, so they blend over each other and leave the depth as
    // it was.
    pass.State.ZWrite = false;
    pass.State.SourceBlend = gfxBlend::SourceAlpha;
    pass.State.TargetBlend = gfxBlend::InverseSourceAlpha;
    return pass;
}

DecalBatch::DecalBatch(qzEntity& entity, qzSceneManager& scene, gfxTexture* texture)
    : Entity(entity), Scene(scene), Material(MakeDecalPass(texture))
{
    // The entity points into the batch, which therefore must stay at its address: it cannot be
    // copied, and the map holds it by pointer.
    Entity.Material = &Material;
    Entity.Visible = false;
}

DecalBatch::~DecalBatch()
{
    // This comes before the members end, so the scene never holds an entity whose material is
    // gone.
    Scene.RemoveEntity(Entity);
}

void DecalBatch::AddDecal(const glm::vec3& position, float halfWidth, float halfDepth, D3DCOLOR colour, float angle)
{
    Decals.push_back({position, halfWidth, halfDepth, colour, angle});
}

void DecalManager::Init(const TerrainGround& ground, gfxMesh& mesh)
{
    Ground = &ground;
    Mesh = &mesh;
}

DecalBatch* DecalManager::CreateBatch(uint32_t key, qzSceneManager& scene, qzRenderQueue& queue, gfxTexture* texture)
{
    if (!Mesh || Batches.contains(key))
    {
        return nullptr;
    }
    qzEntity& entity = scene.PlaceEntity(Mesh);
    entity.SetRenderQueue(&queue);
    // The key was found free above, so this does insert and the map takes over the new batch.
    return Batches.emplace(key, new DecalBatch(entity, scene, texture)).first->second.get();
}

void DecalManager::BuildGeometry()
{
    if (!Mesh)
    {
        return;
    }
    const EffectRoom room(*Mesh);
    // Whole cells that fit both buffers: 1000 vertices and 1200 indices allow min(250, 200) cells,
    // which is 800 vertices.
    const size_t maxVertices = std::min(room.VertexCount / 4, room.IndexCount / 6) * 4;
    Vertices.clear();
    // Batches come in the order of their keys, so when the mesh is full, the higher keys lose
    // their cells first.
    for (auto& [key, batch] : Batches)
    {
        const size_t firstVertex = Vertices.size();
        for (const DecalBatch::Decal& decal : batch->Decals)
        {
            Drape(decal, maxVertices);
        }
        batch->Decals.clear();
        ShowCells(*batch, firstVertex);
    }
    if (!Vertices.empty())
    {
        WriteMesh();
    }
}

// Each cell that the decal touches is drawn whole; outside of the decal the border of the picture goes on.
void DecalManager::Drape(const DecalBatch::Decal& decal, size_t maxVertices)
{
    constexpr float lift = 0.06f; // over the low stones that lie on the ground
    const auto& [centre, halfWidth, halfDepth, colour, angle] = decal;
    // Written as a negation so that NaN is turned away too; zero would divide by zero below.
    if (!(halfWidth > 0.0f && halfDepth > 0.0f))
    {
        return;
    }
    const float cosine = FastSin(HalfPi - angle), sine = FastSin(angle);
    const TerrainGround::CellRange cells =
        Ground->FindCells(centre.x - halfWidth, centre.x + halfWidth, centre.z - halfDepth, centre.z + halfDepth);
    for (uint32_t row = cells.FirstRow; row < cells.EndRow; ++row)
    {
        // The limit is a multiple of four and a cell adds four vertices, so a cell is never cut in
        // half.
        for (uint32_t column = cells.FirstColumn; column < cells.EndColumn && Vertices.size() < maxVertices; ++column)
        {
            for (uint32_t corner = 0; corner < 4; ++corner)
            {
                glm::vec3 point = Ground->GetPoint(row + corner / 2, column + corner % 2);
                // With angle 0, a centre at x 10 and a half width of 2, x 8 gives 0 across the
                // picture and x 12 gives 1. Depth runs the other way: the greatest z is at the
                // top, 0.
                float right = (point.x - centre.x) / halfWidth * 0.5f, down = (centre.z - point.z) / halfDepth * 0.5f;
                point.y += lift;
                Vertices.push_back(
                    {point, colour, {right * cosine - down * sine + 0.5f, right * sine + down * cosine + 0.5f}});
            }
        }
    }
}

void DecalManager::ShowCells(DecalBatch& batch, size_t firstVertex)
{
    const size_t count = Vertices.size() - firstVertex;
    batch.Entity.Visible = count != 0;
    if (count == 0)
    {
        return;
    }
    qzBoundingBox box{Vertices[firstVertex].Position, Vertices[firstVertex].Position};
    for (size_t i = firstVertex; i < Vertices.size(); ++i)
    {
        box.Include(Vertices[i].Position);
    }
    batch.Entity.SetBoundingBox(box);
    // Indices count over the whole mesh. A batch that starts at vertex 8 and adds 12 begins at
    // index 12, has 6 triangles, and counts 20 vertices, since those of earlier batches are
    // included.
    batch.Entity.DrawRange = {.StartIndex = uint32_t(firstVertex / 4 * 6),
                              .VertexCount = uint32_t(Vertices.size()),
                              .PrimitiveCount = uint32_t(count / 2)};
}

void DecalManager::WriteMesh()
{
    const uint32_t cells = uint32_t(Vertices.size() / 4);
    EffectMeshLock lock(*Mesh, 4 * cells, 6 * cells);
    if (lock.Vertices)
    {
        std::ranges::copy(Vertices, lock.Vertices);
        WriteQuads(lock.Indices, cells);
    }
}
}
