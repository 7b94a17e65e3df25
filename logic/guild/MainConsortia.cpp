/*
 * Keeps the state of the player's own guild and turns his wishes into records for the server. A
 * Check method names the first obstacle or the result of success; the action that belongs to it
 * hands this to IsPossible and sends a record only on success, leaving the local state alone. That
 * state changes when records come back to the On handlers, which announce the change, or through
 * Assign, RemoveMember and Reset, whose caller has to announce it. What follows from the members
 * is worked out when somebody asks.
 */
#include "logic/guild/MainConsortia.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/guild/UnionManager.h"
#include "logic/social/WordFilter.h"
#include "logic/world/object/GameObjectManager.h"

using enum ConsortiaResult;

namespace
{
constexpr size_t MostMembers = 2000; // a server could fill the list without end

void TellChanged()
{
    ConsortiaNoticeRegister::Instance().NotifyDataChanged();
}

// The new value comes in the same field whatever it means, so it is narrowed here: of a level of
// 300 only the low eight bits, 44, would stay. A field that no case names changes nothing.
void Apply(const ConsortiaMemberChange& change, ConsortiaMember& member)
{
    using enum ConsortiaMemberChange::What;
    switch (change.Field)
    {
    case Level: member.Level = uint8_t(change.New); return;
    case Job: member.Look.Job = uint8_t(change.New); return;
    case Race: member.Look.Race = uint8_t(change.New); return;
    case Duty: member.Duty = ConsortiaDuty(change.New); return;
    case Title: member.Title = change.New; return;
    case Gifts: member.Gifts = change.New; return;
    case Merit: member.Merit = change.New; return;
    case Tasks: member.Tasks = change.New; return;
    case IsPresent: member.IsPresent = change.New != 0; return;
    }
}
}

void MainConsortia::SetUp()
{
    Receive(&MainConsortia::OnWords);
    Receive(&MainConsortia::OnMembers);
    Receive(&MainConsortia::OnMemberChanged);
    Receive(&MainConsortia::OnChairmanChanged);
    Receive(&MainConsortia::OnDutyChanged);
    Receive(&MainConsortia::OnValues);
    Receive(&MainConsortia::OnResources);
    Buildings.SetUp();
}

// Fills a copy, because Data does not keep up the names, the level and the counts that are set
// here. Before the chairman or the alliance is known, its name is empty.
Consortia MainConsortia::Describe() const
{
    Consortia guild = Data;
    const ConsortiaMember* chairman = GetChairman();
    const Union* alliance = UnionManager::Instance().FindUnion(Data.Union);
    guild.ChairmanName = chairman ? chairman->Name : u"";
    guild.UnionName = alliance ? alliance->Name : u"";
    guild.Level = Buildings.GetLevel({BuildingKind::Hall});
    guild.MemberCount = uint32_t(Members.size());
    guild.SeniorCount =
        uint32_t(std::ranges::count_if(Members, [](const auto& entry) { return entry.second.IsSenior(); }));
    return guild;
}

const ConsortiaMember* MainConsortia::FindMember(uint32_t role) const
{
    return FindMapValue(Members, role);
}

// Goes through the members, as the duty is kept with each of them and nowhere else. Null until the
// list with the chairman has come, so callers must test it.
const ConsortiaMember* MainConsortia::GetChairman() const
{
    const auto found =
        std::ranges::find(Members, ConsortiaDuty::Chairman, [](const auto& entry) { return entry.second.Duty; });
    return found == Members.end() ? nullptr : &found->second;
}

// Duties are compared by their numeric order: a higher one may do all that a lower one may. Until
// the player's own entry is among the members, he may do nothing.
bool MainConsortia::May(ConsortiaAction action) const
{
    const ConsortiaMember* self = FindMember(GetMainPlayer().GetRoleId());
    return HasConsortia() && self && self->Duty >= GetLeastDuty(action);
}

