#pragma once

#include "logic/world/deportment/DeportmentState.h"
#include "logic/world/object/ObjectRef.h"
#include "Show/ShowLayerEvent.h"

#include <functional>
#include <glm/vec2.hpp>
#include <optional>

// The player walks up to something, and does there what he came for. A click on the ground calls him off.
class WalkCloseState : public DeportmentState, public ShowLayerEvent
{
public:
    // `act` is called once he is as near as that, or cannot come any nearer: ask for the distance again if it matters.
    WalkCloseState(const glm::vec2& place, float distance, std::function<void()> act);

    uint32_t GetType() const override { return 3; }
    void Enter() override;
    void Exit() override;
    void OnSlowTick() override;

protected:
    // Where that is now; nothing once it has left.
    using Goal = std::function<std::optional<glm::vec2>()>;
    // He tries it again until it is true.
    using Deed = std::function<bool()>;
    WalkCloseState(Goal goal, float distance, Deed deed)
        : FindGoal(std::move(goal)), Distance(distance), Act(std::move(deed))
    {
    }

private:
    void OnMouseObject(MouseButton button, uint32_t object, const glm::vec3& ground) override;
    bool SetOut(const glm::vec2& goal);

    const Goal FindGoal;
    const float Distance;
    const Deed Act;
    glm::vec2 Sought{}; // where it was when he set out
};
