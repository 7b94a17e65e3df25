/*
 * Keeps what the client knows of guilds and of who belongs to which, and carries the player's
 * wishes about them to the server. The player's guild lives in Own and the rest in Others; Join
 * and Leave move a guild between the two. Wishes are checked here first and then sent, while
 * membership changes only when records come back. Handlers that change something call TellChanged,
 * and SlowTick later puts the names on the players in view.
 */
#include "logic/guild/ConsortiaManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/guild/GuildThings.h"
#include "logic/social/WordFilter.h"
#include "logic/world/object/GameObjectManager.h"

#include <set>
#include <unordered_map>

using enum ConsortiaResult;
using Kind = ConsortiaNotice::Kind;

namespace
{
constexpr int64_t NewsSeconds = 600;                      // for so long they are news
// The first limit keeps new guilds out of Others; the second makes NamePlayers clear out Players.
constexpr size_t MostGuilds = 2000, MostPlayers = 10'000; // a server could fill the lists without end

ConsortiaNoticeRegister& GetNotices()
{
    return ConsortiaNoticeRegister::Instance();
}
}

void ConsortiaManager::SetUp()
{
    Receive(&ConsortiaManager::OnList);
    Receive(&ConsortiaManager::OnPlayer);
    Receive(&ConsortiaManager::OnWords);
    Receive(&ConsortiaManager::OnChairmanChanged);
    Receive(&ConsortiaManager::OnMemberLeft);
    Receive(&ConsortiaManager::OnFounded);
    Receive(&ConsortiaManager::OnInvitation);
    Receive(&ConsortiaManager::OnInvitationAnswer);
    Receive(&ConsortiaManager::OnApplication);
    Receive(&ConsortiaManager::OnApplicationAnswer);
    Receive(&ConsortiaManager::OnEnded);
    Own.SetUp();
    NPCTalkManager::Instance().AddInjector(this);
}

void ConsortiaManager::TellChanged()
{
    // The names are only marked here, so many records in a row cost one renaming in SlowTick,
    // while listeners are told at once.
    AreNamesOld = true;
    GetNotices().NotifyDataChanged();
}

// Of whom the player has only seen, many can be forgotten.
void ConsortiaManager::NamePlayers()
{
    // The limit is looked at only here, so Players may exceed it until the next renaming. After
    // that, only players who are now present as objects remain.
    if (Players.size() > MostPlayers)
    {
        std::set<uint32_t> seen;
        GameObjectManager::Instance().ForEach(GameObjectType::ProxyPlayer, [&](GameObject& player)
                                              { seen.insert(static_cast<ProxyPlayer&>(player).GetRoleId()); });
        std::erase_if(Players, [&](const auto& entry) { return !seen.contains(entry.first); });
    }
    // The map holds pointers to names inside Own and Others, so neither may change before the loop
    // below is done.
    std::unordered_map<uint32_t, const std::u16string*> names = {{Own.GetId(), &Own.GetName()}};
    for (const Consortia& guild : Others)
    {
        names[guild.Id] = &guild.Name;
    }
    for (auto& [role, membership] : Players)
    {
        const auto* name = FindMapValue(names, membership.Guild);
        // FindMapValue gives a pointer to the stored pointer, hence the two stars. A member of an
        // unknown guild gets an empty name.
        membership.Name = name ? **name : u"";
    }
}

// The names over the heads of all whom the player sees, and his own.
void ConsortiaManager::SlowTick()
{
    if (!NamesPause.IsTimeUp())
    {
        return;
    }
    NamesPause.Start(PlayerObject::GroupNamesPause);
    // The mark is cleared as it is read, so the work is done once for all changes since the last
    // pass.
    if (std::exchange(AreNamesOld, false))
    {
        NamePlayers();
    }
    GetMainPlayer().GuildName = Own.GetName();
    // This runs even when no name has changed, since players may have come into view since the
    // last pass.
    GameObjectManager::Instance().ForEach(GameObjectType::ProxyPlayer,
                                          [this](GameObject& object)
                                          {
                                              auto& player = static_cast<ProxyPlayer&>(object);
                                              const Membership* known = FindMapValue(Players, player.GetRoleId());
                                              player.GuildName = known ? known->Name : u"";
                                          });
}

Consortia* ConsortiaManager::FindOther(uint32_t id)
{
    const auto found = std::ranges::find(Others, id, &Consortia::Id);
    return found == Others.end() ? nullptr : &*found;
}

