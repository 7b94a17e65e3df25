/*
 * Makes a drawable model from a mesh file. Create copies the geometry into a mesh that other
 * models share, acquires the textures, and then builds one pass for each subset, followed by the
 * effects and ribbons. Passes hold plain pointers to textures, while the model's own texture list
 * holds the handles, so both have to live together. Coarser nets and another fog colour can be
 * added to a finished model. Whether a pass writes depth decides if the model counts as seen
 * through.
 */
#include "Show/asset/GameModel.h"

#include "engine/gfx/ShaderManager.h"
#include "engine/scene/animation/PlainSkinShader.h"
#include "Lib_Base/Inc/Log.h"

#include <algorithm>
#include <cstring>

using namespace QZ3D;

namespace
{
constexpr int32_t MaxParticles = 200; // of one effect

gfxPassState MakeState(ModelBlend blend)
{
    gfxPassState state;
    SetBlend(state, blend);
    // This relies on the order of ModelBlend: whatever comes before Transparent writes depth.
    // IsSeenThrough reads the answer back from here.
    state.ZWrite = blend < ModelBlend::Transparent;
    return state;
}

gfxTextureUnit MakeUnit(gfxTexture* texture)
{
    constexpr gfxCombiner lit{gfxTextureOp::Modulate, gfxTextureArgument::Texture, gfxTextureArgument::Diffuse};
    gfxTextureUnit unit;
    unit.Texture = texture;
    unit.MinFilter = unit.MagFilter = gfxFilter::Linear;
    unit.MipFilter = gfxFilter::Point;
    unit.Colour = unit.Alpha = lit;
    return unit;
}

// Positions come in elements and Lock takes bytes: 16-bit indices from element 100 on start at
// byte 200. Nothing to write counts as success, since a model may have no indices at all.
template <typename Buffer, typename T>
bool Write(Buffer& buffer, uint32_t first, const std::vector<T>& values)
{
    if (values.empty())
    {
        return true;
    }
    auto size = uint32_t(values.size() * sizeof(T));
    void* target = buffer.Lock(first * uint32_t(sizeof(T)), size);
    if (target)
    {
        std::memcpy(target, values.data(), size);
        buffer.Unlock();
    }
    return target;
}

// Nothing when there is no room.
std::optional<qzDrawRange> Add(const std::vector<ModelVertex>& vertices, const std::vector<uint16_t>& indices,
                               gfxMeshInstance& mesh)
{
    const std::optional<qzDrawRange> range = mesh.Allocate(uint32_t(vertices.size()), uint32_t(indices.size()));
    // The indices are copied as they stand, counted from the model's own first vertex, so drawing
    // has to add StartVertex.
    const bool isThere = range && Write(*mesh.GetMesh()->GetVertexBuffer(), range->StartVertex, vertices) &&
                         Write(*mesh.GetMesh()->GetIndexBuffer(), range->StartIndex, indices);
    return isThere ? range : std::nullopt;
}
}

// Vertices are copied byte by byte, so this has to follow the layout of ModelVertex: 12 + 4 + 4 +
// 4 + 8 = 32 bytes. Bone weights and bone numbers travel as four bytes each.
gfxVertexFormat MakeModelFormat()
{
    return {{gfxElementType::Float3, gfxElementUsage::Position},
            {gfxElementType::Colour, gfxElementUsage::Diffuse},
            {gfxElementType::Colour, gfxElementUsage::BlendWeight},
            {gfxElementType::Colour, gfxElementUsage::BlendIndices},
            {gfxElementType::Float2, gfxElementUsage::TexCoord}};
}

std::unique_ptr<GameModel> GameModel::Create(const MeshFile& file, const std::string& textureFolder,
                                             gfxMeshInstance& mesh, D3DCOLOR fogColour, gfxMesh* effectMesh)
{
    const std::optional<qzDrawRange> range = Add(file.Vertices, file.Indices, mesh);
    if (!range)
    {
        LogSys("no room for a model of %zu vertices and %zu indices", file.Vertices.size(), file.Indices.size());
        return nullptr;
    }
    std::unique_ptr<GameModel> model(new GameModel);
    model->Mesh = mesh.GetMesh();
    model->DrawRange = *range;
    model->Box = file.Box;
    model->Skeleton = file.Skeleton;
    // Subsets name their texture by its place in this list, so the file's textures go in first, in
    // the file's order. Those of effects and ribbons follow later and leave these places alone.
    for (const std::string& texture : file.Textures)
    {
        model->Textures.push_back(ModelTextureCache::Instance().Acquire(textureFolder + texture));
    }
    // AddPass, IsSeenThrough and SetFogColour all take the first technique without asking, so it
    // has to exist even for a model without passes.
    model->Material.Techniques.emplace_back();
    if (!file.Indices.empty()) // some models are nothing but effects
    {
        for (const MeshFile::Subset& subset : file.Subsets)
        {
            model->AddPass(subset, fogColour);
        }
        // Only the first subset decides. The highlight is a copy of the material, so it has to
        // wait until all passes are in.
        if (!file.Subsets.empty() && file.Subsets.front().Blend == ModelBlend::AlphaTest)
        {
            model->AddHighlight();
        }
    }
    for (const MeshFile::Emitter& emitter : file.Emitters)
    {
        model->AddEffect(emitter, textureFolder, effectMesh);
    }
    for (const MeshFile::Ribbon& ribbon : file.Ribbons)
    {
        if (effectMesh)
        {
            model->AddRibbon(ribbon, textureFolder, *effectMesh);
        }
    }
    return model;
}

