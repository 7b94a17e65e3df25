#pragma once

#include "session/ServerLine.h"

#include <array>

// What the login server says on the way to a game server.
struct LoginAnswer
{
    static constexpr uint16_t Identifier = 3;
    enum class Result : uint8_t
    {
        WrongAccount,
        Accepted,
        AccountUnusable,
        AddressUnusable = 4,
        AccountRefused = 6,
        AdapterUnknown
    };
    explicit LoginAnswer(ByteReader& reader)
    {
        reader.Skip(4);
        Given = reader.Read<Result>();
    }
    Result Given;
};

struct ServerGroupRecord
{
    static constexpr uint16_t Identifier = 7;
    explicit ServerGroupRecord(ByteReader& reader)
    {
        reader.Skip(4);
        Name = reader.ReadText16(32);
        auto lineCount = reader.Read<uint16_t>();
        Field = reader.Read<uint16_t>();
        Id = reader.Read<uint8_t>();
        IsLastLogin = reader.Read<bool>();
        Preference = reader.Read<uint8_t>();
        reader.Skip(1);
        Lines = ReadServerLines(reader, lineCount);
    }
    std::u16string Name;
    uint16_t Field; // goes back to the login server with the choice
    uint8_t Id;
    bool IsLastLogin;
    uint8_t Preference; // 0 for none
    std::vector<ServerLine> Lines;
};

// The answer to the choice of a line: the game server that has it, or why there is none.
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
    static constexpr size_t ResultOffset = 69;

    explicit GameServerAnswer(ByteReader& reader)
    {
        reader.ReadInto<std::byte>(Whole);
        ByteReader fields(Whole, 4);
        Address = fields.ReadText8(32);
        fields.ReadInto<std::byte>(Ticket);
        fields.Seek(64);
        Port = uint16_t(fields.Read<uint32_t>());
        Group = fields.Read<uint8_t>();
        Given = fields.Read<Result>();
        Line = fields.Read<uint8_t>();
        fields.Skip(1);
        fields.ReadInto<std::byte>(Account);
    }
    std::array<std::byte, 200> Whole{}; // a player who insists gives it back
    std::string Address;
    std::array<std::byte, 25> Ticket;
    uint16_t Port;
    uint8_t Group;
    Result Given;
    uint8_t Line;
    std::array<std::byte, 128> Account;
};
