/*
 * Passes the player's chat through the practice world and lets its people reply. What he says
 * arrives in Hear, comes back to him as an echo through Say, and may be answered by Answer after a
 * pause. Say is the one way out for lines: it numbers them, keeps their links back and drops those
 * that he has filtered out or whose speaker he has blocked. TellLinks later hands out the kept
 * links by the line's number.
 */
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

// The sword itself travels beside the text, as a written thing record in the line's only link.
ChatRecord OfferSword(const PracticeThingTable& table)
{
    ByteWriter link;
    WriteThingRecord(link, table.Make(Sword));
    return {.Text = u"Look at this: {[Sword]|c21ffffff|cffffffff}", .Links = {link.Take()}};
}
}

PracticeChat::PracticeChat(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeChat::Hear);
    On(&PracticeChat::SetFilter);
    On(&PracticeChat::TellLinks);
}

void PracticeChat::OnPlayerCame()
{
    if (!IsGreeted && IsLinNear())
    {
        // Set before the pause, not after it, so that coming to another map meanwhile does not
        // bring a second greeting.
        IsGreeted = true;
        Field.Later(3 * Pause,
                    [this]
                    {
                        Say({.Channel = ChatChannel::Local,
                             .Text = u"Say \"team\" or \"friend\"! #001",
                             .Speaker = u"Lin"});
                    });
    }
}

bool PracticeChat::IsLinNear() const
{
    const PracticePerson* lin = Field.Get<PracticeNeighbours>().FindPresent(u"Lin");
    return lin && Field.Get<PracticeNeighbours>().IsSeen(*lin);
}

// Lines and Links are left alone: the numbers go on, so a new line never takes the number of an
// older one whose links are kept.
void PracticeChat::OnPlayerEntered()
{
    Filter = AllChannels; // his game begins anew
    IsGreeted = false;
}

// The game asks what its links lead to when it wants to know.
void PracticeChat::Say(ChatRecord line)
{
    const auto pause = Field.GetServer().Pause();
    line.Id = ++Lines;
    line.Time = Field.GetServer().GetCalendarTime();
    if (!line.Links.empty())
    {
        // The links are moved out, so the line is sent without them. This happens before the
        // filter is asked, so hidden lines have their links kept as well.
        Links[line.Id] = std::exchange(line.Links, {});
    }
    if (PassesFilter(line.Channel, Filter) && !Field.Get<PracticeRelations>().IsBlocked(line.Speaker))
    {
        const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(line.Speaker);
        // Has to be found before the line is moved into the message. The role is 0 for a speaker
        // who is neither present nor the player himself.
        const uint32_t role = person ? person->RoleId : line.Speaker == Field.GetName() ? Field.GetRole() : 0;
        Field.Tell(ChatMessage{std::move(line), role});
    }
}

// Everybody hears what he says himself, too.
void PracticeChat::Hear(const ChatMessage& message)
{
    ChatRecord line = message.Line;
    line.Speaker = Field.GetName();
    if (IsToSomebody(line.Channel) && !Field.Get<PracticeRelations>().OnTalked(line.Target))
    {
        // Neither echo nor answer follows when the one he talks to cannot be reached.
        return Field.Tell(ChatAnswer{.Result = {ChatResult::TargetOffline}});
    }
    // Only the copy gets the channel for his own words. Answer needs the line as it was spoken, or
    // the reply would come on the wrong channel.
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
    // Only ASCII letters are made small, since tolower is not defined for most larger values.
    // "TEAM" becomes "team", and other letters stay as they are.
    std::ranges::transform(wish, wish.begin(),
                           [](char16_t unit) { return unit < 0x80 ? char16_t(std::tolower(unit)) : unit; });
    const auto wants = [&](std::u16string_view word) { return wish.find(word) != wish.npos; };
    const std::u16string speaker = line.Target.empty() ? u"Lin" : line.Target;
    // The wishes are tried in this order until one works, and that one takes the place of a spoken
    // answer. With "friend" and "team" in one line, the team is tried only if asking for
    // friendship fails. When none works, the line is answered below like any other.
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
            u"The boat to the |cffffff00shore|cffffffff goes again. Wen waits at the pier.");
    }
    const bool hasLinks = line.Channel != ChatChannel::Private; // nobody can put one into a private talk
    ChatRecord answer = hasLinks && wants(u"sword") ? OfferSword(Field.Get<PracticeThings>().GetTable())
                                                    : ChatRecord{.Text = u"Hello, " + line.Speaker + u"! #001"};
    answer.Channel = line.Channel;
    answer.Speaker = speaker;
    answer.Target = line.Speaker;
    Say(std::move(answer));
}

void PracticeChat::TellLinks(const ChatLinksRequest& request)
{
    const auto known = Links.find(request.Line);
    // A number without kept links is answered too, with false, so that the game does not wait for
    // nothing.
    Field.Tell(known == Links.end() ? ChatLinkData{request.Line, false}
                                    : ChatLinkData{request.Line, true, known->second});
}
