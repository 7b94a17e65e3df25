/*
 * Holds the rules by which the player's slots change, and tells his game of the changes. Give and
 * Take work on a copy of a bag and write it back through PutAll only when everything has
 * succeeded, so a failure leaves no trace. PutAll hands each slot to Put, which sends just the
 * differences, and then lets the quests look once. Tidy and Enlarge change the slots themselves
 * and announce the container or its new size. Methods meant for other threads hold the server's
 * pause while they read and write.
 */
#include "practice/server/things/Things.h"

#include "practice/server/Field.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Outfit.h"
#include "records/ContainerRecords.h"

#include <algorithm>

bool PracticeThings::IsKnown(const RequestId& id)
{
    using Kind = IdKind;
    return (id.What == Kind::Thing && Table.Find(id.Id)) ||
           (id.What == Kind::Slot &&
            Field.GetPlayer().Belongings.Find({ContainerType(id.Container), int32_t(id.Id)}) != nullptr);
}

const PracticeBelongings& PracticeThings::GetBelongings()
{
    return Field.GetPlayer().Belongings;
}

// Whatever has come into the world since then, everybody has as new heroes do.
void PracticeThings::OnRemembered(uint64_t)
{
    const PracticeBelongings first;
    const auto isUnknown = [this](const ThingRecord& thing) { return !Table.Knows(thing); };
    for (auto& [role, hero] : Field.GetHeroes())
    {
        PracticeBelongings& owned = hero.Belongings;
        // Inserting leaves the entries a hero already has untouched, so he only gains the
        // currencies and containers he lacks.
        owned.Money.insert(first.Money.begin(), first.Money.end());
        owned.Slots.insert(first.Slots.begin(), first.Slots.end());
        for (auto& [type, slots] : owned.Slots)
        {
            // The slot is emptied and not erased, because its index is its place and the things
            // behind it must not move. The list of sold things may close up.
            std::ranges::replace_if(slots, isUnknown, ThingRecord());
        }
        std::erase_if(owned.Sold, isUnknown);
    }
}

void PracticeThings::OnRoleBegun(PracticeHero& hero)
{
    constexpr uint32_t bun = 8003, jadeSword = 20003;
    constexpr uint32_t weapons[] = {20001, 20004, 20005, 20006}; // one for each calling
    constexpr std::pair<uint32_t, uint16_t> first[] = {{8001, 12}, {8001, 5},  {8002, 6},     {8003, 3},  {8010, 1},
                                                       {8011, 7},  {101, 1},   {20002, 1},    {20010, 1}, {20011, 1},
                                                       {20040, 1}, {20041, 1}, {jadeSword, 1}};
    const bool isNew = hero.Strength.Level == 1;
    for (const auto& [id, count] : first)
    {
        const ThingAttribute& kind = *Table.Find(id);
        // Job and class are compared as bits, so one thing can suit several callings. A role that
        // begins above level 1 also gets what needs a higher level.
        if ((kind.CharacterClass & hero.Look.Job) && (!isNew || kind.PlayLv <= 1))
        {
            std::vector<ThingRecord>& bag = hero.Belongings.Slots[kind.BagFlag];
            // Stacks are not joined here, so thing 8001 takes two slots, with 12 and 5. The bag
            // must still have an empty slot, as the one found is used at once.
            ThingRecord& slot = *std::ranges::find_if(bag, IsEmpty);
            slot = Table.Make(id, count);
            if (id == jadeSword)
            {
                std::get<EquipmentRecord>(slot).AppraisalScores = 30; // nobody knows yet what it can do
            }
        }
    }
    for (uint32_t weapon : weapons)
    {
        if (Table.Find(weapon)->CharacterClass & hero.Look.Job)
        {
            // The weapon has its fixed place, slot 0 of what is worn.
            hero.Belongings.Slots[ContainerType::Worn][0] = Table.Make(weapon);
        }
    }
    hero.Belongings.Slots[ContainerType::RewardStorage][0] = Table.Make(bun, 5); // the village welcomes everybody
}

void PracticeThings::OnPlayerCame()
{
    for (const auto& [type, slots] : GetBelongings().Slots)
    {
        TellSlots(type);
    }
}

void PracticeThings::TellCapacity(ContainerType type)
{
    Field.Tell(ContainerCapacity{type, uint8_t(GetBelongings().Slots.at(type).size())});
}

