/*
 * Sends the player's chat lines, keeps those that arrive and passes them to the windows. Send runs
 * a line through Refuse, the word filter and the length limits before it leaves. Arriving and
 * local lines both go through Store, which puts private talk into a list for each partner and the
 * rest into Lines. Link data is fetched only on demand: RequestLink answers from a kept line or
 * leaves a waiting request, which is settled by OnLinkData, by the line being dropped, or by
 * Release. SetUp has to register the receivers before anything can arrive.
 */
#include "logic/chat/ChatLogic.h"

#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/social/RelationManager.h"
#include "logic/social/WordFilter.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/object/GameObjectManager.h"

#include <algorithm>
#include <limits>

namespace
{
constexpr size_t MostLines = 1001, MostPrivateLines = 51, MostPartners = 100;
constexpr int32_t ShortestPause = 500, CampPauseSeconds = 10;

// As many as have room.
std::vector<ChatField> ChooseLinks(const std::vector<ChatField>& links)
{
    // Counts the links from the start that fit, each with two bytes for its length. If there were
    // room for 100 bytes, links of 40, 50 and 10 would add up to 42, 94 and 106, so two would be
    // kept. The first that does not fit ends the search, even if a later one is shorter.
    size_t count = 0;
    for (size_t size = 0; count < links.size(); ++count)
    {
        size += sizeof(uint16_t) + links[count].size();
        if (size > ChatContent::MostLinkBytes)
        {
            break;
        }
    }
    return {links.begin(), links.begin() + ptrdiff_t(count)};
}
}

void ChatLogic::SetUp()
{
    Receive(&ChatLogic::OnMessage);
    Receive(&ChatLogic::OnAnswer);
    Receive(&ChatLogic::OnLinkData);
}

void ChatLogic::Update()
{
    Listeners.Notify([](IChatUIEvent& listener) { listener.OnFrame(); });
}

void ChatLogic::SlowTick()
{
    Listeners.Notify([](IChatUIEvent& listener) { listener.OnSlowTick(); });
}

void ChatLogic::Release()
{
    Lines.clear();
    // The member is emptied first, so a receiver that asks for a link again does not change the
    // list that is being walked. Each one gets null, which keeps the promise that it is called.
    for (const LinkRequest& request : std::exchange(LinkRequests, {}))
    {
        request.Receiver(nullptr);
    }
}

// A line that is refused counts for the pauses as well: a key that is held would try again with each frame.
std::optional<ChatLogic::Refusal> ChatLogic::Refuse(const ChatRecord& line)
{
    if (line.Channel == ChatChannel::Camp)
    {
        if (!CampPause.IsTimeUp())
        {
            return Refusal::CampTooSoon;
        }
        CampPause.Start(CampPauseSeconds);
    }
    if (!Pause.IsTimeUp())
    {
        return Refusal::TooSoon;
    }
    // Not reached by a line that came too soon, so trying again does not lengthen the pause. Lines
    // refused further down have started it.
    Pause.Start(ShortestPause);
    if (line.Channel == ChatChannel::Team && !TeamLogic::Instance().HasTeam())
    {
        TellResult({ChatResult::NoTeam});
        // This is a value and not an empty optional: Send stops here and reports None, while the
        // windows have already been told the reason.
        return Refusal::None;
    }
    if (line.Channel == ChatChannel::Guild && !GetGuild().HasConsortia())
    {
        TellResult({ChatResult::NoGuild});
        return Refusal::None;
    }
    if (IsToSomebody(line.Channel) && line.Target == GetMainPlayer().GetName())
    {
        return Refusal::TargetIsSelf;
    }
    if (IsToSomebody(line.Channel) && RelationManager::Instance().FindByName(RelationKind::Blocked, line.Target))
    {
        return Refusal::TargetIsBlocked;
    }
    // Empty means that nothing stands against the line, and Send goes on.
    return {};
}

