#include "practice/server/Roles.h"

#include "practice/server/Login.h"
#include "practice/server/People.h"
#include "practice/server/Prologue.h"

#include <algorithm>

namespace
{
constexpr size_t LongestName = 32;

struct Role : RoleRecord
{
    uint32_t Id; // for good, and no other role ever has it
};
using Roles = std::vector<Role>;

// An account has these, unless its name begins with "new". If it begins with "fly", they begin in the prologue.
const RoleRecord FirstRoles[] = {
    MakeRole(u"Old Reed", 10, {1, 2, 1, 1}),
    MakeRole(u"Yun 云", 60, {2, 4, 4, 3}),
};

enum class Result : uint32_t
{
    Created = 1,
    HasRole = 4, // a new one needs an empty account
    NameTaken = 5,
    NoSuchRole = 7,
    Deleted = 8
};

void SendRoleList(PracticeServer& server, const Roles& roles)
{
    PracticeRecord record(10002);
    record.At(4).Write(uint8_t(roles.size()));
    size_t start = 6;
    for (const Role& role : roles)
    {
        record.At(start).WriteText16(role.Name, LongestName);
        record.At(start + 64).Write(role.Level);
        record.At(start + 65).Write(role.Look.Sex);
        record.At(start + 66).Write(role.Look.Race);
        record.At(start + 67).Write(role.Look.Job);
        WriteParts(record.At(start + 68), role.Parts);
        record.At(start + 112).Write(role.Look.Face);
        start += 114;
    }
    server.Send(record.Finish(462));
}

void SendResult(PracticeServer& server, const NetMessage& request, Result result)
{
    PracticeRecord record(10106);
    record.At(4).Write(request.GetIdentifier());
    record.At(8).Write(result);
    server.Send(record.Finish());
}

// All accounts that have come, and the one that plays.
class Accounts
{
public:
    Accounts() { Enter(u"somebody"); }

    Roles& GetRoles() { return Known[Playing]; }
    void Enter(const std::u16string& account)
    {
        Playing = account;
        if (Known.try_emplace(account).second && !account.starts_with(u"new"))
        {
            std::ranges::for_each(FirstRoles, [this](const RoleRecord& role) { AddRole(role); });
        }
    }
    bool IsInPrologue() const { return Playing.starts_with(u"fly"); }
    void AddRole(const RoleRecord& role) { GetRoles().push_back({role, ++LastRole}); }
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

Result Create(Accounts& accounts, const NetMessage& request)
{
    if (!accounts.GetRoles().empty())
    {
        return Result::HasRole;
    }
    std::u16string name = request.GetReader(4).ReadText16(LongestName);
    if (accounts.HasName(name))
    {
        return Result::NameTaken;
    }
    RoleLook look;
    look.Sex = request.GetReader(68).Read<uint8_t>();
    look.Race = request.GetReader(69).Read<uint8_t>();
    look.Job = request.GetReader(70).Read<uint8_t>();
    look.Face = request.GetReader(80).Read<uint8_t>();
    RoleRecord role = MakeRole(std::move(name), 1, look);
    role.Parts[AvatarPart::Head].Id = uint16_t(request.GetReader(72).Read<uint32_t>());
    role.Parts[AvatarPart::Top].Id = uint16_t(request.GetReader(76).Read<uint32_t>());
    accounts.AddRole(role);
    return Result::Created;
}

Result Delete(Roles& roles, const NetMessage& request)
{
    std::u16string name = request.GetReader(132).ReadText16(LongestName);
    bool found = std::erase_if(roles, [&](const Role& role) { return role.Name == name; }) != 0;
    return found ? Result::Deleted : Result::NoSuchRole;
}

void SendTime(PracticeServer& server)
{
    PracticeRecord record(10102);
    record.At(8).Write(uint32_t(server.GetCalendarTime()));
    server.Send(record.Finish());
}

void Enter(PracticeServer& server, PracticeField& field, Accounts& accounts, const NetMessage& request)
{
    std::u16string name = request.GetReader(4).ReadText16(LongestName);
    const Roles& roles = accounts.GetRoles();
    auto role = std::ranges::find(roles, name, &Role::Name);
    if (role == roles.end())
    {
        SendResult(server, request, Result::NoSuchRole);
        return;
    }
    if (accounts.IsInPrologue())
    {
        field.Get<PracticePrologue>().Begin(role->Id, *role);
    }
    field.Enter(role->Id, *role);
    SendTime(server);
}
}

void ServeRoles(PracticeServer& server, std::shared_ptr<PracticeField> field)
{
    auto accounts = std::make_shared<Accounts>();
    server.On(10000,
              [=, &server](const NetMessage& request)
              {
                  if (CheckTicket(server, request))
                  {
                      accounts->Enter(request.GetReader().ReadText16(64));
                      for (Role& role : accounts->GetRoles())
                      {
                          field->Update(role.Id, role);
                      }
                      SendRoleList(server, accounts->GetRoles());
                  }
              });
    server.On(10003,
              [=, &server](const NetMessage& request) { SendResult(server, request, Create(*accounts, request)); });
    server.On(10004, [=, &server](const NetMessage& request)
              { SendResult(server, request, Delete(accounts->GetRoles(), request)); });
    server.On(10005, [=, &server](const NetMessage& request) { Enter(server, *field, *accounts, request); });
}