void PracticeThings::TellSlots(ContainerType type)
{
    // Another thing goes into a message only while 118 more bytes would fit, so no message grows
    // beyond 3540 as long as no thing is larger than that. At least 30 things fit: 80 slots of the
    // largest size go out as 30, 30 and 20, beginning at 0, 30 and 60.
    constexpr size_t mostBytes = 3540, largestThing = 118;
    const std::vector<ThingRecord>& slots = Field.GetPlayer().Belongings.Slots[type];
    if (type != ContainerType::Worn)
    {
        TellCapacity(type);
    }
    for (size_t next = 0; next < slots.size();)
    {
        const bool goesOn = next != 0; // and does not begin anew
        ContainerContent content{.Container = type, .IsPart = goesOn, .First = uint16_t(next), .Things = {}};
        for (size_t bytes = 0; next < slots.size() && bytes + largestThing <= mostBytes; ++next)
        {
            content.Things.push_back(slots[next]);
            bytes += slots[next].GetSize();
        }
        Field.Tell(std::move(content));
    }
}

// The game knows a thing again by its number, and fills only empty slots.
void PracticeThings::Put(const ThingPlace& place, const ThingRecord& thing)
{
    // The place must exist, since the slot is used without a check.
    ThingRecord& slot = *Field.GetPlayer().Belongings.Find(place);
    // PutAll passes whole bags through here, and this keeps unchanged slots from being sent again.
    if (slot == thing)
    {
        return;
    }
    // A stack that shrinks from 12 to 9 keeps its guid and is renewed. Another thing in its place
    // is first removed and then added.
    const bool isSame = !IsEmpty(slot) && !IsEmpty(thing) && GetHead(slot)->Guid == GetHead(thing)->Guid;
    if (!IsEmpty(slot) && !isSame)
    {
        Field.Tell(ThingRemoved{.Place = place});
    }
    if (!IsEmpty(thing))
    {
        isSame ? Field.Tell(ThingRenewed{place, thing}) : Field.Tell(ThingAdded{place, thing});
    }
    slot = thing;
}

void PracticeThings::PutAll(ContainerType type, const std::vector<ThingRecord>& things)
{
    // The list may not be longer than the container, or Put would be given a place that is not
    // there.
    for (size_t slot = 0; slot < things.size(); ++slot)
    {
        Put({type, int32_t(slot)}, things[slot]);
    }
    Field.Get<PracticeQuests>().OnThingsChanged();
}

void PracticeThings::Join(ItemRecord& from, ItemRecord& to) const
{
    const uint16_t most = Table.FindItem(to.Id)->Overlap;
    // With a limit of 99, a stack of 90 takes 9 out of 20 and leaves 11. The inner minimum keeps
    // the difference from falling below zero when a stack is already over the limit.
    const uint16_t moved = std::min<uint16_t>(from.Count, most - std::min(to.Count, most));
    from.Count -= moved;
    to.Count += moved;
}

// To its like, and what is left into an empty slot. False when there is none.
bool PracticeThings::Add(std::vector<ThingRecord>& slots, ThingRecord thing) const
{
    // This points into the method's own copy, so the caller's thing keeps its count. The slots,
    // however, may have taken a part even when the answer is false, which is why callers pass a
    // copy of the bag.
    auto* item = std::get_if<ItemRecord>(&thing);
    for (ThingRecord& slot : slots)
    {
        auto* stack = std::get_if<ItemRecord>(&slot);
        if (item && stack && IsSameStack(*item, *stack))
        {
            Join(*item, *stack);
        }
    }
    const auto empty = std::ranges::find_if(slots, IsEmpty);
    if (item && item->Count == 0)
    {
        return true;
    }
    if (empty != slots.end())
    {
        *empty = thing;
    }
    return empty != slots.end();
}

void PracticeThings::Tidy(ContainerType type)
{
    std::vector<ThingRecord>& slots = Field.GetPlayer().Belongings.Slots[type];
    std::vector<ThingRecord> tidy(slots.size());
    for (const ThingRecord& thing : slots)
    {
        // This cannot run out of room: each thing takes at most one new slot, and there are as
        // many slots as before.
        IsEmpty(thing) || Add(tidy, thing);
    }
    const auto getOrder = [this](const ThingRecord& thing)
    {
        const ThingAttribute* kind = Table.Find(&thing);
        // False sorts before true, so empty slots go to the end. The rest is ordered by the
        // table's order and then by id.
        return kind ? std::tuple(false, kind->TidyOrder, kind->Id) : std::tuple(true, uint16_t(), 0u);
    };
    std::ranges::stable_sort(tidy, {}, getOrder);
    slots = std::move(tidy);
    TellSlots(type);
}

