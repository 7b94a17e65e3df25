/*
 * Builds the 3D view once there is a device, and drives it in each frame. All that needs the
 * device sits in World, which Init makes and Shown holds; while Shown is null, the methods that
 * need it do nothing or give a neutral value. Render moves objects, shake and effects on before it
 * has the pipeline draw or skip the frame. Maps come in through LoadSceneMap or ShowSceneMap,
 * which pass the fog colour on to whatever has to match it.
 */
#include "Show/GraphicsManager.h"

#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "engine/gfx/EngineStartup.h"
#include "engine/gfx/gfxResourceCache.h"
#include "engine/gfx/ShaderManager.h"
#include "engine/scene/effect/EffectMesh.h"
#include "engine/scene/render/ScenePipeline.h"
#include "engine/scene/terrain/DecalManager.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Window.h"
#include "Show/asset/IDXResourceManager.h"
#include "Show/decal/HVDecalSystem.h"
#include "Show/map/SceneMap.h"
#include "Show/view/CursorMark.h"
#include "Show/view/MousePick.h"

using namespace QZ3D;

// All that needs the device.
struct GraphicsManager::World
{
    // Members are made in the order of their declaration, whatever the order here, and later ones
    // use earlier ones: the map needs the pipeline, the stages need both, and the mark and the
    // mouse need the stage. Moving a declaration can hand out something that does not exist yet.
    World(Window& window, gfxRenderer& renderer, qzCamera& camera, const HVObjectTable& objects)
        : Host(window), Pipeline(renderer, camera), Map(Pipeline),
          ParticleMesh(CreateEffectMesh(8000, 12000)), Stage{MakeStage("effect"), *Pipeline.GetQueue("pick"),
                                                             *Pipeline.GetQueue("object")},
          WorldEffects{MakeStage("effect"), *Pipeline.GetQueue("ground_effect")},
          ScreenEffects{MakeStage("sceen_effect"), *Pipeline.GetQueue("sceen_effect")}, Mark(Stage, ParticleMesh.get()),
          Mouse(objects, Stage.PickQueue, camera, Map.GetTerrain())
    {
        // The mesh can be null; the mark has been given the same pointer and then has none either.
        if (ParticleMesh)
        {
            IDXResourceManager::Instance().StartShowing(*ParticleMesh);
        }
        HVDecalSystem::Instance().Init(Pipeline, Map.GetTerrain().GetGround());
    }
    // This runs before the members go, so the decal system ends while the pipeline and the ground
    // that it was given still exist.
    ~World() { HVDecalSystem::Destroy(); }

    // Called while the members are still being made, so it may use only the pipeline and the map.
    // The name must be that of a queue in the pipeline, as the result is dereferenced.
    ModelStage MakeStage(const char* effectQueue)
    {
        return {Pipeline.GetScene(), Pipeline.GetCamera(), Map.GetTerrain().GetFogValue(),
                *Pipeline.GetQueue(effectQueue)};
    }

    Window& Host;
    ScenePipeline Pipeline;
    SceneMap Map;
    std::unique_ptr<gfxMesh> ParticleMesh; // for what comes and goes with the models
    FigureStage Stage;
    EffectStage WorldEffects, ScreenEffects;
    CursorMark Mark;
    MousePick Mouse;
};

// What is ready, for whoever watches the game start.
static void Tell(std::initializer_list<const char*> steps)
{
    for (const char* step : steps)
    {
        PrintLine("%s。。。完成", step);
    }
}

// Where the window shows the picture; nothing for all of it.
static std::optional<Rect> GetPlaceInWindow()
{
    if (!CurrentFrame.Place.HasBars())
    {
        return {};
    }
    const ClientConfig& picture = ClientConfig::Instance();
    // The corners of the whole picture, turned into places in the window, give the rectangle
    // between the bars.
    const Window::Area place = CurrentFrame.Place.ToWindow({0, 0, picture.GetScreenWidth(), picture.GetScreenHeight()});
    return Rect{place.Left, place.Top, place.Right, place.Bottom};
}

// Defined here and not in the header, because the unique_ptr needs the complete World to destroy
// it.
GraphicsManager::GraphicsManager() = default;

