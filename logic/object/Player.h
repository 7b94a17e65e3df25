#pragma once

#include "core/message/WorldRecords.h"
#include "logic/object/PlayerObject.h"

// The one who plays. There is always one, also before he is in the world.
class Player final : public PlayerObject
{
public:
    Player() : PlayerObject(GameObjectType::Player, 0) {}

    // Before he enters the world: no record says it later.
    void SetRole(const RoleRecord& role);
    void EnterMap(const WorldEntry& entry);
    using GameObject::SetId;

    // He walks towards the cursor, in place of his steps, as far as nothing is in the way.
    bool IsFollowingCursor() const { return FollowsCursor; }
    bool IsOnTheWay() const override { return FollowsCursor || PlayerObject::IsOnTheWay(); }
    void FollowCursor(bool follows);

    // Whatever he is doing is over, unless he has fallen.
    void StopActing();

private:
    bool Walk() override;
    bool StepTowardsCursor();
    void ReportPosition();

    bool FollowsCursor = false;
    std::optional<glm::vec2> LineToCursor; // in this frame
    uint32_t StepsSinceReport = 0;
};
