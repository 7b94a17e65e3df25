#pragma once

#include "Lib_Base/Inc/BehaviorMutexRegistry.h"

#include <glm/vec2.hpp>
#include <optional>

class GameObject;

// The player walks behind the leader of his team, and leaves all else alone until that ends. A leader who is followed
// keeps his own way, but does not fight or trade.
class TeamFollower
{
public:
    bool IsOn() const { return Role != TeamRole::None; }
    // Also when the lead or the map has changed meanwhile.
    void Begin(bool isLeader);
    void End();

    // In each slow tick: after the leader, and no nearer than that.
    void Walk(const GameObject& leader, float distance);

private:
    enum class TeamRole
    {
        None,
        Follower,
        Leader
    };
    void Block(TeamRole role);
    void SetOut(const glm::vec2& place);

    TeamRole Role = TeamRole::None;
    std::optional<glm::vec2> Goal; // of the player; none before he has set out
    const BehaviorMutexKey Key;
};
