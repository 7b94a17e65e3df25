/*
 * Keeps the camera on the player's figure, at a distance and pitch that the mouse wheel chooses.
 * Update works in a fixed order: Follow puts the target on the figure, TurnToFacing turns the
 * look, and Look then searches the ground behind that target along that look. Zoom runs after
 * WantedZoom, which the wheel moves between 0 and 1. The movements are scaled by the time since
 * the last update, so the frame rate hardly matters.
 */
#include "logic/world/control/CameraManager.h"

#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "logic/world/object/MoveSteps.h"
#include "platform/Clock.h"
#include "platform/WindowMessages.h"
#include "Show/GraphicsManager.h"

#include <cmath>
#include <glm/geometric.hpp>

using namespace QZ3D;

namespace
{
constexpr float FarDistance = 25.0f;
constexpr float NearPitch = 0.47f, FarPitch = 0.655f, SteepestPitch = 1.4f;

constexpr float ZoomOfWheel = 0.08f / 120; // whose smallest steps are 120 long

// In a second.
constexpr float ZoomSpeed = 0.7f, SinkingSpeed = 0.3f;
constexpr float HeightDelay = 0.12f; // seconds

// How steeply one has to look down so that no ground is in the way, up to so far behind the target.
float FindFreePitch(const glm::vec3& target, const glm::vec3& look, float reach)
{
    // Samples the ground once per unit behind the target and keeps the steepest angle. Ground 2
    // above the target and 4 behind it, plus the clearance, gives atan2(3, 4), about 0.64. As
    // pitch begins at 0, lower ground asks for nothing.
    constexpr float step = 1.0f;
    constexpr float clearance = 1.0f; // what is nearer to the camera is cut open
    const glm::vec2 back = -glm::normalize(glm::vec2(look.x, look.z));
    float pitch = 0.0f;
    for (float way = step; way < reach + step; way += step)
    {
        const glm::vec2 place = glm::vec2(target.x, target.z) + back * way;
        const float ground = GraphicsManager::Instance().GetTerrainHeight(place.x, place.y) + clearance;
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
    const HVObject* model = GetMainPlayer().GetModel();
    // Without a model the kind is taken as 0, which no preset has, so the preset in use stays, as
    // it does for an unknown kind.
    const auto preset = std::ranges::find(Presets, model ? model->GetDesc().Kind : 0, &Preset::Kind);
    if (preset != std::end(Presets))
    {
        Now = preset;
    }
}

void CameraManager::OnMapLoaded(const glm::vec3&)
{
    LastUpdate = 0;
    const int32_t map = MapManager::Instance().GetCurMapID();
    if (map != std::exchange(Map, map)) // on the same one, he goes on looking where he looked
    {
        WorldCamera& camera = GraphicsManager::Instance().GetCamera();
        camera.RestoreCamera();
        camera.GetControl().SetPitchLimits(NearPitch, SteepestPitch);
        // No computed pitch is as low as 0, so the next Look is sure to set one on the restored
        // camera.
        Pitch = 0.0f;
    }
}

void CameraManager::Update()
{
    const HVObject* model = GetMainPlayer().GetModel();
    if (!model)
    {
        return;
    }
    const uint64_t now = Clock::Milliseconds();
    const float seconds = float(now - std::exchange(LastUpdate, now)) / 1000;
    Follow(model->GetPosition(), seconds);
    TurnToFacing(seconds);
    Look(seconds);
}

void CameraManager::Follow(const glm::vec3& figure, float seconds)
{
    // After 0.12 seconds about 37% of the difference in height is left, however many frames that
    // took.
    FigureHeight = std::lerp(figure.y, FigureHeight, std::exp(-seconds / HeightDelay));
    const glm::vec3 target(figure.x, FigureHeight + Now->TargetHeight + ExtraTargetHeight, figure.z);
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    if (target != camera.GetControl().GetTarget())
    {
        camera.SetCameraTarget(target);
    }
}

void CameraManager::TurnToFacing(float seconds)
{
    constexpr float delay = 1.2f; // seconds
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    if (FollowsFacing && !camera.IsDragged())
    {
        const glm::vec3& look = camera.GetCamera().GetLook();
        // The remainder gives the shorter way round: from -3 to 3 it is about -0.28, not 6.
        const float left = std::remainder(GetMainPlayer().GetDirection() - GetFacing({look.x, look.z}), TwoPi);
        camera.Turn(left * (1 - std::exp(-seconds / delay)));
    }
}

void CameraManager::Look(float seconds)
{
    Zoom += std::clamp(WantedZoom - Zoom, -ZoomSpeed * seconds, ZoomSpeed * seconds);
    const float distance = std::lerp(Now->NearDistance, FarDistance, Zoom),
                pitch = std::lerp(NearPitch, FarPitch, Zoom);
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    CameraControl& control = camera.GetControl();
    if (distance != control.GetDistance())
    {
        camera.SetCameraDistance(distance);
    }
    const float freePitch =
        FindFreePitch(control.GetTarget(), camera.GetCamera().GetLook(), distance * std::cos(pitch));
    // Rises at once when ground gets in the way, but sinks by at most 0.3 radians a second.
    Lift = std::max({freePitch - pitch, Lift - SinkingSpeed * seconds, 0.0f});
    if (pitch + Lift != std::exchange(Pitch, pitch + Lift)) // each turn rounds
    {
        control.SetPitch(Pitch);
    }
}

bool CameraManager::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message != WM_MOUSEWHEEL)
    {
        return false;
    }
    const float turn = float(HighWord(intptr_t(wParam))) * -ZoomOfWheel;
    // With Zoom at 0.8 on its way to 0.6, a wheel step outwards aims at 0.88 and not at 0.68, so
    // the camera turns round at once.
    if ((WantedZoom - Zoom) * turn < 0)
    {
        WantedZoom = Zoom; // he has changed his mind
    }
    WantedZoom = std::clamp(WantedZoom + turn, 0.0f, 1.0f);
    return false;
}
