#pragma once

#include "engine/scene/qzCamera.h"
#include "engine/scene/view/CameraControl.h"
#include "platform/Window.h"

#include <optional>

// Where the player looks from. In the world the camera turns around its target; the screens before it have a fixed
// picture. Listeners of the 3D view hear of what changes.
class WorldCamera
{
public:
    WorldCamera();

    QZ3D::qzCamera& GetCamera() { return Camera; }
    QZ3D::CameraControl& GetControl() { return Control; }

    // The picture of the login and role screens.
    void EnterLoginCamera();
    // Looks at the middle of the world, from as far away and as steep as the game begins.
    void RestoreCamera();

    void SetCameraTarget(const glm::vec3& target);
    void SetCameraDistance(float distance);
    // Around its target, from z towards x.
    void Turn(float radians);

    // While the right button is down, the mouse turns the camera. Its cursor is hidden and comes back where it was.
    void StartCameraDrag();
    void StopCameraDrag();
    bool IsDragged() const { return Dragging; }
    void SetRotationBlocked(bool blocked) { RotationBlocked = blocked; }
    // Once in a frame.
    void FollowMouse(int32_t x);

    // The picture trembles for so many steps of the game; eight are one full round.
    void StartCameraShake(uint32_t count, float amplitude);
    // Lets time pass. How far the camera is off its place then.
    glm::vec3 TakeShake(uint32_t elapsedMilliseconds);

private:
    QZ3D::qzCamera Camera;
    QZ3D::CameraControl Control{Camera};

    std::optional<int32_t> LastMouseX;
    Window::Point DragStart{};
    bool Dragging = false;
    bool RotationBlocked = false;

    uint32_t ShakeTime = 0; // milliseconds that are left
    float ShakeAmplitude = 0.0f;
};
