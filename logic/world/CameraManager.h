#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/world/IMapEvent.h"

// Follows the player, and comes nearer and goes away with the mouse wheel.
class CameraManager final : public GameManager,
                            public MessageObserver,
                            public IMapEvent,
                            public Singleton<CameraManager>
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
    void OnMapLoaded(const glm::vec3&) override;
    void Place() const;

    // How a figure is best seen from near. From afar all are alike.
    struct Preset
    {
        uint32_t Kind; // of the figure
        float Distance, TargetHeight;
    };
    static constexpr Preset Presets[] = {{1, 5.5f, 1.5f}, {2, 5.5f, 1.5f}, {3, 8.0f, 2.0f}, {4, 4.3f, 1.0f}};

    Preset Now = Presets[0];
    float Zoom = 1.0f, WantedZoom = 1.0f; // 0 near, 1 far
    float ExtraTargetHeight = 0;
};
