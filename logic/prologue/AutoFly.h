#pragma once

#include "logic/prologue/IAutoScene.h"
#include "logic/world/object/Player.h"
#include "Show/object/HVObject.h"

#include <span>

// A place that the player is flown over.
struct FlyPoint
{
    float Angle = 0; // by which the dragon looks up or down on the way from there, in radians
    float Speed = 0; // from there on, and on the way to the first one, in units for each step of 20 ms
    glm::vec3 Place{0.0f};
};

// The whole way, step by step. He sets off and arrives slowly, and corners are round. Nothing when it leads nowhere.
std::vector<CarriedStep> MakeFlight(const glm::vec3& start, std::span<const FlyPoint> path);

// A dragon comes and carries the player along the path of the content. At its end he jumps off. It is over as well when
// he falls, or when anything takes too long.
class AutoFly final : public IAutoScene, public CHVAnimationEvent
{
public:
    void Start() override;
    void Stop() override;
    void SlowTick() override;
    void Step() override;
    bool IsRunning() const override { return Now != Phase::Over; }

private:
    enum class Phase
    {
        TakesOff,
        Flies,
        Jumps,
        Over
    };

    std::optional<CarriedStep> TakeStep();
    void Jump();
    void OnAnimationEvent(uint32_t object, uint32_t action) override;

    Phase Now = Phase::Over;
    std::vector<CarriedStep> Steps;
    size_t Next = 0;
    uint64_t End = 0; // when it is over in any case
    uint32_t TakeOffEffect = 0;
    HVObjectPtr Trail; // shows where he is while he jumps, and is not seen itself
};
