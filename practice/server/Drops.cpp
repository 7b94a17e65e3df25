/*
 * Decides what a killed monster leaves, lays it on the ground around the place of its death, and
 * hands it to the player on request. OnKilled asks Draw for the things, stores them in Left under
 * ids of their own, and sets a timer for each that ends in Remove. PickUp looks the id up in Left
 * again, so a request that comes after the timer finds nothing. Left holds what lies on the maps,
 * and Remove tells the game when something goes from there.
 */
#include "practice/server/Drops.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "practice/server/Field.h"
#include "practice/server/Quests.h"
#include "practice/server/Sounds.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <bit>
#include <glm/geometric.hpp>

namespace
{
// The six near places and the twelve far ones of GetSpot: these numbers have to change together.
constexpr int SpotCount = 18;
constexpr float SpotDistance = 1.8f; // leaves room for the names of things

// Where something may lie, from who has left it: six places around him, and twelve behind them. Those that follow each
// other are far apart.
glm::vec2 GetSpot(int number, float turn)
{
    // Numbers 0 to 2 are 120 degrees apart, and 3 to 5 lie 60 degrees further, in the gaps. The
    // far ring begins with number / 3 at 2, and its steps of 30 degrees meet each of twelve
    // directions once: number 7 is at 120 + 60 = 180 degrees, 3.6 away.
    const bool isNear = number < 6;
    const float angle = float(number % 3) * TwoPi / 3 + float(number / 3) * TwoPi / (isNear ? 6 : 12);
    return GetDirection(turn + angle) * (isNear ? SpotDistance : 2 * SpotDistance);
}
}

PracticeDrops::PracticeDrops(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeDrops::PickUp);
}

// By which the player chooses what he leaves lying: those of the auction, and one more.
constexpr uint8_t KindForQuests = 8;

static uint8_t GetDropKind(const ThingAttribute& thing)
{
    return thing.BagFlag == ContainerType::QuestBag ? KindForQuests : thing.AuctionType1;
}

size_t PracticeDrops::CountNear(const PracticeMonster& prey, uint32_t thing) const
{
    constexpr float inView = 20;
    // Measured from where the prey is at this moment, as it may have been walking.
    const glm::vec2 middle = prey.GetPlace(Field.GetServer().GetTime());
    const auto isMeant = [&](const auto& each)
    {
        const Drop& drop = each.second;
        return GetHead(drop.Thing)->Id == thing && drop.Map == prey.Map && glm::distance(drop.Place, middle) < inView;
    };
    return size_t(std::ranges::count_if(Left, isMeant));
}

std::vector<ThingRecord> PracticeDrops::Draw(const PracticeMonster& prey)
{
    constexpr uint32_t fang = 8011, tusk = 8013;
    constexpr struct
    {
        uint32_t Weapon, Hat, Coat;
    } byCalling[] = {{20002, 20010, 20020}, {20007, 20010, 20023}, {20008, 20011, 20021}, {20009, 20011, 20021}};
    // Job is a set of bits, and the lowest one chooses the row: 4 has two zeros below it, which
    // gives the third. With none set, the count is the width of the type, a multiple of four, and
    // the first row is taken.
    const auto& his = byCalling[size_t(std::countr_zero(Field.GetPlayer().Look.Job)) % std::size(byCalling)];
    const std::pair<uint32_t, float> others[] = {{8001, 0.3f},     {8002, 0.2f},      {his.Weapon, 0.04f},
                                                 {his.Hat, 0.04f}, {his.Coat, 0.04f}, {20030, 0.04f},
                                                 {20040, 0.04f}};
    const PracticeThingTable& table = Field.Get<PracticeThings>().GetTable();
    // This one is certain. What quests seek comes next without regard to DropNotice::Most, which
    // limits the things of chance below.
    std::vector<ThingRecord> things = {table.Make(prey.Like.IsWolf() ? fang : tusk)};
    for (const auto& [id, missing] : Field.Get<PracticeQuests>().GetSoughtThings(prey))
    {
        // With two missing and two in view, none is added; with one in view, one more is.
        if (CountNear(prey, id) < missing) // he may not have seen those yet
        {
            things.push_back(table.Make(id));
        }
    }
    for (const auto& [id, chance] : others)
    {
        if (Chance.Between(0, 1) < chance && things.size() < DropNotice::Most)
        {
            things.push_back(table.Make(id));
        }
    }
    return things;
}

