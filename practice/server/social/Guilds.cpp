/*
 * Runs the guilds of the practice world and their alliances, and plays the part of the people who
 * invite, apply and answer. Requests come in by three ways: On takes them from anybody, OnOwn only
 * while the player has a guild, which it passes along, and OnVillage hands them to that guild's
 * village. Changes of membership go through Join and Leave, and a guild enters an alliance through
 * JoinUnion; these also tell the game. Answers of other people come after a pause, and by then the
 * state may have changed, so the delayed steps look everything up again by number.
 */
#include "practice/server/social/Guilds.h"

#include "practice/server/Field.h"
#include "practice/server/Memory.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/Tables.h"

#include <algorithm>

using enum ConsortiaResult;
using Words = ConsortiaWords::Kind;

namespace
{
constexpr uint32_t Pause = 1000; // before somebody answers
// These are numbers of roles, as the guilds use them. Mei's is her number among the people with
// 600,000 added.
constexpr uint32_t Mei = MeadowPeople::Mei + 600'000, Ines = 605'001;
}

PracticeGuilds::PracticeGuilds(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeGuilds::TellGuild);
    On(&PracticeGuilds::OnUnionsWanted);
    On(&PracticeGuilds::OnFounded);
    On(&PracticeGuilds::OnInvitationAnswered);
    On(&PracticeGuilds::OnApplied);
    OnOwn(&PracticeGuilds::SetWords);
    OnOwn(&PracticeGuilds::LetGo);
    OnOwn(&PracticeGuilds::LeaveUnion);
    OnOwn(&PracticeGuilds::SetChairman);
    OnOwn(&PracticeGuilds::SetDuty);
    OnOwn(&PracticeGuilds::OnInvitation);
    OnOwn(&PracticeGuilds::OnApplicationAnswered);
    OnOwn(&PracticeGuilds::FoundUnion);
    OnOwn(&PracticeGuilds::ApplyToUnion);
    OnOwn(&PracticeGuilds::OnUnionApplicationAnswered);
    OnOwn(&PracticeGuilds::InviteToUnion);
    OnOwn(&PracticeGuilds::OnUnionInvitationAnswered);
    OnVillage(&PracticeVillage::GiveShrine);
    OnVillage(&PracticeVillage::Upgrade);
    OnVillage(&PracticeVillage::Build);
    OnVillage(&PracticeVillage::Hurry);
    OnVillage(&PracticeVillage::Cancel);
    OnVillage(&PracticeVillage::OpenSecondSite);
    OnVillage(&PracticeVillage::StepDown);
    OnVillage(&PracticeVillage::TellCandidates);
    OnVillage(&PracticeVillage::TellKeeper);
    field.GetMemory().Keep("guilds", *this);
    // Read before the first guild is founded, because Found hands the rules to each new village.
    Rules.Read(ReadPracticeTable("Consortia.xml"));
    // The reference outlives the founding of the next guild: the list holds pointers, so its
    // growth moves those and not the guilds.
    Guild& willows = Found(u"Willow Guard");
    willows.Chairman = u"Mei";
    willows.Notice = u"Tonight we sing at the gate. Bring lanterns and something to eat.";
    willows.Declaration = u"We sing, and nobody passes the gate who cannot.";
    willows.Members = {{Mei, ConsortiaDuty::Chairman}};
    Guild& gate = Found(u"Snow Gate 雪门");
    gate.Chairman = u"Ines";
    gate.Members = {{Ines, ConsortiaDuty::Chairman}};
    // Ines is kept among the absent, so that FindRole has a name and looks for her when the
    // members are listed.
    Away[Ines] = MakeRole(gate.Chairman, 42, {2, 4, 2, 2});
    gate.Declaration = u"Whoever likes snow is welcome.";
    gate.Union = ++LastUnion;
    Unions.push_back({gate.Union, gate.Id, u"Harbour", u"Whoever sees a strange sail lights the tower."});
}

