/*
 * Switches an object between walking, resting and looking around. Now records whether the current
 * action is the rest that Stand began. With Other, the object is put to rest as soon as it no
 * longer moves; with Standing, an action given from outside is left alone.
 */
#include "logic/world/deportment/WalkDeportment.h"

#include "logic/world/object/GameObject.h"
#include "platform/Clock.h"

bool DeportmentState::AcceptsMoveSteps() const
{
    return Owner && Owner->CanAct();
}

void WalkDeportment::Enter()
{
    // One that rests already is not started again; with another action, OnFixedStep soon calls
    // Stand.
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
        // Objects other than the player get here from walking only at the fifth step stood, so a
        // gap of up to 80 ms does not interrupt their walk.
        Stand();
    }
}

void WalkDeportment::OnSlowTick()
{
    using enum GameObjectType;
    const GameObjectType type = GetOwner()->GetType();
    const bool looksAround = type == Player || type == ProxyPlayer || type == Artifact;
    const uint64_t patience = type == Artifact ? 8000 : 5000;
    // One whose rest is a fighting stance does not look around. Stand sets the clock anew, so the
    // wait counts from the end of the last look.
    if (looksAround && Rest == ObjectAction::Idle && Now == Doing::Standing &&
        Clock::Milliseconds() - StandingSince >= patience)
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
