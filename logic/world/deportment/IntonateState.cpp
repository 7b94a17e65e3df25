/*
 * Plays the action and the effects of a chant while the object stays in this state, and breaks the
 * chant when the state is left.
 */
#include "logic/world/deportment/IntonateState.h"

#include "logic/world/object/GameObject.h"

void IntonateState::Enter()
{
    GameObject& owner = *GetOwner();
    if (Performed.Action)
    {
        owner.PlayAction(*Performed.Action);
    }
    Effect = EffectManager::Instance().CreateEffectChain(Performed.Effects, {.Source = owner.GetId()});
}

void IntonateState::Exit()
{
    // Zero is also what a chain with nothing to show returns, and StopEffect does nothing for it.
    EffectManager::Instance().StopEffect(std::exchange(Effect, 0));
    GetOwner()->GetIntonate().Break(); // unless its end has led here
}

void IntonateState::OnSlowTick()
{
    GameObject& owner = *GetOwner();
    if (owner.GetType() == GameObjectType::Player && owner.IsOnTheWay())
    {
        owner.GetIntonate().Break();
    }
}
