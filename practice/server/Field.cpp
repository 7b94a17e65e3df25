#include "practice/server/Field.h"

#include "core/message/ReadPlace.h"
#include "practice/MeadowPlaces.h"
#include "practice/server/People.h"
#include "practice/server/RequestCheck.h"
#include "practice/ShorePlaces.h"

#include <bit>
#include <glm/geometric.hpp>

namespace
{
// The game tells every fourth step, which is 0.36 units from the one before.
constexpr float LongestStretch = 3;

// Who walks on without a rest hears of it so many milliseconds before, or he would stop at each corner.
constexpr uint32_t Foresight = 100;

template <typename Value>
PracticeRecord MakeChange(uint16_t identifier, uint32_t object, Value value)
{
    PracticeRecord record(identifier);
    record.At(4).Write(object);
    record.At(8).Write(value);
    return record;
}
}

void PracticeField::Later(uint32_t milliseconds, std::function<void()> action)
{
    Server.After(milliseconds,
                 [field = weak_from_this(), action = std::move(action)]
                 {
                     if (const auto present = field.lock())
                     {
                         action();
                     }
                 });
}

// Nobody hears it while there is no game.
void PracticeField::Tell(PracticeRecord record)
{
    if (Server.GetConnection() != 0)
    {
        Server.Send(record.Finish());
    }
}

void PracticeField::TellPK(uint32_t object, const PracticePK& pk)
{
    Tell(MakeChange(27204, object, pk.Mode));
    Tell(MakeChange(27205, object, pk.Value));
    Tell(MakeChange(27206, object, uint8_t(pk.Flag)));
}

// A new one has come a long way.
PracticeHero& PracticeField::GetHero(uint32_t roleId, const RoleRecord& role)
{
    const auto [found, isNew] = Heroes.try_emplace(roleId, role);
    PracticeHero& hero = found->second;
    if (isNew)
    {
        hero.Skills = Fights.GetSkills().GetFirst(hero.Look, hero.Strength.Level);
        Things.GiveFirst(hero);
        Things.Dress(hero);
        hero.Strength.HP = hero.Strength.MaxHP * 3 / 5;
    }
    return hero;
}

void PracticeField::Update(uint32_t roleId, RoleRecord& role)
{
    const auto pause = Server.Pause();
    const PracticeHero& hero = GetHero(roleId, role);
    role.Level = hero.Strength.Level;
    role.Parts = hero.Parts;
}

void PracticeField::BeginPrologue(uint32_t roleId, const RoleRecord& role)
{
    const auto pause = Server.Pause();
    if (Prologue.Begin(roleId))
    {
        GetHero(roleId, role).Map = PracticePrologue::Map;
    }
}

void PracticeField::Enter(uint32_t roleId, const RoleRecord& role)
{
    const auto pause = Server.Pause();
    Visit = 0;
    Role = roleId;
    Name = role.Name;
    Chat.OnRoleEntered();
    PracticeHero& player = GetHero(roleId, role);
    if (!player.HasArrived && player.Map == ShorePlaces::Map) // else whose game cannot have that map never plays again
    {
        player.Map = MeadowPlaces::Map;
        player.Place = MeadowPlaces::Arrival;
    }
    PracticeRecord record(10006);
    record.At(4).Write(++PlayerId);
    record.At(8).Write(roleId);
    record.At(12).Write(player.Place.x);
    record.At(20).Write(player.Place.y);
    record.At(24).Write(player.Map);
    WriteParts(record.At(26), player.Parts);
    record.At(70).Write(uint8_t(Prologue.IsNew(roleId)));
    Tell(std::move(record));
}

void PracticeField::MovePlayer(uint16_t map, const glm::vec2& place)
{
    const auto pause = Server.Pause();
    PracticeHero& player = GetPlayer();
    player.HasArrived &= player.Map == map;
    player.Map = map;
    player.Place = place;
    PutPlayerBack();
}