// Gives null for id 0, and for an unknown guild once Others is full; known guilds are still found
// then. The pointer holds only until Others next grows or shrinks, because a vector may move its
// entries.
Consortia* ConsortiaManager::GetOrAddOther(uint32_t id)
{
    Consortia* known = FindOther(id);
    if (!known && id != 0 && Others.size() < MostGuilds)
    {
        known = &Others.emplace_back();
        known->Id = id;
    }
    return known;
}

std::optional<Consortia> ConsortiaManager::FindConsortia(uint32_t id) const
{
    const auto found = std::ranges::find(Others, id, &Consortia::Id);
    // Id 0 is refused before it can be compared with that of Own. The result is a copy, as the
    // player's guild is put together by Describe and has no entry to point to.
    return id == 0                 ? std::nullopt
           : id == Own.GetId()     ? std::optional(Own.Describe())
           : found == Others.end() ? std::nullopt
                                   : std::optional(*found);
}

std::u16string ConsortiaManager::GetConsortiaName(uint32_t id) const
{
    const std::optional<Consortia> guild = FindConsortia(id);
    return guild ? guild->Name : u"";
}

std::vector<Consortia> ConsortiaManager::CollectConsortias() const
{
    std::vector<Consortia> all = Others;
    if (Own.HasConsortia())
    {
        // The player's own guild comes first in the list.
        all.insert(all.begin(), Own.Describe());
    }
    return all;
}

void ConsortiaManager::RequestConsortiaDetail(uint32_t id) const
{
    const std::optional<Consortia> guild = FindConsortia(id);
    // News from second 1000 is asked for again from 1600 on. A RefreshTime of 0 is always old
    // enough, and a guild that is not known is not asked about.
    if (guild && TimeTools::Now() >= guild->RefreshTime + NewsSeconds)
    {
        SendRecord(ConsortiaRequest{id});
    }
}

ConsortiaResult ConsortiaManager::CheckFounder() const
{
    constexpr uint32_t leastLevel = 50;
    // Founded means here that nothing stands in the way; it is also the result with which the
    // server reports success. Level 50 is enough, 49 is not.
    return GetMainPlayer().GetLevel() < leastLevel ? LevelTooLow : Own.HasConsortia() ? FounderHasGuild : Founded;
}

ConsortiaResult ConsortiaManager::CheckCreation(const std::u16string& name) const
{
    const ConsortiaResult founder = CheckFounder();
    // The first obstacle found is the one reported, so the order decides what the player hears. A
    // name counts as taken only among the guilds known here, which leaves the last word to the
    // server.
    return founder != Founded                                                  ? founder
           : name.empty() || std::ranges::any_of(name, IsControl)              ? NameHasLines
           : WordFilter::Instance().HasForbiddenWord(name)                     ? NameForbidden
           : std::ranges::find(Others, name, &Consortia::Name) != Others.end() ? NameTaken
           : !GuildThings::Has(ConsortiaConfig::Instance().GetFoundingItem())  ? FoundingItemMissing
                                                                               : Founded;
}

bool ConsortiaManager::CreateConsortia(const std::u16string& name, uint32_t npc) const
{
    const bool isPossible = IsPossible(CheckCreation(name), Founded);
    if (isPossible)
    {
        // The outcome comes later in OnFounded, which also frees the slot of the founding item.
        GuildThings::AskToFound<ConsortiaFounding>(name, npc, ConsortiaConfig::Instance().GetFoundingItem());
    }
    return isPossible;
}

// Whether there is anybody of that name, the server knows.
bool ConsortiaManager::InviteMember(const std::u16string& name) const
{
    // The right to invite is looked at before the number of members. With a limit of 100, the
    // hundredth member can still be invited but not the next one.
    const ConsortiaResult checked = !Own.HasConsortia()                       ? InviterHasNoGuild
                                    : !Own.May(ConsortiaAction::InviteMember) ? MayNotInvite
                                    : Own.GetMemberTable().size() >= ConsortiaConfig::Instance().GetMostMembers()
                                        ? GuildIsFull
                                        : Invited;
    if (!IsPossible(checked, Invited))
    {
        return false;
    }
    SendRecord(ConsortiaInvitation{GetMainPlayer().GetRoleId(), name, Own.GetId()});
    return true;
}

bool ConsortiaManager::ApplyToJoin(uint32_t guild) const
{
    const std::optional<Consortia> found = FindConsortia(guild);
    const ConsortiaResult checked = Own.HasConsortia() ? ApplicantHasGuild
                                    : found && found->MemberCount >= ConsortiaConfig::Instance().GetMostMembers()
                                        ? AppliedToFullGuild
                                        : Applied;
    // An unknown guild ends this before IsPossible is called, since checked might say Applied for
    // it.
    if (!found || !IsPossible(checked, Applied))
    {
        return false;
    }
    SendRecord(ConsortiaApplication{GetMainPlayer().GetRoleId(), GetMainPlayer().GetName(), guild});
    return true;
}