// Does not ask whether the role belongs to the guild: Left also comes back for a stranger, and
// KickMember looks that up itself.
ConsortiaResult MainConsortia::CheckKick(uint32_t member) const
{
    return !May(ConsortiaAction::KickMember) ? MayNotKick : IsPlayer(member) ? CannotKickSelf : Left;
}

void MainConsortia::KickMember(uint32_t member)
{
    // IsPossible stands first, so that the player reads the reason; a role that is no member ends
    // here without a word.
    if (IsPossible(CheckKick(member), Left) && FindMember(member))
    {
        SendRecord(ConsortiaMemberLeft{Data.Id, GetMainPlayer().GetRoleId(), member});
    }
}

// Alone, the chairman may: that is the end of the guild.
ConsortiaResult MainConsortia::CheckQuit() const
{
    const ConsortiaMember* chairman = GetChairman();
    const bool isAlone = Members.size() == 1;
    // A chairman among five members gets ChairmanMustStay. Alone, he gets UnionMemberMustStay
    // while the guild is in an alliance, and Left otherwise.
    return chairman && IsPlayer(chairman->Role) && !isAlone ? ChairmanMustStay
           : Data.Union != 0 && isAlone                     ? UnionMemberMustStay
                                                            : Left;
}

void MainConsortia::QuitConsortia()
{
    if (HasConsortia() && IsPossible(CheckQuit(), Left))
    {
        const uint32_t self = GetMainPlayer().GetRoleId();
        // The same record as for a kick, with the player as both the one who acts and the one who
        // leaves. The members stay as they are until the answer.
        SendRecord(ConsortiaMemberLeft{Data.Id, self, self});
    }
}

ConsortiaResult MainConsortia::CheckDuty(uint32_t member, ConsortiaDuty duty) const
{
    const ConsortiaMember* found = FindMember(member);
    // An unknown role counts as having the duty already, which also keeps the later lines from
    // using a null pointer. The chairman's duty cannot be changed here, only handed on by
    // ChangeChairman.
    return !found || found->Duty == duty            ? HasThatDuty
           : !May(ConsortiaAction::ChangeDuty)      ? MayNotChangeDuty
           : found->Duty == ConsortiaDuty::Chairman ? ChairmanKeepsDuty
                                                    : DutyChanged;
}

void MainConsortia::SetDuty(uint32_t member, ConsortiaDuty duty)
{
    if (IsPossible(CheckDuty(member, duty), DutyChanged))
    {
        SendRecord(ConsortiaDutyChange{Data.Id, GetMainPlayer().GetRoleId(), member, duty});
    }
}

ConsortiaResult MainConsortia::CheckChairman(uint32_t member) const
{
    return !May(ConsortiaAction::ChangeChairman) ? MayNotChangeChairman
           : IsPlayer(member)                    ? IsChairman
                                                 : ChairmanChanged;
}

void MainConsortia::ChangeChairman(uint32_t member)
{
    if (IsPossible(CheckChairman(member), ChairmanChanged) && FindMember(member))
    {
        SendRecord(ConsortiaChairmanChange{Data.Id, GetMainPlayer().GetRoleId(), member});
    }
}

const std::u16string& MainConsortia::GetNotice(ConsortiaWords::Kind kind) const
{
    return kind == ConsortiaWords::Kind::Notice ? Notice : Data.Declaration;
}

ConsortiaResult MainConsortia::CheckNotice(const std::u16string& text, ConsortiaWords::Kind kind) const
{
    // The kind is the index, so a new kind needs its action here at the same place.
    constexpr ConsortiaAction actions[] = {ConsortiaAction::WriteNotice, ConsortiaAction::WriteDeclaration,
                                           ConsortiaAction::WriteUnionNotice}; // in the order of the kinds
    // The length is in UTF-16 units, and a text of exactly MostText still passes.
    return !May(actions[size_t(kind)])                     ? MayNotWrite
           : text.size() > ConsortiaWords::MostText        ? TextTooLong
           : WordFilter::Instance().HasForbiddenWord(text) ? TextForbidden
                                                           : Written;
}

