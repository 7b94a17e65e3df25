/*
 * Takes the player's decisions on the way into the world by reacting to events: a changed server
 * list leads to a line, the role list to the first role and EnterGame(). Whatever blocks the way
 * ends in GiveUp(), which logs the reason and asks for the exit.
 */
#include "session/AutomaticEntry.h"

#include "core/config/ClientConfig.h"
#include "core/message/NetClient.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Log.h"
#include "session/AdapterStateLogic.h"
#include "session/GameStates.h"
#include "session/LoginServerManage.h"

#include <algorithm>

void AutomaticEntry::SetUp()
{
    // Without the parameter nothing is registered and UnderWay stays false, so Update() and
    // Release() do nothing.
    if (ClientConfig::Instance().GetParameter(u"autoenter").empty())
    {
        return;
    }
    UnderWay = true;
    IsLineChosen = false;
    UI::GUIManager::Instance().SetVisible(false); // nobody has to choose anything
    LoginServerManage::Instance().AddListener(this);
    Receive(&AutomaticEntry::OnRoles);
    Receive(&AutomaticEntry::OnAnswer);
}

void AutomaticEntry::Release()
{
    // The exchange shows the interface again only if SetUp() has hidden it, and only once.
    if (std::exchange(UnderWay, false))
    {
        UI::GUIManager::Instance().SetVisible(true);
    }
}

void AutomaticEntry::Update()
{
    const NetClient::State state = NetClient::Instance().GetState();
    const bool isGone = state == NetClient::State::Closed || state == NetClient::State::Lost;
    if (UnderWay && isGone && LoginServerManage::Instance().NeedsServer())
    {
        GiveUp("no connection");
    }
}

void AutomaticEntry::ServerListChanged(uint8_t)
{
    // Once a line is chosen, later lists change nothing; until then each one brings another try.
    IsLineChosen = IsLineChosen || ChooseLine();
}

void AutomaticEntry::LineFull(uint8_t)
{
    if (!ChooseLine())
    {
        GiveUp("all lines are full");
    }
}

bool AutomaticEntry::ChooseLine()
{
    auto& servers = LoginServerManage::Instance();
    // Selecting is the test itself: any_of stops at the first group whose preferred line is
    // accepted.
    return std::ranges::any_of(servers.GetServerMap(), [&](const auto& group)
                               { return servers.SelectLine(group.first, servers.GetPreferredLine(group.first)); });
}

void AutomaticEntry::OnRoles(const RoleList& list)
{
    if (list.Roles.empty())
    {
        GiveUp("the account has no role");
        return;
    }
    // Has to come first, as EnterGame() takes the role from the session.
    AdapterStateLogic::Instance().SetSelectedRole(list.Roles.front());
    AdapterStateLogic::Instance().EnterGame();
}

void AutomaticEntry::OnAnswer(const RoleAnswer& answer)
{
    if (AdapterStateLogic::IsRefusal(answer))
    {
        GiveUp("the game server refuses the role");
    }
}

void AutomaticEntry::GiveUp(const char* reason)
{
    LogSys("No way into the world: %s", reason);
    GameStates->RequestExit();
}
