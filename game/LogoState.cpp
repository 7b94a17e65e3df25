#include "game/LogoState.h"

#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "session/LoginRecords.h"

namespace
{
// The last two hear what the server may say before it lets the player in.
constexpr OrderEntry LogicToSetUp[] = {
    "CursorManager",         "PreUIMessage",          "UIWindowsMessage",  "LogoLogic",
    "LoginFigures",          "WindowsCaptionManager", "SoundConfig",       "LoginMusic",
    "RcDownloadErrorNotify", "DynamicTextHelper",     "LoginServerManage", "TimeTools",
};

constexpr OrderEntry WindowsToSetUp[] = {"LogoUI", "AutomaticEntry", "AccountLogin", "DynamicTextHelperUI"};

constexpr OrderEntry WindowsToEnd[] = {{"AccountLogin", Phase::Release}, {"AutomaticEntry", Phase::Release}, "LogoUI"};

constexpr OrderEntry LogicToEnd[] = {"LoginFigures"};

constexpr StateOrder Order = {
    .SetUpLogic = LogicToSetUp,
    .SetUpWindows = WindowsToSetUp,
    .TearDownWindows = WindowsToEnd,
    .TearDownLogic = LogicToEnd,
};
}

LogoState::LogoState(StateMachineManager& owner) : MainStateBase(owner, "Logo State....", Order) {}

void LogoState::Enter()
{
    NetClientCreate();
    MainStateBase::Enter();
}

void LogoState::OnNetMessage(const NetMessage& message)
{
    MainStateBase::OnNetMessage(message);
    auto* answer = message.As<LoginAnswer>();
    if (answer && answer->Given == LoginAnswer::Result::Accepted)
    {
        SwitchTo(Owner.GetLoginState());
    }
}
