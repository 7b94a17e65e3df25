#include "game/AdapterState.h"

#include "core/message/WorldRecords.h"
#include "game/StateMachineManager.h"

namespace
{
constexpr OrderEntry LogicToSetUp[] = {"KeepLiveManager", "AutomaticEntry"};
constexpr OrderEntry Windows[] = {"AdapterRoleUI", "SelectRoleUI", "CreateRoleUI"};
constexpr OrderEntry ToTick[] = {"KeepLiveManager"};
constexpr OrderEntry WindowsToEnd[] = {"CreateRoleUI", "SelectRoleUI", "AdapterRoleUI"};
constexpr OrderEntry LogicToEnd[] = {{"AutomaticEntry", Phase::Release}, {"KeepLiveManager", Phase::Release}};

constexpr StateOrder Order = {
    .SetUpLogic = LogicToSetUp,
    .SetUpWindows = Windows,
    .SlowTick = ToTick,
    .Step = Windows,
    .TearDownWindows = WindowsToEnd,
    .TearDownLogic = LogicToEnd,
};
}

AdapterState::AdapterState(StateMachineManager& owner) : MainStateBase(owner, "Adapter State......", Order) {}

void AdapterState::OnNetMessage(const NetMessage& message)
{
    // First, so that the managers of the game world get the record.
    if (message.As<WorldEntry>())
    {
        SwitchTo(Owner.GetMainState());
    }
    MainStateBase::OnNetMessage(message);
}
