/*
 * Steps through line and role selection without a player, driven by listener calls and the role
 * list message. Without the start-up parameter nothing is registered, so none of it happens.
 */
#include "core/session/AutomaticChoice.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageSubject.h"
#include "core/session/AdapterStateLogic.h"
#include "core/session/LoginServerManage.h"
#include "Lib_Base/Inc/Log.h"

namespace
{
constexpr uint16_t RoleList = 10002;
}

void AutomaticChoice::SetUp()
{
    if (ClientConfig::Instance().GetParameter(u"autoenter").empty())
    {
        return;
    }
    IsLineChosen = false;
    LoginServerManage::Instance().AddListener(this);
    MessageSubject::Instance().Attach(RoleList, this);
}

void AutomaticChoice::Release()
{
    LoginServerManage::Instance().RemoveListener(this);
    MessageSubject::Instance().DetachAll(this);
}

void AutomaticChoice::ServerListChanged(uint8_t group)
{
    auto& servers = LoginServerManage::Instance();
    // Once a line is selected, further lists change nothing. A failed selection leaves the flag
    // false, and the next list brings another try.
    IsLineChosen = IsLineChosen || servers.SelectLine(group, servers.GetPreferredLine(group));
}

void AutomaticChoice::LineFull(uint8_t group)
{
    // The flag has to be cleared first, or the call below would skip the selection.
    IsLineChosen = false;
    ServerListChanged(group);
}

void AutomaticChoice::Update(const NetMessage& message)
{
    auto roles = ReadRoleList(message);
    // A message that gives no list is ignored, unlike a list without roles.
    if (!roles)
    {
        return;
    }
    if (roles->empty())
    {
        LogSys("The account has no role to enter the world with");
        return;
    }
    AdapterStateLogic::Instance().SetSelectedRole(roles->front());
    AdapterStateLogic::Instance().EnterGame();
}
