/*
 * Sets up the shared decal mesh and gives each decal a batch of its own, with its own blending.
 */
#include "Show/decal/HVDecalSystem.h"

#include "engine/scene/render/ScenePipeline.h"

using namespace QZ3D;

HVDecalSystem::HVDecalSystem() = default;

HVDecalSystem::~HVDecalSystem()
{
    // This runs before the members are destroyed, so the manager goes before the mesh it was
    // given.
    DecalManager::Destroy();
}

void HVDecalSystem::Init(ScenePipeline& pipeline, const TerrainGround& ground)
{
    Pipeline = &pipeline;
    Mesh = CreateEffectMesh(1000, 3000);
    if (Mesh)
    {
        DecalManager::Instance().Init(ground, *Mesh);
    }
}

std::unique_ptr<CHVDecal> HVDecalSystem::CreateDecal(std::string_view picture, gfxBlend source, gfxBlend target)
{
    // Counts up even when no batch results, so the first decal has 1 and batches do not share an
    // id.
    const uint32_t id = ++LastId;
    ModelTexture texture =
        Pipeline ? ModelTextureCache::Instance().Acquire("./Mod/Halo/" + std::string(picture)) : nullptr;
    DecalBatch* batch =
        texture ? DecalManager::Instance().CreateBatch(id, Pipeline->GetScene(),
                                                       *Pipeline->GetQueue("doodad_transparent"), texture.get())
                : nullptr;
    if (batch)
    {
        batch->GetPassState().SourceBlend = source;
        batch->GetPassState().TargetBlend = target;
    }
    // The batch got the bare pointer; the decal now holds the texture for as long as the batch
    // exists.
    return std::make_unique<CHVDecal>(id, std::move(texture), batch);
}