bool PracticeThings::HasRoomFor(const ThingRecord& thing)
{
    const auto pause = Field.GetServer().Pause();
    // The thing is put into a copy on trial, and the real bag stays as it is. Its kind must be in
    // the table.
    std::vector<ThingRecord> bag = Field.GetPlayer().Belongings.Slots[Table.Find(&thing)->BagFlag];
    return Add(bag, thing);
}

bool PracticeThings::Give(const std::vector<ThingRecord>& things)
{
    const auto pause = Field.GetServer().Pause();
    std::map<ContainerType, std::vector<ThingRecord>> changed;
    for (ThingRecord thing : things)
    {
        const ThingAttribute& kind = *Table.Find(&thing);
        Table.Bind(thing, ThingBinding::WhenPickedUp);
        // The bag is copied only when its type first comes up, so later things find the room that
        // earlier ones have left.
        auto& bag = changed.try_emplace(kind.BagFlag, GetBelongings().Slots.at(kind.BagFlag)).first->second;
        if (!Add(bag, thing))
        {
            // Nothing has been written yet, so the things that did fit are dropped along with the
            // copies.
            return false;
        }
    }
    for (const auto& [type, bag] : changed)
    {
        PutAll(type, bag);
    }
    return true;
}

uint32_t PracticeThings::Count(uint32_t thing)
{
    const auto pause = Field.GetServer().Pause();
    uint32_t count = 0;
    for (const ThingRecord& slot : GetBelongings().Slots.at(Table.Find(thing)->BagFlag))
    {
        // A piece of equipment counts as one.
        count += !IsEmpty(slot) && GetHead(slot)->Id == thing ? GetCount(slot) : 0;
    }
    return count;
}

static void Lessen(ThingRecord& thing, uint32_t count)
{
    auto* stack = std::get_if<ItemRecord>(&thing);
    if (stack && stack->Count > count)
    {
        stack->Count -= uint16_t(count);
    }
    else
    {
        // A piece of equipment goes as a whole, whatever the count, and so does a stack that has
        // no more than is asked.
        thing.emplace<std::monostate>();
    }
}

bool PracticeThings::Take(uint32_t thing, uint32_t count)
{
    const auto pause = Field.GetServer().Pause();
    const ContainerType type = Table.Find(thing)->BagFlag;
    std::vector<ThingRecord> bag = Field.GetPlayer().Belongings.Slots[type];
    for (ThingRecord& slot : bag)
    {
        if (count == 0 || IsEmpty(slot) || GetHead(slot)->Id != thing)
        {
            continue;
        }
        // Taking 10 from stacks of 4 and 8 empties the first and leaves 2 in the second.
        const uint32_t taken = std::min(count, GetCount(slot));
        count -= taken;
        Lessen(slot, taken);
    }
    // If something is still owed, the copy is thrown away and the bag stays complete.
    if (count == 0)
    {
        PutAll(type, bag);
    }
    return count == 0;
}

void PracticeThings::TakeOut(const ThingPlace& place, uint32_t count)
{
    const auto pause = Field.GetServer().Pause();
    ThingRecord left = *Field.GetPlayer().Belongings.Find(place);
    Lessen(left, count);
    Change(place, left);
}

void PracticeThings::Change(const ThingPlace& place, const ThingRecord& thing)
{
    // TakeOut already holds a pause when it comes here, so pauses must be able to nest.
    const auto pause = Field.GetServer().Pause();
    Put(place, thing);
    if (place.Container == ContainerType::Worn)
    {
        Field.Get<PracticeOutfit>().OnChanged();
    }
}

bool PracticeThings::HasClosedSlots(ContainerType type, uint32_t count)
{
    const size_t most = type == ContainerType::NormalBag ? 60 : 80;
    // This asks whether so many slots can still be opened: with 58 open in the normal bag, 2 more
    // are possible, but not 3.
    return GetBelongings().Slots.at(type).size() + count <= most;
}

void PracticeThings::Enlarge(ContainerType type, uint32_t count)
{
    std::vector<ThingRecord>& slots = Field.GetPlayer().Belongings.Slots.at(type);
    // The new slots come at the end, so places in use keep their numbers. The limit is not checked
    // here; the caller asks HasClosedSlots first.
    slots.resize(slots.size() + count);
    TellCapacity(type);
}
