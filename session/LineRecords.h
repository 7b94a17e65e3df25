/*
 * Reads the game server's records about lines, each in its constructor and strictly in the order
 * of the bytes, so moving a read changes what all later ones get.
 */
#pragma once

#include "session/ServerLine.h"

// What the game server says of its lines.
struct LineList
{
    static constexpr uint16_t Identifier = 10501;
    explicit LineList(ByteReader& reader)
    {
        reader.Skip(5);
        auto count = reader.Read<uint8_t>();
        // Seek sets the place itself, where Skip counts on from the current one.
        reader.Seek(12);
        Lines = ReadServerLines(reader, count);
    }
    std::vector<ServerLine> Lines;
};

struct LineChangeAnswer
{
    static constexpr uint16_t Identifier = 10503;
    enum class Result : uint8_t
    {
        // The order is the wire format: 0 is Accepted, 3 is Refused.
        Accepted,
        Full,
        InInstance,
        Refused
    };
    explicit LineChangeAnswer(ByteReader& reader)
    {
        reader.Skip(12);
        Line = reader.Read<uint8_t>();
        Given = reader.Read<Result>();
    }
    uint8_t Line;
    Result Given;
};

struct ReconnectOrder
{
    static constexpr uint16_t Identifier = 10506;
    explicit ReconnectOrder(ByteReader& reader)
    {
        reader.Skip(4);
        Address = reader.ReadText8(32);
        Port = reader.Read<uint16_t>();
    }
    std::string Address;
    uint16_t Port;
};
