/*
 * An object that follows a player and floats beside him. Accompany ties it to him, and from then
 * on each slow tick sends it after him, sets its height and hides it while he keeps a stall. The
 * owner is held as an ObjectRef and looked up anew each time, so the methods have to cope with his
 * being gone. Its model depends on soul and level, but also on the owner's race.
 */
#include "logic/artifact/Artifact.h"

#include "logic/artifact/ArtifactConfig.h"
#include "logic/world/deportment/StallDeportment.h"
#include "Show/object/HVObject.h"

#include <cmath>
#include <glm/geometric.hpp>

void Artifact::Accompany(const PlayerObject& owner, uint32_t soul, uint32_t level)
{
    // Asked before Owner is replaced. Only one that had no owner is set down beside him; a later
    // call with another soul or level leaves it where it is, so that it does not jump.
    const bool isNew = !Owner.Find();
    Owner = ObjectRef(&owner);
    Soul = soul;
    Level = level;
    if (isNew)
    {
        const glm::vec2 place = GetPlaceBeside(owner);
        SetPosition({place.x, owner.GetPosition().y, place.y});
    }
}

// A little more than his: it sets out after him.
float Artifact::GetSpeed() const
{
    constexpr float haste = 1.2f;
    const PlayerObject* owner = GetOwner();
    return owner ? haste * owner->GetSpeed() : 0;
}

uint32_t Artifact::Get(ObjectProperty property) const
{
    // The comparison gives 1 for both, so it is at full health, and 0 for every other property.
    return property == ObjectProperty::HP || property == ObjectProperty::MaxHP;
}

std::optional<HVObjectDesc> Artifact::DescribeModel() const
{
    const PlayerObject* owner = GetOwner();
    const SoulConfig::Model* model =
        owner ? ArtifactConfig::Instance().FindSoulModel(Soul, Level, owner->GetLook().Race) : nullptr;
    if (!model)
    {
        return {};
    }
    HVObjectDesc look;
    look.Kind = HVObjectDesc::NormalModel;
    look.SubKind = 5;
    look.ModelFile = model->File;
    // The height that OnSlowTick found last, so that a new model does not start on the ground.
    look.HeightOffset = Height;
    return look;
}

glm::vec2 Artifact::GetPlaceBeside(const PlayerObject& owner) const
{
    constexpr float aside = 0.7853982f;
    const float distance = owner.GetStatusManager().IsRiding() ? 2 : 1.2247449f; // no tail shall hit it
    // An eighth of a turn from where he looks. With direction 0 and on foot this gives 1.2247 *
    // (0.7071, -0.7071), about (0.87, -0.87) from him in x and z.
    const float angle = owner.GetDirection() + aside;
    return owner.GetGroundPosition() + distance * glm::vec2(std::cos(angle), -std::sin(angle));
}

// A little below his name, also when he rides. While he keeps a stall, it is away.
void Artifact::OnSlowTick()
{
    constexpr float near = 0.3f, belowName = 1;
    const PlayerObject* owner = GetOwner();
    if (!owner)
    {
        return;
    }
    const glm::vec2 goal = GetPlaceBeside(*owner);
    // On the way, the end of the way counts and not where it is now; otherwise it would start on a
    // new way at each tick until it arrived.
    const bool isElsewhere = IsOnTheWay() ? glm::distance(GetMoveSteps().GetEnd(), goal) > near
                                          : glm::distance(GetGroundPosition(), goal) > near;
    if (isElsewhere)
    {
        ClearMoveSteps();
        WalkOnTo(goal);
    }
    else if (!IsOnTheWay() && GetDirection() != owner->GetDirection())
    {
        SetDirection(owner->GetDirection());
    }
    if (HVObject* model = GetModel())
    {
        // With his name at 2.5 it floats at 1.5; for a name below 1 it stays at 0 and does not
        // sink into the ground. Without a model of his it is 0 as well.
        const float height = owner->GetModel() ? std::max(owner->GetModel()->GetNameHeight() - belowName, 0.0f) : 0;
        model->SetEntityFlag(!IsAtStall(*owner));
        if (std::exchange(Height, height) != height)
        {
            model->SetHeightOffset(height);
            model->SetGroundPosition(GetPosition());
        }
    }
}
