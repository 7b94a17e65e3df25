#include "session/AdapterStateLogic.h"

#include "core/message/SendRecord.h"
#include "logic/world/object/GameObjectManager.h"
#include "session/GameStates.h"
#include "session/LoginServerManage.h"

void AdapterStateLogic::CreateRole(const RoleRecord& role)
{
    PendingRole = role;
    PendingRole.Level = 1;

    MessageRecord request(RoleAnswer::Create);
    request.WriteText16(role.Name, 32);
    request.Write(role.Look.Sex);
    request.Write(role.Look.Race);
    request.Write(role.Look.Job);
    request.WriteZeros(1);
    request.Write<uint32_t>(role.Parts[AvatarPart::Head].Id);
    request.Write<uint32_t>(role.Parts[AvatarPart::Top].Id);
    request.Write(role.Look.Face);
    SendRecord(std::move(request));
}

void AdapterStateLogic::DeleteRole(const RoleRecord& role)
{
    MessageRecord request(RoleAnswer::Delete);
    request.WriteText16(CurrentSession.Account, 64);
    request.WriteText16(role.Name, 32);
    SendRecord(std::move(request));
}

bool AdapterStateLogic::IsRefusal(const RoleAnswer& answer)
{
    using enum RoleAnswer::Result;
    return CannotDelete <= answer.Given && answer.Given <= NoRoles && answer.Given != Deleted;
}

void AdapterStateLogic::EnterGame()
{
    GameObjectManager::BeginAnew().GetMainPlayer().SetRole(CurrentSession.Role);
    MessageRecord request(RoleAnswer::Enter);
    request.WriteText16(CurrentSession.Role.Name, 32);
    request.WriteBytes(CurrentSession.Ticket);
    SendRecord(std::move(request));
}

void AdapterStateLogic::ReturnToLogo()
{
    LoginServerManage::Instance().ReturnToLogo();
}

void AdapterStateLogic::ReturnToServerList()
{
    GameStates->RequestLogin();
}