ChatLogic::Refusal ChatLogic::Send(const ChatRecord& line)
{
    if (const auto refusal = Refuse(line))
    {
        return *refusal;
    }
    const WordFilter& words = WordFilter::Instance();
    // The words are replaced before the lengths are measured, because the replaced text is the one
    // that leaves.
    const std::u16string text = words.Replace(line.Text), &speaker = GetMainPlayer().GetName();
    const std::u16string target = IsToSomebody(line.Channel) ? words.Replace(line.Target) : u"";
    if (text.size() > ChatContent::MostText)
    {
        return Refusal::TooLong;
    }
    if (std::max(target.size(), speaker.size()) > ChatContent::MostName)
    {
        return Refusal::NameTooLong;
    }
    // The line is neither stored nor shown here; that happens in OnMessage for lines that arrive.
    SendRecord(ChatMessage{.Line = {.Channel = line.Channel,
                                    .Text = text,
                                    .Speaker = speaker,
                                    .Target = target,
                                    .Time = TimeTools::Now(),
                                    .Links = ChooseLinks(line.Links)},
                           .Role = GetMainPlayer().GetRoleId(),
                           .Team = TeamLogic::Instance().GetTeamInfo().Id,
                           .Guild = GetGuild().GetId()});
    return Refusal::None;
}

void ChatLogic::OnMessage(const ChatMessage& message)
{
    // A copy, since the text is filtered again and Store may give the line a number.
    ChatRecord line = message.Line;
    line.Text = WordFilter::Instance().Replace(line.Text);
    // Kept even if the filter hides it now, so GetRecords can still find it with another filter.
    Store(line);
    if (PassesFilter(line.Channel, Filter))
    {
        Tell(line);
    }
}

void ChatLogic::AddLocalMessage(const std::u16string& text, ChatChannel channel, bool isNews)
{
    ChatRecord line{.Channel = channel, .Text = text, .Time = TimeTools::Now(), .IsNews = isNews};
    Store(line);
    // Does not ask the filter, unlike OnMessage.
    Tell(line);
}

void ChatLogic::ShowTalkBubble(uint32_t object, const std::u16string& text)
{
    Listeners.Notify([&](IChatUIEvent& listener) { listener.OnTalkBubble(object, text); });
}

void ChatLogic::Tell(const ChatRecord& line)
{
    Listeners.Notify([&](IChatUIEvent& listener) { listener.OnChatRecord(line); });
}

void ChatLogic::TellResult(const ChatResult& result)
{
    Listeners.Notify([&](IChatUIEvent& listener) { listener.OnChatResult(result); });
}

void ChatLogic::OnAnswer(const ChatAnswer& answer)
{
    // Answers to three consecutive request numbers concern the chat, beginning with that of
    // ChatMessage; others are passed over.
    constexpr uint16_t first = ChatMessage::Identifier, last = first + 2;
    if (answer.Request >= first && answer.Request <= last)
    {
        TellResult(answer.Result);
    }
}

void ChatLogic::Store(ChatRecord& line)
{
    if (line.Id == 0)
    {
        // Local numbers run from -1 down to -32768 and then begin again at -1. They never become
        // 0, which stands for no number, and the negative sign tells RequestLink not to ask the
        // server.
        LastLocalId = LastLocalId == std::numeric_limits<int16_t>::min() ? -1 : int16_t(LastLocalId - 1);
        line.Id = LastLocalId;
    }
    if (IsPrivateTalk(line.Channel))
    {
        // Private lines never reach Lines, so GetRecords and RequestLink do not find them.
        return StorePrivate(line);
    }
    Lines.push_back(line);
    if (Lines.size() > MostLines)
    {
        // Read before the line is removed. Whoever still waits for its links then gets null, as no
        // links are passed on.
        const int32_t oldest = Lines.front().Id;
        Lines.pop_front();
        AnswerLinkRequests(oldest, {});
    }
}

