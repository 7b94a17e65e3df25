#include "practice/server/social/Chat.h"

#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Quests.h"
#include "practice/server/social/Guilds.h"
#include "practice/server/social/Relations.h"
#include "practice/server/social/Teams.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint32_t Pause = 1000; // before somebody answers
constexpr uint32_t Sword = 20002;

ChatRecord OfferSword(const PracticeThingTable& table)
{
    ByteWriter link;
    WriteThingRecord(link, table.Make(Sword));
    return {.Text = u"Look at this: {[Sword]|c21ffffff|cffffffff}", .Links = {link.Take()}};
}
}

PracticeRecord MakeChatRecord(const ChatRecord& line, uint32_t speaker)
{
    const auto content = WriteChatFields(
        std::array{ToChatField(line.Target), ToChatField(line.Speaker), ToChatField(line.Text), ChatField()});
    PracticeRecord record(20800);
    record.At(4).Write(line.Id);
    record.At(8).Write(speaker);
    record.At(20).Write(line.Channel);
    record.At(22).Write(line.Time);
    record.At(30).Write(uint16_t(content.size()));
    record.At(32).WriteBytes(content);
    return record;
}

PracticeChat::PracticeChat(PracticeField& field) : PracticeArea(field)
{
    On(20800, &PracticeChat::Hear);
    On(20801, &PracticeChat::SetFilter);
    On(20804, &PracticeChat::TellLinks);
}

void PracticeChat::OnPlayerCame()
{
    if (!IsGreeted && IsLinNear())
    {
        IsGreeted = true;
        Field.Later(3 * Pause,
                    [this]
                    {
                        Say({.Channel = ChatChannel::Local,
                             .Text = u"Say \"team\", \"friend\", \"guild\", \"sword\", \"news\" or \"follow\". #001",
                             .Speaker = u"Lin"});
                    });
    }
}

bool PracticeChat::IsLinNear() const
{
    const PracticePerson* lin = Field.Get<PracticeNeighbours>().FindPresent(u"Lin");
    return lin && Field.Get<PracticeNeighbours>().IsSeen(*lin);
}

void PracticeChat::OnPlayerEntered()
{
    Filter = AllChannels; // his game begins anew
    IsGreeted = false;
}

void PracticeChat::SetFilter(const NetMessage& request)
{
    Filter = request.GetReader().Read<uint8_t>();
}

void PracticeChat::Say(ChatRecord line)
{
    const auto pause = Field.GetServer().Pause();
    line.Id = ++Lines;
    line.Time = Field.GetServer().GetCalendarTime();
    if (!line.Links.empty())
    {
        Links[line.Id] = std::move(line.Links);
    }
    if (PassesFilter(line.Channel, Filter) && !Field.Get<PracticeRelations>().IsBlocked(line.Speaker))
    {
        const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(line.Speaker);
        Field.Tell(MakeChatRecord(line, person                            ? person->RoleId
                                        : line.Speaker == Field.GetName() ? Field.GetRole()
                                                                          : 0));
    }
}

// Everybody hears what he says himself, too.
void PracticeChat::Hear(const NetMessage& request)
{
    ByteReader reader = request.GetReader(0);
    ChatRecord line = ChatMessage(reader).Line;
    line.Speaker = Field.GetName();
    if (IsToSomebody(line.Channel) && !Field.Get<PracticeRelations>().OnTalked(line.Target))
    {
        PracticeRecord refusal(20803);
        refusal.At(4).Write(uint16_t(20800));
        refusal.At(8).Write(uint32_t(ChatResult::TargetOffline));
        refusal.At(16);
        return Field.Tell(std::move(refusal));
    }
    ChatRecord echo = line;
    echo.Channel = line.Channel == ChatChannel::Whisper   ? ChatChannel::OwnWhisper
                   : line.Channel == ChatChannel::Private ? ChatChannel::OwnPrivate
                                                          : line.Channel;
    Say(std::move(echo));
    if (IsToSomebody(line.Channel) || (line.Channel == ChatChannel::Local && IsLinNear()))
    {
        Field.Later(Pause, [this, line] { Answer(line); });
    }
}

// On the same way as he was spoken to; what is said to all is for Lin.
void PracticeChat::Answer(const ChatRecord& line)
{
    std::u16string wish = line.Text;
    std::ranges::transform(wish, wish.begin(),
                           [](char16_t unit) { return unit < 0x80 ? char16_t(std::tolower(unit)) : unit; });
    const auto wants = [&](std::u16string_view word) { return wish.find(word) != wish.npos; };
    const std::u16string speaker = line.Target.empty() ? u"Lin" : line.Target;
    const bool isAsked =
        (wants(u"friend") && Field.Get<PracticeRelations>().AskPlayer(speaker)) ||
        (wants(u"team") && (Field.Get<PracticeTeams>().Invite(speaker) || Field.Get<PracticeTeams>().Apply(speaker))) ||
        (wants(u"follow") && Field.Get<PracticeTeams>().AskToFollow(speaker)) ||
        (wants(u"guild") &&
         (Field.Get<PracticeGuilds>().Invite(speaker) || Field.Get<PracticeGuilds>().Apply(speaker)));
    if (isAsked)
    {
        return;
    }
    if (wants(u"news"))
    {
        return Field.Get<PracticeQuests>().TellNote(
            PracticeQuests::BoatGoesAgain,
            u"The boat to the |cffffff00shore|cffffffff goes again. Lan at the storehouse "
            u"knows more.");
    }
    const bool hasLinks = line.Channel != ChatChannel::Private; // nobody can put one into a private talk
    ChatRecord answer = hasLinks && wants(u"sword") ? OfferSword(Field.Get<PracticeThings>().GetTable())
                                                    : ChatRecord{.Text = u"Hello, " + line.Speaker + u"! #001"};
    answer.Channel = line.Channel;
    answer.Speaker = speaker;
    answer.Target = line.Speaker;
    Say(std::move(answer));
}

void PracticeChat::TellLinks(const NetMessage& request)
{
    const auto line = request.GetReader().Read<int32_t>();
    const auto known = Links.find(line);
    const auto area = known == Links.end() ? ChatField() : WriteChatFields(known->second);
    PracticeRecord record(20805);
    record.At(4).Write(line);
    record.At(16).Write(uint8_t(known != Links.end()));
    record.At(18).Write(uint16_t(area.size()));
    record.At(20).WriteBytes(area);
    Field.Tell(std::move(record));
}
