#include "game/LoginState.h"

#include "core/message/DataStreamControlManager.h"
#include "game/StateMachineManager.h"
#include "records/RoleRecord.h"
#include "session/AutomaticEntry.h"
#include "session/LoginFigures.h"
#include "session/LoginServerManage.h"
#include "Show/GraphicsManager.h"
#include "UILogic/login/LoginServerUI.h"
#include "UILogic/window/LineChoiceUI.h"

namespace
{
constexpr StateManager Managers[] = {
    Resting<LoginServerManage>, // the player may come back to its servers from the choice of a role
    Manager<LoginFigures>,      Manager<AutomaticEntry>, Lasting<DataStreamControlManager>,
    Manager<LineChoiceUI>,      Manager<LoginServerUI>,
};
}

LoginState::LoginState(StateMachineManager& owner) : MainStateBase(owner, "Login State......", Managers) {}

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
