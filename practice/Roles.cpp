/*
 * Answers the game from the list of roles up to the entry into the world. ServeRoles registers a
 * handler for each of four requests, and they share one Accounts object that lives in memory.
 * Request 10000 names the account that plays; creating, deleting and entering then work on the
 * roles of that account, so it has to come first. Creating and deleting are answered with a
 * result, entering with the place, the look and the time.
 */
#include "practice/Roles.h"

#include "core/message/AvatarParts.h"
#include "platform/Clock.h"
#include "practice/Login.h"
#include "practice/Record.h"

#include <algorithm>

namespace
{
constexpr size_t LongestName = 32;

struct Role
{
    std::u16string Name;
    uint8_t Level, Sex, Race, Job;
    uint16_t Head, Top; // 0: those of the job
    uint8_t Portrait;

    // With what the job brings along.
    AvatarParts GetLook() const
    {
        // The callings have these numbers in People.cpp as well.
        constexpr uint8_t warrior = 1, bowman = 2, poet = 8;
        AvatarParts look;
        look[AvatarPart::Head].Id = Head;
        look[AvatarPart::Top].Id = Top;
        look[AvatarPart::RightHold].Id = 1;
        // The comparison gives 1 or 0, so other jobs get part 0 here, and likewise for the shield
        // below.
        look[AvatarPart::Shoulder].Id = Job == warrior;
        look[AvatarPart::Shield].Id = Job == poet;
        look[AvatarPart::Back] = Job == bowman ? AvatarPartLook{1, 2} : AvatarPartLook{};
        return look;
    }
};
using Roles = std::vector<Role>;

// An account has these, unless its name begins with "new".
const Roles FirstRoles = {
    {u"Old Reed", 10, 1, 2, 1, 0, 0, 1},
    {u"Yun 云", 24, 2, 4, 4, 0, 0, 3},
};

// Where a role enters the world.
constexpr uint32_t PlayerId = 1001;
constexpr uint16_t StartMap = 1;
constexpr float StartX = 0, StartY = 0, StartZ = -15;

// These numbers are sent to the game in record 10106, so they must not be renumbered.
enum class Result : uint32_t
{
    Created = 1,
    HasRole = 4, // a new one needs an empty account
    NameTaken = 5,
    NoSuchRole = 7,
    Deleted = 8
};

// A look takes 44 bytes: the role list goes on at 112 after 68, the world entry at 70 after 26.
// Another part would move what follows in both.
void WriteLook(ByteWriter& writer, const AvatarParts& look)
{
    for (const AvatarPartLook& part : look)
    {
        writer.Write(part.Id);
        writer.Write(part.Level);
    }
}

void SendRoleList(PracticeServer& server, const Roles& roles)
{
    PracticeRecord record(10002);
    record.At(4).Write(uint8_t(roles.size()));
    // The first role starts at 6 and the second at 120, as a row has 114 bytes. A name of 32
    // characters fills 64 of them, which is why the level stands at start + 64.
    size_t start = 6;
    for (const Role& role : roles)
    {
        record.At(start).WriteText16(role.Name, LongestName);
        record.At(start + 64).Write(role.Level);
        record.At(start + 65).Write(role.Sex);
        record.At(start + 66).Write(role.Race);
        record.At(start + 67).Write(role.Job);
        WriteLook(record.At(start + 68), role.GetLook());
        record.At(start + 112).Write(role.Portrait);
        start += 114;
    }
    // 462 is 6 + 4 * 114, the length with four roles.
    server.Send(record.Finish(462));
}

void SendResult(PracticeServer& server, const NetMessage& request, Result result)
{
    PracticeRecord record(10106);
    // The request's own number goes back with the result, so that the game can tell which request
    // it belongs to.
    record.At(4).Write(request.GetIdentifier());
    record.At(8).Write(result);
    server.Send(record.Finish());
}

// All accounts that have come, and the one that plays.
struct Accounts
{
    // The first roles are here from the start, so their names are taken even before any account
    // has come.
    std::map<std::u16string, Roles> Known{{u"somebody", FirstRoles}};
    std::u16string Playing;

