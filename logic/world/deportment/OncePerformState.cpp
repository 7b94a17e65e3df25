/*
 * Plays one action, chosen by whether the object holds a weapon and whether it is on the way, and
 * then hands over to the state that PreattackModeManager gives. Enter and a halt lead to Play; the
 * end of the action, a missing action or setting off leads to End.
 */
#include "logic/world/deportment/OncePerformState.h"

#include "logic/world/control/ObjectWalk.h"
#include "logic/world/effect/SwordLightingConfig.h"
#include "logic/world/object/PlayerObject.h"
#include "logic/world/status/PreattackModeManager.h"
#include "Show/object/HVObject.h"

static bool IsHoldingWeapon(const GameObject& object)
{
    const auto* player = dynamic_cast<const PlayerObject*>(&object);
    return player && std::ranges::any_of(std::array{AvatarPart::LeftHold, AvatarPart::RightHold, AvatarPart::Shield},
                                         [&](AvatarPart part) { return player->GetParts()[part].Id != 0; });
}

static std::optional<ObjectAction> Choose(const PerformedActions& actions, bool isArmed, bool isWalking)
{
    if (isArmed)
    {
        return isWalking ? actions.ArmedWalking : actions.ArmedStanding;
    }
    return isWalking ? actions.Walking : actions.Standing;
}

void OncePerformState::BeHit(GameObject& object)
{
    constexpr uint32_t type = 6;
    if (!object.MayTake(type) || object.GetAction() == ObjectAction::Passive)
    {
        return;
    }
    // Comes before the check for walking, so that one who is hit on the way does not flinch but
    // still counts as fighting.
    PreattackModeManager::Instance().Begin(object.GetId());
    if (!object.IsOnTheWay())
    {
        constexpr auto flinch = ObjectAction::Passive;
        object.SetDeportment(Ref(new OncePerformState(type, {.Standing = flinch, .ArmedStanding = flinch})));
    }
}

void OncePerformState::Revive(GameObject& object)
{
    constexpr auto rise = ObjectAction::Relive;
    // Only standing actions are given below. One still on the way would find none and end without
    // getting up.
    ObjectWalk::Instance().StopWalk(object);
    object.SetDeportment(Ref(new OncePerformState(5, {.Standing = rise, .ArmedStanding = rise})));
}

void OncePerformState::Enter()
{
    // A state that is used again would otherwise take its old action for one that is still
    // playing, and start nothing.
    Action.reset();
    Play();
}

void OncePerformState::Play()
{
    GameObject& owner = *GetOwner();
    const bool isArmed = IsHoldingWeapon(owner);
    IsWalking = owner.IsOnTheWay();
    const std::optional<ObjectAction> fitting = Choose(Actions, isArmed, IsWalking);
    // The same action for walking and standing runs on when the object halts, instead of starting
    // over.
    if (fitting && fitting != Action)
    {
        owner.PlayActionOnce(*fitting);
        if (HVObject* model = owner.GetModel())
        {
            model->SetSubMeshFlag(true); // the trails of weapons, until the next action
        }
        SwordLightingConfig::Instance().Play(owner, *fitting);
    }
    Action = fitting;
}

void OncePerformState::OnFixedStep()
{
    const bool isWalking = GetOwner()->IsOnTheWay();
    if (IsWalking && !isWalking)
    {
        Play(); // others are seen a little behind: this one stood already when it began
    }
    // Play has brought IsWalking up to date after a halt, so a difference here means that the
    // object has set off.
    if (!Action || isWalking != IsWalking)
    {
        End();
    }
}

void OncePerformState::End()
{
    GameObject& owner = *GetOwner();
    // This may let go of the state itself, so nothing may use its members afterwards.
    owner.SetDeportment(PreattackModeManager::Instance().GetState(owner.GetId()));
}
