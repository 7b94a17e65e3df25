/*
 * Turns the choices made on the role screen into requests to the game server, and keeps the role
 * being created, as its request carries only name, look, head and top.
 */
#include "session/AdapterStateLogic.h"

#include "core/message/SendRecord.h"
#include "logic/world/object/GameObjectManager.h"
#include "session/GameStates.h"
#include "session/LoginServerManage.h"

void AdapterStateLogic::CreateRole(const RoleRecord& role)
{
    PendingRole = role;
    PendingRole.Level = 1;

    SendRecord(
        CreateRoleRequest{role.Name, role.Look, role.Parts[AvatarPart::Head].Id, role.Parts[AvatarPart::Top].Id});
}

void AdapterStateLogic::DeleteRole(const RoleRecord& role)
{
    SendRecord(DeleteRoleRequest{CurrentSession.Account, role.Name});
}

bool AdapterStateLogic::IsRefusal(const RoleAnswer& answer)
{
    using enum RoleAnswer::Result;
    // Relies on the order of the enumerators: a new one between these two counts as a refusal.
    return CannotDelete <= answer.Given && answer.Given <= NoRoles && answer.Given != Deleted;
}

void AdapterStateLogic::EnterGame()
{
    // The new main player gets his role before the server is asked to let him in.
    GameObjectManager::BeginAnew().GetMainPlayer().SetRole(CurrentSession.Role);
    SendRecord(EnterWorldRequest{CurrentSession.Role.Name, CurrentSession.Ticket});
}

void AdapterStateLogic::ReturnToLogo()
{
    LoginServerManage::Instance().ReturnToLogo();
}

void AdapterStateLogic::ReturnToServerList()
{
    GameStates->RequestLogin();
}
