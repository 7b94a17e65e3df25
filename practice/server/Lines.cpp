#include "practice/server/Lines.h"

#include "practice/server/Login.h"

#include <algorithm>

namespace
{
void SendLineList(PracticeServer& server, const PracticeGroup& group)
{
    PracticeRecord record(10501);
    record.At(5).Write(uint8_t(group.Lines.size()));
    WriteLines(record, 12, group);
    server.Send(record.Finish());
}

enum class LineAnswer : uint8_t
{
    Accepted,
    Full,
    InInstance,
    Refused
};

void SendLineAnswer(PracticeServer& server, uint8_t line, LineAnswer answer)
{
    PracticeRecord record(10503);
    record.At(12).Write(line);
    record.At(13).Write(answer);
    server.Send(record.Finish());
}

// The client closes its connection, comes back to that address and shows its ticket.
void SendReconnectOrder(PracticeServer& server)
{
    PracticeRecord record(10506);
    record.At(4).WriteText8("127.0.0.1", 32);
    record.At(36).Write(server.GetPort());
    server.Send(record.Finish());
}

void ChangeLine(PracticeServer& server, const PracticeGroup& group, uint8_t wanted)
{
    if (!group.IsOpen(wanted))
    {
        bool full = group.GetLoad(wanted) == PracticeGroup::Load::Full;
        SendLineAnswer(server, wanted, full ? LineAnswer::Full : LineAnswer::Refused);
        return;
    }
    SendLineAnswer(server, wanted, LineAnswer::Accepted);
    SendReconnectOrder(server);
}

// Bytes that the client gives back in record 10008.
void SendWelcome(PracticeServer& server)
{
    PracticeRecord record(10007);
    record.At(6).WriteText8(PracticeTicket, 25);
    server.Send(record.Finish(32));
}
}

using enum PracticeGroup::Load;
const std::vector<PracticeGroup> PracticeGroups = {{1, 101, u"Willow Bay", 1, {Normal, Busy, Full, Closed}},
                                                   {2, 102, u"Lantern Cape", 0, {Busy, Busy, Full}},
                                                   {3, 103, u"Harbour of Reeds", 0, {Full, Full}},
                                                   {4, 104, u"Snow Gate 雪门", 0, {Closed}}};

const PracticeGroup& FindPracticeGroup(uint8_t id)
{
    auto found = std::ranges::find(PracticeGroups, id, &PracticeGroup::Id);
    return found == PracticeGroups.end() ? PracticeGroups.front() : *found;
}

void WriteLines(PracticeRecord& record, size_t offset, const PracticeGroup& group)
{
    for (size_t i = 0; i < group.Lines.size(); ++i)
    {
        record.At(offset + i * 2).Write(uint8_t(i + 1));
        record.At(offset + i * 2 + 1).Write(group.Lines[i]);
    }
}

void ServeLines(PracticeServer& server, std::shared_ptr<const uint8_t> group)
{
    server.On(10500, [&server, group](const NetMessage&) { SendLineList(server, FindPracticeGroup(*group)); });
    server.On(10502, [&server, group](const NetMessage& request)
              { ChangeLine(server, FindPracticeGroup(*group), request.GetReader(12).Read<uint8_t>()); });
    server.On(10507,
              [&server](const NetMessage& request)
              {
                  if (CheckTicket(server, request))
                  {
                      SendWelcome(server);
                  }
              });
}