// The same steps write and read. When writing, the count is the current one; when reading, it is
// the remembered one, and the list is first brought to that length. The constructor has already
// made two guilds: a count of 3 adds one, and a count of 1 drops the second.
void PracticeGuilds::Pass(auto& fields)
{
    constexpr uint32_t most = 1000;
    auto count = uint32_t(Guilds.size());
    fields(count);
    while (Guilds.size() < std::min(count, most))
    {
        // Each guild needs its object and village before its fields can be read into it. The empty
        // name is only a filler.
        Found({});
    }
    Guilds.resize(std::min(count, most));
    for (const auto& guild : Guilds)
    {
        fields(*guild);
    }
    // The last numbers come at the end, so that reading replaces what Found has counted up above.
    fields(Unions, Away, LastGuild, LastUnion);
}

void PracticeGuilds::OnRemembered(uint64_t)
{
    for (const auto& guild : Guilds)
    {
        guild->Village->GoOnBuilding();
    }
}

// The new guild has no members, chairman or alliance yet; the caller sees to that. The reference
// stays good until the guild is erased.
PracticeGuilds::Guild& PracticeGuilds::Found(const std::u16string& name)
{
    Guilds.push_back(std::make_unique<Guild>());
    Guilds.back()->Id = ++LastGuild;
    Guilds.back()->Name = name;
    Guilds.back()->Village = std::make_unique<PracticeVillage>(Field, Rules, LastGuild);
    return *Guilds.back();
}

PracticeGuilds::Guild* PracticeGuilds::Find(uint32_t id)
{
    const auto found = std::ranges::find(Guilds, id, [](const auto& guild) { return guild->Id; });
    return found == Guilds.end() ? nullptr : found->get();
}

// Takes the first guild that has the role, so a role must be in one at most. The callers of Join
// check this before they let anybody in.
PracticeGuilds::Guild* PracticeGuilds::FindGuildOf(uint32_t role)
{
    const auto found = std::ranges::find_if(Guilds, [=](const auto& guild) { return guild->Members.contains(role); });
    return found == Guilds.end() ? nullptr : found->get();
}

PracticeGuilds::Guild* PracticeGuilds::GetOwn()
{
    return FindGuildOf(Field.GetRole());
}

// The pointer leads into the list itself, so it must not be kept while alliances are added or
// erased.
PracticeGuilds::Alliance* PracticeGuilds::FindUnion(uint32_t id)
{
    const auto found = std::ranges::find(Unions, id, &Alliance::Id);
    return found == Unions.end() ? nullptr : &*found;
}

// Only for a guild that exists, as the result of Find is used at once.
std::vector<uint32_t> PracticeGuilds::ListMembers(uint32_t guild)
{
    std::vector<uint32_t> roles;
    std::ranges::transform(Find(guild)->Members, std::back_inserter(roles),
                           [](const auto& each) { return each.first; });
    return roles;
}

bool PracticeGuilds::IsKnown(const RequestId& id)
{
    using Kind = IdKind;
    return (id.What == Kind::OtherRole && FindRole(id.Id)) || (id.What == Kind::Guild && Find(id.Id)) ||
           (id.What == Kind::Union && FindUnion(id.Id));
}

bool PracticeGuilds::HasPlayer(uint32_t guild) const
{
    return std::ranges::any_of(Guilds, [=, this](const auto& each)
                               { return each->Id == guild && each->Members.contains(Field.GetRole()); });
}

// Looks at the player first, then at the people around, then at those who are away. Empty for a
// role that none of them knows.
std::optional<RoleRecord> PracticeGuilds::FindRole(uint32_t role)
{
    if (role == Field.GetRole())
    {
        const PracticeHero& player = Field.GetPlayer();
        // Each question about the player renews his entry among the absent. So his guild can still
        // show him with his last level and looks when another role is played.
        return Away[role] = {Field.GetName(), player.Strength.Level, player.Look, player.Parts};
    }
    if (const PracticePerson* person = Field.Get<PracticeNeighbours>().FindRole(role))
    {
        return person->Role;
    }
    const auto known = Away.find(role);
    return known == Away.end() ? std::nullopt : std::optional(known->second);
}

// Knows only people who are present; 0 means that there is nobody of that name.
uint32_t PracticeGuilds::FindRoleId(const std::u16string& name)
{
    const PracticePerson* person = Field.Get<PracticeNeighbours>().FindPresent(name);
    return person ? person->RoleId : 0;
}

