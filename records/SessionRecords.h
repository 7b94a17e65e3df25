#pragma once

#include "records/LoginRecords.h"

// The server gives it back as it is.
struct KeepAlive
{
    static constexpr uint16_t Identifier = 10201;
    void Pass(auto& fields) { fields(As::Between(EndsFrame, 0, 1)); }

    uint32_t EndsFrame = 0; // of a game that repeats, and waits for it
};

struct TimeAnnouncement
{
    static constexpr uint16_t Identifier = 10102;
    void Pass(auto& fields) { fields(Unused{4}, Time); }

    uint32_t Time = 0; // seconds of the calendar
};

// What the server tells the scripts. They decide what the player reads of it.
struct ScriptNote
{
    static constexpr uint16_t Identifier = 10300;
    void Pass(auto& fields) { fields(First, Second, Unused{5}, As::Text(Title, 32), As::Rest(Text)); }

    uint16_t First = 0;
    uint8_t Second = 0;
    std::u16string Title{}, Text{};
};

// The lines of the game server.
struct LineListRequest
{
    static constexpr uint16_t Identifier = 10500;
    void Pass(auto& fields) { fields(Unused{4}, As::OwnRole(Role)); }

    uint32_t Role = 0;
};

struct LineList
{
    static constexpr uint16_t Identifier = 10501;
    void Pass(auto& fields) { fields(Unused{1}, As::Count<uint8_t>(Lines), Unused{6}, Lines); }

    std::vector<ServerLine> Lines{};
};

struct LineChangeRequest
{
    static constexpr uint16_t Identifier = 10502;
    void Pass(auto& fields) { fields(Unused{4}, As::OwnRole(Role), Line, Unused{3}); }

    uint32_t Role = 0;
    uint8_t Line = 0;
};

struct LineChangeAnswer
{
    static constexpr uint16_t Identifier = 10503;
    enum class Result : uint8_t
    {
        Accepted,
        Full,
        InInstance,
        Refused
    };
    void Pass(auto& fields) { fields(Unused{8}, Line, Given); }

    uint8_t Line = 0;
    Result Given{};
};

// The new line is at that address. There, the game shows its ticket again.
struct ReconnectOrder
{
    static constexpr uint16_t Identifier = 10506;
    void Pass(auto& fields) { fields(As::Text(Address, 32), Port); }

    std::string Address{};
    uint16_t Port = 0;
};

struct LineLogin
{
    static constexpr uint16_t Identifier = 10507;
    void Pass(auto& fields) { fields(As::Text(Account, 64), Ticket, Unused{1}); }

    std::u16string Account{};
    LoginTicket Ticket{};
};
