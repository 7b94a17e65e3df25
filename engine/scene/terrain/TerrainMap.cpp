/*
 * Draws the ground and water of a map through two meshes that are made once, for the largest map,
 * and filled again by each Load. A chunk is an entity of the scene that draws its own range of the
 * mesh; entities are hidden and used again, and leave the scene when this object goes. Load
 * refuses bad content before it changes anything, then hides the old chunks, loads the heights and
 * writes the buffers. Textures, fog and shaders live in the two materials and so outlast a change
 * of map.
 */
#include "engine/scene/terrain/TerrainMap.h"

#include "engine/gfx/ShaderManager.h"
#include "engine/scene/qzCamera.h"
#include "engine/scene/qzSceneManager.h"

#include <algorithm>
#include <cstring>

namespace QZ3D
{
namespace
{
// Fixed functions lay the four textures over each other: each higher layer covers the result so
// far by its own alpha.
gfxPass MakeGroundPass()
{
    gfxPass pass;
    for (uint32_t layer = 0; layer < TerrainLayerCount; ++layer)
    {
        gfxTextureUnit& unit = pass.TextureUnits.emplace_back();
        unit.AddressU = unit.AddressV = gfxAddress::Clamp;
        unit.MinFilter = unit.MagFilter = unit.MipFilter = gfxFilter::Linear;
        unit.TexCoordIndex = layer;
        unit.Colour = {gfxTextureOp::BlendTextureAlpha, gfxTextureArgument::Texture, gfxTextureArgument::Current};
        unit.Alpha = {gfxTextureOp::SelectArgument2, gfxTextureArgument::Texture, gfxTextureArgument::Current};
    }
    // The lowest layer has nothing beneath it to blend with, so it takes the vertex colour
    // instead.
    pass.TextureUnits[0].Colour = {gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
    pass.State.ZFunc = gfxCompare::Less; // what lies exactly on it is seen, whichever is drawn first
    pass.State.FogMode = gfxFogMode::PerVertex;
    return pass;
}

gfxPass MakeWaterPass()
{
    gfxPass pass;
    pass.CullMode = gfxCull::None;
    gfxTextureUnit& unit = pass.TextureUnits.emplace_back();
    unit.MinFilter = unit.MagFilter = unit.MipFilter = gfxFilter::Linear;
    unit.Colour = {gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
    // The second argument is the vertex colour, so the alpha of the texture has no say in how
    // clear the water is.
    unit.Alpha = {gfxTextureOp::SelectArgument2, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
    pass.State.SourceBlend = gfxBlend::SourceAlpha;
    pass.State.TargetBlend = gfxBlend::InverseSourceAlpha;
    pass.State.FogMode = gfxFogMode::PerVertex;
    return pass;
}

// No chunks when the device has not got the mesh.
template <typename Vertex>
std::vector<TerrainChunk> Write(const gfxMesh* mesh, const TerrainContent& content, const TerrainGround& ground,
                                std::vector<TerrainChunk> (&write)(const TerrainContent&, const TerrainGround&, Vertex*,
                                                                   uint16_t*))
{
    if (!mesh)
    {
        return {};
    }
    gfxVertexBuffer& vertexBuffer = *mesh->GetVertexBuffer();
    gfxIndexBuffer& indexBuffer = *mesh->GetIndexBuffer();
    auto* vertices = static_cast<Vertex*>(vertexBuffer.Lock());
    auto* indices = static_cast<uint16_t*>(indexBuffer.Lock());
    std::vector<TerrainChunk> chunks;
    // Writing needs both, but each is unlocked below even if the other one failed.
    if (vertices && indices)
    {
        chunks = write(content, ground, vertices, indices);
    }
    vertexBuffer.Unlock();
    indexBuffer.Unlock();
    return chunks;
}
}

TerrainMap::TerrainMap(qzRenderQueue& groundQueue, qzRenderQueue& waterQueue, qzSceneManager& scene,
                       const qzCamera& camera)
    : Scene(scene), Camera(camera), GroundSurface(groundQueue, MakeGroundPass()),
      WaterSurface(waterQueue, MakeWaterPass())
{
    // The chunks of the ground share the indices of one, moved by a base vertex. Water needs room
    // for its own in each chunk, since the wet cells differ.
    GroundSurface.Mesh = CreateMesh(MaxTerrainChunks * GroundVerticesPerChunk, gfxBufferKind::Static,
                                    MakeTerrainFormat(), IndicesPerChunk, gfxBufferKind::Static);
    WaterSurface.Mesh = CreateMesh(MaxTerrainChunks * WaterPointsPerChunk, gfxBufferKind::Static, MakeEffectFormat(),
                                   MaxTerrainChunks * IndicesPerChunk, gfxBufferKind::Static);
    Uncovered = CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    if (Uncovered)
    {
        // White leaves the vertex colour as it is in the lowest layer, and an alpha of 0 lets a
        // higher layer cover nothing.
        constexpr D3DCOLOR clear = 0x00FFFFFF;
        Uncovered->Fill(&clear, 0, 0, 1, 1);
    }
    SetTextures({});
    SetFog(40, 80);
}

TerrainMap::~TerrainMap()
{
    // The entities are placed in the scene but point to materials and meshes of this object, so
    // they have to go first.
    for (const Surface* surface : {&GroundSurface, &WaterSurface})
    {
        for (const qzEntity* entity : surface->Entities)
        {
            Scene.RemoveEntity(*entity);
        }
    }
}

bool TerrainMap::Load(const TerrainContent& content)
{
    if (!content.IsSound())
    {
        return false;
    }
    Clear();
    // Comes before the writing, which takes the places of the points from it.
    Ground.Load(content);
    Show(GroundSurface, Write(GroundSurface.Mesh.get(), content, Ground, WriteGroundSurface));
    Show(WaterSurface, Write(WaterSurface.Mesh.get(), content, Ground, WriteWaterSurface));
    // Their times start together, or chunks that the last map had, too, would show another frame than the new ones.
    for (qzEntity* entity : WaterSurface.Entities)
    {
        entity->ClearControllers();
        entity->AddController(WaterAnimation);
    }
    return true;
}

void TerrainMap::Clear()
{
    Hide(GroundSurface);
    Hide(WaterSurface);
    Ground.Clear();
}

void TerrainMap::Hide(Surface& surface)
{
    for (qzEntity* entity : surface.Entities)
    {
        entity->Visible = false;
    }
}

void TerrainMap::Show(Surface& surface, const std::vector<TerrainChunk>& chunks)
{
    // Entities beyond the number of chunks stay hidden, as Clear left them.
    for (size_t i = 0; i < chunks.size(); ++i)
    {
        if (i == surface.Entities.size())
        {
            AddEntity(surface);
        }
        qzEntity& entity = *surface.Entities[i];
        entity.DrawRange = chunks[i].Range;
        entity.SetBoundingBox(chunks[i].Box);
        entity.Visible = true;
    }
}

void TerrainMap::AddEntity(Surface& surface)
{
    qzEntity& entity = Scene.PlaceEntity(surface.Mesh.get());
    entity.Material = &surface.Material;
    entity.SetRenderQueue(&surface.Queue);
    surface.Entities.push_back(&entity);
}

void TerrainMap::SetTextures(const std::array<gfxTexture*, TerrainLayerCount>& textures)
{
    for (uint32_t layer = 0; layer < TerrainLayerCount; ++layer)
    {
        GroundSurface.Material.GetFirstPass()->TextureUnits[layer].Texture =
            textures[layer] ? textures[layer] : Uncovered.get();
    }
}

void TerrainMap::SetWaterFrames(std::vector<gfxTexture*> frames, uint32_t millisecondsForEach)
{
    // Counted before the list is moved away.
    const auto count = uint32_t(frames.size());
    WaterAnimation.Textures = std::move(frames);
    WaterAnimation.Frames.Times.clear();
    WaterAnimation.Frames.Values.clear();
    // Three frames of 100 milliseconds give the times 0, 100, 200, 300 and the values 0, 1, 2, 0.
    // Without frames there are no keys.
    for (uint32_t key = 0; count > 0 && key <= count; ++key) // the last one leads back to the first frame
    {
        WaterAnimation.Frames.Times.push_back(key * millisecondsForEach);
        WaterAnimation.Frames.Values.push_back(key % count);
    }
}

void TerrainMap::SetFog(uint32_t begin, uint32_t end)
{
    // 40 and 80 become 40.08. An end of 1000 would spill into the whole part, where the beginning
    // stands.
    end = std::min(end, 999u);
    FogValue = float(begin) + float(end) * 0.001f;
    for (gfxMaterial* material : {&GroundSurface.Material, &WaterSurface.Material})
    {
        gfxPassState& state = material->GetFirstPass()->State;
        state.FogStart = float(begin);
        state.FogEnd = float(end);
    }
}

void TerrainMap::SetFogColour(D3DCOLOR colour)
{
    GroundSurface.Material.GetFirstPass()->State.FogColour = WaterSurface.Material.GetFirstPass()->State.FogColour =
        colour;
}

D3DCOLOR TerrainMap::GetFogColour() const
{
    // One stands for both, since SetFogColour gives them the same.
    return GroundSurface.Material.Techniques[0].Passes[0].State.FogColour;
}

void TerrainMap::ShowShadows(const glm::mat4& lightViewProjection, uint32_t textureSize)
{
    ShadowTextureSize = float(textureSize);
    if (SetShaders("./Mod/Shader/TerrainShadowMapVS.fx", "./Mod/Shader/TerrainShadowMapPS.fx"))
    {
        gfxPass& pass = *GroundSurface.Material.GetFirstPass();
        // This holds the address of the matrix, not a copy, so the matrix must live as long as the
        // binding. The size comes by value and is kept in a member for the constant below.
        Bind(*pass.VertexShader, "gLightViewProjMatrix", [matrix = &lightViewProjection] { return *matrix; });
        Bind(*pass.PixelShader, "gTextureDim", [&] { return ShadowTextureSize; });
    }
}

void TerrainMap::ShowNoShadows()
{
    SetShaders("./Mod/Shader/TerrainUnShadowMapVS.fx", "./Mod/Shader/TerrainUnShadowMapPS.fx");
}

// False when one is missing: then neither is used.
bool TerrainMap::SetShaders(const char* vertexShader, const char* pixelShader)
{
    gfxPass& pass = *GroundSurface.Material.GetFirstPass();
    // The old constants belong to the shaders that are about to be replaced.
    pass.Constants.clear();
    pass.VertexShader = ShaderManager::Instance().LoadVertexShader(vertexShader, "main");
    pass.PixelShader = ShaderManager::Instance().LoadPixelShader(pixelShader, "main");
    if (!pass.VertexShader || !pass.PixelShader)
    {
        pass.VertexShader = nullptr;
        pass.PixelShader = nullptr;
        return false;
    }
    // These are called after this function has returned. They reach members through this object; a
    // local variable taken by reference would be gone by then.
    Bind(*pass.VertexShader, "gViewProjMatrix", [&] { return Camera.GetViewProjMatrix(); });
    Bind(*pass.VertexShader, "gViewPosition", [&] { return Camera.GetPosition(); });
    Bind(*pass.VertexShader, "gFogBeginEnd", [&] { return FogValue; });
    return true;
}

// The shader says how much a constant takes, and shaders come from outside: they are handed room for the largest.
template <typename Shader, typename Value>
void TerrainMap::Bind(Shader& shader, const char* name, Value value)
{
    gfxShaderConstant* constant = shader.GetConstant(name);
    if (!constant)
    {
        return;
    }
    // The constants share one buffer, so each must be taken from it before the next is asked for.
    // Its 16 floats hold a matrix, the largest value bound here.
    GroundSurface.Material.GetFirstPass()->Constants.push_back(
        {constant, [this, value]
         {
             const auto current = value();
             static_assert(sizeof(current) <= sizeof(ConstantData));
             std::memcpy(ConstantData.data(), &current, sizeof(current));
             return ConstantData.data();
         }});
}
}
