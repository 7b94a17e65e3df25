#pragma once

#include "core/message/GameSession.h"
#include "Lib_Base/Inc/Singleton.h"

// What the player asks of the game server while he chooses a role. The server gives a RoleAnswer, and lets a role into
// the world with a WorldEntry.
class AdapterStateLogic final : public Singleton<AdapterStateLogic>
{
public:
    void CreateRole(const RoleRecord& role);
    // Of the last CreateRole().
    const RoleRecord& GetPendingRole() const { return PendingRole; }

    void DeleteRole(const RoleRecord& role);

    // Of anything but a creation. Answers with other codes say nothing: the role may still be on its way.
    static bool IsRefusal(const RoleAnswer& answer);

    // Enters the world with the selected role.
    void EnterGame();
    void SetSelectedRole(const RoleRecord& role) { CurrentSession.Role = role; }

    // Ends the connection.
    void ReturnToLogo();
    void ReturnToServerList();

private:
    RoleRecord PendingRole;
};
