/*
 * Keeps the known alliances and carries the player's dealings with them to the server and back.
 * His wishes are checked against his duty, the embassy of his guild and the alliance, then sent as
 * records; nothing changes locally until the server's records reach the On handlers. Which guilds
 * belong to an alliance is not stored here: each guild in ConsortiaManager names its alliance, so
 * the handlers change both places. Founding begins in a talk with an NPC, goes on with a notice
 * that asks for the name, and ends in CreateUnion and OnFounded.
 */
#include "logic/guild/UnionManager.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/GuildThings.h"
#include "logic/social/WordFilter.h"
#include "logic/world/object/GameObjectManager.h"

using enum ConsortiaResult;
using Kind = ConsortiaNotice::Kind;

namespace
{
constexpr int64_t NewsSeconds = 600; // for so long they are news
constexpr size_t MostUnions = 1000;  // a server could fill the list without end

// What the embassy of the player's guild allows.
const BuildingLevelRecord& GetEmbassy()
{
    // Static, since a reference to it is returned. Its defaults stand for a guild without an
    // embassy; level 0 counts as none even if the configuration has rules for it.
    static const BuildingLevelRecord none;
    const uint8_t level = GetGuild().GetBuildingManager().GetLevel({BuildingKind::Embassy});
    const BuildingLevelRecord* rules = ConsortiaConfig::Instance().FindBuildingLevel(BuildingKind::Embassy, level);
    return rules && level != 0 ? *rules : none;
}

ConsortiaNoticeRegister& GetNotices()
{
    return ConsortiaNoticeRegister::Instance();
}

std::u16string GetGuildName(uint32_t id)
{
    return ConsortiaManager::Instance().GetConsortiaName(id);
}

// Whether that guild belongs to the alliance now.
void TellAnswer(ConsortiaResult given, ConsortiaResult success, uint32_t guild)
{
    // Only success has the text about joining; any other result is told by its own text, with the
    // name of the guild.
    given == success ? TellPlayer("COE_UnionJoined", {{u"{%consortia}", GetGuildName(guild)}})
                     : GetNotices().NotifyResult(given, GetGuildName(guild));
}
}

void UnionManager::SetUp()
{
    Receive(&UnionManager::OnList);
    Receive(&UnionManager::OnWords);
    Receive(&UnionManager::OnGuildLeft);
    Receive(&UnionManager::OnFounded);
    Receive(&UnionManager::OnApplication);
    Receive(&UnionManager::OnApplicationAnswer);
    Receive(&UnionManager::OnInvitation);
    Receive(&UnionManager::OnInvitationAnswer);
    // From now on NPC talks ask GetTalkEntries for entries.
    NPCTalkManager::Instance().AddInjector(this);
}

// The pointer leads into the vector: it holds only until OnList adds an alliance or OnGuildLeft
// removes one, so don't keep it.
const Union* UnionManager::FindUnion(uint32_t id) const
{
    const auto found = std::ranges::find(Unions, id, &Union::Id);
    return found == Unions.end() ? nullptr : &*found;
}

std::vector<Consortia> UnionManager::CollectConsortias(uint32_t alliance) const
{
    std::vector<Consortia> guilds = ConsortiaManager::Instance().CollectConsortias();
    // With 0 this would leave the guilds that are in no alliance, so callers check for 0 first.
    std::erase_if(guilds, [alliance](const Consortia& guild) { return guild.Union != alliance; });
    return guilds;
}

void UnionManager::RequestUnionDetail(uint32_t id) const
{
    const Union* alliance = FindUnion(id);
    // Told of at second 1000, an alliance is asked for again from 1601 on. RefreshTime moves only
    // in OnList, not when the request leaves.
    if (alliance && TimeTools::Now() > alliance->RefreshTime + NewsSeconds)
    {
        SendRecord(UnionRequest{id});
    }
}

