/*
 * Answers what a player asks before he stands in the world: login, creating and deleting a role,
 * and entering. One Accounts object, shared by the four answers, holds the roles by account and
 * remembers whose turn it is. A login sets that account, and the later requests work on it without
 * naming it again. Entering hands the chosen role to the field, after the prologue has begun for
 * accounts that have one.
 */
#include "practice/server/Roles.h"

#include "practice/server/Login.h"
#include "practice/server/Memory.h"
#include "practice/server/People.h"
#include "practice/server/Prologue.h"

#include <algorithm>

namespace
{
// Adds an id to the record. Its Pass hides the one of RoleRecord and calls it by its full name;
// without that it would call itself forever.
struct Role : RoleRecord
{
    void Pass(auto& fields)
    {
        RoleRecord::Pass(fields);
        fields(Id);
    }

    uint32_t Id = 0; // for good, and no other role ever has it
};
using Roles = std::vector<Role>;

// An account has these, unless its name begins with "new". If it begins with "fly", they begin in the prologue.
const RoleRecord FirstRoles[] = {
    MakeRole(u"Old Reed", 10, {1, 2, 1, 1}),
    MakeRole(u"Yun 云", 60, {2, 4, 4, 3}),
};

using Result = RoleAnswer::Result;

// All accounts that have come, and the one that plays.
class Accounts
{
public:
    // Makes sure that an account is playing before any login. In a fresh object its two roles get
    // the ids 500001 and 500002.
    Accounts() { Enter(u"somebody"); }
    // LastRole goes along with the roles: if it fell back, new roles would get ids that are taken.
    // Playing is left out, as the next login sets it.
    void Pass(auto& fields) { fields(Known, LastRole); }

    Roles& GetRoles() { return Known[Playing]; }
    void Enter(const std::u16string& account)
    {
        // Has to come first, since AddRole puts the role into the account that Playing names.
        Playing = account;
        // Only an account seen for the first time gets the first roles, so somebody who has
        // deleted them does not find them again.
        if (Known.try_emplace(account).second && !account.starts_with(u"new"))
        {
            std::ranges::for_each(FirstRoles, [this](const RoleRecord& role) { AddRole(role); });
        }
    }
    bool IsInPrologue() const { return Playing.starts_with(u"fly"); }
    void AddRole(const RoleRecord& role) { GetRoles().push_back({role, ++LastRole}); }
    // Looks through all accounts, not just the one that plays. The first roles are added without
    // this check and recur in many accounts.
    bool HasName(const std::u16string& name) const
    {
        return std::ranges::any_of(
            Known, [&](const auto& account)
            { return std::ranges::find(account.second, name, &Role::Name) != account.second.end(); });
    }

private:
    std::map<std::u16string, Roles> Known;
    std::u16string Playing;
    uint32_t LastRole = 500'000;
};

Result Create(Accounts& accounts, const CreateRoleRequest& request)
{
    if (!accounts.GetRoles().empty())
    {
        return Result::HasRole; // a new one needs an empty account
    }
    if (accounts.HasName(request.Name))
    {
        return Result::NameTaken;
    }
    // MakeRole comes first, so that the head and top that the player chose replace whatever it has
    // put there.
    RoleRecord role = MakeRole(request.Name, 1, request.Look);
    role.Parts[AvatarPart::Head].Id = uint16_t(request.Head);
    role.Parts[AvatarPart::Top].Id = uint16_t(request.Top);
    accounts.AddRole(role);
    return Result::Created;
}

Result Delete(PracticeField& field, Roles& roles, const std::u16string& name)
{
    const auto role = std::ranges::find(roles, name, &Role::Name);
    if (role == roles.end())
    {
        return Result::NotDeleted;
    }
    // Before the erase, which ends the life of the role that this id is read from.
    field.GetMemory().Forget(role->Id);
    roles.erase(role);
    return Result::Deleted;
}

void Enter(PracticeServer& server, PracticeField& field, Accounts& accounts, const std::u16string& name)
{
    const Roles& roles = accounts.GetRoles();
    auto role = std::ranges::find(roles, name, &Role::Name);
    if (role == roles.end())
    {
        // Shares its result with a failed deletion; the identifier tells the client which request
        // it belongs to.
        server.Send(RoleAnswer{EnterWorldRequest::Identifier, Result::NotDeleted});
        return;
    }
    if (accounts.IsInPrologue())
    {
        field.Get<PracticePrologue>().Begin(role->Id, *role);
    }
    field.Enter(role->Id, *role);
    server.Send(TimeAnnouncement{uint32_t(server.GetCalendarTime())});
}
}

void ServeRoles(PracticeServer& server, std::shared_ptr<PracticeField> field)
{
    auto accounts = std::make_shared<Accounts>();
    field->GetMemory().KeepShared("accounts", accounts);
    server.On<GameServerLogin>(
        [=, &server](const GameServerLogin& login)
        {
            if (CheckTicket(server, login.Ticket))
            {
                accounts->Enter(login.Account);
                RoleList list;
                for (Role& role : accounts->GetRoles())
                {
                    // The list copies the role after this call, so it has whatever the field
                    // changes in it.
                    field->Update(role.Id, role);
                    list.Roles.push_back(role);
                }
                server.Send(std::move(list));
            }
        });
    server.On<CreateRoleRequest>(
        [=, &server](const CreateRoleRequest& request) {
            server.Send(RoleAnswer{request.Identifier, Create(*accounts, request)});
        });
    server.On<DeleteRoleRequest>(
        [=, &server](const DeleteRoleRequest& request) {
            server.Send(RoleAnswer{request.Identifier, Delete(*field, accounts->GetRoles(), request.Name)});
        });
    server.On<EnterWorldRequest>(
        [=, &server](const EnterWorldRequest& request)
        {
            if (CheckTicket(server, request.Ticket))
            {
                Enter(server, *field, *accounts, request.Name);
            }
        });
}
