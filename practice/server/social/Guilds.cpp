#include "practice/server/social/Guilds.h"

#include "practice/server/Field.h"
#include "practice/server/People.h"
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

std::vector<uint32_t> ListRoles(const std::map<uint32_t, ConsortiaDuty>& members)
{
    std::vector<uint32_t> roles;
    for (const auto& [role, duty] : members)
    {
        roles.push_back(role);
    }
    return roles;
}
}

PracticeGuilds::PracticeGuilds(PracticeField& field) : Field(field)
{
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
    return FindGuildOf(Field.Role);
}

PracticeGuilds::Alliance* PracticeGuilds::FindUnion(uint32_t id)
{
    const auto found = std::ranges::find(Unions, id, &Alliance::Id);
    return found == Unions.end() ? nullptr : &*found;
}

bool PracticeGuilds::HasPlayer(uint32_t guild) const
{
    return std::ranges::any_of(Guilds, [=, this](const auto& each)
                               { return each->Id == guild && each->Members.contains(Field.Role); });
}

std::optional<RoleRecord> PracticeGuilds::FindRole(uint32_t role)
{
    if (role == Field.Role)
    {
        const PracticeHero& player = Field.GetPlayer();
        return Away[role] = {Field.Name, player.Strength.Level, player.Look, player.Parts};
    }
    if (const PracticePerson* person = Field.FindRole(role))
    {
        return person->Role;
    }
    const auto known = Away.find(role);
    return known == Away.end() ? std::nullopt : std::optional(known->second);
}

uint32_t PracticeGuilds::FindRoleId(const std::u16string& name)
{
    const PracticePerson* person = Field.FindPresent(name);
    return person ? person->RoleId : 0;
}

