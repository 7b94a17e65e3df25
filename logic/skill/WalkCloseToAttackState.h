#pragma once

#include "logic/world/deportment/WalkCloseState.h"

struct SkillAim;

// The player walks up to the target of a skill until it reaches that, and uses it then.
class WalkCloseToAttackState final : public WalkCloseState
{
public:
    // The aim has a target or a place.
    WalkCloseToAttackState(uint16_t skill, const SkillAim& aim, float range);

    uint32_t GetType() const override { return 4; }
    bool IsFor(uint16_t skill, const GameObject* target) const { return Skill == skill && Target == ObjectRef(target); }
    GameObject* GetTarget() const { return Target.Find(); } // null for a place, and for who has left

private:
    const uint16_t Skill;
    const ObjectRef Target;
};
