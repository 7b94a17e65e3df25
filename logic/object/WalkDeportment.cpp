/*
 * Picks the action of an object that walks or stands. OnFixedStep() follows its movement,
 * OnSlowTick() lets a player look around after a long stand, and OnActionEnded() brings him back
 * to standing. Now joins them: without movement, OnFixedStep() ends only what it finds as Other.
 */
#include "logic/object/WalkDeportment.h"

#include "logic/object/GameObject.h"
#include "platform/Clock.h"

constexpr uint64_t Patience = 5000;

bool DeportmentState::AcceptsMoveSteps() const
{
    return Owner && Owner->CanAct();
}

void WalkDeportment::Enter()
{
    // An action that is not Idle counts as Other, so the first step without movement ends it.
    Now = GetOwner()->GetAction() == ObjectAction::Idle ? Doing::Standing : Doing::Other;
    StandingSince = Clock::Milliseconds();
}

void WalkDeportment::Stand()
{
    GetOwner()->PlayAction(ObjectAction::Idle);
    Now = Doing::Standing;
    StandingSince = Clock::Milliseconds();
}

void WalkDeportment::OnFixedStep()
{
    GameObject& owner = *GetOwner();
    const ObjectAction action = owner.GetAction();
    if (owner.IsMoving() && action != ObjectAction::Walk)
    {
        owner.PlayAction(ObjectAction::Walk);
        Now = Doing::Other;
    }
    else if (!owner.IsMoving() && action != ObjectAction::Idle && Now == Doing::Other)
    {
        Stand();
    }
}

void WalkDeportment::OnSlowTick()
{
    const GameObjectType type = GetOwner()->GetType();
    const bool isPlayer = type == GameObjectType::Player || type == GameObjectType::ProxyPlayer;
    // Patience is in milliseconds: standing since 1000, he looks around from 6000 on.
    if (isPlayer && Now == Doing::Standing && Clock::Milliseconds() - StandingSince >= Patience)
    {
        Now = Doing::LookingAround;
        GetOwner()->PlayActionOnce(ObjectAction::Idle2);
    }
}

void WalkDeportment::OnActionEnded(ObjectAction action)
{
    if (action == ObjectAction::Idle2)
    {
        Stand();
    }
}
