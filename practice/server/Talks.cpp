#include "practice/server/Talks.h"

#include "practice/MeadowPlaces.h"
#include "practice/server/Cave.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Prologue.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "practice/ShorePlaces.h"
#include "practice/Villagers.h"

#include <algorithm>

namespace
{
// What can be chosen in their menus. The options of a level begin with its number, and the first level is the menu's
// own. People.lua has the words, also those that are said to whoever has chosen one: ten times its number and a reason
// say why not.
constexpr uint32_t HealMe = 11, EnterCave = 13, FlyAway = 14, ToShore = 15, SwapFangs = 21, ToMeadow = 41;
constexpr uint32_t MenuOptions[] = {HealMe,    12, 121, 122, EnterCave, FlyAway, ToShore,
                                    SwapFangs, 31, 32,  33,  ToMeadow,  42};

constexpr uint32_t None = UINT32_MAX; // in records

std::vector<uint32_t> GetOptions(uint32_t level)
{
    std::vector<uint32_t> options;
    std::ranges::copy_if(MenuOptions, std::back_inserter(options),
                         [=](uint32_t option) { return option / 10 == level; });
    return options;
}
}

PracticeTalks::PracticeTalks(PracticeField& field) : PracticeArea(field)
{
    On(23200, &PracticeTalks::Talk);
    On(23202, &PracticeTalks::Answer);
}

// Null for nobody, and for a player who cannot speak.
const Villager* PracticeTalks::FindSpoken(uint32_t npc)
{
    const auto villager = std::ranges::find(GetVillagers(), npc, &Villager::Npc);
    return villager == GetVillagers().end() || Field.GetPlayer().Strength.IsDead() ? nullptr : &*villager;
}

void PracticeTalks::Talk(const NetMessage& request)
{
    const Villager* villager = FindSpoken(request.GetReader(4).Read<uint32_t>());
    if (!villager)
    {
        return;
    }
    PracticeRecord record(23200);
    record.At(4).Write(villager->Npc);
    record.At(8).Write(villager->Services);
    record.At(12).Write(villager->Function);
    record.At(16).WriteText8(villager->Name, 32);
    Field.Tell(std::move(record));
}

void PracticeTalks::Answer(const NetMessage& request)
{
    const Villager* villager = FindSpoken(request.GetReader(4).Read<uint32_t>());
    // All that the player has chosen so far, the menu first.
    std::array<uint32_t, 8> path{};
    request.GetReader(12).ReadInto(std::span<uint32_t>(path));
    const auto end = std::ranges::find(path, None);
    if (!villager || path[0] != villager->Function || end == path.begin())
    {
        return;
    }
    const uint32_t chosen = end[-1];
    const std::vector<uint32_t> next = GetOptions(chosen);
    const bool leadsOn = !next.empty();

    PracticeRecord record(23203);
    record.At(4).Write(villager->Npc);
    record.At(8).Write(villager->Function);
    record.At(12).Write(uint8_t(leadsOn ? 0 : 255));
    record.At(13).Write(chosen == villager->Function); // it begins
    std::vector<uint32_t> numbers = leadsOn ? next : GetOptions(chosen / 10);
    numbers.resize(10, None);
    numbers.push_back(leadsOn ? chosen : Do(chosen, request));
    numbers.resize(30, None);
    record.At(16).WriteBytes(std::as_bytes(std::span(numbers)));
    Field.Tell(std::move(record));
}

// What he says to it.
uint32_t PracticeTalks::Do(uint32_t option, const NetMessage& request)
{
    const uint32_t reason = option == HealMe      ? Heal()
                            : option == SwapFangs ? Swap(request)
                            : option == EnterCave ? LeadToCave()
                            : option == FlyAway   ? CallDragon()
                            : option == ToShore   ? Ferry(ShorePlaces::Map, ShorePlaces::Arrival)
                            : option == ToMeadow  ? Ferry(MeadowPlaces::Map, MeadowPlaces::Arrival)
                                                  : 0;
    return reason ? 10 * option + reason : option;
}

uint32_t PracticeTalks::LeadToCave()
{
    Field.Get<PracticeCave>().Enter();
    return 0;
}

// It comes for new heroes alone.
uint32_t PracticeTalks::CallDragon()
{
    const bool isNew = Field.GetPlayer().Map == PracticePrologue::Map;
    if (isNew)
    {
        Field.Get<PracticePrologue>().Fly();
    }
    return !isNew;
}

// After a word. Who is new has another way before him.
uint32_t PracticeTalks::Ferry(uint16_t map, const glm::vec2& place)
{
    constexpr uint32_t pause = 1500;
    const uint16_t from = Field.GetPlayer().Map;
    if (from == PracticePrologue::Map)
    {
        return 1;
    }
    Field.Later(pause,
                [=, this, visit = Field.GetPlayerId()]
                {
                    const PracticeHero& player = Field.GetPlayer();
                    if (visit == Field.GetPlayerId() && player.Map == from && !player.Strength.IsDead())
                    {
                        Field.MovePlayer(map, place);
                    }
                });
    return 0;
}

uint32_t PracticeTalks::Heal()
{
    enum Reason : uint32_t
    {
        Healed,
        TooPoor,
        Healthy
    };
    constexpr uint32_t price = 20;
    PracticeStrength& strength = Field.GetPlayer().Strength;
    if (strength.HP == strength.MaxHP && strength.MP == strength.MaxMP)
    {
        return Healthy;
    }
    if (!Field.Get<PracticePurse>().Pay(Currency::Money, price))
    {
        return TooPoor;
    }
    strength.HP = strength.MaxHP;
    strength.MP = strength.MaxMP;
    Field.Get<PracticeFighters>().TellHealth(Field.GetPlayerId(), strength);
    return Healed;
}

// Fangs that the player has put into the menu, for a ring.
uint32_t PracticeTalks::Swap(const NetMessage& request)
{
    enum Reason : uint32_t
    {
        Swapped,
        TooFew,
        BagFull
    };
    constexpr uint32_t fang = 8011, jadeRing = 20041, price = 5;
    std::array<int32_t, 4> slots{};
    request.GetReader(44).ReadInto(std::span<int32_t>(slots));
    uint32_t given = 0;
    for (const int32_t slot : slots)
    {
        const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, slot});
        const auto* item = std::get_if<ItemRecord>(thing);
        given += item && item->Id == fang ? item->Count : 0;
    }
    const ThingRecord ring = Field.Get<PracticeThings>().GetTable().Make(jadeRing);
    if (given < price)
    {
        return TooFew;
    }
    if (!Field.Get<PracticeThings>().HasRoomFor(ring))
    {
        return BagFull;
    }
    Field.Get<PracticeThings>().Take(fang, price);
    Field.Get<PracticeThings>().Give(ring);
    return Swapped;
}