void PracticeGuilds::OnPlayerCame()
{
    if (!GetOwn())
    {
        TellPlayer(Field.Role); // he may have left it while he was on the way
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
        record.At(start + 93).Write(uint8_t(role == Field.Role || !Away.contains(role)));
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
    TellMembers(*own, ListRoles(own->Members));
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
    role == Field.Role ? TellOwn() : TellMembers(guild, {role});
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
    record.At(8).Write(Field.Role);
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
    WriteName(record, 8, Field.Name);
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
    if (own.Members.at(Field.Role) != ConsortiaDuty::Chairman)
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

void PracticeGuilds::SetWords(const NetMessage& request)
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

void PracticeGuilds::SetChairman(uint32_t role)
{
    Guild& own = *GetOwn();
    own.Members[Field.Role] = ConsortiaDuty::Member;
    own.Members[role] = ConsortiaDuty::Chairman;
    own.Chairman = FindRole(role)->Name;
    PracticeRecord record(ConsortiaChairmanChange::Identifier);
    record.At(4).Write(own.Id);
    record.At(8).Write(Field.Role);
    record.At(12).Write(role);
    WriteName(record, 16, own.Chairman);
    Field.Tell(std::move(record));
}

void PracticeGuilds::SetDuty(uint32_t role, ConsortiaDuty duty)
{
    Guild& own = *GetOwn();
    own.Members[role] = duty;
    PracticeRecord record(ConsortiaDutyChange::Identifier);
    record.At(4).Write(own.Id);
    record.At(8).Write(Field.Role);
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

void PracticeGuilds::OnRequest(const NetMessage& request)
{
    Guild* own = GetOwn();
    switch (request.GetIdentifier())
    {
    case 24600:
        if (const Guild* guild = Find(ReadRole(request, 4)))
        {
            TellGuilds({guild});
        }
        return;
    case 24602: return TellUnions();
    case 24618:
        Field.Tell(MakeFounded(request, own ? FounderHasGuild : Founded));
        return own ? void() : Join(Found(ReadName(request, 16)), Field.Role, ConsortiaDuty::Chairman);
    case 24620:
        if (Guild* guild = Find(ReadRole(request, 76));
            guild && !own && request.GetReader(80).Read<ConsortiaResult>() == Invited)
        {
            Join(*guild, Field.Role, ConsortiaDuty::ViceChairman);
        }
        return;
    case 24621:
        Field.Tell(MakeAnswer(request, 76, Applied));
        return Field.Later(Pause,
                           [this, id = ReadRole(request, 72)]
                           {
                               if (Guild* guild = Find(id); guild && !GetOwn())
                               {
                                   const auto chairman =
                                       std::ranges::find(guild->Members, ConsortiaDuty::Chairman,
                                                         [](const auto& each) { return each.second; });
                                   PracticeRecord record(ConsortiaApplicationAnswer::Identifier);
                                   record.At(4).Write(chairman->first);
                                   WriteName(record, 8, guild->Chairman);
                                   record.At(72).Write(Field.Role);
                                   record.At(76).Write(id);
                                   record.At(80).Write(Applied);
                                   Field.Tell(std::move(record));
                                   Join(*guild, Field.Role, ConsortiaDuty::ViceChairman);
                               }
                           });
    default: break;
    }
    if (own)
    {
        OnGuildRequest(request);
    }
}

void PracticeGuilds::OnGuildRequest(const NetMessage& request)
{
    Guild& own = *GetOwn();
    const auto isMember = [&](uint32_t role) { return own.Members.contains(role); };
    switch (request.GetIdentifier())
    {
    case 24605: return SetWords(request);
    case 24612: return Leave(ReadRole(request, 12));
    case 24614: return isMember(ReadRole(request, 12)) ? SetChairman(ReadRole(request, 12)) : void();
    case 24615:
        return isMember(ReadRole(request, 12))
                   ? SetDuty(ReadRole(request, 12), request.GetReader(16).Read<ConsortiaDuty>())
                   : void();
    case 24619:
    {
        const std::u16string name = ReadName(request, 8);
        const uint32_t role = FindRoleId(name);
        Field.Tell(MakeAnswer(request, 76, role ? Invited : NobodyThere));
        return role ? Field.Later(Pause, [this, name, role] { AnswerInvitation(name, role); }) : void();
    }
    case 24622:
        if (const uint32_t role = ReadRole(request, 72);
            request.GetReader(80).Read<ConsortiaResult>() == Applied && FindRole(role) && !FindGuildOf(role))
        {
            Join(own, role, ConsortiaDuty::Member);
        }
        return;
    default: break;
    }
    if (std::ranges::find(PracticeVillage::Requests, request.GetIdentifier()) != std::end(PracticeVillage::Requests))
    {
        return own.Village->OnRequest(request, ListRoles(own.Members));
    }
    OnUnionRequest(request);
}

// Who belongs to another guild stays there.
void PracticeGuilds::AnswerInvitation(const std::u16string& name, uint32_t role)
{
    const bool isFree = !FindGuildOf(role);
    PracticeRecord record(ConsortiaInvitationAnswer::Identifier);
    record.At(4).Write(Field.Role);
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

void PracticeGuilds::OnUnionRequest(const NetMessage& request)
{
    Guild& own = *GetOwn();
    switch (request.GetIdentifier())
    {
    case 24613:
    {
        const uint32_t id = ReadRole(request, 4), left = ReadRole(request, 8);
        if (Guild* guild = Find(left); guild && guild->Union == id)
        {
            guild->Union = 0;
            PracticeRecord record(UnionGuildLeft::Identifier);
            record.At(4).Write(id);
            record.At(8).Write(left);
            record.At(12).Write(Field.Role);
            Field.Tell(std::move(record));
            std::erase_if(Unions, [=](const Alliance& alliance) { return alliance.Leader == left; });
        }
        return;
    }
    case 24623:
        Field.Tell(MakeFounded(request, own.Union == 0 ? UnionFounded : FounderHasUnion));
        if (own.Union == 0)
        {
            Unions.push_back({++LastUnion, own.Id, ReadName(request, 16), u""});
            JoinUnion(own, LastUnion);
        }
        return;
    case 24624:
        Field.Tell(MakeAnswer(request, 20, AppliedToUnion));
        return Field.Later(Pause,
                           [this, id = ReadRole(request, 12)]
                           {
                               if (Guild* guild = GetOwn(); guild && guild->Union == 0 && FindUnion(id))
                               {
                                   PracticeRecord record(UnionApplicationAnswer::Identifier);
                                   record.At(8).Write(Field.Role);
                                   record.At(12).Write(guild->Id);
                                   record.At(16).Write(id);
                                   record.At(20).Write(AppliedToUnion);
                                   Field.Tell(std::move(record));
                                   JoinUnion(*guild, id);
                               }
                           });
    case 24625:
        if (Guild* guild = Find(ReadRole(request, 12));
            guild && guild->Union == 0 && request.GetReader(20).Read<ConsortiaResult>() == AppliedToUnion)
        {
            JoinUnion(*guild, own.Union);
        }
        return;
    case 24627:
        if (own.Union == 0 && request.GetReader(20).Read<ConsortiaResult>() == GuildInvited)
        {
            JoinUnion(own, ReadRole(request, 16));
        }
        return;
    case 24626:
        Field.Tell(MakeAnswer(request, 84, GuildInvited));
        return Field.Later(Pause,
                           [this, guild = ReadRole(request, 72), id = ReadRole(request, 76)]
                           {
                               if (Guild* invited = Find(guild); invited && invited->Union == 0 && FindUnion(id))
                               {
                                   PracticeRecord record(UnionInvitationAnswer::Identifier);
                                   record.At(4).Write(Field.Role);
                                   record.At(12).Write(guild);
                                   record.At(16).Write(id);
                                   record.At(20).Write(GuildInvited);
                                   Field.Tell(std::move(record));
                                   JoinUnion(*invited, id);
                               }
                           });
    default: return;
    }
}
