/*
 * Keeps the server groups that the login server announces, sends the choice of a line and leads on
 * to the game server. Group records reach the map through Update() and OnGroup(). SelectLine()
 * sends a choice, and its answer comes back through Update() to OnGameServer(), which stores the
 * record in Answer. EnterGameServer(), ForceLogin() and the account and ticket getters read Answer
 * by fixed offsets, so they need an answer to have arrived. Records are heard between SetUp() and
 * Release().
 */
#include "core/session/LoginServerManage.h"

#include "core/config/ClientConfig.h"
#include "core/message/MessageRecord.h"
#include "core/message/MessageSubject.h"
#include "core/message/NetClient.h"
#include "core/session/GameStates.h"
#include "core/session/LogoLogic.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "platform/net/Host.h"

#include <algorithm>

namespace
{
constexpr uint16_t LineChoice = 5;
constexpr uint16_t GameServerAnswer = 6;
constexpr uint16_t GroupAnnouncement = 7;
constexpr uint16_t GameServerRequest = 10000;

enum class Handover : uint8_t
{
    Accepted,
    LineFull,
    AccountInGame,
    LoginRepeated,
    Insist // from the game to the login server
};
constexpr size_t HandoverOffset = 69;

// The first line whose field has that value.
template <typename Value>
const ServerLine* FindLine(const ServerGroupRecord* group, Value ServerLine::*field, Value value)
{
    // Lets the getters pass on what GetGroup() returns without a test of their own.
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
    MessageSubject::Instance().Attach(GroupAnnouncement, this);
    MessageSubject::Instance().Attach(GameServerAnswer, this);
}

void LoginServerManage::Release()
{
    MessageSubject::Instance().DetachAll(this);
}

const ServerGroupRecord* LoginServerManage::GetGroup(uint8_t group) const
{
    return FindMapValue(Groups, group);
}

std::optional<uint8_t> LoginServerManage::GetLastLoginServer() const
{
    // The map is sorted, so the lowest group number wins if several carry the mark.
    auto found = std::ranges::find_if(Groups, [](const auto& group) { return group.second.IsLastLogin; });
    return found == Groups.end() ? std::nullopt : std::optional(found->first);
}

std::optional<uint8_t> LoginServerManage::GetPreferredServer() const
{
    // Of equal preferences the first one wins, which is again the lowest group number.
    auto most = std::ranges::max_element(Groups, {}, [](const auto& group) { return group.second.Preference; });
    return most == Groups.end() || most->second.Preference == 0 ? std::nullopt : std::optional(most->first);
}

LineState LoginServerManage::GetGroupState(uint8_t group) const
{
    // From best to worst, so one busy line among full ones makes the group Busy. A group that has
    // no lines, or was not announced, is Unknown.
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
    // A found line also proves that record is not null, which the code below relies on.
    if (!wanted || !wanted->IsOpen())
    {
        return false;
    }
    MessageRecord choice(LineChoice);
    choice.WriteText16(LogoLogic::Instance().GetAccountName(), 64);
    choice.WriteText8(GetMacAddressText(), 48);
    choice.Write(record->Field);
    choice.Write(group);
    choice.Write(line);
    NetClient::Instance().Send(choice.Finish());

    // Stored before the listeners hear of the choice; the window's title is made from these two
    // later.
    ClientConfig::Instance().SetSelectedServerName(record->Name);
    ClientConfig::Instance().SetSelectedLine(line);
    Listeners.Notify([](ILoginServerEvent& listener) { listener.QuestGameServerInfo(); });
    return true;
}

void LoginServerManage::ForceLogin()
{
    MessageRecord request(GameServerAnswer);
    // Answer holds a whole record, so its header is left out here and the new record brings its
    // own. Offsets are thus the same in both.
    request.WriteBytes(std::span(Answer).subspan(NetMessage::HeaderSize));
    request.Overwrite(HandoverOffset, Handover::Insist);
    NetClient::Instance().Send(request.Finish());
}

void LoginServerManage::ReturnToLogo()
{
    NetClient::Instance().Close();
    GameStates->RequestLogo();
}

void LoginServerManage::Update(const NetMessage& message)
{
    switch (message.GetIdentifier())
    {
    case GroupAnnouncement: OnGroup(message); break;
    case GameServerAnswer: OnGameServer(message); break;
    }
}

void LoginServerManage::OnGroup(const NetMessage& message)
{
    ByteReader reader = message.GetReader();
    ServerGroupRecord record;
    record.Name = reader.ReadText16(32);
    auto lineCount = reader.Read<uint16_t>();
    record.Field = reader.Read<uint16_t>();
    auto group = reader.Read<uint8_t>();
    record.IsLastLogin = reader.Read<uint8_t>() != 0;
    record.Preference = reader.Read<uint8_t>();
    reader.Skip(1);
    record.Lines = ReadServerLines(reader, lineCount);
    // The check comes first so that a damaged record leaves no group behind. A group that is
    // already in the map keeps its first record, and the listeners hear nothing, until
    // ForgetServers() empties the map.
    if (CheckWhole(message, reader) && Groups.try_emplace(group, std::move(record)).second)
    {
        Listeners.Notify([&](ILoginServerEvent& listener) { listener.ServerListChanged(group); });
    }
}

void LoginServerManage::OnGameServer(const NetMessage& message)
{
    // From byte 0, so that Answer includes the header and its offsets equal those of the record.
    ByteReader reader = message.GetReader(0);
    reader.ReadInto<std::byte>(Answer);
    if (!CheckWhole(message, reader))
    {
        return;
    }
    // Told before the handover is looked at, so for refusals too.
    Listeners.Notify([](ILoginServerEvent& listener) { listener.GameServerInfoReceived(); });

    ByteReader answer(Answer, 68);
    auto group = answer.Read<uint8_t>();
    auto handover = answer.Read<Handover>();
    auto line = answer.Read<uint8_t>();
    if (handover != Handover::Accepted)
    {
        LogSys("The login server does not give line %u of server %u: reason %u", line, group, unsigned(handover));
    }
    switch (handover)
    {
    case Handover::Accepted: EnterGameServer(); break;
    case Handover::LineFull: OnLineFull(group, line); break;
    case Handover::AccountInGame:
        Listeners.Notify([](ILoginServerEvent& listener) { listener.KickGamePlayer(); });
        break;
    case Handover::LoginRepeated:
        Listeners.Notify([](ILoginServerEvent& listener) { listener.ContinuallyLogin(); });
        break;
    default: break;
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

void LoginServerManage::EnterGameServer()
{
    // The address fills bytes 4 to 35, the ticket 36 to 60, and the port stands at 64 as 32 bits,
    // of which the lower 16 are kept.
    ByteReader answer(Answer, 4);
    std::string address = answer.ReadText8(32);
    answer.Seek(64);
    auto port = uint16_t(answer.Read<uint32_t>());

    NetClient& client = NetClient::Instance();
    client.SetServer(address, port);
    if (!client.Connect())
    {
        Listeners.Notify([](ILoginServerEvent& listener) { listener.ConnectGameServerFailed(); });
        return;
    }
    MessageRecord request(GameServerRequest);
    request.WriteText16(LogoLogic::Instance().GetAccountName(), 64);
    request.WriteBytes(GetTicket());
    request.Write<uint8_t>(1);
    client.Send(request.Finish());
    Listeners.Notify([](ILoginServerEvent& listener) { listener.LoginingServer(); });
}