void PracticeGuilds::OnPlayerCame()
{
    if (!GetOwn())
    {
        TellPlayer(Field.GetRole()); // he may have left it while he was on the way
    }
    std::vector<const Guild*> all;
    for (const auto& guild : Guilds)
    {
        all.push_back(guild.get());
        for (const auto& [role, duty] : guild->Members)
        {
            TellPlayer(role);
        }
    }
    // The lists of all guilds and alliances go out before TellOwn, which adds what only members
    // get: the member list, the notice and the village.
    TellGuilds(all);
    TellUnions();
    TellOwn();
}

// A role without a guild is told as well, with guild 0 and no duty. This is how the game learns
// that somebody belongs nowhere.
void PracticeGuilds::TellPlayer(uint32_t role)
{
    const Guild* guild = FindGuildOf(role);
    Field.Tell(PlayerConsortiaInfo{
        .Role = role, .Guild = guild ? guild->Id : 0, .Duty = guild ? guild->Members.at(role) : ConsortiaDuty::None});
}

void PracticeGuilds::TellGuilds(const std::vector<const Guild*>& guilds)
{
    ConsortiaList list;
    for (const Guild* guild : guilds)
    {
        // Null for a guild without an alliance, whose entry then gets an empty name for it.
        const Alliance* alliance = FindUnion(guild->Union);
        list.Entries.push_back({.Id = guild->Id,
                                .Name = guild->Name,
                                .ChairmanName = guild->Chairman,
                                .Union = guild->Union,
                                .UnionName = alliance ? alliance->Name : u"",
                                .Level = guild->Village->GetLevel({BuildingKind::Hall}),
                                .MemberCount = std::max(uint32_t(guild->Members.size()), 1u),
                                .Values = {0, 0, 0, guild->Id % 7 * 12},
                                .Resources = guild->Village->GetResources()});
    }
    Field.Tell(std::move(list));
    for (const Guild* guild : guilds)
    {
        TellWords(guild->Id, Words::Declaration, guild->Declaration);
    }
}

void PracticeGuilds::TellUnions()
{
    UnionList list;
    for (const Alliance& alliance : Unions)
    {
        list.Entries.push_back({alliance.Id, alliance.Name, alliance.Leader});
    }
    Field.Tell(std::move(list));
    for (const Alliance& alliance : Unions)
    {
        TellWords(alliance.Id, Words::UnionNotice, alliance.Notice);
    }
}

// Every role given must be a member, as its duty is read with at, which throws for others. A
// single role may be given to renew just one entry.
void PracticeGuilds::TellMembers(const Guild& guild, const std::vector<uint32_t>& roles)
{
    ConsortiaMemberList list{.Guild = guild.Id};
    for (const uint32_t role : roles)
    {
        ConsortiaMember& member = list.Entries.emplace_back();
        // Sets only the part that a member shares with a role; the other fields follow. Somebody
        // unknown gets an empty record but keeps his number and duty.
        static_cast<RoleRecord&>(member) = FindRole(role).value_or(RoleRecord());
        member.Role = role;
        member.Duty = guild.Members.at(role);
        member.Title = member.Duty == ConsortiaDuty::Chairman ? 12 : 1;
        // Made up from the role's number, so that they differ between members but not between
        // calls. Ines, 605001, has 21 gifts and a merit of 201.
        member.Gifts = role % 90;
        member.Merit = role % 700;
        member.Tasks = 1;
        member.MostTasks = 5;
        // The player has to be asked for by himself: FindRole above has just put him among the
        // absent.
        member.IsPresent = role == Field.GetRole() || !Away.contains(role);
    }
    Field.Tell(std::move(list));
}

void PracticeGuilds::TellWords(uint32_t id, Words kind, const std::u16string& text)
{
    Field.Tell(ConsortiaWords{.Id = id, .What = kind, .Text = text});
}

void PracticeGuilds::TellOwn()
{
    Guild* own = GetOwn();
    if (!own)
    {
        return;
    }
    TellGuilds({own});
    TellMembers(*own, ListMembers(own->Id));
    TellWords(own->Id, Words::Notice, own->Notice);
    own->Village->TellAll();
}

