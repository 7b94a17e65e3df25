#include "practice/server/social/Guilds.h"

#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/People.h"
#include "practice/server/RequestCheck.h"
#include "practice/server/Tables.h"

#include <algorithm>

using enum ConsortiaResult;
using Words = ConsortiaWords::Kind;

namespace
{
constexpr uint32_t Pause = 1000; // before somebody answers
constexpr uint32_t Mei = MeadowPeople::Mei + 600'000, Ines = 605'001;

void WriteName(PracticeRecord& record, size_t start, const std::u16string& name)
{
    record.At(start).WriteText16(name, Consortia::NameUnits);
}

uint32_t ReadRole(const NetMessage& request, size_t offset)
{
    return request.GetReader(offset).Read<uint32_t>();
}

std::u16string ReadName(const NetMessage& request, size_t offset)
{
    return request.GetReader(offset).ReadText16(Consortia::NameUnits);
}

// The request itself, with its result.
PracticeRecord MakeAnswer(const NetMessage& request, size_t place, ConsortiaResult result)
{
    PracticeRecord record(request.GetIdentifier());
    record.At(4).WriteBytes(request.GetData().subspan(4, place - 4));
    record.At(place).Write(result);
    return record;
}

// Whether it is founded, with the slot of what that takes.
PracticeRecord MakeFounded(const NetMessage& request, ConsortiaResult result)
{
    PracticeRecord record(request.GetIdentifier());
    record.At(4).Write(ReadRole(request, 4));
    record.At(12).Write(request.GetReader(12).Read<int16_t>());
    record.At(14).Write(result);
    WriteName(record, 16, ReadName(request, 16));
    return record;
}

}

PracticeGuilds::PracticeGuilds(PracticeField& field) : PracticeArea(field)
{
    On(24600, &PracticeGuilds::TellGuild);
    On(24602, &PracticeGuilds::OnUnionsWanted);
    On(24618, &PracticeGuilds::Found);
    On(24620, &PracticeGuilds::OnInvitationAnswered);
    On(24621, &PracticeGuilds::OnApplied);
    OnOwn(24605, &PracticeGuilds::SetWords);
    OnOwn(24612, &PracticeGuilds::LetGo);
    OnOwn(24613, &PracticeGuilds::LeaveUnion);
    OnOwn(24614, &PracticeGuilds::SetChairman);
    OnOwn(24615, &PracticeGuilds::SetDuty);
    OnOwn(24619, &PracticeGuilds::OnInvitation);
    OnOwn(24622, &PracticeGuilds::OnApplicationAnswered);
    OnOwn(24623, &PracticeGuilds::FoundUnion);
    OnOwn(24624, &PracticeGuilds::ApplyToUnion);
    OnOwn(24625, &PracticeGuilds::OnUnionApplicationAnswered);
    OnOwn(24626, &PracticeGuilds::InviteToUnion);
    OnOwn(24627, &PracticeGuilds::OnUnionInvitationAnswered);
    OnVillage(24616, &PracticeVillage::GiveShrine);
    OnVillage(24629, &PracticeVillage::Upgrade);
    OnVillage(24630, &PracticeVillage::Build);
    OnVillage(24631, &PracticeVillage::Hurry);
    OnVillage(24632, &PracticeVillage::Cancel);
    OnVillage(24633, &PracticeVillage::OpenSecondSite);
    OnVillage(24634, &PracticeVillage::StepDown);
    OnVillage(24635, &PracticeVillage::TellCandidates);
    OnVillage(24636, &PracticeVillage::TellKeeper);
    Rules.Read(ReadPracticeTable("Consortia.xml"));
    Guild& willows = Found(u"Willow Guard");
    willows.Chairman = u"Mei";
    willows.Notice = u"Tonight we sing at the gate. Bring lanterns and something to eat.";
    willows.Declaration = u"We sing, and nobody passes the gate who cannot.";
    willows.Members = {{Mei, ConsortiaDuty::Chairman}};
    Guild& gate = Found(u"Snow Gate 雪门");
    gate.Chairman = u"Ines";
    gate.Members = {{Ines, ConsortiaDuty::Chairman}};
    Away[Ines] = MakeRole(gate.Chairman, 42, {2, 4, 2, 2});
    gate.Declaration = u"Whoever likes snow is welcome.";
    gate.Union = ++LastUnion;
    Unions.push_back({gate.Union, gate.Id, u"Harbour", u"Whoever sees a strange sail lights the tower."});
}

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