bool UnionManager::LeadsUnion() const
{
    const Union* alliance = FindUnion(GetGuild().GetUnion());
    // Three things must hold: the alliance is known, the player's guild leads it, and his duty
    // lets him act for it. Without an alliance the id is 0, which OnList never stores, so the
    // search finds null.
    return alliance && alliance->Leader == GetGuild().GetId() && GetGuild().May(ConsortiaAction::LeadUnion);
}

ConsortiaResult UnionManager::CheckFounder() const
{
    const MainConsortia& guild = GetGuild();
    // The first obstacle is the one the player reads. The guild comes first because May is false
    // without one, too, and would give the wrong reason.
    return !guild.HasConsortia()                                           ? UnionNeedsGuild
           : !guild.May(ConsortiaAction::FoundUnion)                       ? MayNotFoundUnion
           : guild.GetUnion() != 0                                         ? FounderHasUnion
           : !GetEmbassy().CanFoundUnion                                   ? EmbassyCannotFound
           : !GuildThings::Has(ConsortiaConfig::Instance().GetUnionItem()) ? UnionItemMissing
                                                                           : UnionFounded;
}

ConsortiaResult UnionManager::CheckCreation(const std::u16string& name) const
{
    // The name is checked before the founder. It is compared exactly, and only with the alliances
    // known here, so the server can still refuse it; OnFounded tells.
    return name.empty() || std::ranges::any_of(name, IsControl)            ? UnionNameHasLines
           : WordFilter::Instance().HasForbiddenWord(name)                 ? UnionNameForbidden
           : std::ranges::find(Unions, name, &Union::Name) != Unions.end() ? UnionNameTaken
                                                                           : CheckFounder();
}

bool UnionManager::CreateUnion(const std::u16string& name, uint32_t npc) const
{
    const bool isPossible = IsPossible(CheckCreation(name), UnionFounded, name);
    if (isPossible)
    {
        // The item, if one is needed, is held from here until OnFounded frees its slot. True means
        // that the server was asked, not that the alliance exists.
        GuildThings::AskToFound<UnionFounding>(name, npc, ConsortiaConfig::Instance().GetUnionItem());
    }
    return isPossible;
}

ConsortiaResult UnionManager::CheckInvitation(const Consortia& guild) const
{
    const uint32_t alliance = GetGuild().GetUnion();
    // The player's own guild counts as well: with a UnionSize of 4, three guilds leave room for
    // one more and four are full.
    return !GetGuild().HasConsortia() || alliance == 0                    ? HasNoUnion
           : !LeadsUnion()                                                ? DoesNotLeadUnion
           : guild.Union != 0                                             ? GuildHasUnion
           : CollectConsortias(alliance).size() >= GetEmbassy().UnionSize ? UnionIsFull
                                                                          : GuildInvited;
}

bool UnionManager::InviteConsortia(uint32_t guild) const
{
    const std::optional<Consortia> invited = ConsortiaManager::Instance().FindConsortia(guild);
    // An unknown guild ends this silently, before its name is needed; for a known one the player
    // reads the obstacle.
    if (!invited || !IsPossible(CheckInvitation(*invited), GuildInvited, invited->Name))
    {
        return false;
    }
    SendRecord(UnionInvitation{GetMainPlayer().GetRoleId(), guild, GetGuild().GetUnion()});
    return true;
}

bool UnionManager::ApplyToUnion(uint32_t id) const
{
    const Union* alliance = FindUnion(id);
    // A player without a guild gets MayNotApplyToUnion, as May is false for him. For an unknown
    // alliance the result is not used, since the test below stops before IsPossible.
    const ConsortiaResult checked = !GetGuild().May(ConsortiaAction::JoinUnion) ? MayNotApplyToUnion
                                    : !GetEmbassy().CanJoinUnion                ? EmbassyCannotJoin
                                    : GetGuild().GetUnion() != 0                ? ApplicantHasUnion
                                                                                : AppliedToUnion;
    if (!alliance || !IsPossible(checked, AppliedToUnion, alliance->Name))
    {
        return false;
    }
    SendRecord(UnionApplication{GetMainPlayer().GetRoleId(), GetGuild().GetId(), id});
    return true;
}

