/*
 * Plays the fall of an object once and then keeps it in its pose. The end of the fall sets Fallen,
 * so a later Enter goes straight to the pose.
 */
#include "logic/world/deportment/DeadPerformState.h"

#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "Show/object/HVObject.h"

// From the fallen one to the player.
static void PlaySoul(const GameObject& fallen)
{
    const float height = fallen.GetModel() ? fallen.GetModel()->GetBodyHeight() : 0;
    // Only the first effect uses the height; the one that follows the player starts when the first
    // has ended.
    EffectManager::Instance().CreateEffectChain(
        {{"t_SoulAbsorption_00.eff", EffectKind::Follow}, {"t_SoulAbsorption_01.eff", EffectKind::FollowTarget}},
        {.Source = fallen.GetId(), .Target = GetMainPlayer().GetId(), .Position = {0, height, 0}});
}

void DeadPerformState::Enter()
{
    GameObject& owner = *GetOwner();
    if (Fallen)
    {
        owner.TakePose(ObjectAction::Dead);
    }
    else
    {
        owner.PlayActionOnce(ObjectAction::Dead);
    }
}

void DeadPerformState::OnActionEnded(ObjectAction action)
{
    GameObject& owner = *GetOwner();
    Fallen = true;
    owner.TakePose(action); // also with another model
    if (owner.HasSoulMark())
    {
        // Cleared before the effect plays, so one mark gives one soul.
        owner.SetSoulMark(false);
        PlaySoul(owner);
    }
}
