/*
 * Asks the game server for its lines and for a move to one of them, and tells the listeners how
 * that went. A request first passes checks against CurrentSession and Lines; its answer comes
 * later, through the receivers that SetUp registers. An accepted move changes CurrentSession.Line
 * and leaves the connection as it is. The connection changes with a reconnect order, which logs in
 * with the account and ticket kept in CurrentSession.
 */
#include "session/ChangeLineLogic.h"

#include "core/message/GameSession.h"
#include "core/message/NetClient.h"
#include "core/message/SendRecord.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>

void ChangeLineLogic::SetUp()
{
    Receive(&ChangeLineLogic::OnLineEntry);
    Receive(&ChangeLineLogic::OnLineList);
    Receive(&ChangeLineLogic::OnAnswer);
    Receive(&ChangeLineLogic::OnReconnectOrder);
}

void ChangeLineLogic::RequestLineList()
{
    SendRecord(LineListRequest{GetMainPlayer().GetRoleId()});
}

bool ChangeLineLogic::RequestChangeLine(uint8_t line)
{
    if (line == CurrentSession.Line)
    {
        Refuse(IChangeLineEvent::Refusal::SameLine);
        return false;
    }
    // A line that is not in Lines passes, so before the first list has come the server alone
    // decides about full lines.
    auto known = std::ranges::find(Lines, line, &ServerLine::Id);
    if (known != Lines.end() && known->State == LineState::Full)
    {
        Refuse(IChangeLineEvent::Refusal::Full);
        return false;
    }
    Player& player = GetMainPlayer();
    ObjectWalk::Instance().StopWalk(player);
    player.StopActing();
    SendRecord(LineChangeRequest{player.GetRoleId(), line});
    return true;
}

void ChangeLineLogic::OnLineEntry(const LineEntry&)
{
    Notify(IChangeLineEvent::Event::LineEntered);
}

void ChangeLineLogic::OnLineList(const LineList& list)
{
    Lines = list.Lines;
    Notify(IChangeLineEvent::Event::ListReceived);
}

void ChangeLineLogic::OnAnswer(const LineChangeAnswer& answer)
{
    using enum LineChangeAnswer::Result;
    switch (answer.Given)
    {
    case Accepted:
        // Set on acceptance, not on request: after a refusal the SameLine check still compares
        // with the line the player is on.
        CurrentSession.Line = answer.Line;
        Notify(IChangeLineEvent::Event::Accepted);
        break;
    case Full: Refuse(IChangeLineEvent::Refusal::Full); break;
    case InInstance: Refuse(IChangeLineEvent::Refusal::InInstance); break;
    case Refused: Refuse(IChangeLineEvent::Refusal::Other); break;
    }
}

void ChangeLineLogic::OnReconnectOrder(const ReconnectOrder& order)
{
    // The listeners hear of it first, while the objects and the old connection are still there.
    Notify(IChangeLineEvent::Event::Reconnecting);
    GameObjectManager::Instance().ClearAll(); // the next server does not know whom this one has shown

    NetClient::Instance().Connect(order.Address, order.Port); // a failure is told like a connection that was lost
    SendRecord(LineLogin{CurrentSession.GameAccount, CurrentSession.Ticket});
}

void ChangeLineLogic::Notify(IChangeLineEvent::Event event)
{
    Listeners.Notify([&](IChangeLineEvent& listener) { listener.OnChangeLineEvent(event); });
}

void ChangeLineLogic::Refuse(IChangeLineEvent::Refusal reason)
{
    Listeners.Notify([&](IChangeLineEvent& listener) { listener.OnChangeLineError(reason); });
}
