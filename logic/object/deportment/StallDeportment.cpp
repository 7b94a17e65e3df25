/*
 * Plays the Stall action on the owner when the state begins.
 */
#include "logic/object/deportment/StallDeportment.h"

#include "logic/object/GameObject.h"

void StallDeportment::Enter()
{
    GetOwner()->PlayAction(ObjectAction::Stall);
}