PracticeGuilds::Guild* PracticeGuilds::FindGuildOf(uint32_t role)
{
    const auto found = std::ranges::find_if(Guilds, [=](const auto& guild) { return guild->Members.contains(role); });
    return found == Guilds.end() ? nullptr : found->get();
}

PracticeGuilds::Guild* PracticeGuilds::GetOwn()
{
    return FindGuildOf(Field.GetRole());
}

PracticeGuilds::Alliance* PracticeGuilds::FindUnion(uint32_t id)
{
    const auto found = std::ranges::find(Unions, id, &Alliance::Id);
    return found == Unions.end() ? nullptr : &*found;
}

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

std::optional<RoleRecord> PracticeGuilds::FindRole(uint32_t role)
{
    if (role == Field.GetRole())
    {
        const PracticeHero& player = Field.GetPlayer();
        return Away[role] = {Field.GetName(), player.Strength.Level, player.Look, player.Parts};
    }
    if (const PracticePerson* person = Field.Get<PracticeNeighbours>().FindRole(role))
    {
        return person->Role;
    }
    const auto known = Away.find(role);
    return known == Away.end() ? std::nullopt : std::optional(known->second);
}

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
    TellGuilds(all);
    TellUnions();
    TellOwn();
}

void PracticeGuilds::TellPlayer(uint32_t role)
{
    const Guild* guild = FindGuildOf(role);
    PracticeRecord record(PlayerConsortiaInfo::Identifier);
    record.At(4).Write(role);
    record.At(8).Write(guild ? guild->Id : 0);
    record.At(12).Write(guild ? guild->Members.at(role) : ConsortiaDuty::None);
    record.At(13).Write(uint8_t(1));
    Field.Tell(std::move(record));
}

void PracticeGuilds::TellGuilds(const std::vector<const Guild*>& guilds)
{
    constexpr size_t entrySize = 239;
    PracticeRecord record(ConsortiaList::Identifier);
    record.At(4).Write(uint32_t(guilds.size()));
    for (size_t start = 9; const Guild* guild : guilds)
    {
        const Alliance* alliance = FindUnion(guild->Union);
        record.At(start).Write(guild->Id);
        WriteName(record, start + 4, guild->Name);
        record.At(start + 68).Write(guild->Union);
        WriteName(record, start + 72, alliance ? alliance->Name : u"");
        WriteName(record, start + 136, guild->Chairman);
        record.At(start + 200).Write(guild->Village->GetLevel({BuildingKind::Hall}));
        record.At(start + 201).Write(uint8_t(std::max<size_t>(guild->Members.size(), 1)));
        record.At(start + 215).Write(guild->Id % 7 * 12);
        ByteWriter& resources = record.At(start + 223);
        for (const uint32_t amount : guild->Village->GetResources())
        {
            resources.Write(amount);
        }
        start += entrySize;
    }
    Field.Tell(std::move(record));
    for (const Guild* guild : guilds)
    {
        TellWords(guild->Id, Words::Declaration, guild->Declaration);
    }
}

void PracticeGuilds::TellUnions()
{
    constexpr size_t entrySize = 73;
    PracticeRecord record(UnionList::Identifier);
    record.At(4).Write(uint32_t(Unions.size()));
    for (size_t start = 9; const Alliance& alliance : Unions)
    {
        record.At(start).Write(alliance.Id);
        WriteName(record, start + 4, alliance.Name);
        record.At(start + 69).Write(alliance.Leader);
        start += entrySize;
    }
    Field.Tell(std::move(record));
    for (const Alliance& alliance : Unions)
    {
        TellWords(alliance.Id, Words::UnionNotice, alliance.Notice);
    }
}