    // The brackets would add an empty list for an unknown account, but Enter has already entered
    // the one that plays.
    Roles& GetRoles() { return Known[Playing]; }
    void Enter(const std::u16string& account)
    {
        Playing = account;
        // An account that comes again keeps its list, with the roles created or deleted since.
        // FirstRoles is copied, so changes stay within the account.
        Known.try_emplace(account, account.starts_with(u"new") ? Roles() : FirstRoles);
    }
    // Looks through every known account, because a name may not be given twice even across
    // accounts.
    bool HasName(const std::u16string& name) const
    {
        return std::ranges::any_of(
            Known, [&](const auto& account)
            { return std::ranges::find(account.second, name, &Role::Name) != account.second.end(); });
    }
};

Result Create(Accounts& accounts, const NetMessage& request)
{
    // Tested before the name, so an account with a role hears HasRole whatever name it asks for.
    if (!accounts.GetRoles().empty())
    {
        return Result::HasRole;
    }
    Role role = {};
    role.Name = request.GetReader(4).ReadText16(LongestName);
    if (accounts.HasName(role.Name))
    {
        return Result::NameTaken;
    }
    role.Level = 1;
    role.Sex = request.GetReader(68).Read<uint8_t>();
    role.Race = request.GetReader(69).Read<uint8_t>();
    role.Job = request.GetReader(70).Read<uint8_t>();
    // The request holds four bytes for this and for Top, of which the lower 16 bits are kept.
    role.Head = uint16_t(request.GetReader(72).Read<uint32_t>());
    role.Top = uint16_t(request.GetReader(76).Read<uint32_t>());
    role.Portrait = request.GetReader(80).Read<uint8_t>();
    accounts.GetRoles().push_back(role);
    return Result::Created;
}

// Searches the roles of the playing account alone, so another account's role of the same name
// remains.
Result Delete(Roles& roles, const NetMessage& request)
{
    std::u16string name = request.GetReader(132).ReadText16(LongestName);
    bool found = std::erase_if(roles, [&](const Role& role) { return role.Name == name; }) != 0;
    return found ? Result::Deleted : Result::NoSuchRole;
}

// Place and map are the same for all roles; only the look depends on the role.
void SendWorldEntry(PracticeServer& server, const Role& role)
{
    PracticeRecord record(10006);
    record.At(4).Write(PlayerId);
    record.At(12).Write(StartX);
    record.At(16).Write(StartY);
    record.At(20).Write(StartZ);
    record.At(24).Write(StartMap);
    WriteLook(record.At(26), role.GetLook());
    record.At(70).Write(uint8_t(0)); // 1 in the prologue
    server.Send(record.Finish());
}

void SendTime(PracticeServer& server)
{
    PracticeRecord record(10102);
    record.At(8).Write(uint32_t(Clock::CalendarSeconds()));
    server.Send(record.Finish());
}

// Only a failure is answered with a result. On success the world entry itself is the answer, and
// the time follows it.
void Enter(PracticeServer& server, const Roles& roles, const NetMessage& request)
{
    std::u16string name = request.GetReader(4).ReadText16(LongestName);
    auto role = std::ranges::find(roles, name, &Role::Name);
    if (role == roles.end())
    {
        SendResult(server, request, Result::NoSuchRole);
        return;
    }
    SendWorldEntry(server, *role);
    SendTime(server);
}
}

void ServeRoles(PracticeServer& server)
{
    // The handlers run after this function has returned. Each holds a copy of the pointer, which
    // keeps the accounts alive, but just a reference to the server, which must outlive them.
    auto accounts = std::make_shared<Accounts>();
    server.On(10000,
              [=, &server](const NetMessage& request)
              {
                  if (CheckTicket(server, request))
                  {
                      // Enter must come before GetRoles, since it sets the account whose list is
                      // sent.
                      accounts->Enter(request.GetReader().ReadText16(64));
                      SendRoleList(server, accounts->GetRoles());
                  }
              });
    server.On(10003,
              [=, &server](const NetMessage& request) { SendResult(server, request, Create(*accounts, request)); });
    server.On(10004, [=, &server](const NetMessage& request)
              { SendResult(server, request, Delete(accounts->GetRoles(), request)); });
    server.On(10005, [=, &server](const NetMessage& request) { Enter(server, accounts->GetRoles(), request); });
}