void UnionManager::KickConsortia(uint32_t guild) const
{
    if (guild == GetGuild().GetId())
    {
        return QuitUnion(); // the first guild cannot leave the others in this way, either
    }
    const uint32_t alliance = GetGuild().GetUnion();
    const std::optional<Consortia> kicked = ConsortiaManager::Instance().FindConsortia(guild);
    // A guild that is unknown or in another alliance gives the same result as a missing right. The
    // test for an unknown one must come before its Union is read.
    const ConsortiaResult checked = alliance == 0                                           ? IsInNoUnion
                                    : !LeadsUnion() || !kicked || kicked->Union != alliance ? MayNotLeaveUnion
                                                                                            : LeftUnion;
    if (IsPossible(checked, LeftUnion))
    {
        SendRecord(UnionGuildLeft{alliance, guild, GetMainPlayer().GetRoleId()});
    }
}

void UnionManager::QuitUnion() const
{
    const uint32_t alliance = GetGuild().GetUnion();
    // The leading guild may go only as the last: with three guilds it gets UnionLeaderMustStay,
    // alone LeftUnion.
    const ConsortiaResult checked = alliance == 0                                            ? IsInNoUnion
                                    : !GetGuild().May(ConsortiaAction::LeaveUnion)           ? MayNotLeaveUnion
                                    : LeadsUnion() && CollectConsortias(alliance).size() > 1 ? UnionLeaderMustStay
                                                                                             : LeftUnion;
    if (IsPossible(checked, LeftUnion))
    {
        SendRecord(UnionGuildLeft{alliance, GetGuild().GetId(), GetMainPlayer().GetRoleId()});
    }
}

void UnionManager::AnswerUnionApplication(uint32_t applicant, uint32_t guild, bool accepts) const
{
    // The right is checked again, because it may have been lost while the question was open. Then
    // nothing is sent, and the player reads nothing.
    if (LeadsUnion())
    {
        SendRecord(UnionApplicationAnswer{GetMainPlayer().GetRoleId(), applicant, guild, GetGuild().GetUnion(),
                                          accepts ? AppliedToUnion : UnionApplicationRefused});
    }
}

void UnionManager::AnswerUnionInvitation(uint32_t inviter, uint32_t alliance, bool accepts) const
{
    if (GetGuild().May(ConsortiaAction::JoinUnion))
    {
        // An answer is a result, not yes or no: GuildInvited is what OnInvitationAnswer takes for
        // success.
        SendRecord(UnionInvitationAnswer{inviter, GetGuild().GetId(), alliance,
                                         accepts ? GuildInvited : GuildInvitationRefused});
    }
}

void UnionManager::OnList(const UnionList& list)
{
    // Alliances that the list leaves out stay; only OnGuildLeft removes them.
    for (const UnionRecord& told : list.Entries)
    {
        const auto known = std::ranges::find(Unions, told.Id, &Union::Id);
        // Id 0 means no alliance and must not be stored. At the limit, known alliances are still
        // brought up to date and only new ones are passed over.
        if (told.Id == 0 || (known == Unions.end() && Unions.size() >= MostUnions))
        {
            continue;
        }
        Union& alliance = known == Unions.end() ? Unions.emplace_back() : *known;
        // Only the part from the server is replaced, so the notice, which comes separately in
        // OnWords, survives.
        static_cast<UnionRecord&>(alliance) = told;
        alliance.RefreshTime = TimeTools::Now();
        // The leading guild surely belongs to its alliance, so this is noted with the guild, too.
        ConsortiaManager::Instance().SetUnion(told.Leader, told.Id, told.Name);
    }
    GetNotices().NotifyDataChanged();
}

void UnionManager::OnWords(const ConsortiaWords& words)
{
    const auto alliance = std::ranges::find(Unions, words.Id, &Union::Id);
    if (words.What == ConsortiaWords::Kind::UnionNotice && alliance != Unions.end())
    {
        alliance->Notice = words.Text;
        GetNotices().NotifyDataChanged();
    }
}

