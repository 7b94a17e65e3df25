/*
 * Seats a player behind his stall and lets him get up again, with his head text hidden meanwhile.
 */
#include "logic/world/deportment/StallDeportment.h"

#include "logic/world/object/GameObject.h"

void StallDeportment::Enter()
{
    GetOwner()->PlayAction(ObjectAction::Stall);
}

bool IsAtStall(const GameObject& object)
{
    return dynamic_cast<const StallDeportment*>(object.GetCurrentDeportment());
}

void ShowAtStall(GameObject& keeper, bool isThere)
{
    const Ref<DeportmentState> behaviour(isThere ? new StallDeportment : nullptr);
    // The order matters: behaviour is null when isThere is false, and is not touched then.
    const bool canSit = isThere && keeper.CanAct() && keeper.MayTake(behaviour->GetType());
    if (canSit || (!isThere && IsAtStall(keeper))) // he may have fallen since
    {
        keeper.SetDeportment(behaviour);
    }
    keeper.SetHeadTextShown(!isThere);
}