// The order matters. Members would end by themselves only after this body, when the renderer is
// gone, so those that use the device are emptied by hand first. The module manager goes before the
// pipeline whose render manager it was given, the effects before their stages, the caches after
// all of these, and the renderer last.
GraphicsManager::~GraphicsManager()
{
    Objects.Clear(); // windows may hold theirs until the process ends
    qzModuleManager::Destroy();
    Effects.Clear();
    Shown.reset();
    IDXResourceManager::Destroy();
    ModelTextureCache::Destroy();
    gfxMeshCache::Destroy();
    gfxTextureCache::Destroy();
    ShaderManager::Destroy();
    DestroyRenderer(false, false);
}

bool GraphicsManager::Init(Window& window)
{
    EngineStartup();
    Tell({"初始化图形管理器"});
    ClientConfig& config = ClientConfig::Instance();
    const DisplaySettings& settings = config.GetDisplay();
    gfxRenderer* renderer = CreateRenderer(0, window, settings.Window == 0, uint32_t(settings.Antialiased));
    if (!renderer)
    {
        // Shown stays null, and the rest of the class goes on without a picture.
        return false;
    }
    const gfxRenderTarget& picture = renderer->GetSwapChain().GetRenderTarget();
    // The size is that of the picture that was really made. GetPlaceInWindow reads it back from
    // the settings in each frame.
    config.SetScreenSize(int32_t(picture.GetWidth()), int32_t(picture.GetHeight()));
    // Both are turned into floats first; whole numbers would make 1920 / 1080 into 1 instead of
    // about 1.78.
    Camera.GetCamera().SetAspect(float(picture.GetWidth()) / float(picture.GetHeight()));
    Tell({"创建图形设备", "创建摄像机管理器"});
    Shown = std::make_unique<World>(window, *renderer, Camera.GetCamera(), Objects);
    // Effects can be shown only now, since their two stages belong to the World that was just
    // made.
    Effects.StartShowing(Shown->WorldEffects, Shown->ScreenEffects);
    Tell({"初始化场景管理器", "创建渲染队列", "创建影子模块", "创建地图管理器", "创建鼠标光标", "创建贴花管理器"});
    qzModuleManager::Instance().AddModule(Shown->Pipeline.GetRenderManager());
    // Has to follow the making of Shown, without which it returns at once.
    SetShadowLevel(uint32_t(settings.Shadow));
    if (settings.ObjectLoad == 2 && !GameWindow::IsRepeatable())
    {
        Objects.StartReading();
    }
    PrintLine("公用控制初始化完毕。。。");
    PrintLine("%s", ""); // sets off what the game itself says
    return true;
}

void GraphicsManager::FrameUpdate()
{
    if (Shown)
    {
        Shown->Mouse.ForgetEnded();
    }
}

// Objects, shake and effects move on even without a device, so that the game's time does not
// depend on the picture.
void GraphicsManager::Render(uint32_t elapsedMilliseconds)
{
    Objects.Update(elapsedMilliseconds);
    const glm::vec3 shake = Camera.TakeShake(elapsedMilliseconds);
    Effects.Update(elapsedMilliseconds);
    if (!Shown)
    {
        return;
    }
    DecalManager::Instance().BuildGeometry();
    if (Shown->Host.AwaitFrame())
    {
        DrawFrame(elapsedMilliseconds, shake);
    }
    else
    {
        // The pipeline hears of the time, too, when nothing is drawn, or it would fall behind the
        // objects and effects that were updated above.
        Shown->Pipeline.SkipFrame(elapsedMilliseconds);
    }
    IDXResourceManager::Instance().CoarsenNewModels();
}

void GraphicsManager::DrawFrame(uint32_t elapsedMilliseconds, const glm::vec3& shake)
{
    // Worked out anew for each frame, so a change of the window or the bars takes effect with the
    // next picture.
    GetRenderer()->GetSwapChain().SetDestRect(GetPlaceInWindow());
    qzCamera& camera = Camera.GetCamera();
    const glm::vec3 place = camera.GetPosition();
    // The shake holds only while the modules run. With the camera at 10 and a shake of 0.2, the
    // picture is taken from 10.2 and the camera goes back to 10; otherwise the shakes would add up
    // from frame to frame.
    camera.SetPosition(place + shake);
    qzModuleManager::Instance().UpdateModules(elapsedMilliseconds);
    camera.SetPosition(place);
}

