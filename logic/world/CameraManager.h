#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"

// Follows the player, and comes nearer and goes away with the mouse wheel.
class CameraManager final : public GameManager, public MessageObserver, public Singleton<CameraManager>
{
public:
    void SetUp() override;
    void Update() override;

    // As near and as steep as fits the figure that the player has now.
    void ApplyPreset();

    // Raises what the camera looks at.
    void SetExtraTargetHeight(float height) { ExtraTargetHeight = height; }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    float ExtraTargetHeight = 0;
};