void PracticeGuilds::TellMembers(const Guild& guild, const std::vector<uint32_t>& roles)
{
    constexpr size_t entrySize = 94;
    PracticeRecord record(ConsortiaMemberList::Identifier);
    record.At(4).Write(guild.Id);
    record.At(8).Write(uint32_t(roles.size()));
    for (size_t start = 13; const uint32_t role : roles)
    {
        const RoleRecord who = FindRole(role).value_or(RoleRecord());
        record.At(start).Write(role);
        WriteName(record, start + 4, who.Name);
        record.At(start + 68).Write(who.Level);
        record.At(start + 69).Write(who.Look.Job);
        record.At(start + 70).Write(who.Look.Race);
        record.At(start + 71).Write(guild.Members.at(role));
        record.At(start + 72).Write(uint8_t(guild.Members.at(role) == ConsortiaDuty::Chairman ? 12 : 1));
        record.At(start + 73).Write(role % 90);
        record.At(start + 77).Write(role % 700);
        record.At(start + 81).Write(uint32_t(1));
        record.At(start + 85).Write(uint32_t(5));
        record.At(start + 93).Write(uint8_t(role == Field.GetRole() || !Away.contains(role)));
        start += entrySize;
    }
    Field.Tell(std::move(record));
}

void PracticeGuilds::TellWords(uint32_t id, Words kind, const std::u16string& text)
{
    PracticeRecord record(ConsortiaWords::Identifier);
    record.At(4).Write(id);
    record.At(12).Write(kind);
    record.At(13).Write(uint16_t((text.size() + 1) * sizeof(char16_t)));
    record.At(15).WriteText16(text, text.size() + 1);
    Field.Tell(std::move(record));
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

void PracticeGuilds::Join(Guild& guild, uint32_t role, ConsortiaDuty duty)
{
    guild.Members[role] = duty;
    if (duty == ConsortiaDuty::Chairman)
    {
        guild.Chairman = FindRole(role)->Name;
    }
    TellPlayer(role);
    role == Field.GetRole() ? TellOwn() : TellMembers(guild, {role});
}

void PracticeGuilds::Leave(uint32_t role)
{
    Guild* own = GetOwn();
    if (!own || !own->Members.erase(role))
    {
        return;
    }
    PracticeRecord record(ConsortiaMemberLeft::Identifier);
    record.At(4).Write(own->Id);
    record.At(8).Write(Field.GetRole());
    record.At(12).Write(role);
    Field.Tell(std::move(record));
    if (own->Members.empty())
    {
        PracticeRecord end(ConsortiaEnded::Identifier);
        end.At(4).Write(own->Id);
        Field.Tell(std::move(end));
        Ruins.push_back(std::move(own->Village));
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
    PracticeRecord record(ConsortiaInvitation::Identifier);
    record.At(4).Write(FindRoleId(name));
    WriteName(record, 8, Field.GetName());
    record.At(72).Write(guild->Id);
    record.At(76).Write(Invited);
    Field.Tell(std::move(record));
    return true;
}

bool PracticeGuilds::Apply(const std::u16string& name)
{
    const Guild* own = GetOwn();
    const uint32_t role = FindRoleId(name);
    if (!own || role == 0 || FindGuildOf(role))
    {
        return own && OfferAlliance(*own);
    }
    PracticeRecord record(ConsortiaApplication::Identifier);
    record.At(4).Write(role);
    WriteName(record, 8, name);
    record.At(72).Write(own->Id);
    record.At(76).Write(Applied);
    Field.Tell(std::move(record));
    return true;
}

// A guild of its own is invited, and one that leads an alliance is asked for a place there.
bool PracticeGuilds::OfferAlliance(const Guild& own)
{
    const Alliance* alliance = FindUnion(own.Union);
    const auto applicant = std::ranges::find(Guilds, 0u, [](const auto& guild) { return guild->Union; });
    if (own.Members.at(Field.GetRole()) != ConsortiaDuty::Chairman)
    {
        return false;
    }
    if (!alliance && !Unions.empty())
    {
        PracticeRecord record(UnionInvitation::Identifier);
        record.At(4).Write(Mei);
        record.At(72).Write(own.Id);
        record.At(76).Write(Unions[0].Id);
        record.At(84).Write(GuildInvited);
        Field.Tell(std::move(record));
        return true;
    }
    if (!alliance || alliance->Leader != own.Id || applicant == Guilds.end())
    {
        return false;
    }
    PracticeRecord record(UnionApplication::Identifier);
    record.At(4).Write(Mei);
    record.At(8).Write((*applicant)->Id);
    record.At(12).Write(alliance->Id);
    record.At(20).Write(AppliedToUnion);
    Field.Tell(std::move(record));
    return true;
}

void PracticeGuilds::SetWords(const NetMessage& request, Guild&)
{
    ByteReader reader = request.GetReader(0);
    const ConsortiaWords words(reader);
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

void PracticeGuilds::SetChairman(const NetMessage& request, Guild& own)
{
    const uint32_t role = ReadRole(request, 12);
    if (!own.Members.contains(role))
    {
        return;
    }
    own.Members[Field.GetRole()] = ConsortiaDuty::Member;
    own.Members[role] = ConsortiaDuty::Chairman;
    own.Chairman = FindRole(role)->Name;
    PracticeRecord record(ConsortiaChairmanChange::Identifier);
    record.At(4).Write(own.Id);
    record.At(8).Write(Field.GetRole());
    record.At(12).Write(role);
    WriteName(record, 16, own.Chairman);
    Field.Tell(std::move(record));
}

void PracticeGuilds::SetDuty(const NetMessage& request, Guild& own)
{
    const uint32_t role = ReadRole(request, 12);
    const auto duty = request.GetReader(16).Read<ConsortiaDuty>();
    if (!own.Members.contains(role))
    {
        return;
    }
    own.Members[role] = duty;
    PracticeRecord record(ConsortiaDutyChange::Identifier);
    record.At(4).Write(own.Id);
    record.At(8).Write(Field.GetRole());
    record.At(12).Write(role);
    record.At(16).Write(duty);
    Field.Tell(std::move(record));
}

void PracticeGuilds::JoinUnion(Guild& guild, uint32_t alliance)
{
    guild.Union = alliance;
    TellUnions();
    TellGuilds({&guild});
}

// What only a member of a guild may do.
void PracticeGuilds::OnOwn(uint16_t identifier, void (PracticeGuilds::*answer)(const NetMessage&, Guild&))
{
    On(identifier,
       [this, answer](const NetMessage& request)
       {
           if (Guild* own = GetOwn())
           {
               (this->*answer)(request, *own);
           }
       });
}

void PracticeGuilds::OnVillage(uint16_t identifier, void (PracticeVillage::*answer)(const NetMessage&))
{
    On(identifier,
       [this, answer](const NetMessage& request)
       {
           if (const Guild* own = GetOwn())
           {
               ((*own->Village).*answer)(request);
           }
       });
}

void PracticeGuilds::TellGuild(const NetMessage& request)
{
    if (const Guild* guild = Find(ReadRole(request, 4)))
    {
        TellGuilds({guild});
    }
}

void PracticeGuilds::OnUnionsWanted(const NetMessage&)
{
    TellUnions();
}

void PracticeGuilds::Found(const NetMessage& request)
{
    const bool hasGuild = GetOwn() != nullptr;
    Field.Tell(MakeFounded(request, hasGuild ? FounderHasGuild : Founded));
    if (!hasGuild)
    {
        Join(Found(ReadName(request, 16)), Field.GetRole(), ConsortiaDuty::Chairman);
    }
}

void PracticeGuilds::OnInvitationAnswered(const NetMessage& request)
{
    Guild* guild = Find(ReadRole(request, 76));
    if (guild && !GetOwn() && request.GetReader(80).Read<ConsortiaResult>() == Invited)
    {
        Join(*guild, Field.GetRole(), ConsortiaDuty::ViceChairman);
    }
}

void PracticeGuilds::OnApplied(const NetMessage& request)
{
    Field.Tell(MakeAnswer(request, 76, Applied));
    Field.Later(Pause,
                [this, id = ReadRole(request, 72)]
                {
                    if (Guild* guild = Find(id); guild && !GetOwn())
                    {
                        const auto chairman = std::ranges::find(guild->Members, ConsortiaDuty::Chairman,
                                                                [](const auto& each) { return each.second; });
                        PracticeRecord record(ConsortiaApplicationAnswer::Identifier);
                        record.At(4).Write(chairman->first);
                        WriteName(record, 8, guild->Chairman);
                        record.At(72).Write(Field.GetRole());
                        record.At(76).Write(id);
                        record.At(80).Write(Applied);
                        Field.Tell(std::move(record));
                        Join(*guild, Field.GetRole(), ConsortiaDuty::ViceChairman);
                    }
                });
}

// The player himself, or somebody whom he sends away.
void PracticeGuilds::LetGo(const NetMessage& request, Guild&)
{
    Leave(ReadRole(request, 12));
}

void PracticeGuilds::OnInvitation(const NetMessage& request, Guild&)
{
    const std::u16string name = ReadName(request, 8);
    const uint32_t role = FindRoleId(name);
    Field.Tell(MakeAnswer(request, 76, role ? Invited : NobodyThere));
    if (role)
    {
        Field.Later(Pause, [this, name, role] { AnswerInvitation(name, role); });
    }
}

// Who belongs to another guild stays there.
void PracticeGuilds::AnswerInvitation(const std::u16string& name, uint32_t role)
{
    const bool isFree = !FindGuildOf(role);
    PracticeRecord record(ConsortiaInvitationAnswer::Identifier);
    record.At(4).Write(Field.GetRole());
    record.At(8).Write(role);
    WriteName(record, 12, name);
    Guild* guild = GetOwn();
    record.At(76).Write(guild ? guild->Id : 0);
    record.At(80).Write(isFree ? Invited : InvitationRefused);
    Field.Tell(std::move(record));
    if (guild && isFree)
    {
        Join(*guild, role, ConsortiaDuty::Member);
    }
}

void PracticeGuilds::OnApplicationAnswered(const NetMessage& request, Guild& own)
{
    const uint32_t role = ReadRole(request, 72);
    if (request.GetReader(80).Read<ConsortiaResult>() == Applied && FindRole(role) && !FindGuildOf(role))
    {
        Join(own, role, ConsortiaDuty::Member);
    }
}

void PracticeGuilds::LeaveUnion(const NetMessage& request, Guild&)
{
    const uint32_t id = ReadRole(request, 4), left = ReadRole(request, 8);
    if (Guild* guild = Find(left); guild && guild->Union == id)
    {
        guild->Union = 0;
        PracticeRecord record(UnionGuildLeft::Identifier);
        record.At(4).Write(id);
        record.At(8).Write(left);
        record.At(12).Write(Field.GetRole());
        Field.Tell(std::move(record));
        std::erase_if(Unions, [=](const Alliance& alliance) { return alliance.Leader == left; });
    }
}

void PracticeGuilds::FoundUnion(const NetMessage& request, Guild& own)
{
    Field.Tell(MakeFounded(request, own.Union == 0 ? UnionFounded : FounderHasUnion));
    if (own.Union == 0)
    {
        Unions.push_back({++LastUnion, own.Id, ReadName(request, 16), u""});
        JoinUnion(own, LastUnion);
    }
}

void PracticeGuilds::ApplyToUnion(const NetMessage& request, Guild&)
{
    Field.Tell(MakeAnswer(request, 20, AppliedToUnion));
    Field.Later(Pause,
                [this, id = ReadRole(request, 12)]
                {
                    if (Guild* guild = GetOwn(); guild && guild->Union == 0 && FindUnion(id))
                    {
                        PracticeRecord record(UnionApplicationAnswer::Identifier);
                        record.At(8).Write(Field.GetRole());
                        record.At(12).Write(guild->Id);
                        record.At(16).Write(id);
                        record.At(20).Write(AppliedToUnion);
                        Field.Tell(std::move(record));
                        JoinUnion(*guild, id);
                    }
                });
}

void PracticeGuilds::OnUnionApplicationAnswered(const NetMessage& request, Guild& own)
{
    Guild* guild = Find(ReadRole(request, 12));
    if (guild && guild->Union == 0 && request.GetReader(20).Read<ConsortiaResult>() == AppliedToUnion)
    {
        JoinUnion(*guild, own.Union);
    }
}

void PracticeGuilds::InviteToUnion(const NetMessage& request, Guild&)
{
    Field.Tell(MakeAnswer(request, 84, GuildInvited));
    Field.Later(Pause,
                [this, guild = ReadRole(request, 72), id = ReadRole(request, 76)]
                {
                    if (Guild* invited = Find(guild); invited && invited->Union == 0 && FindUnion(id))
                    {
                        PracticeRecord record(UnionInvitationAnswer::Identifier);
                        record.At(4).Write(Field.GetRole());
                        record.At(12).Write(guild);
                        record.At(16).Write(id);
                        record.At(20).Write(GuildInvited);
                        Field.Tell(std::move(record));
                        JoinUnion(*invited, id);
                    }
                });
}

void PracticeGuilds::OnUnionInvitationAnswered(const NetMessage& request, Guild& own)
{
    if (own.Union == 0 && request.GetReader(20).Read<ConsortiaResult>() == GuildInvited)
    {
        JoinUnion(own, ReadRole(request, 16));
    }
}
