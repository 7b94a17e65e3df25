/*
 * Steers the game camera: its limits and target, turning by mouse, and shaking. SetCameraTarget,
 * SetCameraDistance and Turn change Control first and then tell the listeners. A drag runs from
 * StartCameraDrag through FollowMouse to StopCameraDrag, which puts the cursor back where it
 * began.
 */
#include "Show/view/WorldCamera.h"

#include "core/config/FrameInfo.h"
#include "Show/ShowLayerEvent.h"

#include <algorithm>

using namespace QZ3D;

namespace
{
constexpr float Fov = QuarterPi;
constexpr float Near = 1.0f, Far = 100.0f;

constexpr float FirstDistance = 25.0f, MinDistance = 3.0f, MaxDistance = 35.0f;
constexpr float MinPitch = 0.53f, MaxPitch = 0.7f;

constexpr float RadiansPerPixel = 0.0033f;

// By the number of steps that are left.
constexpr glm::vec3 ShakeOffsets[] = {{0, 0, 0}, {1, 0, 0}, {0, -1, 0}, {-1, 0, 0},
                                      {0, 1, 0}, {1, 0, 0}, {0, -1, 0}, {-1, 0, 0}};
}

WorldCamera::WorldCamera()
{
    Camera.SetFov(Fov);
    Camera.SetNear(Near);
    Camera.SetFar(Far);
    RestoreCamera();
}

void WorldCamera::EnterLoginCamera()
{
    Camera.SetAxes({1.0f, 0.0f, -0.006616f}, {0.0033724f, 0.860362f, 0.509672f}, {0.005693f, -0.509683f, 0.860343f});
    Camera.SetPosition({-0.0683127f, 6.1162f, -10.3241f});
}

void WorldCamera::RestoreCamera()
{
    // Undoes the fixed axes of the login view.
    Camera.SetAxes(AxisX, AxisY, AxisZ);
    Control.SetTarget(glm::vec3(0.0f));
    Control.SetPitchLimits(MinPitch, MaxPitch);
    Control.SetDistanceLimits(MinDistance, MaxDistance);
    Control.SetDistance(FirstDistance);
}

void WorldCamera::SetCameraTarget(const glm::vec3& target)
{
    Control.SetTarget(target);
    ShowLayerEventList::Instance().Notify([](ShowLayerEvent& listener) { listener.OnCameraTargetMoved(); });
}

void WorldCamera::SetCameraDistance(float distance)
{
    Control.SetDistance(distance);
    ShowLayerEventList::Instance().Notify([](ShowLayerEvent& listener) { listener.OnCameraDistanceChanged(); });
}

void WorldCamera::Turn(float radians)
{
    Control.RotateAroundTarget(radians);
    ShowLayerEventList::Instance().Notify([](ShowLayerEvent& listener) { listener.OnCameraRotated(); });
}

void WorldCamera::StartCameraDrag()
{
    LastMouseX = std::nullopt; // the way back from the last drag does not count
    Window* window = GameWindow::Get();
    // A second start during a drag keeps the first cursor position.
    if (!std::exchange(Dragging, true) && window)
    {
        DragStart = window->CursorPosition();
        window->CaptureMouse(true);
    }
}

void WorldCamera::StopCameraDrag()
{
    Window* window = GameWindow::Get();
    if (std::exchange(Dragging, false) && window)
    {
        window->CaptureMouse(false);
        window->MoveCursor(DragStart);
    }
}

void WorldCamera::FollowMouse(int32_t x)
{
    // Noted even while turning is not allowed, so that the view does not jump afterwards. Without
    // an earlier position, the way is 0.
    const int32_t moved = x - std::exchange(LastMouseX, x).value_or(x);
    if (!Dragging || RotationBlocked || moved == 0)
    {
        return;
    }
    // Ten pixels turn the camera by 0.033 radians.
    Turn(float(moved) * RadiansPerPixel);
}

void WorldCamera::StartCameraShake(uint32_t count, float amplitude)
{
    ShakeTime = count * FrameInfo::StepTime;
    ShakeAmplitude = amplitude;
}

// Each call uses up shake time, so a second one in the same frame would shorten the shake.
glm::vec3 WorldCamera::TakeShake(uint32_t elapsedMilliseconds)
{
    // Takes the smaller of both, since the unsigned time would wrap below zero.
    ShakeTime -= std::min(ShakeTime, elapsedMilliseconds);
    // With three whole steps left, the offset is -1 in x times the amplitude; with eight or more,
    // the camera stays still until fewer are left.
    const size_t left = ShakeTime / FrameInfo::StepTime;
    return left < std::size(ShakeOffsets) ? ShakeOffsets[left] * ShakeAmplitude : glm::vec3(0.0f);
}
