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
// Far from the names of all other entities.
constexpr uint32_t FirstGroundName = 0xF0000000, FirstWaterName = 0xC0000000;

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
    pass.TextureUnits[0].Colour = {gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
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
    unit.Alpha = {gfxTextureOp::SelectArgument2, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
    pass.State.SourceBlend = gfxBlend::SourceAlpha;
    pass.State.TargetBlend = gfxBlend::InverseSourceAlpha;
    pass.State.FogMode = gfxFogMode::PerVertex;
    return pass;
}

template <typename Buffer, typename Element>
void Fill(Buffer* buffer, const std::vector<Element>& elements)
{
    if (void* target = buffer ? buffer->Lock() : nullptr)
    {
        std::memcpy(target, elements.data(), elements.size() * sizeof(Element));
        buffer->Unlock();
    }
}
}

TerrainMap::TerrainMap(qzRenderQueue& groundQueue, qzRenderQueue& waterQueue, qzSceneManager& scene,
                       const qzCamera& camera)
    : GroundQueue(groundQueue), WaterQueue(waterQueue), Scene(scene), Camera(camera), GroundMaterial(MakeGroundPass()),
      WaterMaterial(MakeWaterPass())
{
    Uncovered = CreateTexture(1, 1, gfxFormat::A8R8G8B8, gfxTextureKind::Managed);
    if (Uncovered)
    {
        constexpr D3DCOLOR clear = 0x00FFFFFF;
        Uncovered->Fill(&clear, 0, 0, 1, 1);
    }
    SetTextures({});
    SetFog(40, 80);
}

TerrainMap::~TerrainMap()
{
    Clear();
}

bool TerrainMap::Load(const TerrainContent& content)
{
    if (!content.IsSound())
    {
        return false;
    }
    Clear();
    Ground.Load(content);
    GroundMesh =
        Show(BuildGroundSurface(content, Ground), MakeTerrainFormat(), FirstGroundName, GroundQueue, GroundMaterial);
    WaterMesh = Show(BuildWaterSurface(content, Ground), MakeEffectFormat(), FirstWaterName, WaterQueue, WaterMaterial);
    return true;
}

void TerrainMap::Clear()
{
    for (uint32_t name : Shown)
    {
        Scene.DestroyEntity(name);
        Scene.GetRootNode().DestroyChild(name);
    }
    Shown.clear();
    GroundMesh.reset();
    WaterMesh.reset();
    Ground.Clear();
}

template <typename Vertex>
std::unique_ptr<gfxMesh> TerrainMap::Show(const TerrainSurface<Vertex>& surface, const gfxVertexFormat& format,
                                          uint32_t firstName, qzRenderQueue& queue, gfxMaterial& material)
{
    auto mesh = CreateMesh(uint32_t(surface.Vertices.size()), gfxBufferKind::Static, format,
                           uint32_t(surface.Indices.size()), gfxBufferKind::Static);
    if (!mesh)
    {
        return nullptr;
    }
    Fill(mesh->GetVertexBuffer(), surface.Vertices);
    Fill(mesh->GetIndexBuffer(), surface.Indices);
    for (const TerrainChunk& chunk : surface.Chunks)
    {
        uint32_t name = firstName++;
        qzEntity* entity = Scene.CreateEntity(name, mesh.get());
        qzSceneNode* node = entity ? Scene.GetRootNode().CreateChild(name) : nullptr;
        if (!node)
        {
            continue;
        }
        node->AttachObject(*entity);
        entity->Material = &material;
        entity->DrawRange = chunk.Range;
        entity->SetBoundingBox(chunk.Box);
        entity->SetRenderQueue(&queue);
        if (&material == &WaterMaterial)
        {
            entity->AddController(WaterAnimation);
        }
        Shown.push_back(name);
    }
    return mesh;
}

void TerrainMap::SetTextures(const std::array<gfxTexture*, TerrainLayerCount>& textures)
{
    for (uint32_t layer = 0; layer < TerrainLayerCount; ++layer)
    {
        GroundMaterial.GetFirstPass()->TextureUnits[layer].Texture =
            textures[layer] ? textures[layer] : Uncovered.get();
    }
}

gfxTexture* TerrainMap::GetWaterTexture(uint32_t frame)
{
    if (frame >= MaxWaterFrames)
    {
        return nullptr;
    }
    if (!WaterTextures[frame])
    {
        WaterTextures[frame] = CreateTexture(128, 128, gfxFormat::DXT3, gfxTextureKind::Managed, false, 0);
    }
    return WaterTextures[frame].get();
}

void TerrainMap::SetWaterFrames(uint32_t count, uint32_t millisecondsForEach)
{
    WaterAnimation.Textures.clear();
    WaterAnimation.Frames.Times.clear();
    WaterAnimation.Frames.Values.clear();
    count = std::min(count, MaxWaterFrames);
    for (uint32_t frame = 0; frame < count; ++frame)
    {
        WaterAnimation.Textures.push_back(WaterTextures[frame].get());
    }
    for (uint32_t key = 0; count > 0 && key <= count; ++key) // the last one leads back to the first frame
    {
        WaterAnimation.Frames.Times.push_back(key * millisecondsForEach);
        WaterAnimation.Frames.Values.push_back(key % count);
    }
}

void TerrainMap::SetFog(uint32_t begin, uint32_t end)
{
    end = std::min(end, 999u);
    FogValue = float(begin) + float(end) * 0.001f;
    for (gfxMaterial* material : {&GroundMaterial, &WaterMaterial})
    {
        gfxPassState& state = material->GetFirstPass()->State;
        state.FogStart = float(begin);
        state.FogEnd = float(end);
    }
}

void TerrainMap::SetFogColour(D3DCOLOR colour)
{
    GroundMaterial.GetFirstPass()->State.FogColour = WaterMaterial.GetFirstPass()->State.FogColour = colour;
}

D3DCOLOR TerrainMap::GetFogColour() const
{
    return GroundMaterial.Techniques[0].Passes[0].State.FogColour;
}

void TerrainMap::ShowShadows(const glm::mat4& lightViewProjection, uint32_t textureSize)
{
    ShadowTextureSize = float(textureSize);
    if (SetShaders("./Mod/Shader/TerrainShadowMapVS.fx", "./Mod/Shader/TerrainShadowMapPS.fx"))
    {
        gfxPass& pass = *GroundMaterial.GetFirstPass();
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
    gfxPass& pass = *GroundMaterial.GetFirstPass();
    pass.Constants.clear();
    pass.VertexShader = ShaderManager::Instance().LoadVertexShader(vertexShader, "main");
    pass.PixelShader = ShaderManager::Instance().LoadPixelShader(pixelShader, "main");
    if (!pass.VertexShader || !pass.PixelShader)
    {
        pass.VertexShader = nullptr;
        pass.PixelShader = nullptr;
        return false;
    }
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
    GroundMaterial.GetFirstPass()->Constants.push_back({constant, [this, value]
                                                        {
                                                            const auto current = value();
                                                            static_assert(sizeof(current) <= sizeof(ConstantData));
                                                            std::memcpy(ConstantData.data(), &current, sizeof(current));
                                                            return ConstantData.data();
                                                        }});
}
}
