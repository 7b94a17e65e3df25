/*
 * Checks the bytes of the records for login, choice of server and line, and the roles of an
 * account. Ticket and Parts are long runs of counted values, each with a function that builds the
 * same content as an object, so that a shifted or swapped element shows. ExpectBytes then compares
 * both forms for each record.
 */
#include "records/SessionRecords.h"
#include "tests/records/RecordBytes.h"

#include <numeric>

namespace
{
// The 25 letters from a to y. MakeTicket fills whatever length LoginTicket has, so a change of
// that length must be followed here.
const std::string Ticket = "61 62 63 64 65 66 67 68 69 6a 6b 6c 6d 6e 6f 70 71 72 73 74 75 76 77 78 79";
constexpr LoginTicket MakeTicket()
{
    LoginTicket ticket;
    std::iota(ticket.begin(), ticket.end(), 'a');
    return ticket;
}

// Numbers 1 to 22 in two bytes each: 11 parts, with the Id ahead of the Level. The first part is 1
// and 2, the last 21 and 22.
const std::string Parts = "0100 0200 0300 0400 0500 0600 0700 0800 0900 0a00 0b00 "
                          "0c00 0d00 0e00 0f00 1000 1100 1200 1300 1400 1500 1600";
AvatarParts MakeParts()
{
    AvatarParts parts;
    uint16_t value = 0;
    for (AvatarPartLook& part : parts)
    {
        part.Id = ++value;
        part.Level = ++value;
    }
    return parts;
}
}

TEST(SessionRecords, HaveTheirBytes)
{
    ExpectBytes("41:128 42:512 43:64 44:32 05000000",
                LoginRequest{.Account = u"A", .Password = "B", .Adapter = "C", .Origin = "D", .Patch = 5});
    ExpectBytes("07", LoginAnswer{LoginAnswer::Result::AdapterUnknown});
    // The 0200 behind the name is the number of lines, though Lines come last in the initializer
    // and in the bytes.
    ExpectBytes("41:64 0200 0300 04 01 05 -1 06 02 07 04",
                ServerGroupRecord{.Name = u"A",
                                  .Field = 3,
                                  .Id = 4,
                                  .IsLastLogin = true,
                                  .Preference = 5,
                                  .Lines = {{6, LineState::Busy}, {7, LineState::Unknown}}});
    ExpectBytes("41:128 42:48 0300 04 05",
                LineChoice{.Account = u"A", .Adapter = "B", .Field = 3, .Group = 4, .Line = 5});
    // Address, ticket and gap take 32+25+3 bytes, so the port starts at 60. It has four bytes, and
    // 65535 shows that the highest port is not read as negative.
    ExpectBytes("41:32 " + Ticket + " -3 ffff0000 03 04 05 -1 45:128",
                GameServerAnswer{.Address = "A",
                                 .Ticket = MakeTicket(),
                                 .Port = 65535,
                                 .Group = 3,
                                 .Given = GameServerAnswer::Result::Insist,
                                 .Line = 5,
                                 .Account = u"E"});
    ExpectBytes("41:128 " + Ticket + " 01", GameServerLogin{.Account = u"A", .Ticket = MakeTicket()});
    // The look is split: sex, race and job stand before the parts, the face 06 behind them.
    ExpectBytes("01 -1 41:64 64 02 04 08 " + Parts + " 06 -1 -342",
                RoleList{{{.Name = u"A", .Level = 100, .Look = {2, 4, 8, 6}, .Parts = MakeParts()}}});
    ExpectBytes("41:64 02 04 08 -1 02000000 03000000 06 -3",
                CreateRoleRequest{.Name = u"A", .Look = {2, 4, 8, 6}, .Head = 2, .Top = 3});
    ExpectBytes("41:128 42:64", DeleteRoleRequest{.Account = u"A", .Name = u"B"});
    ExpectBytes("41:64 " + Ticket + " -1", EnterWorldRequest{.Name = u"A", .Ticket = MakeTicket()});
    // The answer names the request it belongs to: 1527 is the identifier 0x2715 with its low byte
    // first.
    ExpectBytes("1527 -2 0b000000", RoleAnswer{EnterWorldRequest::Identifier, RoleAnswer::Result::NoRoles});
    ExpectBytes("-4 02000000", TimeAnnouncement{.Time = 2});
    ExpectBytes("01000000", KeepAlive{.EndsFrame = 1});
    // The text has no fixed length. It takes what it needs and ends with a zero of two bytes.
    ExpectBytes("0100 02 -5 43:64 4400 4500 0000", ScriptNote{.First = 1, .Second = 2, .Title = u"C", .Text = u"DE"});
    ExpectBytes("-4 01000000", LineListRequest{.Role = 1});
    ExpectBytes("-1 02 -6 01 04 02 03", LineList{{{1, LineState::Unknown}, {2, LineState::Full}}});
    ExpectBytes("-4 01000000 02 -3", LineChangeRequest{.Role = 1, .Line = 2});
    ExpectBytes("-8 01 03", LineChangeAnswer{.Line = 1, .Given = LineChangeAnswer::Result::Refused});
    ExpectBytes("41:32 0200", ReconnectOrder{.Address = "A", .Port = 2});
    ExpectBytes("41:128 " + Ticket + " -1", LineLogin{.Account = u"A", .Ticket = MakeTicket()});
}
