/*
 * Builds the queues and stages that draw the world and sets their order. The constructor makes
 * each queue from one table, gives it to the culling stage and to the drawing stage that its role
 * asks for, and then adds the stages to the manager with rising priorities. Terrain and Solid are
 * not added themselves: SolidFirst holds them. The shadow map can be exchanged between frames, and
 * a skipped frame still advances the scene.
 */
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

// Picks the drawing stage: Ground goes to Terrain, Solid to Solid, and both Figures and Rest to
// Render. Figures go to ShadowMap as well.
enum class QueueRole
{
    Ground,  // takes shadows
    Solid,   // hides the ground
    Figures, // cast shadows
    Rest
};

constexpr const char* FlatQueue = "ground_effect";

// In the order in which they are drawn, but for solid things, which mostly come first (qzStageSolidFirst). What lies
// flat on the ground comes right after it: such an effect goes without a depth test, so that no slope hides a part of
// it, and all that stands there is drawn over it. Figures may have parts that one sees through, so they follow solid
// things.
constexpr struct
{
    // GetQueue compares this text exactly, so a changed spelling has to be changed wherever the
    // queue is looked up.
    const char* Name;
    QueueKind Kind;
    // Used by Complex queues alone; MakeQueue drops it for the other kinds.
    qzSortMode SortMode;
    QueueRole Role;
} QueueTable[] = {
    {"terrain_chunk", QueueKind::Complex, qzSortMode::FrontToBack, QueueRole::Ground},
    {FlatQueue, QueueKind::Complex, qzSortMode::None, QueueRole::Ground},
    {"doodad_solid", QueueKind::Complex, qzSortMode::ByKind, QueueRole::Solid},
    {"mount", QueueKind::Complex, qzSortMode::None, QueueRole::Figures},
    {"pick", QueueKind::Complex, qzSortMode::None, QueueRole::Figures},
    {"object", QueueKind::Complex, qzSortMode::None, QueueRole::Figures},
    {"terrain_water", QueueKind::Complex, qzSortMode::BackToFront, QueueRole::Rest},
    {"doodad_transparent", QueueKind::Complex, qzSortMode::BackToFront, QueueRole::Rest},
    {"effect", QueueKind::Complex, qzSortMode::None, QueueRole::Rest},
    {"shade for scene", QueueKind::Overlay, qzSortMode::None, QueueRole::Rest},
    {"ui_system_first", QueueKind::Overlay, qzSortMode::None, QueueRole::Rest},
    {"ui_system_second", QueueKind::Overlay, qzSortMode::None, QueueRole::Rest},
    {"ui_system_effect", QueueKind::UI, qzSortMode::None, QueueRole::Rest},
    {"ui_system_third", QueueKind::Overlay, qzSortMode::None, QueueRole::Rest},
    {"sceen_effect", QueueKind::Complex, qzSortMode::None, QueueRole::Rest},
};

// SetShadowLevel takes the highest level from the length of this array.
constexpr uint32_t ShadowTextureSizes[] = {1024, 2048, 4096}; // by level
constexpr qzShadowLight Sun{.Direction = {-0.0142958f, -0.942807f, 0.333031f},
                            .Distance = 22.0f,
                            .BoxWidth = 70.0f,
                            .BoxHeight = 70.0f,
                            .Near = 1.0f,
                            .Far = 100.0f};
// Alpha, red, green, blue: opaque, with 82, 122 and 128. It holds until SetClearColour replaces
// it.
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

