#include "practice/server/Talks.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Cave.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Prologue.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
// What can be chosen in their menus. The options of a level begin with its number, and the first level is the menu's
// own. People.lua has the words, also those that are said to whoever has chosen one: ten times its number and a reason
// say why not.
constexpr uint32_t HealMe = 11, EnterCave = 13, FlyAway = 14, ToShore = 15, SwapFangs = 21, ToMeadow = 41;
constexpr uint32_t MenuOptions[] = {HealMe,    12, 121, 122, EnterCave, FlyAway, ToShore,
                                    SwapFangs, 31, 32,  33,  ToMeadow,  42};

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
    On(&PracticeTalks::Talk);
    On(&PracticeTalks::Answer);
}

// Null for nobody, and for a player who cannot speak.
const Villager* PracticeTalks::FindSpoken(uint32_t npc)
{
    const auto villager = std::ranges::find(GetVillagers(), npc, &Villager::Npc);
    return villager == GetVillagers().end() || Field.GetPlayer().Strength.IsDead() ? nullptr : &*villager;
}

void PracticeTalks::Talk(const TalkRequest& request)
{
    if (const Villager* villager = FindSpoken(request.Npc))
    {
        Field.Tell(NPCTalk{villager->Npc, villager->Services, int32_t(villager->Function), villager->Name});
    }
}

void PracticeTalks::Answer(const MenuRequest& request)
{
    const Villager* villager = FindSpoken(request.Npc);
    if (!villager || request.Path.empty() || request.Path[0] != villager->Function)
    {
        return;
    }
    const uint32_t chosen = request.Path.back();
    const std::vector<uint32_t> next = GetOptions(chosen);
    const bool leadsOn = !next.empty();

    Field.Tell(NPCMenu{.Npc = villager->Npc,
                       .Function = villager->Function,
                       .Result = leadsOn ? uint8_t() : NPCMenu::Refused,
                       .IsNew = chosen == villager->Function,
                       .Options = leadsOn ? next : GetOptions(chosen / 10),
                       .Texts = {leadsOn ? chosen : Do(chosen, request)}});
}

// Does what the option stands for. Answers the number of the villager's words.
uint32_t PracticeTalks::Do(uint32_t option, const MenuRequest& request)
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
    const bool isNew = Field.GetPlayer().Map == PracticePrologue::Map;
    if (!isNew)
    {
        Field.Get<PracticeCave>().Enter();
    }
    return isNew;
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
uint32_t PracticeTalks::Swap(const MenuRequest& request)
{
    enum Reason : uint32_t
    {
        Swapped,
        TooFew,
        BagFull
    };
    constexpr uint32_t fang = 8011, jadeRing = 20041, price = 5;
    uint32_t given = 0;
    for (const uint32_t slot : request.Slots)
    {
        const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, int32_t(slot)});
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
