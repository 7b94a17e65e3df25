#include "practice/server/Field.h"

#include "practice/MeadowPlaces.h"
#include "practice/server/companions/Helpers.h"
#include "practice/server/Prologue.h"
#include "practice/server/RequestCheck.h"
#include "practice/ShorePlaces.h"
#include "records/ReadPlace.h"

#include <glm/geometric.hpp>

namespace
{
// The game tells every fourth step, which is 0.36 units from the one before.
constexpr float LongestStretch = 3;
}

void PracticeField::On(uint16_t identifier, PracticeServer::Answer answer)
{
    Answers[identifier] = answer;
    Server.On(identifier, std::move(answer));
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

void PracticeField::TellOnMap(PracticeRecord record)
{
    if (IsPlayerHere())
    {
        Tell(std::move(record));
    }
}

// A new one has come a long way.
PracticeHero& PracticeField::GetHero(uint32_t roleId, const RoleRecord& role)
{
    const auto [found, isNew] = Heroes.try_emplace(roleId, role);
    PracticeHero& hero = found->second;
    if (isNew)
    {
        ForEachArea([&](PracticeArea& area) { area.OnRoleBegun(hero); });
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

void PracticeField::Enter(uint32_t roleId, const RoleRecord& role)
{
    const auto pause = Server.Pause();
    Visit = 0;
    Role = roleId;
    Name = role.Name;
    ForEachArea([](PracticeArea& area) { area.OnPlayerEntered(); });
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
    record.At(70).Write(uint8_t(Get<PracticePrologue>().IsNew(roleId)));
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
    ForEachArea([](PracticeArea& area) { area.OnPlayerCame(); });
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
    write({Get<PracticeHelpers>().GetEnergy(), PracticeHelpers::MostEnergy, strength.Energy,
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
        ForEachArea([](PracticeArea& area) { area.OnPlayerWalked(); });
    }
    else
    {
        PutPlayerBack();
    }
}

uint32_t PracticeField::GetPlayerId() const
{
    const auto pause = Server.Pause();
    return PlayerId;
}

bool PracticeField::IsKnown(const RequestId& id)
{
    using Kind = IdKind;
    const bool isPlayer = (id.What == Kind::OwnObject || id.What == Kind::Object) && id.Id == PlayerId;
    return isPlayer || (id.What == Kind::OwnRole && id.Id == Role) ||
           std::ranges::any_of(Areas, [&](const auto& area) { return area->IsKnown(id); });
}