void MainConsortia::SetNotice(const std::u16string& text, ConsortiaWords::Kind kind)
{
    // The words of an alliance go under its id, not the guild's. Without an alliance that is 0,
    // and nothing is sent.
    const uint32_t owner = kind == ConsortiaWords::Kind::UnionNotice ? Data.Union : Data.Id;
    if (IsPossible(CheckNotice(text, kind), Written) && owner != 0)
    {
        SendRecord(WriteWordsRequest{{owner, GetMainPlayer().GetRoleId(), kind, text}});
    }
}

void MainConsortia::Assign(const Consortia& guild)
{
    // Replaces the declaration, values and resources too; Notice, Members and Buildings stay.
    Data = guild;
}

void MainConsortia::RemoveMember(uint32_t role)
{
    Members.erase(role);
}

void MainConsortia::Reset()
{
    Data = {};
    Notice.clear();
    // Needed before another guild is joined: OnMembers only adds and replaces, so the old members
    // would stay among the new.
    Members.clear();
    Buildings.Reset();
}

void MainConsortia::OnWords(const ConsortiaWords& words)
{
    // The id of an alliance's words is that of the alliance and could equal this guild's by
    // chance. UnionManager takes those.
    if (words.Id != Data.Id || words.What == ConsortiaWords::Kind::UnionNotice)
    {
        return;
    }
    (words.What == ConsortiaWords::Kind::Notice ? Notice : Data.Declaration) = words.Text;
    TellChanged();
}

// They may come before the player hears which guild is his. Whoever is not among them stays: a list says who belongs to
// it, and only another record who has left.
void MainConsortia::OnMembers(const ConsortiaMemberList& list)
{
    if (HasConsortia() && list.Guild != Data.Id)
    {
        return;
    }
    for (const ConsortiaMember& member : list.Entries)
    {
        // With 2000 members, a known role is still brought up to date, while a new one is dropped.
        // Role 0 is no member.
        if (member.Role != 0 && (Members.size() < MostMembers || Members.contains(member.Role)))
        {
            Members[member.Role] = member;
        }
    }
    TellChanged();
}

void MainConsortia::OnMemberChanged(const ConsortiaMemberChange& change)
{
    ConsortiaMember* member = change.Guild == Data.Id ? FindMapValue(Members, change.Role) : nullptr;
    if (member)
    {
        Apply(change, *member);
        TellChanged();
    }
}

void MainConsortia::OnChairmanChanged(const ConsortiaChairmanChange& change)
{
    if (change.Guild != Data.Id)
    {
        return;
    }
    for (auto& [role, member] : Members)
    {
        // The new chairman is tested first, so he keeps the duty even if Before names him as well.
        // Everybody else keeps his own.
        member.Duty = role == change.New      ? ConsortiaDuty::Chairman
                      : role == change.Before ? ConsortiaDuty::Member
                                              : member.Duty;
    }
    TellChanged();
    TellPlayer("COE_8", {{u"{%name}", change.Name}});
}

void MainConsortia::OnDutyChanged(const ConsortiaDutyChange& change)
{
    ConsortiaMember* member = change.Guild == Data.Id ? FindMapValue(Members, change.Role) : nullptr;
    if (member)
    {
        member->Duty = change.New;
        TellChanged();
        TellPlayer("COE_9", {{u"{%name}", member->Name},
                             {u"{%duty}", ConsortiaConfig::Instance().GetTexts().GetDuty(uint32_t(change.New))}});
    }
}

void MainConsortia::OnValues(const ConsortiaValues& values)
{
    if (values.Guild == Data.Id)
    {
        Data.Values = values.New;
        TellChanged();
    }
}

void MainConsortia::OnResources(const ConsortiaResources& resources)
{
    if (resources.Guild == Data.Id)
    {
        Data.Resources = resources.New;
        TellChanged();
    }
}
