#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "Show/effect/HVEffectManager.h"
#include "Show/object/HVObject.h"
#include "Show/object/HVObjectTable.h"
#include "Show/ShowLayerEvent.h"
#include "Show/view/WorldCamera.h"

#include <memory>
#include <string>

struct MapContent;

namespace QZ3D
{
class ScenePipeline;
}

// The 3D view of the game: the device, the world with its map, and the player's camera. It works without a device, too,
// and then shows nothing. Logic thread only; the window's OpenGL context outlives it.
class GraphicsManager final : public Singleton<GraphicsManager>
{
public:
    GraphicsManager();
    ~GraphicsManager();

    // Makes the device for the window, as the player's settings say. False when there is none to be had.
    bool Init(Window& window);

    // The two parts of each frame; the interface is prepared in between. Nothing is drawn while nobody sees the window,
    // but time passes in the world.
    void FrameUpdate();
    void Render(uint32_t elapsedMilliseconds);

    WorldCamera& GetCamera() { return Camera; }
    // Null without a device.
    QZ3D::ScenePipeline* GetPipeline();

    // Shows the map of that name, unless it is there already. One that is missing or damaged leaves an empty world; the
    // next call looks for its file again.
    void LoadSceneMap(const std::string& name);
    // The same for one that another thread has read.
    void ShowSceneMap(const std::string& name, const MapContent& map);
    // True from the first map on, even while the world is empty: things stand at the terrain's height then.
    bool IsMapLoaded() const { return MapLoaded; }
    // 0 where there is no ground.
    float GetTerrainHeight(float x, float z) const;

    // How a thing of the game is seen. The stage is that of a window; null: in the world.
    HVObjectPtr CreateObject(uint32_t id, const FigureStage* stage = nullptr);
    // Null when there is none.
    HVObject* FindObject(uint32_t id) const { return Objects.Find(id); }
    HVObject* FindObjectByEntity(const QZ3D::qzEntity& entity) const { return Objects.FindByEntity(entity); }
    HVEffectManager& GetEffects() { return Effects; }
    // An id that no object of the server has.
    uint32_t MakePreviewId() { return --LastPreviewId; }
    bool IsPreview(uint32_t id) const { return id >= LastPreviewId; }

    // Once in each frame, as things move, too: the mouse points there in the picture, or not into the world.
    void OnMouseMove(Window::Point position);
    void OnMouseLeave();
    void OnMouseButton(MouseButton button, Window::Point position);
    // The ground there; 0, 0, 0 where there is none.
    glm::vec3 ScreenToWorld(Window::Point position) const;

    // Where the player has clicked.
    void ShowCursorMark(bool shown);
    void PlaceCursorMark(const glm::vec3& position);

    // 0 to 3: none, and ever finer ones.
    void SetShadowLevel(uint32_t level);

private:
    struct World;

    void DrawFrame(uint32_t elapsedMilliseconds, const glm::vec3& shake);

    WorldCamera Camera;
    HVObjectTable Objects;
    HVEffectManager Effects;
    uint32_t LastPreviewId = ShowLayerEvent::NoObject;
    std::unique_ptr<World> Shown; // null without a device
    std::string MapName;          // empty when there is no map
    bool MapLoaded = false;
};