// To where he was before. His game loads the map anew.
void PracticeField::PutPlayerBack()
{
    Visit = 0;
    const PracticeHero& player = GetPlayer();
    PracticeRecord record(15008);
    record.At(8).Write(player.Place.x);
    record.At(16).Write(player.Place.y);
    record.At(22).Write(player.Map);
    Tell(std::move(record));
}

// He stays where he is, under another id.
void PracticeField::OnLineEntered()
{
    Visit = 0;
    const PracticeHero& player = GetPlayer();
    PracticeRecord record(10508);
    record.At(4).Write(++PlayerId);
    record.At(8).Write(player.Map);
    record.At(12).Write(player.Place.x);
    record.At(16).Write(player.Place.y);
    Tell(std::move(record));
}

void PracticeField::OnMapReady(const NetMessage& request)
{
    Visit = Server.GetConnection();
    GetPlayer().HasArrived = true;
    TellNumbers();
    TellPK(PlayerId, PlayerPK);
    Fighters.OnPlayerCame();
    for (auto& [id, figure] : Figures)
    {
        Arrive(*figure);
    }
    Things.OnPlayerCame();
    Quests.OnPlayerCame();
    Services.OnPlayerCame();
    Shop.OnPlayerCame();
    Exchange.OnPlayerCame();
    Stalls.OnPlayerCame();
    Auction.OnPlayerCame();
    Chat.OnPlayerCame();
    Relations.OnPlayerCame();
    Teams.OnPlayerCame();
    Guilds.OnPlayerCame();
    Pets.OnPlayerCame();
    Mounts.OnPlayerCame();
    Souls.OnPlayerCame();
    Helpers.OnPlayerCame();
    Cave.OnPlayerCame();
    Guides.OnPlayerCame();
    Server.Send(request.GetData());
}

void PracticeField::TellNumbers()
{
    const PracticeHero& player = GetPlayer();
    const PracticeStrength& strength = player.Strength;
    PracticeRecord record(20200);
    record.At(4).WriteText16(Name, 32);
    const auto write = [&fields = record.At(68)](std::initializer_list<uint32_t> numbers)
    { std::ranges::for_each(numbers, [&](uint32_t number) { fields.Write(number); }); };
    write({player.Exp, player.GetNextExp(), player.GetMostExp()});
    write({Helpers.GetEnergy(), PracticeHelpers::MostEnergy, strength.Energy,
           100}); // gauge and energy, each with its maximum
    write({strength.HP, strength.MP, strength.SP});
    write({strength.MaxHP, strength.MaxMP, PracticeStrength::MaxSP});
    record.At(120).Write(WalkSpeed);
    record.At(124).Write(uint32_t());
    Tell(std::move(record));
}

void PracticeField::OnWalked(const NetMessage& request)
{
    if (!IsPlayerHere())
    {
        return; // he tells of the map that he leaves
    }
    ByteReader reader = request.GetReader(8);
    const glm::vec2 place = ReadGroundPlace(reader);
    glm::vec2& last = GetPlayer().Place;
    if (reader.Ok() && glm::distance(last, place) <= LongestStretch)
    {
        last = place;
        Fights.OnPlayerWalked();
        Exchange.OnPlayerWalked();
        Teams.OnPlayerWalked();
    }
    else
    {
        PutPlayerBack();
    }
}

void PracticeField::OnModeWanted(const NetMessage& request)
{
    constexpr uint8_t accepted = 1;
    const auto mode = request.GetReader().Read<PKMode>();
    if (!std::has_single_bit(uint8_t(mode)) || mode > PKMode::Secure)
    {
        return;
    }
    PlayerPK.Mode = mode;
    PracticeRecord record(27201);
    record.At(4).Write(mode);
    record.At(5).Write(accepted);
    Tell(std::move(record));
    Tell(MakeChange(27204, PlayerId, mode));
}

