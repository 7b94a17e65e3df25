#pragma once

#include "logic/world/object/PlayerObject.h"
#include "records/WorldRecords.h"

// One step of somebody who is carried.
struct CarriedStep
{
    glm::vec3 Place;
    float Facing = 0;
    float Pitch = 0, Roll = 0; // of whoever carries him
};

// The one who plays. There is always one, also before he is in the world.
class Player final : public PlayerObject
{
public:
    Player() : PlayerObject(GameObjectType::Player, 0) {}

    // Before he enters the world: no record says it later.
    void SetRole(const RoleRecord& role);
    void SetRoleId(uint32_t role) { RoleId = role; }
    void EnterMap(const WorldEntry& entry);
    using GameObject::SetId;

    // He walks towards the cursor, in place of his steps, as far as nothing is in the way.
    bool IsFollowingCursor() const { return FollowsCursor; }
    bool IsOnTheWay() const override { return FollowsCursor || PlayerObject::IsOnTheWay(); }
    void FollowCursor(bool follows);

    // Something leads him through the air, every 20 ms to the next place; nothing leaves him where he is. An empty one
    // puts him on the ground, on his own feet.
    using Carrier = std::function<std::optional<CarriedStep>()>;
    void SetCarrier(Carrier carrier);

    // Whatever he is doing is over, unless he has fallen.
    void StopActing();

private:
    bool Walk() override;
    bool StepTowardsCursor();
    bool FollowCarrier();
    void PrepareModel(HVObject& model) const override;
    void Lean(HVObject& model, const CarriedStep& step) const;
    void ReportPosition();

    bool FollowsCursor = false;
    std::optional<glm::vec2> LineToCursor; // in this frame
    uint32_t StepsSinceReport = 0;
    Carrier CarriedBy;
};
