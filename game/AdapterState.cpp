/*
 * Runs the managers needed while a role is chosen or made, and goes over to the main state when
 * the record of entry into the world arrives. The list fixes which managers begin with the state
 * and in which order they are called. Net messages pass through the override here before the base
 * class hands them to the managers.
 */
#include "game/AdapterState.h"

#include "game/StateMachineManager.h"
#include "records/WorldRecords.h"
#include "session/AutomaticEntry.h"
#include "session/KeepLiveManager.h"
#include "UILogic/login/AdapterRoleUI.h"
#include "UILogic/login/CreateRoleUI.h"
#include "UILogic/login/SelectRoleUI.h"

namespace
{
// Managers begin and are called in this order, and are released in the reverse one, so the windows
// at the end go before the session logic at the top.
constexpr StateManager Managers[] = {
    Manager<KeepLiveManager>, Manager<AutomaticEntry>, Manager<AdapterRoleUI>,
    Manager<SelectRoleUI>,    Manager<CreateRoleUI>,
};
}

AdapterState::AdapterState(StateMachineManager& owner) : MainStateBase(owner, "Adapter State......", Managers) {}

void AdapterState::OnNetMessage(const NetMessage& message)
{
    // First, so that the managers of the game world get the record.
    if (message.As<WorldEntry>())
    {
        // The result isn't needed: when the switch is refused, the record still goes on below to
        // the managers that are there.
        SwitchTo(Owner.GetMainState());
    }
    MainStateBase::OnNetMessage(message);
}
