/*
 * Lets the player move to another line of the game server. Entering the world supplies the
 * player's id, which the requests carry, and a received list fills Lines, against which a wish is
 * checked before it is sent. The server's answer comes later as a message and is passed on to the
 * listeners. An order to reconnect replaces the connection and logs in again with the account and
 * ticket of the first login.
 */
#include "core/session/ChangeLineLogic.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageRecord.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "core/session/LoginServerManage.h"
#include "core/session/StateRecords.h"

#include <algorithm>

namespace
{
constexpr uint16_t LineListRequest = 10500;
constexpr uint16_t LineList = 10501;
constexpr uint16_t ChangeRequest = 10502;
constexpr uint16_t ChangeAnswer = 10503;
constexpr uint16_t ReconnectOrder = 10506;
constexpr uint16_t LineLogin = 10507;

// Read straight from one byte of the message, so the order is part of the protocol: 0 is Accepted,
// 3 is Refused.
enum class Answer : uint8_t
{
    Accepted,
    Full,
    InInstance,
    Refused
};
}

void ChangeLineLogic::SetUp()
{
    for (uint16_t identifier : {WorldEntered, LineEntered, LineList, ChangeAnswer, ReconnectOrder})
    {
        MessageSubject::Instance().Attach(identifier, this);
    }
}

void ChangeLineLogic::Release()
{
    MessageSubject::Instance().DetachAll(this);
}

void ChangeLineLogic::RequestLineList()
{
    MessageRecord request(LineListRequest);
    request.WriteZeros(4);
    request.Write(PlayerId);
    NetClient::Instance().Send(request.Finish());
}

// True means only that the request was sent; whether the change succeeds is told through
// OnAnswer(). Refusals found here reach the listeners before the call returns.
bool ChangeLineLogic::RequestChangeLine(uint8_t line)
{
    if (line == ClientConfig::Instance().GetSelectedLine())
    {
        Refuse(IChangeLineEvent::Refusal::SameLine);
        return false;
    }
    auto known = std::ranges::find(Lines, line, &ServerLine::Id);
    // A line missing from the list is still asked for, and the server decides. That is also so
    // before any list has come.
    if (known != Lines.end() && known->State == LineState::Full)
    {
        Refuse(IChangeLineEvent::Refusal::Full);
        return false;
    }
    MessageRecord request(ChangeRequest);
    request.WriteZeros(4);
    request.Write(PlayerId);
    request.Write(line);
    NetClient::Instance().Send(request.Finish());
    return true;
}

void ChangeLineLogic::Update(const NetMessage& message)
{
    switch (message.GetIdentifier())
    {
    case WorldEntered:
    {
        ByteReader reader = message.GetReader();
        auto player = reader.Read<uint32_t>();
        // An incomplete message leaves the former id in place.
        PlayerId = CheckWhole(message, reader) ? player : PlayerId;
        break;
    }
    case LineEntered: Notify(IChangeLineEvent::Event::LineEntered); break;
    case LineList: OnLineList(message); break;
    case ChangeAnswer: OnAnswer(message); break;
    case ReconnectOrder: OnReconnectOrder(message); break;
    }
}

void ChangeLineLogic::OnLineList(const NetMessage& message)
{
    ByteReader reader = message.GetReader(5);
    auto count = reader.Read<uint8_t>();
    reader.Seek(12);
    std::vector<ServerLine> lines = ReadServerLines(reader, count);
    // The new lines are kept apart until the message proves whole, so a damaged one neither
    // changes the known list nor wakes the listeners.
    if (CheckWhole(message, reader))
    {
        Lines = std::move(lines);
        Notify(IChangeLineEvent::Event::ListReceived);
    }
}

void ChangeLineLogic::OnAnswer(const NetMessage& message)
{
    ByteReader reader = message.GetReader(12);
    auto line = reader.Read<uint8_t>();
    auto answer = reader.Read<Answer>();
    if (!CheckWhole(message, reader))
    {
        return;
    }
    // A value outside the four matches no case and is passed over silently.
    switch (answer)
    {
    case Answer::Accepted:
        // The selected line changes only on acceptance and before the listeners hear of it, so
        // they already find the new one. RequestChangeLine() compares with it, too.
        ClientConfig::Instance().SetSelectedLine(line);
        Notify(IChangeLineEvent::Event::Accepted);
        break;
    case Answer::Full: Refuse(IChangeLineEvent::Refusal::Full); break;
    case Answer::InInstance: Refuse(IChangeLineEvent::Refusal::InInstance); break;
    case Answer::Refused: Refuse(IChangeLineEvent::Refusal::Other); break;
    }
}

void ChangeLineLogic::OnReconnectOrder(const NetMessage& message)
{
    ByteReader reader = message.GetReader();
    std::string address = reader.ReadText8(32);
    auto port = reader.Read<uint16_t>();
    if (!CheckWhole(message, reader))
    {
        return;
    }
    // Listeners are told before the address is changed and the new connection opened, so they can
    // prepare for the break.
    Notify(IChangeLineEvent::Event::Reconnecting);

    NetClient& client = NetClient::Instance();
    client.SetServer(address, port);
    if (!client.Connect())
    {
        return; // told like a connection that was lost
    }
    // The new connection starts with this login: first the account, then the ticket.
    MessageRecord login(LineLogin);
    login.WriteBytes(LoginServerManage::Instance().GetGameAccount());
    login.WriteBytes(LoginServerManage::Instance().GetTicket());
    client.Send(login.Finish());
}

void ChangeLineLogic::Notify(IChangeLineEvent::Event event)
{
    Listeners.Notify([&](IChangeLineEvent& listener) { listener.OnChangeLineEvent(event); });
}

void ChangeLineLogic::Refuse(IChangeLineEvent::Refusal reason)
{
    Listeners.Notify([&](IChangeLineEvent& listener) { listener.OnChangeLineError(reason); });
}
