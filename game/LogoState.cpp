#include "game/LogoState.h"

#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "gui/input/PreUIMessage.h"
#include "gui/input/UIWindowsMessage.h"
#include "logic/world/control/CursorManager.h"
#include "session/AccountLogin.h"
#include "session/AutomaticEntry.h"
#include "session/LoginFigures.h"
#include "session/LoginServerManage.h"
#include "session/LogoLogic.h"
#include "session/ServerTime.h"
#include "session/WindowsCaptionManager.h"
#include "Show/sound/LoginMusic.h"
#include "Show/sound/SoundConfig.h"
#include "UILogic/login/LogoUI.h"

namespace
{
constexpr StateManager Managers[] = {
    // For the whole game: these do not end with the state.
    Lasting<PreUIMessage>,
    Lasting<UIWindowsMessage>,
    Lasting<WindowsCaptionManager>,
    Lasting<SoundConfig>,
    // So do these, and hear what the server may say before it lets the player in.
    Lasting<LoginServerManage>,
    Lasting<ServerTime>,

    Manager<LogoLogic>,
    Manager<LoginFigures>,
    Manager<LoginMusic>,
    Manager<LogoUI>,
    Manager<AutomaticEntry>,
    Manager<AccountLogin>,
};
}

LogoState::LogoState(StateMachineManager& owner) : MainStateBase(owner, "Logo State....", Managers) {}

void LogoState::Enter()
{
    NetClientCreate();
    CursorManager::BeginAnew().SetUp(); // the game has its own from the first picture on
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
