#include "logic/skill/WalkCloseToAttackState.h"

#include "logic/skill/SkillMgr.h"

namespace
{
// The target may leave on the way.
struct LastingAim
{
    explicit LastingAim(const SkillAim& aim) : Aim(aim), Target(aim.Target) {}

    bool IsAtPlace() const { return Aim.Place && !Aim.IsAtTarget; }

    std::optional<glm::vec2> FindGoal() const
    {
        const GameObject* target = Target.Find();
        return IsAtPlace() ? Aim.Place : target ? std::optional(target->GetGroundPosition()) : std::nullopt;
    }

    // Whether he has got as far as he has to: a blow that cools down follows by itself.
    bool Use(uint16_t skill) const
    {
        SkillAim aim = Aim;
        aim.Target = Target.Find();
        aim.WalksCloser = aim.IsTold = false;
        const SkillUse use = SkillMgr::Instance().UseSkill(skill, aim);
        return use == SkillUse::Sent || use == SkillUse::CoolsDown;
    }

    SkillAim Aim;
    ObjectRef Target;
};
}

WalkCloseToAttackState::WalkCloseToAttackState(uint16_t skill, const SkillAim& aim, float range)
    : WalkCloseState([aim = LastingAim(aim)] { return aim.FindGoal(); }, 0.9f * range,
                     [skill, aim = LastingAim(aim)] { return aim.Use(skill); }),
      Skill(skill), Target(aim.Target)
{
}