void PracticeDrops::OnKilled(const PracticeMonster& prey)
{
    constexpr uint32_t patience = 60'000, patienceForQuests = 15 * 60'000; // who misses those has to fight again
    const glm::vec2 middle = prey.GetPlace(Field.GetServer().GetTime());
    const std::vector<ThingRecord> things = Draw(prey);
    DropNotice notice{.Dropper = prey.Id, .CanPick = true, .Things = {}};
    const float turn = Chance.Between(0, TwoPi);
    const auto isFree = [&](const glm::vec2& place)
    {
        // 0.8 * 1.8 is 1.44, less than the gap between neighbouring places (1.8 in the near ring,
        // about 1.86 in the far one), so the things of one kill do not block each other.
        return std::ranges::none_of(
            Left, [&](const auto& each)
            { return each.second.Map == prey.Map && glm::distance(each.second.Place, place) < 0.8f * SpotDistance; });
    };
    for (const ThingRecord& thing : things)
    {
        glm::vec2 place = middle + GetSpot(0, turn);
        // When no place is free, the thing lies at the last one, number 17, all the same.
        for (int spot = 1; spot < SpotCount && !isFree(place); ++spot)
        {
            place = middle + GetSpot(spot, turn);
        }
        // Ids run from 7001 to 7900 and then begin again.
        const uint32_t id = FirstId + Count++ % Ids;
        Left[id] = {thing, prey.Map, place};
        const auto* piece = std::get_if<EquipmentRecord>(&thing);
        const uint8_t kind = GetDropKind(*Field.Get<PracticeThings>().GetTable().Find(&thing));
        notice.Things.push_back({.Id = id,
                                 .Thing = GetHead(thing)->Id,
                                 .Position = {place.x, 0, place.y},
                                 .Kind = kind,
                                 .Look = piece ? piece->Quality : uint8_t(0)});
        Field.Later(kind == KindForQuests ? patienceForQuests : patience, [this, id] { Remove(id); });
    }
    Field.TellOnMap(std::move(notice));
}

// It may be gone by now.
bool PracticeDrops::IsKnown(const RequestId& id)
{
    // After three drops, 7001 to 7003 are known, and after 900 the whole range is. The lower bound
    // is asked first, as the subtraction would wrap below it.
    return id.What == IdKind::Drop && id.Id >= FirstId && id.Id - FirstId < std::min(Count, Ids);
}

void PracticeDrops::Remove(uint32_t id)
{
    // Both the timer and PickUp come here. For an id that is no longer in Left, no notice is sent.
    if (Left.erase(id) != 0)
    {
        Field.TellOnMap(ObjectNotice<15003>{id});
    }
}

void PracticeDrops::PickUp(const PickRequest& request)
{
    constexpr float reach = 4; // a little more than the game's own
    constexpr auto impossible = PickResult(3);
    const PracticeHero& player = Field.GetPlayer();
    const Drop* drop = FindMapValue(Left, request.Drop);
    const bool isNear = drop && drop->Map == player.Map && glm::distance(drop->Place, player.Place) <= reach;
    // A copy, since Remove destroys the entry that drop points to before Give needs the thing.
    // Whoever is too far away gets an empty one with his answer.
    const ThingRecord thing = isNear ? drop->Thing : ThingRecord();
    PickResult result = impossible;
    if (isNear)
    {
        const bool isForQuests =
            Field.Get<PracticeThings>().GetTable().Find(&thing)->BagFlag == ContainerType::QuestBag;
        const PickResult full = isForQuests ? PickResult::QuestBagFull : PickResult::BagFull;
        result = Field.Get<PracticeThings>().HasRoomFor(thing) ? PickResult::Done : full;
    }
    const uint32_t picker = Field.GetPlayerId();
    Field.TellOnMap(PickAnswer{.Picker = picker, .Receiver = picker, .Result = result, .Thing = thing});
    if (result == PickResult::Done)
    {
        PlaySound(Field, PracticeSound::PickedUp);
        Remove(request.Drop);
        Field.Get<PracticeThings>().Give(thing);
    }
}