// Members are built in the order of their declaration, not of this list. Scene has to stay ahead
// of EntityCull there, and Terrain and Solid ahead of SolidFirst.
ScenePipeline::ScenePipeline(gfxRenderer& renderer, qzCamera& camera)
    : Camera(camera), EntityCull("EntityCull", Scene, Camera),
      ShadowMap("SceneShadowMap", renderer, Sun,
                ShaderManager::Instance().LoadVertexShader("./Mod/Shader/ShadowmapSkinnedmshVS.fx", "VShade"),
                ShaderManager::Instance().LoadPixelShader("./Mod/Shader/ShadowmapPS.fx", "PShade")),
      PreRender("ScenePreRender", renderer, Camera, renderer.GetSwapChain().GetRenderTarget()),
      Terrain("TerrainShadowMap", renderer), Solid("SolidRender", renderer), Render("SceneRender", renderer),
      PostRender("ScenePostRender", renderer), Present("Presenet", renderer.GetSwapChain())
{
    for (const auto& [name, kind, sortMode, role] : QueueTable)
    {
        // The vector holds pointers, so the references given to the stages stay good while it
        // grows.
        qzRenderQueue& queue = *Queues.emplace_back(MakeQueue(name, kind, sortMode, Camera));
        EntityCull.AddQueue(queue);
        (role == QueueRole::Ground ? Terrain : role == QueueRole::Solid ? Solid : Render).AddQueue(queue);
        if (role == QueueRole::Figures)
        {
            ShadowMap.AddQueue(queue);
        }
    }
    SolidFirst.Flat = GetQueue(FlatQueue);
    // Dereferenced without a test, which holds only as long as the table has an entry of this
    // name.
    GetQueue("sceen_effect")->ClearsDepth = true;
    PreRender.Background = Sky;
    SetShadowLevel(1);

    // EntityCull gets 100 and Present 106. ShadowMap comes before SolidFirst, whose Terrain stage
    // reads the shadow texture.
    int32_t priority = FirstPriority;
    for (qzRenderStage* stage : std::initializer_list<qzRenderStage*>{&EntityCull, &ShadowMap, &PreRender, &SolidFirst,
                                                                      &Render, &PostRender, &Present})
    {
        Manager.AddRenderStage(*stage, priority++);
    }
}

bool ScenePipeline::SetShadowLevel(uint32_t level)
{
    const bool isWanted = level >= 1 && level <= std::size(ShadowTextureSizes);
    // Level 0 fails isWanted first, so level - 1 never wraps as an index. A size already in use is
    // not made again.
    if (isWanted && ShadowTextureSizes[level - 1] != GetShadowTextureSize())
    {
        MakeShadowTexture(ShadowTextureSizes[level - 1]);
    }
    // Any texture will do, not just one of the wanted size: if 4096 is refused while 1024 is in
    // use, shadows stay on at 1024 and the result is true.
    ShadowMap.Enabled = isWanted && ShadowTexture;
    return ShadowMap.Enabled;
}

void ScenePipeline::MakeShadowTexture(uint32_t size)
{
    auto texture = CreateTexture(size, size, gfxFormat::R32F, gfxTextureKind::RenderTarget);
    auto target = texture ? CreateRenderTarget(*texture, true) : nullptr;
    if (!target)
    {
        // Nothing has been replaced yet, so a failure in either step leaves the former map in use.
        return;
    }
    // Both stages are turned to the new objects before the moves below free the old ones. The old
    // target goes before the texture that it was made from.
    ShadowMap.SetRenderTarget(*target);
    Terrain.SetShadowTexture(texture.get());
    ShadowTarget = std::move(target);
    ShadowTexture = std::move(texture);
}

void ScenePipeline::SkipFrame(uint32_t elapsedMilliseconds)
{
    // This also frees ended entities, so they do not pile up while nothing is drawn.
    Scene.AdvanceEntities(elapsedMilliseconds);
    for (const std::unique_ptr<qzRenderQueue>& queue : Queues)
    {
        queue->EndIterate();
    }
}

// Searches the whole list by text. Queues are made only in the constructor, so a caller may keep
// the pointer as long as the pipeline lives.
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
    // A queue of another class gives null, just as an unknown name does.
    return dynamic_cast<qzOverlayFlushQueue*>(GetQueue(name));
}
}
