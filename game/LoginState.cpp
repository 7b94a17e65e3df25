#include "game/LoginState.h"

#include "core/message/RoleRecord.h"
#include "game/StateMachineManager.h"
#include "Show/GraphicsManager.h"

namespace
{
constexpr OrderEntry LogicToSetUp[] = {"LoginFigures", "LoginServerManage", "AutomaticEntry"};
constexpr OrderEntry WindowsToSetUp[] = {"LineChoiceUI", "LoginServerUI"};
constexpr OrderEntry Running[] = {"DataStreamControlManager"};
constexpr OrderEntry WindowsToEnd[] = {{"LoginServerUI", Phase::Release}, {"LineChoiceUI", Phase::Release}};
constexpr OrderEntry LogicToEnd[] = {
    {"AutomaticEntry", Phase::Release}, {"LoginServerManage", Phase::Release}, "LoginFigures"};

constexpr StateOrder Order = {
    .SetUpLogic = LogicToSetUp,
    .SetUpWindows = WindowsToSetUp,
    .Update = Running,
    .SlowTick = Running,
    .Step = Running,
    .TearDownWindows = WindowsToEnd,
    .TearDownLogic = LogicToEnd,
};
}

LoginState::LoginState(StateMachineManager& owner) : MainStateBase(owner, "Login State......", Order) {}

void LoginState::Enter()
{
    GraphicsManager::Instance().GetCamera().EnterLoginCamera(); // the player may come back from the choice of a role
    MainStateBase::Enter();
}

void LoginState::OnNetMessage(const NetMessage& message)
{
    // First, so that the managers of the next state get the record.
    if (message.As<RoleList>())
    {
        SwitchTo(Owner.GetAdapterState());
    }
    MainStateBase::OnNetMessage(message);
}