// The role must be free, and for a chairman FindRole must know it, since the name is taken from
// there.
void PracticeGuilds::Join(Guild& guild, uint32_t role, ConsortiaDuty duty)
{
    // Has to come first, because TellPlayer and TellOwn find the guild through its members.
    guild.Members[role] = duty;
    if (duty == ConsortiaDuty::Chairman)
    {
        guild.Chairman = FindRole(role)->Name;
    }
    TellPlayer(role);
    // The player needs everything about his new guild; for another person, one new entry in the
    // list is enough.
    role == Field.GetRole() ? TellOwn() : TellMembers(guild, {role});
}

// Works on the player's own guild only: a role that is not in it changes nothing and is not told.
// The last one to go ends the guild.
void PracticeGuilds::Leave(uint32_t role)
{
    Guild* own = GetOwn();
    if (!own || !own->Members.erase(role))
    {
        return;
    }
    Field.Tell(ConsortiaMemberLeft{own->Id, Field.GetRole(), role});
    if (own->Members.empty())
    {
        Field.Tell(ConsortiaEnded{own->Id});
        // The village is kept when its guild ends. Only the pointer moves, so the village stays
        // where it was in memory for whoever still refers to it.
        Ruins.push_back(std::move(own->Village));
        // From here on, own leads nowhere. What needs the guild must stand above.
        std::erase_if(Guilds, [own](const auto& guild) { return guild.get() == own; });
    }
}

// Into that of Mei.
bool PracticeGuilds::Invite(const std::u16string& name)
{
    const Guild* guild = FindGuildOf(Mei);
    if (GetOwn() || !guild)
    {
        return false;
    }
    Field.Tell(ConsortiaInvitation{FindRoleId(name), Field.GetName(), guild->Id, Invited});
    return true;
}

// A person without a guild asks to enter the player's. For one who is not present or belongs to a
// guild already, an alliance is offered instead. False if the player has no guild himself.
bool PracticeGuilds::Apply(const std::u16string& name)
{
    const Guild* own = GetOwn();
    const uint32_t role = FindRoleId(name);
    if (!own || role == 0 || FindGuildOf(role))
    {
        return own && OfferAlliance(*own);
    }
    Field.Tell(ConsortiaApplication{role, name, own->Id, Applied});
    return true;
}

// A guild of its own is invited, and one that leads an alliance is asked for a place there.
bool PracticeGuilds::OfferAlliance(const Guild& own)
{
    const Alliance* alliance = FindUnion(own.Union);
    // The first guild without an alliance. It cannot be the player's own where it is used, as that
    // one leads an alliance there.
    const auto applicant = std::ranges::find(Guilds, 0u, [](const auto& guild) { return guild->Union; });
    // Only the chairman is asked, and the player must be a member of this guild.
    if (own.Members.at(Field.GetRole()) != ConsortiaDuty::Chairman)
    {
        return false;
    }
    if (!alliance && !Unions.empty())
    {
        Field.Tell(UnionInvitation{Mei, own.Id, Unions[0].Id, GuildInvited});
        return true;
    }
    if (!alliance || alliance->Leader != own.Id || applicant == Guilds.end())
    {
        return false;
    }
    Field.Tell(UnionApplication{Mei, (*applicant)->Id, alliance->Id, AppliedToUnion});
    return true;
}

// Guilds and alliances are counted separately, so one number can mean one of each. The kind of
// words therefore decides, not the number alone: a union's notice goes to the alliance, other
// words to the guild.
void PracticeGuilds::SetWords(const WriteWordsRequest& words, Guild&)
{
    Guild* guild = Find(words.Id);
    if (Alliance* alliance = FindUnion(words.Id); alliance && words.What == Words::UnionNotice)
    {
        alliance->Notice = words.Text;
    }
    else if (guild)
    {
        (words.What == Words::Notice ? guild->Notice : guild->Declaration) = words.Text;
    }
    TellWords(words.Id, words.What, words.Text);
}

void PracticeGuilds::SetChairman(const ConsortiaChairmanChange& change, Guild& own)
{
    if (own.Members.contains(change.New))
    {
        // The old chairman steps down before the new one is set. If he names himself, the second
        // line makes him chairman again; the other way round, the guild would have none.
        own.Members[Field.GetRole()] = ConsortiaDuty::Member;
        own.Members[change.New] = ConsortiaDuty::Chairman;
        own.Chairman = FindRole(change.New)->Name;
        Field.Tell(ConsortiaChairmanChange{own.Id, Field.GetRole(), change.New, own.Chairman});
    }
}