void PracticeField::SetPK(uint32_t object, const PracticePK& pk)
{
    const auto pause = Server.Pause();
    const auto figure = Figures.find(object);
    auto* person = figure == Figures.end() ? nullptr : dynamic_cast<PracticePerson*>(figure->second.get());
    (person ? person->PK : PlayerPK) = pk;
    TellPK(object, pk);
}

void PracticeField::Protect(ProtectionNotice::Reason reason, bool on)
{
    const auto pause = Server.Pause();
    PracticeRecord record(27202);
    record.At(4).Write(uint8_t(1)); // the reason is valid
    record.At(5).Write(uint8_t(on));
    record.At(6).Write(reason);
    Tell(std::move(record));
}

void PracticeField::Add(std::vector<std::unique_ptr<PracticeFigure>> figures)
{
    const auto pause = Server.Pause();
    for (std::unique_ptr<PracticeFigure>& figure : figures)
    {
        PracticeFigure& added = *figure;
        Figures[added.Id] = std::move(figure);
        Arrive(added);
    }
}

void PracticeField::Show(uint32_t figure)
{
    const auto pause = Server.Pause();
    PracticeFigure& shown = *Figures.at(figure);
    shown.IsPresent = true;
    Arrive(shown);
}

void PracticeField::Hide(uint32_t figure)
{
    const auto pause = Server.Pause();
    PracticeFigure& hidden = *Figures.at(figure);
    if (IsSeen(hidden))
    {
        PracticeRecord record(15003);
        record.At(4).Write(figure);
        Tell(std::move(record));
    }
    hidden.IsPresent = false;
}

bool PracticeField::IsSeen(const PracticeFigure& figure)
{
    const uint16_t map = GetPlayer().Map;
    return figure.IsPresent && IsPlayerHere() && figure.Map == (map == PracticePrologue::Map ? MeadowPlaces::Map : map);
}

PracticePerson* PracticeField::FindPerson(uint32_t id)
{
    const auto found = Figures.find(id);
    auto* person = found == Figures.end() ? nullptr : dynamic_cast<PracticePerson*>(found->second.get());
    return person && IsSeen(*person) && !person->Strength.IsDead() ? person : nullptr;
}

std::vector<PracticePerson*> PracticeField::GetPeople() const
{
    std::vector<PracticePerson*> people;
    for (const auto& [id, figure] : Figures)
    {
        if (auto* person = dynamic_cast<PracticePerson*>(figure.get()))
        {
            people.push_back(person);
        }
    }
    return people;
}

PracticePerson* PracticeField::FindRole(uint32_t role) const
{
    const std::vector<PracticePerson*> people = GetPeople();
    const auto found = std::ranges::find(people, role, &PracticePerson::RoleId);
    return found == people.end() ? nullptr : *found;
}

PracticePerson* PracticeField::FindPresent(const std::u16string& name) const
{
    const std::vector<PracticePerson*> people = GetPeople();
    const auto found = std::ranges::find_if(people, [&](const PracticePerson* person)
                                            { return person->IsPresent && person->Role.Name == name; });
    return found == people.end() ? nullptr : *found;
}

uint32_t PracticeField::GetPlayerId()
{
    const auto pause = Server.Pause();
    return PlayerId;
}

bool PracticeField::IsKnown(const RequestId& id)
{
    using Kind = RequestField::Kind;
    const auto figure = Figures.find(id.Id);
    switch (id.What)
    {
    case Kind::Self: return id.Id == PlayerId;
    case Kind::Object: return id.Id == PlayerId || figure != Figures.end() || Pets.HasPet(id.Id);
    case Kind::Npc: return figure != Figures.end() && dynamic_cast<const PracticeNPC*>(figure->second.get());
    case Kind::Pet: return Pets.HasPet(id.Id);
    case Kind::Drop: return Drops.HasLeft(id.Id);
    case Kind::Role: return id.Id == Role;
    case Kind::OtherRole: return Guilds.HasRole(id.Id);
    case Kind::Team: return id.Id == Teams.GetId();
    case Kind::Guild: return Guilds.HasGuild(id.Id);
    case Kind::Union: return Guilds.HasUnion(id.Id);
    case Kind::Quest: return GetPlayer().Quests.contains(id.Id);
    case Kind::Skill: return Fights.GetSkills().Get(uint16_t(id.Id), 1).has_value();
    case Kind::Thing: return Things.GetTable().Find(id.Id) != nullptr;
    case Kind::Slot: return GetPlayer().Belongings.Find({ContainerType(id.Container), int32_t(id.Id)}) != nullptr;
    default: return false;
    }
}

