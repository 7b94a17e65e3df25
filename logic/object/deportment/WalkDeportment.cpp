/*
 * Chooses between walking, resting and looking around. OnFixedStep() starts the walk with the
 * movement and calls Stand() after it; Stand() plays Rest and starts the time that OnSlowTick()
 * measures. When the look around ends, OnActionEnded() calls Stand() again, so the wait starts
 * anew.
 */
#include "logic/object/deportment/WalkDeportment.h"

#include "logic/object/GameObject.h"
#include "platform/Clock.h"

constexpr uint64_t Patience = 5000;

bool DeportmentState::AcceptsMoveSteps() const
{
    return Owner && Owner->CanAct();
}

void WalkDeportment::Enter()
{
    // Whatever else it was doing is left to OnFixedStep() to end.
    Now = GetOwner()->GetAction() == Rest ? Doing::Standing : Doing::Other;
    StandingSince = Clock::Milliseconds();
}

void WalkDeportment::Stand()
{
    GetOwner()->PlayAction(Rest);
    Now = Doing::Standing;
    StandingSince = Clock::Milliseconds();
}

void WalkDeportment::OnFixedStep()
{
    // Of others, the server tells stretch by stretch where they walk. A word that is a little late does not stop them.
    constexpr uint32_t stretch = 4;
    GameObject& owner = *GetOwner();
    const bool isWalking = owner.GetAction() == ObjectAction::Walk;
    if (owner.IsMoving())
    {
        if (!isWalking)
        {
            owner.PlayAction(ObjectAction::Walk);
            Now = Doing::Other;
        }
    }
    else if (Now == Doing::Other &&
             !(isWalking && owner.GetStepsStood() <= stretch && owner.GetType() != GameObjectType::Player))
    {
        // At 4 steps stood, the walk of another one still goes on, and at 5 it ends; the player's
        // own ends at once.
        Stand();
    }
}

void WalkDeportment::OnSlowTick()
{
    const GameObjectType type = GetOwner()->GetType();
    const bool isPlayer = type == GameObjectType::Player || type == GameObjectType::ProxyPlayer;
    // With another Rest he is left in it, as Idle2 would break that pose.
    const bool looksAround = isPlayer && Rest == ObjectAction::Idle;
    if (looksAround && Now == Doing::Standing && Clock::Milliseconds() - StandingSince >= Patience)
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
