#pragma once

#include "records/RoleRecord.h"

// The way from the login to a role in the world: first the login server, then the game server that it names.

// Proves to a game server that the login server has sent the player.
using LoginTicket = std::array<char, 25>;

// The password comes as its digest.
struct LoginRequest
{
    static constexpr uint16_t Identifier = 1;
    void Pass(auto& fields)
    {
        fields(As::Text(Account, 64), As::Text(Password, 512), As::Text(Adapter, 64), As::Text(Origin, 32), Patch);
    }

    std::u16string Account{};
    std::string Password{}, Adapter{}, Origin{};
    uint32_t Patch = 0;
};

struct LoginAnswer
{
    static constexpr uint16_t Identifier = 3;
    enum class Result : uint8_t
    {
        WrongAccount,
        Accepted,
        AccountUnusable,
        WrongVersion,
        AddressUnusable,
        AccountRefused = 6,
        AdapterUnknown
    };
    void Pass(auto& fields) { fields(Given); }

    Result Given{};
};

enum class LineState : uint8_t
{
    Closed,
    Normal,
    Busy,
    Full,
    Unknown
};

// A copy of the world on a game server.
struct ServerLine
{
    void Pass(auto& fields)
    {
        fields(Id, State);
        State = std::min(State, LineState::Unknown);
    }
    bool IsOpen() const { return State == LineState::Normal || State == LineState::Busy; }

    uint8_t Id = 0;
    LineState State{};
};

struct ServerGroupRecord
{
    static constexpr uint16_t Identifier = 7;
    void Pass(auto& fields)
    {
        fields(As::Text(Name, 32), As::Count<uint16_t>(Lines), Field, Id, IsLastLogin, Preference, Unused{1}, Lines);
    }

    std::u16string Name{};
    uint16_t Field = 0; // goes back to the login server with the choice
    uint8_t Id = 0;
    bool IsLastLogin = false;
    uint8_t Preference = 0; // 0 for none
    std::vector<ServerLine> Lines{};
};

struct LineChoice
{
    static constexpr uint16_t Identifier = 5;
    void Pass(auto& fields) { fields(As::Text(Account, 64), As::Text(Adapter, 48), Field, Group, Line); }

    std::u16string Account{};
    std::string Adapter{};
    uint16_t Field = 0; // of the group
    uint8_t Group = 0, Line = 0;
};

// The answer to the choice of a line: the game server that has it, or why there is none. A player who insists gives it
// back.
struct GameServerAnswer
{
    static constexpr uint16_t Identifier = 6;
    enum class Result : uint8_t
    {
        Accepted,
        LineFull,
        AccountInGame,
        LoginRepeated,
        Insist // from the game to the login server
    };
    void Pass(auto& fields)
    {
        fields(As::Text(Address, 32), Ticket, Unused{3}, As::Between(Port, 0, 65535), Group,
               As::OneOf(Given, {uint64_t(Result::Insist)}), Line, Unused{1}, As::Text(Account, 64));
    }

    std::string Address{};
    LoginTicket Ticket{};
    uint32_t Port = 0;
    uint8_t Group = 0;
    Result Given{};
    uint8_t Line = 0;
    std::u16string Account{}; // as game servers call it
};

// The first words to a game server. It answers with the roles of the account.
struct GameServerLogin
{
    static constexpr uint16_t Identifier = 10000;
    void Pass(auto& fields) { fields(As::Text(Account, 64), Ticket, As::OneOf(Mark, {1})); }

    std::u16string Account{};
    LoginTicket Ticket{};
    uint8_t Mark = 1; // always
};

struct RoleList
{
    static constexpr uint16_t Identifier = 10002;
    static constexpr size_t Most = 4;
    void Pass(auto& fields)
    {
        constexpr size_t place = 114;
        fields(As::Count<uint8_t>(Roles, Most), Unused{1}, Roles);
        fields(Unused{(Most - Roles.size()) * place});
    }

    std::vector<RoleRecord> Roles{};
};

struct CreateRoleRequest
{
    static constexpr uint16_t Identifier = 10003;
    void Pass(auto& fields)
    {
        fields(As::Text(Name, 32), As::OneOf(Look.Sex, {1, 2}), As::OneOf(Look.Race, {1, 2, 4}),
               As::OneOf(Look.Job, {1, 2, 4, 8}), Unused{1}, Head, Top, As::Between(Look.Face, 1, 6), Unused{3});
    }

    std::u16string Name{};
    RoleLook Look;
    uint32_t Head = 0, Top = 0;
};

struct DeleteRoleRequest
{
    static constexpr uint16_t Identifier = 10004;
    void Pass(auto& fields) { fields(As::Text(Account, 64), As::Text(Name, 32)); }

    std::u16string Account{}, Name{};
};

struct EnterWorldRequest
{
    static constexpr uint16_t Identifier = 10005;
    void Pass(auto& fields) { fields(As::Text(Name, 32), Ticket, Unused{1}); }

    std::u16string Name{};
    LoginTicket Ticket{};
};

// What became of one of these three. Entering has an answer only when it is refused.
struct RoleAnswer
{
    static constexpr uint16_t Identifier = 10106;
    enum class Result : uint32_t
    {
        Created = 1,
        WrongLength,
        ForbiddenName,
        HasRole,
        NameTaken,
        CannotDelete,
        NotDeleted,
        Deleted,
        CannotDelete1,
        CannotDelete2,
        NoRoles
    };
    void Pass(auto& fields) { fields(Request, Unused{2}, Given); }

    uint16_t Request = 0; // its identifier
    Result Given{};
};
