/*
 * Lists the lines of the player's group, answers his wish to change to another, and admits him by
 * ticket when he comes back. An accepted change leads the client to the port of this same server,
 * where LineLogin awaits it. The groups are a fixed table.
 */
#include "practice/server/Lines.h"

#include "practice/server/Login.h"
#include "records/WorldRecords.h"

#include <algorithm>

namespace
{
const ServerGroupRecord& FindGroup(uint8_t id)
{
    const auto found = std::ranges::find(PracticeGroups, id, &ServerGroupRecord::Id);
    // An unknown group is taken for the first one, so the table must not be empty.
    return found == PracticeGroups.end() ? PracticeGroups.front() : *found;
}

// Once it is accepted, the client closes its connection, comes back to that address and shows its ticket.
void ChangeLine(PracticeServer& server, uint8_t group, uint8_t wanted)
{
    using enum LineChangeAnswer::Result;
    const ServerLine line = FindPracticeLine(group, wanted);
    // A full line is told apart; any other that is not open is Refused, also one that the group
    // does not have, as FindPracticeLine() calls it Closed.
    server.Send(LineChangeAnswer{wanted, line.IsOpen() ? Accepted : line.State == LineState::Full ? Full : Refused});
    if (line.IsOpen())
    {
        server.Send(ReconnectOrder{"127.0.0.1", server.GetPort()});
    }
}
}

using enum LineState;
const std::vector<ServerGroupRecord> PracticeGroups = {
    {.Name = u"Willow Bay",
     .Field = 101,
     .Id = 1,
     .Preference = 1,
     .Lines = {{1, Normal}, {2, Busy}, {3, Full}, {4, Closed}}},
    {.Name = u"Lantern Cape", .Field = 102, .Id = 2, .Lines = {{1, Busy}, {2, Busy}, {3, Full}}},
    {.Name = u"Harbour of Reeds", .Field = 103, .Id = 3, .Lines = {{1, Full}, {2, Full}}},
    {.Name = u"Snow Gate 雪门", .Field = 104, .Id = 4, .Lines = {{1, Closed}}}};

ServerLine FindPracticeLine(uint8_t group, uint8_t line)
{
    const std::vector<ServerLine>& lines = FindGroup(group).Lines;
    const auto found = std::ranges::find(lines, line, &ServerLine::Id);
    return found == lines.end() ? ServerLine{line, Closed} : *found;
}

// The handlers keep a reference to the server, so it must outlive them. The group is read anew at
// each request, so a later choice counts.
void ServeLines(PracticeServer& server, std::shared_ptr<const uint8_t> group)
{
    server.On<LineListRequest>([&server, group](const LineListRequest&)
                               { server.Send(LineList{FindGroup(*group).Lines}); });
    server.On<LineChangeRequest>([&server, group](const LineChangeRequest& request)
                                 { ChangeLine(server, *group, request.Line); });
    server.On<LineLogin>(
        [&server](const LineLogin& login)
        {
            if (CheckTicket(server, login.Ticket))
            {
                server.Send(LineEntry{PracticeTicket});
            }
        });
}
