#include "engine/scene/render/ScenePipeline.h"

#include "engine/gfx/ShaderManager.h"
#include "engine/scene/render/qzComplexRenderQueue.h"

namespace QZ3D
{
namespace
{
enum class QueueKind
{
    Complex,
    Overlay,
    UI
};

enum class Shadows
{
    None,
    Casts,
    Receives
};

// In the order in which they are drawn. What lies flat on the ground comes right after it: such an effect goes without
// a depth test, so that no slope hides a part of it, and all that stands there is drawn over it.
constexpr struct
{
    const char* Name;
    QueueKind Kind;
    qzSortMode SortMode;
    Shadows Share;
} QueueTable[] = {
    {"terrain_chunk", QueueKind::Complex, qzSortMode::FrontToBack, Shadows::Receives},
    {"ground_effect", QueueKind::Complex, qzSortMode::None, Shadows::None},
    {"mount", QueueKind::Complex, qzSortMode::None, Shadows::Casts},
    {"pick", QueueKind::Complex, qzSortMode::None, Shadows::Casts},
    {"object", QueueKind::Complex, qzSortMode::None, Shadows::Casts},
    {"doodad_solid", QueueKind::Complex, qzSortMode::ByKind, Shadows::None},
    {"terrain_water", QueueKind::Complex, qzSortMode::BackToFront, Shadows::None},
    {"doodad_transparent", QueueKind::Complex, qzSortMode::BackToFront, Shadows::None},
    {"effect", QueueKind::Complex, qzSortMode::None, Shadows::None},
    {"shade for scene", QueueKind::Overlay, qzSortMode::None, Shadows::None},
    {"ui_system_first", QueueKind::Overlay, qzSortMode::None, Shadows::None},
    {"ui_system_second", QueueKind::Overlay, qzSortMode::None, Shadows::None},
    {"ui_system_effect", QueueKind::UI, qzSortMode::None, Shadows::None},
    {"ui_system_third", QueueKind::Overlay, qzSortMode::None, Shadows::None},
    {"sceen_effect", QueueKind::Complex, qzSortMode::None, Shadows::None},
};

constexpr uint32_t ShadowTextureSizes[] = {1024, 2048, 4096}; // by level
constexpr qzShadowLight Sun{.Direction = {-0.0142958f, -0.942807f, 0.333031f},
                            .Distance = 22.0f,
                            .BoxWidth = 70.0f,
                            .BoxHeight = 70.0f,
                            .Near = 1.0f,
                            .Far = 100.0f};
constexpr D3DCOLOR Sky = 0xFF527A80;

std::unique_ptr<qzRenderQueue> MakeQueue(const char* name, QueueKind kind, qzSortMode mode, const qzCamera& camera)
{
    switch (kind)
    {
    case QueueKind::Overlay: return std::make_unique<qzOverlayFlushQueue>(name);
    case QueueKind::UI: return std::make_unique<qzUIFlushQueue>(name);
    default: return std::make_unique<qzComplexRenderQueue>(name, camera, mode);
    }
}
}

ScenePipeline::ScenePipeline(gfxRenderer& renderer, qzCamera& camera)
    : Camera(camera), EntityCull("EntityCull", Scene, Camera),
      ShadowMap("SceneShadowMap", renderer, Sun,
                ShaderManager::Instance().LoadVertexShader("./Mod/Shader/ShadowmapSkinnedmshVS.fx", "VShade"),
                ShaderManager::Instance().LoadPixelShader("./Mod/Shader/ShadowmapPS.fx", "PShade")),
      PreRender("ScenePreRender", renderer, Camera, renderer.GetSwapChain().GetRenderTarget()),
      Terrain("TerrainShadowMap", renderer), Render("SceneRender", renderer), PostRender("ScenePostRender", renderer),
      Present("Presenet", renderer.GetSwapChain())
{
    for (const auto& [name, kind, sortMode, shadows] : QueueTable)
    {
        qzRenderQueue& queue = *Queues.emplace_back(MakeQueue(name, kind, sortMode, Camera));
        EntityCull.AddQueue(queue);
        (shadows == Shadows::Receives ? Terrain : Render).AddQueue(queue);
        if (shadows == Shadows::Casts)
        {
            ShadowMap.AddQueue(queue);
        }
    }
    GetQueue("sceen_effect")->ClearsDepth = true;
    PreRender.Background = Sky;
    SetShadowLevel(1);

    int32_t priority = FirstPriority;
    for (qzRenderStage* stage : std::initializer_list<qzRenderStage*>{&EntityCull, &ShadowMap, &PreRender, &Terrain,
                                                                      &Render, &PostRender, &Present})
    {
        Manager.AddRenderStage(*stage, priority++);
    }
}

bool ScenePipeline::SetShadowLevel(uint32_t level)
{
    const bool isWanted = level >= 1 && level <= std::size(ShadowTextureSizes);
    if (isWanted && ShadowTextureSizes[level - 1] != GetShadowTextureSize())
    {
        MakeShadowTexture(ShadowTextureSizes[level - 1]);
    }
    ShadowMap.Enabled = isWanted && ShadowTexture;
    return ShadowMap.Enabled;
}

void ScenePipeline::MakeShadowTexture(uint32_t size)
{
    auto texture = CreateTexture(size, size, gfxFormat::R32F, gfxTextureKind::RenderTarget);
    auto target = texture ? CreateRenderTarget(*texture, true) : nullptr;
    if (!target)
    {
        return;
    }
    ShadowMap.SetRenderTarget(*target);
    Terrain.SetShadowTexture(texture.get());
    ShadowTarget = std::move(target);
    ShadowTexture = std::move(texture);
}

void ScenePipeline::SkipFrame(uint32_t elapsedMilliseconds)
{
    Scene.AdvanceEntities(elapsedMilliseconds);
    for (const std::unique_ptr<qzRenderQueue>& queue : Queues)
    {
        queue->EndIterate();
    }
}

qzRenderQueue* ScenePipeline::GetQueue(std::string_view name) const
{
    for (const std::unique_ptr<qzRenderQueue>& queue : Queues)
    {
        if (queue->GetName() == name)
        {
            return queue.get();
        }
    }
    return nullptr;
}

qzOverlayFlushQueue* ScenePipeline::GetFlushQueue(std::string_view name) const
{
    return dynamic_cast<qzOverlayFlushQueue*>(GetQueue(name));
}
}