// The first guild leaves last: that is the end of the alliance.
void UnionManager::OnGuildLeft(const UnionGuildLeft& left)
{
    const std::optional<Consortia> guild = ConsortiaManager::Instance().FindConsortia(left.Guild);
    // A report that does not fit the guild's present alliance is ignored, so one that comes twice
    // is told once.
    if (!guild || guild->Union != left.Union)
    {
        return;
    }
    // Must be known before SetUnion: if the player's own guild is the one that left, its alliance
    // may be gone afterwards.
    const bool isOwn = left.Union == GetGuild().GetUnion();
    ConsortiaManager::Instance().SetUnion(left.Guild, 0, {});
    // Removes the alliance only when its leader left; after any other guild it stays.
    std::erase_if(Unions,
                  [&](const Union& alliance) { return alliance.Id == left.Union && alliance.Leader == left.Guild; });
    GetNotices().NotifyDataChanged();
    if (isOwn)
    {
        TellPlayer("COE_7", {{u"{%consortia}", guild->Name}});
    }
}

void UnionManager::OnFounded(const UnionFounding& founded)
{
    // Freed whatever the result, or a refusal would leave the item held.
    GuildThings::Free(founded.Slot);
    GetNotices().NotifyResult(founded.Given, founded.Name);
}

void UnionManager::OnApplication(const UnionApplication& application)
{
    const std::u16string name = GetGuildName(application.Guild);
    // The applicant gets his own application back with the result. For anybody else it is a
    // question, shown only to one who leads the alliance in question.
    if (IsPlayer(application.Applicant))
    {
        return GetNotices().NotifyResult(application.Given, name);
    }
    if (LeadsUnion() && application.Union == GetGuild().GetUnion())
    {
        GetNotices().NotifyNotice({Kind::UnionApplication, application.Applicant, application.Guild, name});
    }
}

void UnionManager::OnApplicationAnswer(const UnionApplicationAnswer& answer)
{
    if (IsPlayer(answer.Applicant))
    {
        TellAnswer(answer.Given, AppliedToUnion, answer.Guild);
    }
}

void UnionManager::OnInvitation(const UnionInvitation& invitation)
{
    // As with applications, the inviter reads the result, while in the invited guild only those
    // who may join an alliance are asked.
    if (IsPlayer(invitation.Inviter))
    {
        return GetNotices().NotifyResult(invitation.Given, GetGuildName(invitation.Guild));
    }
    if (GetGuild().May(ConsortiaAction::JoinUnion) && invitation.Guild == GetGuild().GetId())
    {
        const Union* alliance = FindUnion(invitation.Union);
        // An alliance not yet told of appears with an empty name; the id is enough for the answer.
        GetNotices().NotifyNotice(
            {Kind::UnionInvitation, invitation.Inviter, invitation.Union, alliance ? alliance->Name : u""});
    }
}

void UnionManager::OnInvitationAnswer(const UnionInvitationAnswer& answer)
{
    // Whoever receives this is told, without a look at who invited.
    TellAnswer(answer.Given, GuildInvited, answer.Guild);
}

std::vector<NPCTalkEntry> UnionManager::GetTalkEntries(uint32_t, uint32_t services)
{
    // The services are bits. There is a single entry, so OnTalkEntrySelected need not look at
    // which one was chosen.
    return services & FoundsGuilds
               ? std::vector<NPCTalkEntry>{{.Id = 0, .Label = GetMessageText("NPCCreateUnion"), .Front = true}}
               : std::vector<NPCTalkEntry>();
}

void UnionManager::OnTalkEntrySelected(uint32_t npc, uint32_t)
{
    // Tells of an obstacle before the player thinks of a name. CreateUnion checks all this again,
    // as things may change while he types. The NPC goes along in the notice, because the founding
    // record needs it.
    if (IsPossible(CheckFounder(), UnionFounded))
    {
        GetNotices().NotifyNotice({Kind::NameUnion, npc});
    }
}