void PracticeGuilds::SetDuty(const ConsortiaDutyChange& change, Guild& own)
{
    if (own.Members.contains(change.Role))
    {
        own.Members[change.Role] = change.New;
        Field.Tell(change);
    }
}

// The alliance must be in the list already. It is told before the guild, whose entry refers to it
// by number and name.
void PracticeGuilds::JoinUnion(Guild& guild, uint32_t alliance)
{
    guild.Union = alliance;
    TellUnions();
    TellGuilds({&guild});
}

// The kind of request follows from the method's parameter. The guild is looked up for each
// request, not at registration, because the player may found, join or leave one at any time.
// Without a guild, the request is dropped with no answer.
template <typename Kind>
void PracticeGuilds::OnOwn(void (PracticeGuilds::*answer)(const Kind&, Guild&))
{
    On<Kind>(
        [this, answer](const Kind& request)
        {
            if (Guild* own = GetOwn())
            {
                (this->*answer)(request, *own);
            }
        });
}

// Like OnOwn, but the village answers, so its methods need not ask whose they are.
template <typename Kind>
void PracticeGuilds::OnVillage(void (PracticeVillage::*answer)(const Kind&))
{
    On<Kind>(
        [this, answer](const Kind& request)
        {
            if (const Guild* own = GetOwn())
            {
                ((*own->Village).*answer)(request);
            }
        });
}

// The wish itself, with its result.
void PracticeGuilds::Answer(auto wish, ConsortiaResult given)
{
    wish.Given = given;
    Field.Tell(std::move(wish));
}

void PracticeGuilds::TellGuild(const ConsortiaRequest& request)
{
    if (const Guild* guild = Find(request.Guild))
    {
        TellGuilds({guild});
    }
}

void PracticeGuilds::OnFounded(const ConsortiaFounding& founding)
{
    // Asked once and kept, because the answer goes out before Join, and both must rest on the same
    // state.
    const bool hasGuild = GetOwn() != nullptr;
    Answer(founding, hasGuild ? FounderHasGuild : Founded);
    if (!hasGuild)
    {
        Join(Found(founding.Name), Field.GetRole(), ConsortiaDuty::Chairman);
    }
}

void PracticeGuilds::OnInvitationAnswered(const ConsortiaInvitationAnswer& answer)
{
    Guild* guild = Find(answer.Guild);
    // Invited in an answer means yes. The guild may have ended and the player may have joined
    // another since he was invited, so both are checked again.
    if (guild && !GetOwn() && answer.Given == Invited)
    {
        Join(*guild, Field.GetRole(), ConsortiaDuty::ViceChairman);
    }
}

void PracticeGuilds::OnApplied(const ConsortiaApplication& application)
{
    Answer(application, Applied);
    // The application is confirmed at once, and the decision comes after the pause. Only the
    // guild's number is kept until then, since a pointer would lead nowhere if the guild had
    // ended.
    Field.Later(
        Pause,
        [this, id = application.Guild]
        {
            if (Guild* guild = Find(id); guild && !GetOwn())
            {
                const auto chairman = std::ranges::find(guild->Members, ConsortiaDuty::Chairman,
                                                        [](const auto& each) { return each.second; });
                Field.Tell(ConsortiaApplicationAnswer{chairman->first, guild->Chairman, Field.GetRole(), id, Applied});
                Join(*guild, Field.GetRole(), ConsortiaDuty::ViceChairman);
            }
        });
}

// Somebody who is not present is answered with NobodyThere, and nothing follows. Otherwise the
// person decides after the pause.
void PracticeGuilds::OnInvitation(const ConsortiaInvitation& invitation, Guild&)
{
    const uint32_t role = FindRoleId(invitation.Name);
    Answer(invitation, role ? Invited : NobodyThere);
    if (role)
    {
        Field.Later(Pause, [this, name = invitation.Name, role] { AnswerInvitation(name, role); });
    }
}

