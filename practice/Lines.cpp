/*
 * Answers the player's requests about lines: 10500 gets the table, 10502 asks for another line,
 * and 10507 shows the ticket after coming back. ServeLines ties these to the helpers, which build
 * each answer as a record and send it at once. Nothing is remembered here between requests, so the
 * welcome after 10507 rests on CheckTicket alone.
 */
#include "practice/Lines.h"

#include "practice/Login.h"

#include <algorithm>

namespace
{
void SendLineList(PracticeServer& server)
{
    PracticeRecord record(10501);
    record.At(5).Write(uint8_t(std::size(PracticeLines)));
    WriteLines(record, 12);
    server.Send(record.Finish());
}

// Goes into the record as its number, so the order counts: Full is sent as 1, Refused as 3.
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
    // This server's own port, so each open line leads back to the same program.
    record.At(36).Write(server.GetPort());
    server.Send(record.Finish());
}

void ChangeLine(PracticeServer& server, uint8_t wanted)
{
    const PracticeLine* line = FindPracticeLine(wanted);
    // A number without a line and a closed line are both refused; only a full one is told apart.
    // Asking for 3 gives Full, for 4 or 9 Refused.
    if (!line || !line->IsOpen())
    {
        bool full = line && line->Load == PracticeLine::State::Full;
        SendLineAnswer(server, wanted, full ? LineAnswer::Full : LineAnswer::Refused);
        return;
    }
    // Goes first, since the client closes this connection on the order that follows.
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

const PracticeLine* FindPracticeLine(uint8_t id)
{
    auto found = std::ranges::find(PracticeLines, id, &PracticeLine::Id);
    return found == std::end(PracticeLines) ? nullptr : &*found;
}

void WriteLines(PracticeRecord& record, size_t offset)
{
    for (const PracticeLine& line : PracticeLines)
    {
        record.At(offset).Write(line.Id);
        record.At(offset + 1).Write(line.Load);
        offset += 2;
    }
}

void ServeLines(PracticeServer& server)
{
    server.On(10500, [&server](const NetMessage&) { SendLineList(server); });
    server.On(10502,
              [&server](const NetMessage& request) { ChangeLine(server, request.GetReader(12).Read<uint8_t>()); });
    server.On(10507,
              [&server](const NetMessage& request)
              {
                  if (CheckTicket(server, request))
                  {
                      SendWelcome(server);
                  }
              });
}