void ConsortiaManager::AnswerInvitation(uint32_t inviter, uint32_t guild, bool accepts) const
{
    // Yes and no travel as result codes: Invited accepts, InvitationRefused declines.
    SendRecord(ConsortiaInvitationAnswer{.Inviter = inviter,
                                         .Invited = GetMainPlayer().GetRoleId(),
                                         .Guild = guild,
                                         .Given = accepts ? Invited : InvitationRefused});
}

void ConsortiaManager::AnswerApplication(uint32_t applicant, bool accepts) const
{
    // Without the right to answer nothing is sent, and the application stays as it is.
    if (Own.May(ConsortiaAction::AnswerApplication))
    {
        SendRecord(ConsortiaApplicationAnswer{GetMainPlayer().GetRoleId(), GetMainPlayer().GetName(), applicant,
                                              Own.GetId(), accepts ? Applied : ApplicationRefused});
    }
}

void ConsortiaManager::SetUnion(uint32_t guild, uint32_t alliance, const std::u16string& name)
{
    if (guild != 0 && guild == Own.GetId())
    {
        // Own takes only the id of the union, whereas other guilds keep its name as well.
        Own.SetUnion(alliance);
    }
    else if (Consortia* other = GetOrAddOther(guild))
    {
        other->Union = alliance;
        other->UnionName = name;
    }
}

void ConsortiaManager::OnList(const ConsortiaList& list)
{
    for (const ConsortiaRecord& entry : list.Entries)
    {
        // The entry is stamped with the present time, from which RequestConsortiaDetail counts.
        // Its declaration starts empty, because that comes in another record, and is carried over
        // below so that the new entry does not wipe it out.
        Consortia told{entry, {}, TimeTools::Now()};
        if (told.Id != 0 && told.Id == Own.GetId())
        {
            told.Declaration = Own.GetNotice(ConsortiaWords::Kind::Declaration);
            Own.Assign(told);
        }
        else if (Consortia* other = GetOrAddOther(told.Id))
        {
            told.Declaration = other->Declaration;
            *other = std::move(told);
        }
    }
    TellChanged();
}

void ConsortiaManager::OnPlayer(const PlayerConsortiaInfo& info)
{
    // Guild 0 means that the player belongs to none, so his entry goes. The casts to void give
    // both branches one type.
    info.Guild != 0 ? void(Players[info.Role].Guild = info.Guild) : void(Players.erase(info.Role));
    // Hearing of the same guild again must not lead to Join, which would leave it first and reset
    // Own.
    if (IsPlayer(info.Role) && info.Guild != Own.GetId())
    {
        info.Guild != 0 ? Join(info.Guild) : Leave();
    }
    TellChanged();
}

// What only its members know comes in other records.
void ConsortiaManager::Join(uint32_t guild)
{
    // The old guild has to return to Others before the new one is looked up, because adding to the
    // vector could leave the pointer below dangling.
    if (Own.HasConsortia())
    {
        Leave();
    }
    const Consortia* known = FindOther(guild);
    // A copy is taken, since the entry itself is erased two steps on. For an unknown guild only
    // the id is set, until a list tells more.
    Consortia joined = known ? *known : Consortia();
    joined.Id = guild;
    std::erase_if(Others, [guild](const Consortia& other) { return other.Id == guild; });
    Own.Assign(joined);
}

// It is one of the others now.
void ConsortiaManager::Leave()
{
    // Describe must come before Reset, which empties Own.
    const Consortia left = Own.Describe();
    Own.Reset();
    if (Consortia* other = GetOrAddOther(left.Id))
    {
        *other = left;
        // With 0 the next request for its details is sent without waiting for the news to age.
        other->RefreshTime = 0;
    }
}

void ConsortiaManager::OnWords(const ConsortiaWords& words)
{
    // Other kinds of words, and guilds that are not in Others, are passed over here.
    Consortia* other = words.What == ConsortiaWords::Kind::Declaration ? FindOther(words.Id) : nullptr;
    if (other)
    {
        other->Declaration = words.Text;
        TellChanged();
    }
}

void ConsortiaManager::OnChairmanChanged(const ConsortiaChairmanChange& change)
{
    if (Consortia* other = FindOther(change.Guild))
    {
        other->ChairmanName = change.Name;
        TellChanged();
    }
}