ScenePipeline* GraphicsManager::GetPipeline()
{
    return Shown ? &Shown->Pipeline : nullptr;
}

void GraphicsManager::LoadSceneMap(const std::string& name)
{
    // An empty name equals that of no map, so asking for it while none is shown changes nothing,
    // not even MapLoaded.
    if (!Shown || name == MapName)
    {
        return;
    }
    if (const std::optional<MapContent> map = ReadMap(name))
    {
        ShowSceneMap(name, *map);
        return;
    }
    Shown->Map.Clear();
    // Forgetting the name lets the next call get past the test above, also for the map that was
    // shown before.
    MapName.clear();
    MapLoaded = true;
}

void GraphicsManager::ShowSceneMap(const std::string& name, const MapContent& map)
{
    if (!Shown)
    {
        return;
    }
    // Unlike LoadSceneMap, this shows a map again even if it has the same name. The fog colour is
    // read only after this line, so that it belongs to the new map.
    Shown->Map.Show(map);
    MapName = name;
    MapLoaded = true;
    TerrainMap& terrain = Shown->Map.GetTerrain();
    Shown->Pipeline.SetClearColour(terrain.GetFogColour());
    Shown->Mark.SetFogColour(terrain.GetFogColour());
    IDXResourceManager::Instance().SetFogColour(terrain.GetFogColour());
    if (ClientConfig::Instance().GetDisplay().Fog == 0)
    {
        terrain.SetFog(998, 999); // the camera does not see so far
    }
}

float GraphicsManager::GetTerrainHeight(float x, float z) const
{
    // The namespace is needed: inside the class, the bare name would find this method and not the
    // function that takes a terrain.
    return Shown ? QZ3D::GetTerrainHeight(Shown->Map.GetTerrain(), x, z) : 0.0f;
}

HVObjectPtr GraphicsManager::CreateObject(uint32_t id, const FigureStage* stage)
{
    // A stage from the caller wins; without one it is that of the world, and without a device it
    // stays null. The object gets the table as well, where FindObject looks.
    return std::make_unique<HVObject>(id, Objects, stage || !Shown ? stage : &Shown->Stage);
}

void GraphicsManager::OnMouseMove(Window::Point position)
{
    if (Shown)
    {
        Shown->Mouse.OnMouseMove(position);
    }
}

void GraphicsManager::OnMouseLeave()
{
    if (Shown)
    {
        Shown->Mouse.OnMouseLeave();
    }
}

void GraphicsManager::OnMouseButton(MouseButton button, Window::Point position)
{
    if (Shown)
    {
        Shown->Mouse.OnMouseButton(button, position);
    }
}

glm::vec3 GraphicsManager::ScreenToWorld(Window::Point position) const
{
    return Shown ? Shown->Mouse.ScreenToWorld(position) : glm::vec3(0.0f);
}

void GraphicsManager::ShowCursorMark(bool shown)
{
    if (Shown)
    {
        Shown->Mark.ShowCursorMark(shown);
    }
}

void GraphicsManager::PlaceCursorMark(const glm::vec3& position)
{
    if (Shown)
    {
        // The ground is fetched at each call, so the mark is placed on that of the map shown now.
        Shown->Mark.PlaceCursorMark(position, Shown->Map.GetTerrain().GetGround());
    }
}

void GraphicsManager::SetShadowLevel(uint32_t level)
{
    if (!Shown)
    {
        return;
    }
    ScenePipeline& pipeline = Shown->Pipeline;
    TerrainMap& terrain = Shown->Map.GetTerrain();
    // The pipeline takes the level first, and its answer decides. The terrain then gets the matrix
    // and the texture size that belong to the new level, not those of the old one.
    if (pipeline.SetShadowLevel(level))
    {
        terrain.ShowShadows(pipeline.GetLightViewProjection(), pipeline.GetShadowTextureSize());
    }
    else
    {
        terrain.ShowNoShadows();
    }
}
