/*
 * Keeps the heroes of all roles and the areas of the world, and leads the player through his
 * arrivals. Enter, MovePlayer and OnLineEntered set Visit to 0 and send him on his way; OnMapReady
 * sets it to the present connection and lets the areas describe the map. In between, IsPlayerHere
 * is false, so TellOnMap sends nothing and reports of walking are dropped.
 */
#include "practice/server/Field.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/server/companions/Helpers.h"
#include "practice/server/Memory.h"
#include "practice/server/Prologue.h"
#include "records/PropertyRecords.h"

#include <glm/geometric.hpp>

namespace
{
// The game tells every fourth step, which is 0.36 units from the one before.
constexpr float LongestStretch = 3;
}

PracticeField::PracticeField(PracticeServer& server) : Server(server), Memory(std::make_unique<PracticeMemory>())
{
    Memory->KeepOfRoles("heroes", Heroes);
}

// Here and not in the header, where PracticeMemory is only declared: unique_ptr needs the whole
// class to delete it.
PracticeField::~PracticeField() = default;

void PracticeField::On(uint16_t identifier, PracticeServer::Answer answer)
{
    // Copied first, since the line below moves it away.
    Answers[identifier] = answer;
    Server.On(identifier, std::move(answer));
}

void PracticeField::Later(uint32_t milliseconds, std::function<void()> action)
{
    // The weak pointer does not keep the field alive, but the locked one does while the action
    // runs. A shared_ptr has to own the field by the time of this call: from its constructor, the
    // action would never run.
    Server.After(milliseconds,
                 [field = weak_from_this(), action = std::move(action)]
                 {
                     if (const auto present = field.lock())
                     {
                         action();
                     }
                 });
}

void PracticeField::LaterHere(uint32_t milliseconds, std::function<void()> action)
{
    Later(milliseconds,
          [this, arrival = Arrivals, action = std::move(action)]
          {
              // Arrivals tells a new coming to the same map from the old one, and IsPlayerHere
              // covers the time on the way.
              if (arrival == Arrivals && IsPlayerHere())
              {
                  action();
              }
          });
}

PracticeHero& PracticeField::GetHero(uint32_t roleId, const RoleRecord& role)
{
    // For a role that is known already, the record is ignored, which is why GetPlayer can pass an
    // empty one.
    const auto [found, isNew] = Heroes.try_emplace(roleId, role);
    PracticeHero& hero = found->second;
    if (isNew)
    {
        // The areas come first, as they may still change the maxima to which HP and MP are filled.
        ForEachArea([&](PracticeArea& area) { area.OnRoleBegun(hero); });
        hero.Strength.HP = hero.Strength.MaxHP;
        hero.Strength.MP = hero.Strength.MaxMP;
    }
    return hero;
}

bool PracticeField::Remember(std::span<const std::byte> kept, uint64_t time)
{
    const auto pause = Server.Pause();
    // A Read that fails may have replaced a part already, so the state from before is read back.
    const std::vector<std::byte> before = Memory->Write();
    if (!Memory->Read(kept))
    {
        Memory->Read(before);
        return false;
    }
    constexpr uint64_t hour = 3'600'000, night = 8 * hour;
    // Asked before SkipTo, which may move the clock. If the server is at 2 hours and the state was
    // written at 10, asleep becomes 8 hours, more than the 6 after which PracticeFight restores
    // the heroes.
    const bool isSetBack = Server.GetTime() + hour < time; // the clock: nobody knows how long it was
    Server.SkipTo(time);                                   // what is still to come does so
    const uint64_t asleep = isSetBack ? night : Server.GetTime() - time;
    ForEachArea([=](PracticeArea& area) { area.OnRemembered(asleep); });
    return true;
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
    // Set before GetHero and the areas, since GetPlayer goes by it.
    Role = roleId;
    Name = role.Name;
    PracticeHero& player = GetHero(roleId, role); // before others ask for him
    ForEachArea([](PracticeArea& area) { area.OnPlayerEntered(); });
    if (!player.HasArrived && player.Map == ShorePlaces::Map) // else whose game cannot have that map never plays again
    {
        player.Map = MeadowPlaces::Map;
        player.Place = MeadowPlaces::Arrival;
    }
    Tell(WorldEntry{.PlayerId = ++PlayerId,
                    .RoleId = roleId,
                    .Place = {player.Place.x, 0, player.Place.y},
                    .Map = player.Map,
                    .Parts = player.Parts,
                    .IsPrologue = Get<PracticePrologue>().IsNew(roleId)});
}

void PracticeField::MovePlayer(uint16_t map, const glm::vec2& place)
{
    const auto pause = Server.Pause();
    PracticeHero& player = GetPlayer();
    // Another map counts as not reached until OnMapReady. If he enters anew before that, Enter
    // takes him from the shore to the meadow.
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
    Tell(MapPlacement{.Place = {player.Place.x, 0, player.Place.y}, .Map = player.Map});
}

// He stays where he is, under another id.
void PracticeField::OnLineEntered()
{
    Visit = 0;
    const PracticeHero& player = GetPlayer();
    Tell(MapTransfer{.PlayerId = ++PlayerId, .Map = player.Map, .Place = player.Place});
}

void PracticeField::OnMapReady()
{
    // Visit and Arrivals are set before the areas hear of it, as their TellOnMap and LaterHere
    // depend on them. Since Visit is the number of a connection, it stops counting by itself once
    // another one takes its place.
    Visit = Server.GetConnection();
    ++Arrivals;
    GetPlayer().HasArrived = true;
    TellNumbers();
    ForEachArea([](PracticeArea& area) { area.OnPlayerCame(); });
    Tell(MapDescribed());
}

void PracticeField::TellNumbers()
{
    const PracticeHero& player = GetPlayer();
    const PracticeStrength& strength = player.Strength;
    Tell(PlayerNumbers{.Name = Name,
                       .Exp = player.Exp,
                       .NextExp = player.GetNextExp(),
                       .ExpSum = player.GetMostExp(),
                       .Gauge = Get<PracticeHelpers>().GetEnergy(),
                       .MaxGauge = PracticeHelpers::MostEnergy,
                       .Energy = strength.Energy,
                       .MaxEnergy = PracticeStrength::MaxEnergy,
                       .HP = strength.HP,
                       .MP = strength.MP,
                       .SP = strength.SP,
                       .MaxHP = strength.MaxHP,
                       .MaxMP = strength.MaxMP,
                       .MaxSP = PracticeStrength::MaxSP,
                       .Speed = WalkSpeed});
}

void PracticeField::OnWalked(const WalkReport& report)
{
    if (!IsPlayerHere())
    {
        return; // he tells of the map that he leaves
    }
    glm::vec2& last = GetPlayer().Place;
    // Eight reports of 0.36 make 2.88, so a few may go missing. Beyond 3, he is put back to the
    // last place that was accepted.
    if (glm::distance(last, report.Place) <= LongestStretch)
    {
        // This is a reference into the hero, so the areas find the new place there.
        last = report.Place;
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
    // PlayerId grows with each entry and each change of line, so the ids that he had before do not
    // match here.
    const bool isPlayer = (id.What == Kind::OwnObject || id.What == Kind::Object) && id.Id == PlayerId;
    return isPlayer || (id.What == Kind::OwnRole && id.Id == Role) ||
           std::ranges::any_of(Areas, [&](const auto& area) { return area->IsKnown(id); });
}