void ConsortiaManager::OnMemberLeft(const ConsortiaMemberLeft& left)
{
    // Departures from other guilds end here and leave Players untouched.
    if (!Own.HasConsortia() || left.Guild != Own.GetId())
    {
        return;
    }
    const ConsortiaMember* member = Own.FindMember(left.Role);
    // The name is copied because RemoveMember takes away the entry that member points to, and the
    // message comes after that.
    const std::u16string name = member ? member->Name : u"";
    Players.erase(left.Role);
    if (IsPlayer(left.Role))
    {
        // The message needs the name of the guild, so it goes out before Leave empties Own.
        TellPlayer("COE_YouLeft", {{u"{%consortia}", Own.GetName()}});
        Leave();
    }
    else if (member)
    {
        Own.RemoveMember(left.Role);
        TellPlayer("COE_6", {{u"{%name}", name}});
    }
    TellChanged();
}

void ConsortiaManager::OnFounded(const ConsortiaFounding& founded)
{
    // The slot is freed whatever the answer is, so that a refusal does not keep the item held.
    GuildThings::Free(founded.Slot);
    const auto guild = std::ranges::find(Others, founded.Name, &Consortia::Name);
    // The new guild is found by its name, so it must already be in Others. If it is not, OnPlayer
    // can still join it by its id.
    if (founded.Given == Founded && IsPlayer(founded.Founder) && !Own.HasConsortia() && guild != Others.end())
    {
        Join(guild->Id);
        TellChanged();
    }
    GetNotices().NotifyResult(founded.Given, founded.Name);
}

void ConsortiaManager::OnInvitation(const ConsortiaInvitation& invitation)
{
    // The same record serves both sides: the inviter gets back the result of his wish, anyone else
    // an invitation to answer.
    if (IsPlayer(invitation.Inviter))
    {
        return GetNotices().NotifyResult(invitation.Given, invitation.Name);
    }
    GetNotices().NotifyNotice(
        {Kind::Invitation, invitation.Inviter, invitation.Guild, GetConsortiaName(invitation.Guild)});
}

void ConsortiaManager::OnInvitationAnswer(const ConsortiaInvitationAnswer& answer)
{
    // A success is only a message to the player; any other result goes to the listeners with the
    // name of the one invited.
    answer.Given == Invited ? TellPlayer("COE_Joined", {{u"{%name}", answer.Name}})
                            : GetNotices().NotifyResult(answer.Given, answer.Name);
}

void ConsortiaManager::OnApplication(const ConsortiaApplication& application)
{
    if (IsPlayer(application.Applicant))
    {
        return GetNotices().NotifyResult(application.Given, GetConsortiaName(application.Guild));
    }
    // Members who may not answer applications are not bothered with them.
    if (Own.May(ConsortiaAction::AnswerApplication))
    {
        GetNotices().NotifyNotice({Kind::Application, application.Applicant, Own.GetId(), application.Name});
    }
}

void ConsortiaManager::OnApplicationAnswer(const ConsortiaApplicationAnswer& answer)
{
    if (IsPlayer(answer.Applicant))
    {
        const std::u16string name = GetConsortiaName(answer.Guild);
        // This only tells the player. It is OnPlayer that moves him into the guild.
        answer.Given == Applied ? TellPlayer("COE_YouJoined", {{u"{%consortia}", name}})
                                : GetNotices().NotifyResult(answer.Given, name);
    }
}

void ConsortiaManager::OnEnded(const ConsortiaEnded& ended)
{
    if (ended.Guild != 0 && ended.Guild == Own.GetId())
    {
        TellPlayer("COE_YouLeft", {{u"{%consortia}", Own.GetName()}});
        // Reset is enough here, as Leave would put the ended guild back among the others.
        Own.Reset();
    }
    std::erase_if(Others, [&](const Consortia& other) { return other.Id == ended.Guild; });
    // Its members count as having no guild from now on, so SlowTick takes the name from over their
    // heads.
    std::erase_if(Players, [&](const auto& entry) { return entry.second.Guild == ended.Guild; });
    TellChanged();
}

std::vector<NPCTalkEntry> ConsortiaManager::GetTalkEntries(uint32_t, uint32_t services)
{
    // The entry appears only at an NPC whose services include the founding of guilds. As it is the
    // only one offered here, the selection below need not look at its id.
    return services & FoundsGuilds
               ? std::vector<NPCTalkEntry>{{.Id = 0, .Label = GetMessageText("NPCCreateCons"), .Front = true}}
               : std::vector<NPCTalkEntry>();
}

// Nobody thinks of a name in vain.
void ConsortiaManager::OnTalkEntrySelected(uint32_t npc, uint32_t)
{
    if (IsPossible(CheckFounder(), Founded))
    {
        // The NPC goes along because CreateConsortia needs it together with the name, which is
        // checked there.
        GetNotices().NotifyNotice({Kind::NameGuild, npc});
    }
}
