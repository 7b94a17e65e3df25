#include "logic/world/deportment/WalkCloseState.h"

#include "gui/input/UIWindowsMessage.h"
#include "logic/skill/SkillMgr.h"
#include "logic/world/control/ObjectWalk.h"

#include <glm/geometric.hpp>

namespace
{
// What it aims at may leave on the way.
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

WalkCloseState::WalkCloseState(const glm::vec2& place, float distance, std::function<void()> act)
    : WalkCloseState([place] { return std::optional(place); }, distance,
                     [act = std::move(act)]
                     {
                         act();
                         return true;
                     })
{
}

WalkCloseToAttackState::WalkCloseToAttackState(uint16_t skill, const SkillAim& aim, float range)
    : WalkCloseState([aim = LastingAim(aim)] { return aim.FindGoal(); }, 0.9f * range,
                     [skill, aim = LastingAim(aim)] { return aim.Use(skill); }),
      Skill(skill), Target(aim.Target)
{
}

void WalkCloseState::Enter()
{
    ShowLayerEventList::Instance().Add(this);
    GameObject& player = *GetOwner();
    const std::optional<glm::vec2> goal = FindGoal();
    const bool isOnTheWay = goal && SetOut(*goal);
    if (!isOnTheWay && GetOwner()) // who hears that the walk before has ended may have begun something else
    {
        player.SetDeportment(nullptr);
    }
}

bool WalkCloseState::SetOut(const glm::vec2& goal)
{
    Sought = goal;
    return ObjectWalk::Instance().WalkTo(goal);
}

void WalkCloseState::Exit()
{
    StopListening();
    GetOwner()->ClearMoveSteps();
}

void WalkCloseState::OnSlowTick()
{
    GameObject& player = *GetOwner();
    const std::optional<glm::vec2> goal = FindGoal();
    if (!goal)
    {
        player.SetDeportment(nullptr);
        return;
    }
    const bool isWalking = player.IsOnTheWay();
    const bool isNear = glm::distance(player.GetGroundPosition(), *goal) <= Distance;
    const bool isDone = (isNear || !isWalking) && Act();
    if (!GetOwner())
    {
        return; // what he does there is another behaviour
    }
    const bool goesOn = !isDone && (isWalking || (*goal != Sought && SetOut(*goal)));
    if (!goesOn && GetOwner())
    {
        player.SetDeportment(nullptr);
    }
}

void WalkCloseState::OnMouseObject(MouseButton button, uint32_t object, const glm::vec3&)
{
    const bool speaksOfIt = UIWindowsMessage::Instance().GetLastEvent().Shift;
    if (button == MouseButton::LeftDown && object == NoObject && !speaksOfIt)
    {
        GetOwner()->SetDeportment(nullptr);
    }
}
