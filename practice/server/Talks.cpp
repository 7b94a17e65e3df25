/*
 * Runs the villagers' menus and the boats between the meadow and the shore. Talk opens a
 * conversation; Answer takes the path chosen so far and either shows the next level of options or
 * lets Do carry out the last one. The methods behind Do return 0 for success or a small reason,
 * from which Do makes the number of the villager's words. Boats can be reached in two ways, by
 * asking, through Ferry, or by standing beside one, through OnPlayerWalked; both wait for
 * BoatPause and then test again whether the player may still go.
 */
#include "practice/server/Talks.h"

#include "practice/land/MeadowPlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Cave.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Guides.h"
#include "practice/server/Prologue.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace
{
// What can be chosen in their menus. The options of a level begin with its number, and the first level is the menu's
// own. People.lua has the words, also those that are said to whoever has chosen one: ten times its number and a reason
// say why not.
constexpr uint32_t HealMe = 11, EnterCave = 13, FlyAway = 14, AskForBoat = 15, SwapFangs = 21, KeepWatch = 34,
                   ToMeadow = 41, ToShore = 51;
// The numbers form the tree: dividing an option by 10 gives the level it belongs to, so 121 and
// 122 lie under 12, and 11 to 15 under 1.
constexpr uint32_t MenuOptions[] = {HealMe, 12, 121, 122,       EnterCave, FlyAway, AskForBoat, SwapFangs,
                                    31,     32, 33,  KeepWatch, ToMeadow,  42,      ToShore,    52};

struct Boat
{
    uint16_t Map;
    glm::vec2 Place;
    uint16_t OtherMap;
    glm::vec2 OtherPlace; // where one gets out
};
constexpr Boat Boats[] = {{MeadowPlaces::Map, MeadowPlaces::Boat, ShorePlaces::Map, ShorePlaces::Arrival},
                          {ShorePlaces::Map, ShorePlaces::Boat, MeadowPlaces::Map, MeadowPlaces::Landing}};

constexpr uint32_t BoatPause = 1500;

// Null when he does not stand beside one.
const Boat* FindBoat(const PracticeHero& player)
{
    constexpr float reach = 0.6f;
    const auto boat =
        std::ranges::find_if(Boats, [&](const Boat& each)
                             { return each.Map == player.Map && glm::distance(each.Place, player.Place) < reach; });
    // A dead player finds no boat, which also stops a journey when he dies during the pause.
    return boat == std::end(Boats) || player.Strength.IsDead() ? nullptr : boat;
}

// An empty result means that the number is no level of its own but an option to carry out.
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

// Null for nobody, for somebody who lives elsewhere, and for a player who cannot speak.
const Villager* PracticeTalks::FindSpoken(uint32_t npc)
{
    const auto villager = std::ranges::find(GetVillagers(), npc, &Villager::Npc);
    const PracticeHero& player = Field.GetPlayer();
    // In the prologue the villagers of the meadow answer, though the map has another number.
    const uint16_t map = player.Map == PracticePrologue::Map ? MeadowPlaces::Map : player.Map;
    const bool canSpeak = villager != GetVillagers().end() && villager->Map == map && !player.Strength.IsDead();
    return canSpeak ? &*villager : nullptr;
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
    // The path has to begin with the villager's own function, so a menu of one villager cannot be
    // used with another of a different function.
    if (!villager || request.Path.empty() || request.Path[0] != villager->Function)
    {
        return;
    }
    const uint32_t chosen = request.Path.back();
    const std::vector<uint32_t> next = GetOptions(chosen);
    const bool leadsOn = !next.empty();

    // An option with a level below it only opens that level. Any other is carried out by Do and
    // shown with its neighbours again: after 122 come 121 and 122. Its Result is Refused even when
    // the work was done; the number in Texts tells how it went.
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
    const bool leadsToBoat = option == AskForBoat || option == ToShore || option == ToMeadow;
    const uint32_t reason = option == HealMe      ? Heal()
                            : option == SwapFangs ? Swap(request)
                            : option == EnterCave ? LeadToCave()
                            : option == KeepWatch ? LeadToWatch()
                            : option == FlyAway   ? CallDragon()
                            : leadsToBoat         ? Ferry()
                                                  : 0;
    // Healing is option 11, so reason 2 gives the words 112, and success gives 11 itself.
    return reason ? 10 * option + reason : option;
}

uint32_t PracticeTalks::LeadToCave()
{
    const bool isNew = Field.GetPlayer().Map == PracticePrologue::Map;
    if (!isNew)
    {
        Field.Get<PracticeCave>().Enter(PracticeActivity::Cave);
    }
    // The bool becomes the reason: 0 when he was led in, 1 for a hero still in the prologue.
    return isNew;
}

uint32_t PracticeTalks::LeadToWatch()
{
    enum Reason : uint32_t
    {
        Led,
        TooEarly,
        TooWeak,
        TooOften
    };
    PracticeGuides& guides = Field.Get<PracticeGuides>();
    const ActivityRecord& watch = guides.GetActivity(PracticeActivity::NightWatch);
    // The order of the tests decides which reason he hears when several hold: first the hour, then
    // his level, then the visits of today.
    if (!guides.IsOpen(PracticeActivity::NightWatch))
    {
        return TooEarly;
    }
    if (Field.GetPlayer().Strength.Level < watch.MinLevel)
    {
        return TooWeak;
    }
    if (guides.CountToday(PracticeActivity::NightWatch) >= watch.Total)
    {
        return TooOften;
    }
    Field.Get<PracticeCave>().Enter(PracticeActivity::NightWatch);
    return Led;
}

// It comes for new heroes alone.
uint32_t PracticeTalks::CallDragon()
{
    const bool isNew = Field.GetPlayer().Map == PracticePrologue::Map;
    if (isNew)
    {
        Field.Get<PracticePrologue>().Fly();
    }
    // The reverse of LeadToCave: here a hero who is no longer in the prologue gets reason 1.
    return !isNew;
}

// From this map, after a word. Who is new has another way before him.
uint32_t PracticeTalks::Ferry()
{
    // The map alone chooses the boat, so he need not stand beside it when he asks.
    const auto boat = std::ranges::find(Boats, Field.GetPlayer().Map, &Boat::Map);
    if (boat == std::end(Boats))
    {
        return 1;
    }
    // Answers at once and moves him later. The id is kept from now, so the journey is dropped if
    // by then there is another player, or if he has changed maps or died.
    Field.Later(BoatPause,
                [this, boat, visit = Field.GetPlayerId()]
                {
                    const PracticeHero& player = Field.GetPlayer();
                    if (visit == Field.GetPlayerId() && player.Map == boat->Map && !player.Strength.IsDead())
                    {
                        Field.MovePlayer(boat->OtherMap, boat->OtherPlace);
                    }
                });
    return 0;
}

// Who only passes the boat stays here.
void PracticeTalks::OnPlayerWalked()
{
    const Boat* boat = FindBoat(Field.GetPlayer());
    // IsBoarding is set only once a boat is found, and while it is set further steps start no
    // second countdown or note.
    if (!boat || std::exchange(IsBoarding, true))
    {
        return;
    }
    Field.Get<PracticeQuests>().TellNote(PracticeQuests::BoatLeaves);
    Field.Later(BoatPause,
                [this, boat]
                {
                    // Cleared before the test, so that whoever walked away can board again later.
                    IsBoarding = false;
                    if (FindBoat(Field.GetPlayer()) == boat)
                    {
                        Field.MovePlayer(boat->OtherMap, boat->OtherPlace);
                    }
                });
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
    // Tested before the payment, so a healthy player is not charged.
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
    constexpr uint32_t fang = 8011, jadeRing = 20041;
    const uint32_t price = Field.Get<PracticeGuides>().IsOpen(PracticeActivity::MarketDay) ? 3 : 5;
    uint32_t given = 0;
    for (const uint32_t slot : request.Slots)
    {
        const ThingRecord* thing = Field.GetPlayer().Belongings.Find({ContainerType::NormalBag, int32_t(slot)});
        const auto* item = std::get_if<ItemRecord>(thing);
        // Adds up the fangs of the slots he put in; slots that are empty or hold something else
        // count as 0.
        given += item && item->Id == fang ? item->Count : 0;
    }
    const ThingRecord ring = Field.Get<PracticeThings>().GetTable().Make(jadeRing);
    if (given < price)
    {
        return TooFew;
    }
    // Asked while the fangs still lie in the bag, so a place that they would free does not count.
    if (!Field.Get<PracticeThings>().HasRoomFor(ring))
    {
        return BagFull;
    }
    // Takes the price by kind and number, not from the chosen slots, and leaves him what he
    // offered beyond it: of 7 fangs at a price of 5, he keeps 2.
    Field.Get<PracticeThings>().Take(fang, price);
    Field.Get<PracticeThings>().Give(ring);
    return Swapped;
}