// A person who belongs to another guild stays there.
void PracticeGuilds::AnswerInvitation(const std::u16string& name, uint32_t role)
{
    // Looked at now and not when the invitation was sent, so somebody who joined a guild during
    // the pause refuses.
    const bool isFree = !FindGuildOf(role);
    Guild* guild = GetOwn();
    // Told even if the player has left his guild meanwhile; the number is then 0, and nobody
    // joins.
    Field.Tell(ConsortiaInvitationAnswer{Field.GetRole(), role, name, guild ? guild->Id : 0,
                                         isFree ? Invited : InvitationRefused});
    if (guild && isFree)
    {
        Join(*guild, role, ConsortiaDuty::Member);
    }
}

void PracticeGuilds::OnApplicationAnswered(const ConsortiaApplicationAnswer& answer, Guild& own)
{
    // Applied in an answer means that the applicant is accepted. He must be known to FindRole and
    // still be without a guild.
    if (answer.Given == Applied && FindRole(answer.Applicant) && !FindGuildOf(answer.Applicant))
    {
        Join(own, answer.Applicant, ConsortiaDuty::Member);
    }
}

void PracticeGuilds::LeaveUnion(const UnionGuildLeft& left, Guild&)
{
    // The guild and its alliance must match, so a late request cannot take the guild out of
    // another alliance that it has joined since.
    if (Guild* guild = Find(left.Guild); guild && guild->Union == left.Union)
    {
        guild->Union = 0;
        Field.Tell(left);
        // An alliance ends when the guild that leads it goes.
        std::erase_if(Unions, [&](const Alliance& alliance) { return alliance.Leader == left.Guild; });
    }
}

void PracticeGuilds::FoundUnion(const UnionFounding& founding, Guild& own)
{
    // The result is chosen before JoinUnion gives the guild its alliance; afterwards it would
    // always be FounderHasUnion.
    Answer(founding, own.Union == 0 ? UnionFounded : FounderHasUnion);
    if (own.Union == 0)
    {
        // Added before JoinUnion, which sends the list of alliances and should have the new one in
        // it.
        Unions.push_back({++LastUnion, own.Id, founding.Name, u""});
        JoinUnion(own, LastUnion);
    }
}

void PracticeGuilds::ApplyToUnion(const UnionApplication& application, Guild&)
{
    Answer(application, AppliedToUnion);
    Field.Later(Pause,
                [this, id = application.Union]
                {
                    // The player's guild is looked up anew after the pause: he may have changed
                    // it, it may have found another alliance, or the one applied to may have
                    // ended. In each of these cases except a change to a free guild, nothing is
                    // sent.
                    if (Guild* guild = GetOwn(); guild && guild->Union == 0 && FindUnion(id))
                    {
                        Field.Tell(UnionApplicationAnswer{
                            .Applicant = Field.GetRole(), .Guild = guild->Id, .Union = id, .Given = AppliedToUnion});
                        JoinUnion(*guild, id);
                    }
                });
}

void PracticeGuilds::OnUnionApplicationAnswered(const UnionApplicationAnswer& answer, Guild& own)
{
    Guild* guild = Find(answer.Guild);
    // The applicant must still be free. It enters the alliance of the player's guild, not the one
    // that the answer names.
    if (guild && guild->Union == 0 && answer.Given == AppliedToUnion)
    {
        JoinUnion(*guild, own.Union);
    }
}

void PracticeGuilds::InviteToUnion(const UnionInvitation& invitation, Guild&)
{
    Answer(invitation, GuildInvited);
    Field.Later(Pause,
                [this, guild = invitation.Guild, id = invitation.Union]
                {
                    // The invited guild always accepts, unless it has ended or found an alliance
                    // during the pause, or the inviting alliance is gone.
                    if (Guild* invited = Find(guild); invited && invited->Union == 0 && FindUnion(id))
                    {
                        Field.Tell(UnionInvitationAnswer{Field.GetRole(), guild, id, GuildInvited});
                        JoinUnion(*invited, id);
                    }
                });
}

void PracticeGuilds::OnUnionInvitationAnswered(const UnionInvitationAnswer& answer, Guild& own)
{
    // An answer other than GuildInvited is a refusal and changes nothing, and a guild that has an
    // alliance stays there.
    if (own.Union == 0 && answer.Given == GuildInvited)
    {
        JoinUnion(own, answer.Union);
    }
}