// The net may land in another mesh than the model itself, which is why its range remembers the
// mesh. A net that finds no room is left out, and the model stays usable without it.
void GameModel::AddCoarserNet(const CoarserNet& net, gfxMeshInstance& mesh)
{
    if (const std::optional<qzDrawRange> range = Add(net.Vertices, net.Indices, mesh))
    {
        CoarserRanges.push_back({mesh.GetMesh(), *range, net.Error});
    }
}

void GameModel::AddPass(const MeshFile::Subset& subset, D3DCOLOR fogColour)
{
    std::vector<gfxPass>& passes = Material.Techniques.front().Passes;
    gfxPass& pass = passes.emplace_back();
    pass.VertexShader = ShaderManager::Instance().LoadVertexShader("skinnedmesh.fx", "VShade", GetPlainSkinShader());
    pass.CullMode = subset.CullMode;
    pass.State = MakeState(subset.Blend);
    if (subset.Blend < ModelBlend::Add) // fog would light up what is added
    {
        pass.State.FogMode = gfxFogMode::PerVertex;
        pass.State.FogColour = fogColour;
    }
    gfxTextureUnit& unit = pass.TextureUnits.emplace_back(
        MakeUnit(subset.Texture == MeshFile::NoTexture ? nullptr : Textures[subset.Texture].get()));
    unit.TexCoordGen = subset.Reflects ? gfxTexCoordGen::Reflection : gfxTexCoordGen::Vertex;
    if (!subset.TextureOffsets.Times.empty())
    {
        // Two coordinates, u and v, go through the texture matrix that moves the texture.
        unit.TransformCount = 2;
        TextureAnimations.push_back(std::make_unique<qzTextureAnimCtrl>());
        TextureAnimations.back()->Offsets = subset.TextureOffsets;
        // A number and not a pointer, since the passes move in memory when the next one is added.
        // It is the pass just added: with three in the list, number 2.
        TextureAnimations.back()->Pass = passes.size() - 1;
    }
}

// Twice as bright.
void GameModel::AddHighlight()
{
    // Only the colour stage changes below; alpha is computed as before, so the alpha test still
    // cuts the same outline.
    Highlight = Material;
    for (gfxPass& pass : Highlight->Techniques.front().Passes)
    {
        pass.TextureUnits.front().Colour = {gfxTextureOp::Modulate2X, gfxTextureArgument::Texture,
                                            gfxTextureArgument::Diffuse};
    }
}

// One pass without depth writing is enough. Effects and ribbons have materials of their own and do
// not count; a model without passes gives false.
bool GameModel::IsSeenThrough() const
{
    return std::ranges::any_of(Material.Techniques.front().Passes,
                               [](const gfxPass& pass) { return !pass.State.ZWrite; });
}

// The highlight is a separate copy and needs the colour too. Passes that add light get it as well,
// but AddPass gave them no fog mode. Materials of effects are left as they are.
void GameModel::SetFogColour(D3DCOLOR colour)
{
    auto setColour = [&](gfxMaterial& material)
    {
        for (gfxPass& pass : material.Techniques.front().Passes)
        {
            pass.State.FogColour = colour;
        }
    };
    setColour(Material);
    if (Highlight)
    {
        setColour(*Highlight);
    }
}

void GameModel::AddEffect(const MeshFile::Emitter& emitter, const std::string& textureFolder, gfxMesh* effectMesh)
{
    std::unique_ptr<qzParticleSystem> particles = CreateParticleSystem(MaxParticles, effectMesh, emitter.Settings);
    // Without a particle system the effect is dropped before its texture is acquired.
    if (particles)
    {
        Effects.push_back({std::move(particles),
                           MakeEffectMaterial(emitter.Blend, textureFolder + emitter.Texture, gfxAddress::Wrap),
                           emitter.Bone});
    }
}

void GameModel::AddRibbon(const MeshFile::Ribbon& ribbon, const std::string& textureFolder, gfxMesh& effectMesh)
{
    Ribbons.emplace_back(new Ribbon{qzRibbonTrail(effectMesh, ribbon.Settings),
                                    MakeEffectMaterial(ribbon.Blend, textureFolder + ribbon.Texture, gfxAddress::Clamp),
                                    ribbon.Bone});
}

// The handle goes into the texture list first, because the pass made here keeps only the plain
// pointer.
gfxMaterial GameModel::MakeEffectMaterial(ModelBlend blend, const std::string& texture, gfxAddress address)
{
    Textures.push_back(ModelTextureCache::Instance().Acquire(texture));
    gfxPass pass;
    pass.CullMode = gfxCull::None;
    pass.State = MakeState(blend);
    // This has to come after MakeState, which turns depth writing on for the opaque blends. With
    // it on, particles would cut holes into those drawn behind them later.
    pass.State.ZWrite = false;
    gfxTextureUnit& unit = pass.TextureUnits.emplace_back(MakeUnit(Textures.back().get()));
    unit.AddressU = unit.AddressV = address;
    return gfxMaterial(std::move(pass));
}