// Anybody can begin a talk, and thousands could: the one that has rested longest goes.
void ChatLogic::StorePrivate(const ChatRecord& line)
{
    // In a line on the Private channel the partner is the one who speaks; otherwise the player
    // speaks, and the partner is the target.
    const std::u16string partner = line.Channel == ChatChannel::Private ? line.Speaker : line.Target;
    if (PrivateLists.size() == MostPartners && !PrivateLists.contains(partner))
    {
        // Room is needed only for a new partner. Each list has a last line to compare, because it
        // gets one as soon as it is made and trimming removes only from the front of a longer one.
        PrivateLists.erase(
            std::ranges::min_element(PrivateLists, {}, [](const auto& list) { return list.second.back().Time; }));
    }
    std::deque<ChatRecord>& list = PrivateLists[partner];
    list.push_back(line);
    if (list.size() > MostPrivateLines)
    {
        list.pop_front();
    }
}

std::vector<const ChatRecord*> ChatLogic::GetRecords(uint8_t filter) const
{
    std::vector<const ChatRecord*> found;
    for (const ChatRecord& line : Lines)
    {
        if (PassesFilter(line.Channel, filter))
        {
            found.push_back(&line);
        }
    }
    return found;
}

std::vector<const ChatRecord*> ChatLogic::GetSayRecords() const
{
    std::vector<const ChatRecord*> found = GetRecords(AllChannels);
    std::erase_if(found, [](const ChatRecord* line)
                  { return line->Channel != ChatChannel::Whisper && line->Channel != ChatChannel::OwnWhisper; });
    return found;
}

const std::deque<ChatRecord>& ChatLogic::GetPrivateList(const std::u16string& partner) const
{
    // Lets an unknown partner have an empty list by reference, without an entry being made for
    // him.
    static const std::deque<ChatRecord> none;
    const auto* list = FindMapValue(PrivateLists, partner);
    return list ? *list : none;
}

void ChatLogic::RequestLink(int32_t line, size_t link, LinkReceiver receiver)
{
    // Searched from the newest, because local numbers can repeat and the later line is the one
    // meant.
    const auto found = std::ranges::find(Lines.rbegin(), Lines.rend(), line, &ChatRecord::Id);
    // Three cases are settled at once: an unknown line, one whose links are here, and a local one.
    // A link number beyond the end gives null: with two links, 0 and 1 are known and 2 is not.
    if (found == Lines.rend() || !found->Links.empty() || line < 0)
    {
        const bool isKnown = found != Lines.rend() && link < found->Links.size();
        const ChatField data = isKnown ? found->Links[link] : ChatField(); // the line may go in the call
        return receiver(isKnown ? &data : nullptr);
    }
    // One who clicks again and again waits once.
    std::erase_if(LinkRequests,
                  [&](const LinkRequest& request) { return request.Line == line && request.Link == link; });
    // Listed before the question is sent, so that the answer finds it.
    LinkRequests.push_back({line, link, std::move(receiver)});
    SendRecord(ChatLinksRequest{line, found->Time});
}

void ChatLogic::OnLinkData(const ChatLinkData& data)
{
    for (ChatRecord& line : Lines)
    {
        // Links that a line already has are not overwritten.
        if (line.Id == data.Line && line.Links.empty())
        {
            line.Links = data.Links;
        }
    }
    // Outside the loop, so those who wait are answered even if no line took the links.
    AnswerLinkRequests(data.Line, data.Links);
}

void ChatLogic::AnswerLinkRequests(int32_t line, const std::vector<ChatField>& links)
{
    const auto first =
        std::ranges::stable_partition(LinkRequests, [&](const LinkRequest& request) { return request.Line != line; })
            .begin();
    // Taken out of the member before any call, since a receiver may add a request and so move the
    // elements.
    const std::vector<LinkRequest> due(std::make_move_iterator(first), std::make_move_iterator(LinkRequests.end()));
    LinkRequests.erase(first, LinkRequests.end());
    for (const LinkRequest& request : due)
    {
        // The pointer leads into the caller's list and is good only during the call.
        request.Receiver(request.Link < links.size() ? &links[request.Link] : nullptr);
    }
}

void ChatLogic::SetChannelFilter(uint8_t filter)
{
    Filter = filter;
    SendRecord(ChatFilterRequest{filter});
}