void PracticeField::Arrive(PracticeFigure& figure)
{
    if (!IsSeen(figure))
    {
        return;
    }
    Tell(figure.DescribeArrival(Server.GetTime()));
    if (!figure.Strength.IsDead())
    {
        TellWalk(figure);
        GoOnLater(figure);
    }
    if (const auto* person = dynamic_cast<const PracticePerson*>(&figure); person && person->PK.Flag)
    {
        TellPK(person->Id, person->PK);
    }
}

void PracticeField::TellWalk(const PracticeFigure& figure)
{
    PracticeRecord record(15005);
    record.At(4).Write(figure.Id);
    record.At(8).Write(figure.GetGoal().x);
    record.At(12).Write(figure.GetGoal().y);
    Tell(std::move(record));
}

// Nobody walks for nobody: whoever comes back finds them on their way again.
void PracticeField::GoOnLater(PracticeFigure& figure)
{
    Stop(figure);
    figure.Enemy = 0;
    if (figure.Way.empty())
    {
        return;
    }
    const uint64_t now = Server.GetTime();
    const auto wait = uint32_t(std::max(figure.GetArrivalTime(), now) - now) + figure.Rest;
    Later(wait - std::min(wait, Foresight),
          [this, id = figure.Id, walk = figure.Walk]
          {
              if (PracticeFigure& walker = *Figures.at(id); walker.Walk == walk)
              {
                  GoOn(walker);
              }
          });
}

void PracticeField::GoOn(PracticeFigure& figure)
{
    if (IsSeen(figure))
    {
        figure.WalkOn(Server.GetTime());
        TellWalk(figure);
        GoOnLater(figure);
    }
}

std::shared_ptr<PracticeField> ServeField(PracticeServer& server)
{
    auto field = std::make_shared<PracticeField>(server);
    field->Add(MakeMeadowPeople());
    field->Add(MakeShorePeople());
    server.SetKnownIds([field](const RequestId& id) { return field->IsKnown(id); });
    server.On(10008, [field](const NetMessage&) { field->OnLineEntered(); });
    server.On(10009, [field](const NetMessage& request) { field->OnMapReady(request); });
    server.On(15005, [field](const NetMessage& request) { field->OnWalked(request); });
    server.On(20603, [field](const NetMessage& request) { field->GetFighters().OnRevivalWanted(request); });
    server.On(20611, [field](const NetMessage& request) { field->GetDrops().OnPickWanted(request); });
    server.On(20614, [field](const NetMessage&) { field->GetFighters().OnRiseWanted(); });
    server.On(21000, [field](const NetMessage& request) { field->GetFights().OnSkillWanted(request); });
    server.On(21009, [field](const NetMessage&) { field->GetFights().OnChantBroken(); });
    server.On(21014, [field](const NetMessage& request) { field->GetFights().OnLevelWanted(request); });
    server.On(21015, [field](const NetMessage&)
              { field->MovePlayer(MeadowPlaces::Map, MeadowPlaces::Arrival); }); // the way home
    server.On(25002, [field](const NetMessage& request) { field->GetFighters().OnStatusCancelled(request); });
    server.On(27200, [field](const NetMessage& request) { field->OnModeWanted(request); });
    field->ForEachArea(
        [&](auto& area)
        {
            for (const uint16_t identifier : area.Requests)
            {
                server.On(identifier, [field, &area](const NetMessage& request) { area.OnRequest(request); });
            }
        });
    return field;
}
