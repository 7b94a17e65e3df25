/*
 * Enters the world unattended: it selects a line, then the first role, and asks for the exit of
 * the game when that cannot succeed. Server lists and messages drive it, while CheckConnection()
 * has to be called from outside. UnderWay is true only between a set-up with the start-up
 * parameter and the release, so a lost connection does not end the game of a player who is
 * present.
 */
#include "core/session/AutomaticEntry.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "core/session/AdapterStateLogic.h"
#include "core/session/GameStates.h"
#include "core/session/LoginServerManage.h"
#include "core/session/StateRecords.h"
#include "Lib_Base/Inc/Log.h"

#include <algorithm>

namespace
{
constexpr uint16_t EntryRefused = 10106;
}

void AutomaticEntry::SetUp()
{
    if (ClientConfig::Instance().GetParameter(u"autoenter").empty())
    {
        return;
    }
    UnderWay = true;
    IsLineChosen = false;
    LoginServerManage::Instance().AddListener(this);
    MessageSubject::Instance().Attach(RoleList, this);
    MessageSubject::Instance().Attach(EntryRefused, this);
}

void AutomaticEntry::Release()
{
    UnderWay = false;
    LoginServerManage::Instance().RemoveListener(this);
    MessageSubject::Instance().DetachAll(this);
}

void AutomaticEntry::CheckConnection()
{
    if (UnderWay && NetClient::Instance().GetState() != NetClient::State::Connected)
    {
        GiveUp("no connection");
    }
}

void AutomaticEntry::ServerListChanged(uint8_t)
{
    IsLineChosen = IsLineChosen || ChooseLine();
}

void AutomaticEntry::LineFull(uint8_t)
{
    // The preferred lines of all groups are tried again, not just the one in the group reported as
    // full.
    if (!ChooseLine())
    {
        GiveUp("all lines are full");
    }
}

bool AutomaticEntry::ChooseLine()
{
    auto& servers = LoginServerManage::Instance();
    // Selecting is part of the test: any_of() stops at the first group whose line is accepted, so
    // no second one is selected.
    return std::ranges::any_of(servers.GetServerMap(), [&](const auto& group)
                               { return servers.SelectLine(group.first, servers.GetPreferredLine(group.first)); });
}

void AutomaticEntry::Update(const NetMessage& message)
{
    // Both attached messages arrive here, and a refusal has to be sorted out before the rest is
    // read as a role list.
    if (message.GetIdentifier() == EntryRefused)
    {
        GiveUp("the game server refuses the role");
        return;
    }
    auto roles = ReadRoleList(message);
    if (!roles)
    {
        return;
    }
    if (roles->empty())
    {
        GiveUp("the account has no role");
        return;
    }
    AdapterStateLogic::Instance().SetSelectedRole(roles->front());
    AdapterStateLogic::Instance().EnterGame();
}

void AutomaticEntry::GiveUp(const char* reason)
{
    LogSys("No way into the world: %s", reason);
    // The exit may release this object, so nothing may use its members after this call.
    GameStates->RequestExit();
}
