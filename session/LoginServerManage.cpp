/*
 * Keeps the servers that the login server reports, sends the player's choice of a line and acts on
 * the answer. The way runs from OnGroup through SelectLine to OnGameServer; an accepted answer
 * waits for the resources and then leads to EnterGameServer. Groups holds the known state of the
 * lines, CurrentSession carries account and ticket to the game server, and IsAnswered tells
 * whether the login server still has something to do. Refusals go to the listeners, who may answer
 * with ForceLogin.
 */
#include "session/LoginServerManage.h"

#include "core/message/AskPlayer.h"
#include "core/message/GameSession.h"
#include "core/message/MessageBox.h"
#include "core/message/NetClient.h"
#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "platform/net/Host.h"
#include "session/GameStates.h"

#include <algorithm>

namespace
{
// The first line whose field has that value.
template <typename Value>
const ServerLine* FindLine(const ServerGroupRecord* group, Value ServerLine::*field, Value value)
{
    // Lets callers hand on the result of GetGroup unchecked: an unknown group has no lines.
    if (!group)
    {
        return nullptr;
    }
    auto found = std::ranges::find(group->Lines, value, field);
    return found == group->Lines.end() ? nullptr : &*found;
}
}

void LoginServerManage::SetUp()
{
    Receive(&LoginServerManage::OnGroup);
    Receive(&LoginServerManage::OnGameServer);
}

void LoginServerManage::Release()
{
    ResourceLoader.Stop();
    IsAnswered = false;
}

const ServerGroupRecord* LoginServerManage::GetGroup(uint8_t group) const
{
    return FindMapValue(Groups, group);
}

std::optional<uint8_t> LoginServerManage::GetLastLoginServer() const
{
    // The map is sorted, so if several groups carry the mark, the lowest id is taken.
    auto found = std::ranges::find_if(Groups, [](const auto& group) { return group.second.IsLastLogin; });
    return found == Groups.end() ? std::nullopt : std::optional(found->first);
}

std::optional<uint8_t> LoginServerManage::GetPreferredServer() const
{
    // The first of equal values is found: preferences 0, 2, 2 give the second group. If the
    // highest is 0, no group is preferred.
    auto most = std::ranges::max_element(Groups, {}, [](const auto& group) { return group.second.Preference; });
    return most == Groups.end() || most->second.Preference == 0 ? std::nullopt : std::optional(most->first);
}

LineState LoginServerManage::GetGroupState(uint8_t group) const
{
    // The order of the list is the ranking: a group with one full and one busy line counts as
    // busy.
    for (LineState state : {LineState::Normal, LineState::Busy, LineState::Full, LineState::Closed})
    {
        if (FindLine(GetGroup(group), &ServerLine::State, state))
        {
            return state;
        }
    }
    return LineState::Unknown;
}

LineState LoginServerManage::GetLineState(uint8_t group, uint8_t line) const
{
    const ServerLine* found = FindLine(GetGroup(group), &ServerLine::Id, line);
    return found ? found->State : LineState::Unknown;
}

uint8_t LoginServerManage::GetMaxLineId(uint8_t group) const
{
    const ServerGroupRecord* record = GetGroup(group);
    // The highest id, not the number of lines: ids 1, 2 and 5 give 5.
    return record && !record->Lines.empty() ? std::ranges::max(record->Lines, {}, &ServerLine::Id).Id : 0;
}

uint8_t LoginServerManage::GetPreferredLine(uint8_t group) const
{
    for (LineState state : {LineState::Normal, LineState::Busy})
    {
        if (const ServerLine* line = FindLine(GetGroup(group), &ServerLine::State, state))
        {
            return line->Id;
        }
    }
    return 0;
}

