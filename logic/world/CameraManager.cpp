/*
 * Keeps the camera on the main player, with distance and pitch mixed from one zoom value, and
 * steepens the view where ground would hide him. The wheel sets a wanted zoom, and Update moves
 * the real one towards it frame by frame. Follow must run before Look, which searches for ground
 * behind the target that Follow has just set.
 */
#include "logic/world/CameraManager.h"

#include "core/config/FrameInfo.h"
#include "logic/object/GameObjectManager.h"
#include "logic/world/MapManager.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

#include <cmath>
#include <glm/geometric.hpp>

using namespace QZ3D;

namespace
{
constexpr float FarDistance = 25.0f;
constexpr float NearPitch = 0.47f, FarPitch = 0.655f, SteepestPitch = 1.4f;

// One notch of 120 moves the zoom by 0.08, so the whole range takes 12.5 notches.
constexpr float ZoomOfWheel = 0.08f / 120; // whose smallest steps are 120 long

// In a second.
constexpr float ZoomSpeed = 0.7f, SinkingSpeed = 0.3f;
constexpr float HeightDelay = 0.12f; // seconds

// How steeply one has to look down so that no ground is in the way, up to so far behind the target.
float FindFreePitch(const glm::vec3& target, const glm::vec3& look, float reach)
{
    constexpr float step = 1.0f;
    constexpr float clearance = 1.0f; // what is nearer to the camera is cut open
    // Only the direction on the ground counts. The look must not be vertical, as a zero vector
    // cannot be normalized.
    const glm::vec2 back = -glm::normalize(glm::vec2(look.x, look.z));
    float pitch = 0.0f;
    // The extra step makes the last sample reach the end: for a reach of 10.5 it lies at 11.
    for (float way = step; way < reach + step; way += step)
    {
        const glm::vec2 place = glm::vec2(target.x, target.z) + back * way;
        const float ground = GraphicsManager::Instance().GetTerrainHeight(place.x, place.y) + clearance;
        // Ground that is 2 above the target with its clearance, 4 away, needs atan2(2, 4), about
        // 0.46. Lower ground never brings the result below 0.
        pitch = std::max(pitch, std::atan2(ground - target.y, way));
    }
    return pitch;
}
}

void CameraManager::SetUp()
{
    MapManager::Instance().AddListener(this);
    MessageSubject::Instance().AddWindowReceiver(this);
}

void CameraManager::ApplyPreset()
{
    const HVObject* model = GameObjectManager::Instance().GetMainPlayer().GetModel();
    const auto preset = std::ranges::find(Presets, model ? model->GetDesc().Kind : 0, &Preset::Kind);
    // A figure without a preset, or no model at all, keeps the one in use.
    if (preset != std::end(Presets))
    {
        Now = preset;
    }
}

void CameraManager::OnMapLoaded(const glm::vec3&)
{
    // Otherwise the height would glide over from that of the old place.
    FigureHeight.reset();
    const int32_t map = MapManager::Instance().GetCurMapID();
    if (map != std::exchange(Map, map)) // on the same one, he goes on looking where he looked
    {
        WorldCamera& camera = GraphicsManager::Instance().GetCamera();
        camera.RestoreCamera();
        camera.GetControl().SetPitchLimits(NearPitch, SteepestPitch);
    }
}

void CameraManager::Update()
{
    const HVObject* model = GameObjectManager::Instance().GetMainPlayer().GetModel();
    if (!model)
    {
        return;
    }
    const float way = ZoomSpeed * CurrentFrame.GetSeconds();
    // The clamp stops at the wanted value without overshooting; from one end to the other takes
    // about 1.4 seconds.
    Zoom += std::clamp(WantedZoom - Zoom, -way, way);
    Follow(model->GetPosition());
    Look();
}

void CameraManager::Follow(const glm::vec3& figure)
{
    // The share of the height difference that remains, 37% after 0.12 seconds. Thanks to the
    // exponential, two short frames give the same as one long one.
    const float late = std::exp(-CurrentFrame.GetSeconds() / HeightDelay);
    FigureHeight = std::lerp(figure.y, FigureHeight.value_or(figure.y), late);
    const glm::vec3 target(figure.x, *FigureHeight + Now->TargetHeight + ExtraTargetHeight, figure.z);
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    if (target != camera.GetControl().GetTarget())
    {
        camera.SetCameraTarget(target);
    }
}

void CameraManager::Look()
{
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    CameraControl& control = camera.GetControl();
    const float distance = std::lerp(Now->NearDistance, FarDistance, Zoom);
    if (distance != control.GetDistance())
    {
        camera.SetCameraDistance(distance);
    }
    const float pitch = std::lerp(NearPitch, FarPitch, Zoom);
    // The reach is the distance along the ground: fully zoomed out, 25 * cos(0.655), about 19.8.
    const float freePitch =
        FindFreePitch(control.GetTarget(), camera.GetCamera().GetLook(), distance * std::cos(pitch));
    // Rises at once, so that the ground never hides him, but sinks slowly, so that bumps do not
    // shake the view. It may fall below 0, which the next line cuts off.
    Lift = std::max(freePitch - pitch, Lift - SinkingSpeed * CurrentFrame.GetSeconds());
    control.SetPitch(pitch + std::max(Lift, 0.0f));
}

bool CameraManager::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message != WM_MOUSEWHEEL)
    {
        return false;
    }
    // Turning the wheel forward counts as positive, so the minus brings the camera nearer.
    const float turn = float(HighWord(intptr_t(wParam))) * -ZoomOfWheel;
    // A turn against the zoom still under way drops the rest of it. With Zoom 0.5 on its way to
    // 0.9, a notch forward leads to 0.42, not 0.82.
    if ((WantedZoom - Zoom) * turn < 0)
    {
        WantedZoom = Zoom; // he has changed his mind
    }
    WantedZoom = std::clamp(WantedZoom + turn, 0.0f, 1.0f);
    return false;
}
