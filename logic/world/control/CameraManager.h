#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/world/map/IMapEvent.h"

// Follows the player, and comes nearer and goes away with the mouse wheel. From afar, it also looks down more steeply.
class CameraManager final : public GameManager,
                            public MessageObserver,
                            public IMapEvent,
                            public Singleton<CameraManager>
{
public:
    void SetUp() override;
    void Update() override;

    // As near as fits the figure that the player has now.
    void ApplyPreset();

    // Raises what the camera looks at.
    void SetExtraTargetHeight(float height) { ExtraTargetHeight = height; }

    // It comes to look where he looks, little by little, unless he turns it himself.
    void FollowFacing(bool follows) { FollowsFacing = follows; }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

private:
    struct Preset
    {
        uint32_t Kind; // of the figure
        float NearDistance, TargetHeight;
    };
    static constexpr Preset Presets[] = {{1, 5.5f, 1.5f}, {2, 5.5f, 1.5f}, {3, 8.0f, 2.0f}, {4, 4.3f, 1.0f}};

    void OnMapLoaded(const glm::vec3&) override;
    void Follow(const glm::vec3& figure, float seconds);
    void Look(float seconds);
    void TurnToFacing(float seconds);

    int32_t Map = -1;
    const Preset* Now = Presets;
    float Zoom = 1.0f, WantedZoom = 1.0f; // 0 is near
    float ExtraTargetHeight = 0.0f;
    bool FollowsFacing = false;
    float FigureHeight = 0.0f; // where the camera has it; the figure itself goes up and down with each stone
    float Pitch = 0.0f;
    float Lift = 0.0f;       // how much more steeply it looks, over the ground behind the figure
    uint64_t LastUpdate = 0; // after a long time, it is at once where it should be
};