bool LoginServerManage::SelectLine(uint8_t group, uint8_t line)
{
    const ServerGroupRecord* record = GetGroup(group);
    const ServerLine* wanted = FindLine(record, &ServerLine::Id, line);
    // An unknown group ends here too, so record is not null below.
    if (!wanted || !wanted->IsOpen())
    {
        return false;
    }
    SendRecord(LineChoice{CurrentSession.Account, GetMacAddressText(), record->Field, group, line});
    IsAnswered = false;

    CurrentSession.Server = record->Name;
    // Noted with the choice, before the server has agreed; a refusal does not take it back.
    CurrentSession.Line = line;
    Listeners.Notify([](ILoginServerEvent& listener) { listener.QuestGameServerInfo(); });
    return true;
}

void LoginServerManage::ForceLogin()
{
    // Builds on the answer that OnGameServer kept, so it belongs after one, such as AccountInGame.
    LastAnswer.Given = GameServerAnswer::Result::Insist;
    SendRecord(LastAnswer);
    IsAnswered = false;
}

void LoginServerManage::ReturnToLogo()
{
    NetClient::Instance().Close();
    GameStates->RequestLogo();
}

void LoginServerManage::GiveUp(std::string_view textKey)
{
    // The loader is stopped first, so that a finished download cannot enter the game server after
    // all.
    ResourceLoader.Stop();
    NetClient::Instance().Close(); // a late answer means nothing any more
    GetMessageBox().Close();
    InformPlayer(GetMessageText(textKey), [] { GameStates->RequestLogo(); });
}

void LoginServerManage::OnGroup(const ServerGroupRecord& group)
{
    // The first record of an id stays, and a repeated one raises no event. Fresh states need
    // ForgetServers() before.
    if (Groups.try_emplace(group.Id, group).second)
    {
        Listeners.Notify([&](ILoginServerEvent& listener) { listener.ServerListChanged(group.Id); });
    }
}

void LoginServerManage::OnGameServer(const GameServerAnswer& answer)
{
    // Everything is stored before the listeners hear of it, so that one of them can already call
    // NeedsServer() or ForceLogin().
    LastAnswer = answer;
    IsAnswered = true;
    CurrentSession.GameAccount = answer.Account;
    CurrentSession.Ticket = answer.Ticket;
    Listeners.Notify([](ILoginServerEvent& listener) { listener.GameServerInfoReceived(); });

    using enum GameServerAnswer::Result;
    if (answer.Given != Accepted)
    {
        LogSys("The login server does not give line %u of server %u: reason %u", answer.Line, answer.Group,
               unsigned(answer.Given));
    }
    switch (answer.Given)
    {
    // The answer is captured by value, because a download may end long after this record is gone.
    // With the resources ready, the function runs within Await.
    case Accepted: ResourceLoader.Await([this, answer] { EnterGameServer(answer); }); break;
    case LineFull: OnLineFull(answer.Group, answer.Line); break;
    case AccountInGame: Listeners.Notify([](ILoginServerEvent& listener) { listener.KickGamePlayer(); }); break;
    case LoginRepeated: Listeners.Notify([](ILoginServerEvent& listener) { listener.ContinuallyLogin(); }); break;
    // The login server counts as needed again, as if no answer had come.
    default: IsAnswered = false; break; // nobody knows what to do then
    }
}

void LoginServerManage::OnLineFull(uint8_t group, uint8_t line)
{
    if (ServerGroupRecord* record = FindMapValue(Groups, group))
    {
        for (ServerLine& entry : record->Lines)
        {
            entry.State = entry.Id == line ? LineState::Full : entry.State;
        }
    }
    Listeners.Notify([&](ILoginServerEvent& listener) { listener.LineFull(group); });
}

void LoginServerManage::EnterGameServer(const GameServerAnswer& answer)
{
    // Connect comes before SendRecord, since the login is meant for the game server and not for
    // the login server.
    NetClient::Instance().Connect(answer.Address, uint16_t(answer.Port));
    SendRecord(GameServerLogin{CurrentSession.Account, CurrentSession.Ticket});
    IsAnswered = false; // the game server has yet to answer
    Listeners.Notify([](ILoginServerEvent& listener) { listener.LoginingServer(); });
}
