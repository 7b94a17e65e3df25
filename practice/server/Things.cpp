/*
 * Keeps what the player owns on the server: bags, storages, worn pieces, money and shortcuts, and
 * answers the requests that change them. A request is dispatched by its number, its places are
 * resolved to slots, and a handler checks everything before it touches a slot. A few handlers
 * change slots directly and let their answer tell the game. Other changes go through Put or
 * Change, which send what differs and then store it. Changes that can fail halfway are tried on a
 * copy of the bag first. Looks and strength follow from the worn slots, so Dress has to run after
 * those change.
 */
#include "practice/server/Things.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/shortcut/ShortcutNotice.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/thing/ContainerRecords.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"

#include <algorithm>
#include <cstdlib>
#include <glm/geometric.hpp>

namespace
{
// An answer says how it went, and repeats what was asked.
PracticeRecord MakeAnswer(const NetMessage& request, bool isDone)
{
    // Byte 4 is 0 for success and 1 for failure, and the rest is copied from byte 5 of the request
    // on. The request must therefore have at least 5 bytes, which OnRequest ensures.
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(!isDone);
    answer.At(5).WriteBytes(request.GetData().subspan(5));
    return answer;
}

// By the type of the piece. Rings fit two slots.
bool IsSlotFor(int32_t slot, uint16_t type)
{
    // Slots 0 to 9 take types 1 to 10, and from slot 10 on the type equals the slot. So slots 9
    // and 10 both take type 10, while slot 11 takes type 11.
    constexpr int32_t firstRing = 9;
    return type == (slot <= firstRing ? slot + 1 : slot);
}

// Can set the mark but never clears it: a thing already bound stays bound whatever its kind says.
// The thing must not be empty.
void Bind(ThingRecord& thing, const ThingAttribute& kind, ThingBinding when)
{
    GetHead(thing)->IsBound |= kind.BindType == when;
}
}

PracticeBelongings::PracticeBelongings()
{
    // Slots exist from the start, empty ones included, because the index in the vector is the slot
    // number used in messages. The 13 worn slots are the numbers 0 to 12.
    for (const auto& [type, count] : {std::pair(ContainerType::NormalBag, 45),
                                      {ContainerType::QuestBag, 20},
                                      {ContainerType::NormalStorage, 40},
                                      {ContainerType::RewardStorage, 20},
                                      {ContainerType::Worn, 13}})
    {
        Slots[type].resize(size_t(count));
    }
    // The quotes only group digits: 1'23'45 is 12345 and 50'00 is 5000. StoredMoney needs its
    // entry even at 0, since CanEarn and Buy read balances with at(), which throws for a missing
    // key.
    Money = {{Currency::Money, 1'23'45},
             {Currency::StoredMoney, 0},
             {Currency::BindMoney, 50'00},
             {Currency::Crystal, 120},
             {Currency::BindCrystal, 30}};
}

// Null for an unknown container or a slot out of range; a negative slot becomes a huge size_t and
// fails the same test. The pointer leads into the vector, so it must not be used after Enlarge or
// Tidy.
ThingRecord* PracticeBelongings::Find(const ThingPlace& place)
{
    std::vector<ThingRecord>* slots = FindMapValue(Slots, place.Container);
    return slots && size_t(place.Slot) < slots->size() ? &(*slots)[size_t(place.Slot)] : nullptr;
}

PracticeThings::PracticeThings(PracticeField& field)
    : Field(field), FirstShortcuts(ReadPracticeTable("PrologueShortcut.xml"))
{
}

const PracticeBelongings& PracticeThings::GetBelongings()
{
    return Field.GetPlayer().Belongings;
}

// Writes straight into the slots and tells the game nothing; OnPlayerCame sends the belongings as
// a whole. Dress has to run afterwards for the weapon to count in looks and strength.
void PracticeThings::GiveFirst(PracticeHero& hero)
{
    constexpr uint32_t bun = 8003, jadeSword = 20003;
    constexpr uint32_t weapons[] = {20001, 20004, 20005, 20006}; // one for each calling
    constexpr std::pair<uint32_t, uint16_t> first[] = {{8001, 12}, {8001, 5},  {8002, 6},     {8003, 3},  {8010, 1},
                                                       {8011, 7},  {101, 1},   {20002, 1},    {20010, 1}, {20011, 1},
                                                       {20040, 1}, {20041, 1}, {jadeSword, 1}};
    const bool isNew = hero.Strength.Level == 1;
    // Skips what the calling cannot use and, for a hero of level 1, what needs a higher level. The
    // search result is used unchecked, so an empty slot must be left: fresh bags have 45 or 20 for
    // these 13 entries.
    for (const auto& [id, count] : first)
    {
        const ThingAttribute& kind = *Table.Find(id);
        if ((kind.CharacterClass & hero.Look.Job) && (!isNew || kind.PlayLv <= 1))
        {
            std::vector<ThingRecord>& bag = hero.Belongings.Slots[kind.BagFlag];
            ThingRecord& slot = *std::ranges::find_if(bag, IsEmpty);
            slot = Table.Make(id, count);
            // CanWear refuses a piece as long as this score is not 0.
            if (id == jadeSword)
            {
                std::get<EquipmentRecord>(slot).AppraisalScores = 30; // nobody knows yet what it can do
            }
        }
    }
    // Goes into worn slot 0 without the checks of Wear. Should several weapons fit the calling,
    // the last of them stays.
    for (uint32_t weapon : weapons)
    {
        if (Table.Find(weapon)->CharacterClass & hero.Look.Job)
        {
            hero.Belongings.Slots[ContainerType::Worn][0] = Table.Make(weapon);
        }
    }
    hero.Belongings.Slots[ContainerType::RewardStorage][0] = Table.Make(bun, 5); // the village welcomes everybody
    const ShortcutGroups* shortcuts = FindMapValue(FirstShortcuts.Out, hero.Look.Job);
    if (shortcuts && hero.Strength.Level > 1) // else his game knows what he needs
    {
        hero.Belongings.Shortcuts = *shortcuts;
    }
}

// Builds looks and strength anew from the bare body and the level, so nothing has to be subtracted
// when a piece comes off. It sends nothing; Change does that afterwards.
void PracticeThings::Dress(PracticeHero& hero)
{
    AttributeBlock gains;
    hero.Parts = hero.Body;
    for (const ThingRecord& thing : hero.Belongings.Slots[ContainerType::Worn])
    {
        const auto* piece = std::get_if<EquipmentRecord>(&thing);
        const EquipBaseAttribute* kind = piece ? Table.FindPiece(piece->Id) : nullptr;
        hero.Parts = kind ? kind->Dress(hero.Parts) : hero.Parts;
        // Conso of the piece picks the value within each strength, and equal gains of different
        // pieces add up: 5 from one and 7 from another make 12. An index beyond the values throws.
        for (size_t i = 0; kind && i < kind->Strengths.size(); ++i)
        {
            const auto& [gain, values] = kind->Strengths[i];
            gains.Set(gain, gains.Get(gain) + values.at(piece->Conso));
        }
    }
    PracticeStrength& strength = hero.Strength;
    const PracticeStrength bare = PracticeHero::GetBareStrength(strength.Level);
    strength.MaxHP = bare.MaxHP + uint32_t(gains.Get(AttributeKind::MaxHp));
    strength.MaxMP = bare.MaxMP + uint32_t(gains.Get(AttributeKind::MaxMp));
    // Losing a maximum cuts the current value, but gaining one does not heal. With 300 HP, a
    // maximum falling from 350 to 280 leaves 280, and a later rise to 350 still leaves 280.
    strength.HP = std::min(strength.HP, strength.MaxHP);
    strength.MP = std::min(strength.MP, strength.MaxMP);
    strength.Gains = gains;
}

void PracticeThings::OnPlayerCame()
{
    const PracticeBelongings& owned = GetBelongings();
    // TellSlots looks up the same map by a key that is already there, so the map does not grow
    // while it is walked. The same holds for TellMoney below.
    for (const auto& [type, slots] : owned.Slots)
    {
        TellSlots(type);
    }
    for (const auto& [currency, balance] : owned.Money)
    {
        TellMoney(currency);
    }
    PracticeRecord record(29500);
    WriteShortcuts(record.At(4), owned.Shortcuts);
    Field.Tell(std::move(record));
    TellStrength();
}

// The size travels in one byte, so a container must stay below 256 slots. HasClosedSlots allows 60
// or 80 at most.
void PracticeThings::TellCapacity(ContainerType type)
{
    PracticeRecord record(21507);
    record.At(4).Write(type);
    record.At(5).Write(uint8_t(GetBelongings().Slots.at(type).size()));
    Field.Tell(std::move(record));
}

// Sends a container in as many messages as it needs, empty slots included, since the game gets
// just the first slot number and a count. Records of the full 118 bytes fit 30 to a message, as 30
// * 118 = 3540, so 45 of them would go as 30 and 15.
void PracticeThings::TellSlots(ContainerType type)
{
    constexpr size_t mostBytes = 3540, largestThing = 118;
    const std::vector<ThingRecord>& slots = Field.GetPlayer().Belongings.Slots[type];
    if (type != ContainerType::Worn)
    {
        TellCapacity(type);
    }
    for (size_t next = 0; next < slots.size();)
    {
        const size_t first = next;
        ByteWriter things;
        // Room for the largest record is required before one is written, so the limit holds
        // without knowing the size of the next one.
        while (next < slots.size() && things.GetSize() + largestThing <= mostBytes)
        {
            WriteThingRecord(things, slots[next++]);
        }
        PracticeRecord record(21509);
        record.At(4).Write(type);
        record.At(5).Write(first != 0); // it goes on, and does not begin anew
        record.At(6).Write(uint8_t(next - first));
        record.At(7).Write(uint16_t(first));
        record.At(9).WriteBytes(things.GetData());
        Field.Tell(std::move(record));
    }
}

void PracticeThings::TellThing(uint16_t identifier, const ThingPlace& place, const ThingRecord& thing)
{
    PracticeRecord record(identifier);
    record.At(4).Write(place.Container);
    record.At(5).Write(uint8_t(place.Slot));
    WriteThingRecord(record.At(6), thing);
    Field.Tell(std::move(record));
}

// Sends the whole balance and not the difference, so it must come after the change.
void PracticeThings::TellMoney(Currency currency)
{
    PracticeRecord record(21513);
    record.At(4).Write(currency);
    record.At(8).Write(Field.GetPlayer().Belongings.Money[currency]);
    Field.Tell(std::move(record));
}

// Sends the maxima and what the worn pieces add, as Dress left them. Current HP and MP are not in
// it; they go through TellHealth.
void PracticeThings::TellStrength()
{
    using enum AttributeKind;
    const PracticeStrength& strength = Field.GetPlayer().Strength;
    PracticeRecord record(20201);
    ByteWriter& fields = record.At(4);
    for (uint32_t maximum : {strength.MaxHP, strength.MaxMP, PracticeStrength::MaxSP})
    {
        fields.Write(maximum);
    }
    for (AttributeKind kind : {MinAttack, MaxAttack, Defence, MinMagicAk, MaxMagicAk, MagicDefence})
    {
        fields.Write(uint32_t(strength.Gains.Get(kind)));
    }
    record.At(140);
    Field.Tell(std::move(record));
}

// Sends the parts that Dress worked out last, so Dress has to come first.
void PracticeThings::TellLook()
{
    PracticeRecord record(15009);
    record.At(4).Write(Field.PlayerId);
    WriteParts(record.At(8), Field.GetPlayer().Parts);
    Field.Tell(std::move(record));
}

// The game knows a thing again by its number, and fills only empty slots.
void PracticeThings::Put(const ThingPlace& place, const ThingRecord& thing)
{
    // The place must exist, as the pointer is not checked here.
    ThingRecord& slot = *Field.GetPlayer().Belongings.Find(place);
    // Staying silent about an equal slot lets PutAll pass a whole bag and still send just the
    // changes.
    if (slot == thing)
    {
        return;
    }
    // A stack going from 12 to 7 keeps its Guid and needs one message, 21508. A different thing in
    // a filled slot needs two, 21501 to empty it and then 21500 to fill it.
    const bool isSame = !IsEmpty(slot) && !IsEmpty(thing) && GetHead(slot)->Guid == GetHead(thing)->Guid;
    if (!IsEmpty(slot) && !isSame)
    {
        PracticeRecord record(21501);
        record.At(5).Write(place.Container);
        record.At(6).Write(uint8_t(place.Slot));
        Field.Tell(std::move(record));
    }
    if (!IsEmpty(thing))
    {
        TellThing(isSame ? 21508 : 21500, place, thing);
    }
    slot = thing;
}

// Replaces a container with a changed copy of it, which must not be longer than the container.
// Quests hear of it once, after the last slot, so they do not see a half-changed bag.
void PracticeThings::PutAll(ContainerType type, const std::vector<ThingRecord>& things)
{
    for (size_t slot = 0; slot < things.size(); ++slot)
    {
        Put({type, int32_t(slot)}, things[slot]);
    }
    Field.Quests.OnThingsChanged();
}

// Moves as much as fits: with at most 20 in a stack, 12 joined to 15 moves 5 and leaves 7 and 20.
// A stack that is used up stays with count 0, and the caller has to clear it.
void PracticeThings::Join(ItemRecord& from, ItemRecord& to) const
{
    const uint16_t most = Table.FindItem(to.Id)->Overlap;
    // The inner min keeps the room at 0 when the target already holds more than the most, where
    // the subtraction would go negative.
    const uint16_t moved = std::min<uint16_t>(from.Count, most - std::min(to.Count, most));
    from.Count -= moved;
    to.Count += moved;
}

// To its like, and what is left into an empty slot. False when there is none.
bool PracticeThings::Add(std::vector<ThingRecord>& slots, ThingRecord thing) const
{
    // On false a part may already have joined other stacks, so the slots passed in must be a copy
    // the caller can drop. The thing itself comes by value and the caller's count is unchanged.
    // What is no item skips the joining and needs an empty slot.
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

bool PracticeThings::HasRoomFor(const ThingRecord& thing)
{
    const auto pause = Field.Server.Pause();
    // Tried on a copy, so the real bag stays as it is.
    std::vector<ThingRecord> bag = Field.GetPlayer().Belongings.Slots[Table.Find(&thing)->BagFlag];
    return Add(bag, thing);
}

// Gives everything or nothing. A thing without room ends it before the first PutAll, so the copies
// are dropped and the game has heard nothing.
bool PracticeThings::Give(const std::vector<ThingRecord>& things)
{
    const auto pause = Field.Server.Pause();
    std::map<ContainerType, std::vector<ThingRecord>> changed;
    for (ThingRecord thing : things)
    {
        const ThingAttribute& kind = *Table.Find(&thing);
        Bind(thing, kind, ThingBinding::WhenPickedUp);
        // The bag is copied when the first thing for it comes, and later things find that same
        // copy. Two pieces thus cannot both count on one last empty slot.
        auto& bag = changed.try_emplace(kind.BagFlag, GetBelongings().Slots.at(kind.BagFlag)).first->second;
        if (!Add(bag, thing))
        {
            return false;
        }
    }
    for (const auto& [type, bag] : changed)
    {
        PutAll(type, bag);
    }
    return true;
}

// Adds up the stacks in the one bag this kind belongs to; what lies in a storage or is worn does
// not count.
uint32_t PracticeThings::Count(uint32_t thing)
{
    const auto pause = Field.Server.Pause();
    uint32_t count = 0;
    for (const ThingRecord& slot : GetBelongings().Slots.at(Table.Find(thing)->BagFlag))
    {
        count += !IsEmpty(slot) && GetHead(slot)->Id == thing ? GetCount(slot) : 0;
    }
    return count;
}

// Five less two leaves three, but five less five empties the slot, so no stack of 0 remains. What
// is no stack goes as a whole, whatever the count.
static void Lessen(ThingRecord& thing, uint32_t count)
{
    auto* stack = std::get_if<ItemRecord>(&thing);
    if (stack && stack->Count > count)
    {
        stack->Count -= uint16_t(count);
    }
    else
    {
        thing = {};
    }
}

// Takes from several stacks if needed: 7 out of stacks of 5 and 4 empties the first and leaves 2
// in the second. With too few it returns false, and the real bag is untouched because the work was
// done on a copy.
bool PracticeThings::Take(uint32_t thing, uint32_t count)
{
    const auto pause = Field.Server.Pause();
    const ContainerType type = Table.Find(thing)->BagFlag;
    std::vector<ThingRecord> bag = Field.GetPlayer().Belongings.Slots[type];
    for (ThingRecord& slot : bag)
    {
        if (count == 0 || IsEmpty(slot) || GetHead(slot)->Id != thing)
        {
            continue;
        }
        const uint32_t taken = std::min(count, GetCount(slot));
        count -= taken;
        Lessen(slot, taken);
    }
    if (count == 0)
    {
        PutAll(type, bag);
    }
    return count == 0;
}

bool PracticeThings::Pay(Currency currency, uint32_t amount)
{
    const auto pause = Field.Server.Pause();
    uint32_t& balance = Field.GetPlayer().Belongings.Money[currency];
    // Checked before subtracting, as the unsigned balance would wrap around below 0.
    if (amount > balance)
    {
        return false;
    }
    balance -= amount;
    TellMoney(currency);
    return true;
}

// Spends bound money first and the rest from Money: 6000 with 5000 bound costs 1000 of Money.
// Money is paid first since only that part can be too small; if it is, the bound money has not
// been touched.
bool PracticeThings::PayWithBound(uint32_t amount)
{
    const auto pause = Field.Server.Pause();
    const uint32_t bound = std::min(amount, Field.GetPlayer().Belongings.Money[Currency::BindMoney]);
    return Pay(Currency::Money, amount - bound) && Pay(Currency::BindMoney, bound);
}

bool PracticeThings::Buy(uint32_t thing, uint16_t count, uint32_t price, Currency currency)
{
    // Give and Pay take a pause of their own while this one is held, so pauses must be able to
    // nest.
    const auto pause = Field.Server.Pause();
    const bool isForBound = currency == Currency::BindMoney;
    const auto& money = Field.GetPlayer().Belongings.Money;
    // Sums and products are taken in 64 bits, as 100000 * 60000 is already more than 32 bits hold.
    const uint64_t funds = money.at(currency) + (isForBound ? uint64_t(money.at(Currency::Money)) : 0);
    const uint64_t total = uint64_t(price) * count;
    // Funds are checked before the goods are given, and the goods are given before the money is
    // taken. A full bag therefore costs nothing.
    if (total > funds || !Give(Table.MakeStacks(thing, count)))
    {
        return false;
    }
    return isForBound ? PayWithBound(uint32_t(total)) : Pay(currency, uint32_t(total));
}

void PracticeThings::TellSale(uint16_t identifier, uint32_t thing, uint32_t count)
{
    PracticeRecord record(identifier);
    record.At(4).Write(thing);
    record.At(8).Write(uint16_t(count));
    Field.Tell(std::move(record));
}

// Goes through Change, so taking out a worn piece also renews looks and strength. The place must
// exist.
void PracticeThings::TakeOut(const ThingPlace& place, uint32_t count)
{
    const auto pause = Field.Server.Pause();
    ThingRecord left = *Field.GetPlayer().Belongings.Find(place);
    Lessen(left, count);
    Change(place, left);
}

bool PracticeThings::CanEarn(Currency currency, uint64_t amount)
{
    // Compares with the room left instead of adding, so a large amount cannot overflow. This
    // relies on a balance never above MostMoney, which Earn keeps.
    return amount <= CurrencyManager::MostMoney - GetBelongings().Money.at(currency);
}

// What exceeds MostMoney is lost. A caller who must not lose any asks CanEarn first, as MoveMoney
// does.
void PracticeThings::Earn(Currency currency, uint32_t amount)
{
    const auto pause = Field.Server.Pause();
    uint32_t& balance = Field.GetPlayer().Belongings.Money[currency];
    balance += std::min(amount, CurrencyManager::MostMoney - balance);
    TellMoney(currency);
}

// The way to set a single slot that may be a worn one. Dress comes before the messages, because
// they send what it has worked out.
void PracticeThings::Change(const ThingPlace& place, const ThingRecord& thing)
{
    const auto pause = Field.Server.Pause();
    Put(place, thing);
    if (place.Container == ContainerType::Worn)
    {
        Dress(Field.GetPlayer());
        TellLook();
        TellStrength();
        Field.Fighters.TellHealth(Field.PlayerId, Field.GetPlayer().Strength); // it may have been more
    }
}

// Tells whether this many more slots stay within the limit. A normal bag of 45 can grow by 15, a
// storage of 40 by 40.
bool PracticeThings::HasClosedSlots(ContainerType type, uint32_t count)
{
    const size_t most = type == ContainerType::NormalBag ? 60 : 80;
    return GetBelongings().Slots.at(type).size() + count <= most;
}

// Adds at the end, so slot numbers stay valid, but the vector may move and earlier slot pointers
// become invalid. It does not check the limit; ask HasClosedSlots before.
void PracticeThings::Enlarge(ContainerType type, uint32_t count)
{
    std::vector<ThingRecord>& slots = Field.GetPlayer().Belongings.Slots.at(type);
    slots.resize(slots.size() + count);
    TellCapacity(type);
}

void PracticeThings::OnRequest(const NetMessage& request)
{
    constexpr size_t least = 10; // bytes, of each of them
    // Shorter requests get no answer. The handlers rely on this when they copy from byte 5 and
    // read a keeper from the last four bytes.
    if (request.GetData().size() < least)
    {
        return;
    }
    switch (request.GetIdentifier())
    {
    case 21501: return Destroy(request);
    case 21502: return Exchange(request, true);
    case 21503: return Exchange(request, false);
    case 21504: return Split(request);
    case 21506: return Merge(request);
    case 21510: return Use(request);
    case 21512: return Wear(request);
    case 21514: return Transfer(request);
    case 21515: return MoveMoney(request);
    case 21516: return Tidy(request);
    case 29500: return KeepShortcuts(request);
    default: return;
    }
}

// Worn pieces have their own requests.
ThingRecord* PracticeThings::FindInBag(const ThingPlace& place)
{
    return IsBag(place.Container) ? Field.GetPlayer().Belongings.Find(place) : nullptr;
}

// The keeper is the last four bytes of the request, so at byte 8 of one with 12 bytes. A storage
// slot is found only near that keeper; otherwise FindInBag decides, and it gives null for a
// storage.
ThingRecord* PracticeThings::FindSlot(const NetMessage& request, const ThingPlace& place)
{
    const size_t end = request.GetData().size();
    const auto keeper = request.GetReader(end - sizeof(uint32_t)).Read<uint32_t>();
    return IsStorage(place.Container) && IsWithKeeper(keeper) ? Field.GetPlayer().Belongings.Find(place)
                                                              : FindInBag(place);
}

// The villager must be known, offer keeping, be seen by the player and be within reach. Distance
// is measured to the figure's goal and not to where it may be on its way.
bool PracticeThings::IsWithKeeper(uint32_t npc)
{
    constexpr float reach = NpcVisit::TalkReach + 1; // the player may be some steps further than his game has told
    const auto villager = std::ranges::find(GetVillagers(), npc, &Villager::Npc);
    if (villager == GetVillagers().end() || !(villager->Services & KeepsThings))
    {
        return false;
    }
    const PracticeFigure& keeper = *Field.Figures.at(npc);
    return Field.IsSeen(keeper) && glm::distance(keeper.GetGoal(), Field.GetPlayer().Place) <= reach;
}

// Reads a container and two slot numbers, so both slots lie in the same container. When they are
// equal the second is null, which makes the handlers refuse to swap or merge a thing with itself.
PracticeThings::SlotPair PracticeThings::FindSlots(const NetMessage& request, size_t offset)
{
    ByteReader reader = request.GetReader(offset);
    const ThingPlace first = ReadThingPlace(reader), second = {first.Container, reader.Read<uint8_t>()};
    return {FindSlot(request, first), first == second ? nullptr : FindSlot(request, second)};
}

// Between a storage and a bag. Rewards are only taken.
void PracticeThings::Transfer(const NetMessage& request)
{
    ByteReader reader = request.GetReader(5);
    const ThingPlace stored = ReadThingPlace(reader), carried = ReadThingPlace(reader);
    const ThingRecord *thing = FindSlot(request, stored), *other = FindInBag(carried);
    const ThingAttribute *kind = Table.Find(thing), *otherKind = Table.Find(other);
    // Only the normal storage takes things in, and only kinds that may be stored.
    const bool canStore = stored.Container == ContainerType::NormalStorage && otherKind && otherKind->Storage;
    // One side may be empty, but not both. What comes out must belong in the bag it goes to, and
    // with a reward storage the bag slot has to be empty.
    const bool isDone = thing && other && IsStorage(stored.Container) && (kind || otherKind) &&
                        (!kind || kind->BagFlag == carried.Container) && (!otherKind || canStore);
    Field.Tell(MakeAnswer(request, isDone));
    if (isDone)
    {
        // Copies are needed because Put overwrites the slots these pointers lead to.
        const ThingRecord brought = *other, taken = *thing;
        // The storage slot is emptied first, so the game never has one thing, known by its Guid,
        // in two places during the exchange.
        Put(stored, {});
        Put(carried, taken);
        Put(stored, brought);
        Field.Quests.OnThingsChanged();
    }
}

void PracticeThings::MoveMoney(const NetMessage& request)
{
    using enum Currency;
    const bool isDeposit = request.GetReader().Read<bool>();
    const auto [from, to] = isDeposit ? std::pair(Money, StoredMoney) : std::pair(StoredMoney, Money);
    ByteReader reader = request.GetReader(8);
    const auto keeper = reader.Read<uint32_t>(), amount = reader.Read<uint32_t>();
    // Pay comes last as it is the one condition that changes something. Room in the target is
    // known by then, so Earn cannot cut the amount. A refusal sends nothing; success shows in the
    // two new balances.
    if (CanEarn(to, amount) && IsWithKeeper(keeper) && Pay(from, amount))
    {
        Earn(to, amount);
    }
}

// Empties the slot directly, since the answer has the same number, 21501, that Put would send for
// it.
void PracticeThings::Destroy(const NetMessage& request)
{
    ThingRecord* slot = FindSlots(request).First;
    const ThingAttribute* kind = Table.Find(slot);
    const bool isDone = kind && kind->Destroy;
    if (isDone)
    {
        *slot = {};
    }
    Field.Tell(MakeAnswer(request, isDone));
    Field.Quests.OnThingsChanged();
}

// Serves both moving to an empty slot and swapping two things; isSecondEmpty tells which one was
// asked, and the other case is refused. The answer stands for the change, so Put is not used.
void PracticeThings::Exchange(const NetMessage& request, bool isSecondEmpty)
{
    const auto [first, second] = FindSlots(request);
    const bool isDone = first && second && !IsEmpty(*first) && IsEmpty(*second) == isSecondEmpty;
    if (isDone)
    {
        std::swap(*first, *second);
    }
    Field.Tell(MakeAnswer(request, isDone));
}

void PracticeThings::Split(const NetMessage& request)
{
    const auto [first, second] = FindSlots(request, 4);
    const auto count = request.GetReader(7).Read<uint8_t>();
    auto* stack = std::get_if<ItemRecord>(first);
    // At least one must go and one must stay: a stack of 12 can give 1 to 11. The new part needs
    // an empty slot.
    const bool isDone = stack && second && IsEmpty(*second) && count != 0 && count < stack->Count;
    PracticeRecord answer(21505);
    answer.At(4).Write(!isDone);
    answer.At(5).WriteBytes(request.GetData().subspan(4, 4));
    if (isDone)
    {
        ItemRecord part = *stack;
        part.Count = count;
        // The game tells things apart by this number, so the part must not keep that of the stack.
        part.Guid = PracticeThingTable::MakeGuid();
        stack->Count -= count;
        *second = part;
        answer.At(12).WriteBytes(std::as_bytes(std::span(part.Guid)));
    }
    answer.At(28);
    Field.Tell(std::move(answer));
}

void PracticeThings::Merge(const NetMessage& request)
{
    const auto [first, second] = FindSlots(request);
    auto *from = std::get_if<ItemRecord>(first), *to = std::get_if<ItemRecord>(second);
    // A full target is refused, so a successful merge moves something.
    const bool isDone = from && to && IsSameStack(*from, *to) && to->Count < Table.FindItem(to->Id)->Overlap;
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(!isDone);
    answer.At(5).WriteBytes(request.GetData().subspan(5, 3));
    if (isDone)
    {
        Join(*from, *to);
        answer.At(8).Write(from->Count);
        answer.At(10).Write(to->Count);
    }
    answer.At(16);
    Field.Tell(std::move(answer));
    // Cleared only now, since from points into this slot and its count was still needed for the
    // answer.
    if (isDone && from->Count == 0)
    {
        *first = {};
    }
}

void PracticeThings::Tidy(const NetMessage& request)
{
    const auto type = request.GetReader(5).Read<ContainerType>();
    // Slot 0 is looked up just to learn whether the container may be reached, with the same rules
    // as for single things.
    const bool isDone = FindSlot(request, {type, 0}) != nullptr;
    Field.Tell(MakeAnswer(request, isDone));
    if (!isDone)
    {
        return;
    }
    std::vector<ThingRecord>& slots = Field.GetPlayer().Belongings.Slots[type];
    // The new vector is as long as the old one, and joining stacks can only save slots, so each
    // thing finds a place.
    std::vector<ThingRecord> tidy(slots.size());
    for (const ThingRecord& thing : slots)
    {
        IsEmpty(thing) || Add(tidy, thing);
    }
    // False sorts before true, so known things come first, by TidyOrder and then Id, and empty
    // slots end up last. Both branches must give the same tuple type, hence the typed zeros.
    const auto getOrder = [this](const ThingRecord& thing)
    {
        const ThingAttribute* kind = Table.Find(&thing);
        return kind ? std::tuple(false, kind->TidyOrder, kind->Id) : std::tuple(true, uint16_t(), 0u);
    };
    std::ranges::stable_sort(tidy, {}, getOrder);
    slots = std::move(tidy);
    TellSlots(type);
}

bool PracticeThings::IsFor(const PracticeHero& hero, const ThingAttribute& thing) const
{
    // Job, race and sex are compared as bits, so one thing can be for several of them: a mask of 6
    // fits a job of 2 or 4.
    return hero.Strength.Level >= thing.PlayLv && (hero.Look.Job & thing.CharacterClass) &&
           (hero.Look.Race & thing.Race) && (hero.Look.Sex & thing.Sex);
}

// The numbers are those of UseSpecialLimit.
enum UseLimit : uint32_t
{
    NeedsAllHP = 1,
    NeedsAllMP = 2,
    GivesHP = 4,
    GivesMP = 8
};

bool PracticeThings::CanUse(const PracticeHero& hero, const ItemBaseAttribute& item) const
{
    const PracticeStrength& strength = hero.Strength;
    const bool hasAllHP = strength.HP == strength.MaxHP, hasAllMP = strength.MP == strength.MaxMP;
    // Collects the limits that rule an item out now. With full HP but not full MP it is 4 | 2 = 6:
    // an item with limit 8 can be used, but one with 12 cannot, as it also gives HP.
    const uint32_t forbidden = (hasAllHP ? GivesHP : NeedsAllHP) | (hasAllMP ? GivesMP : NeedsAllMP);
    return item.UseMode && !strength.IsDead() && IsFor(hero, item) && !(item.UseSpecialLimit & forbidden);
}

// How long it cools down is left to the game, as with skills.
void PracticeThings::Use(const NetMessage& request)
{
    constexpr uint16_t byServer = 0; // of the ways in which items are used
    ByteReader reader = request.GetReader(5);
    const ThingPlace place = ReadThingPlace(reader);
    const auto* item = std::get_if<ItemRecord>(FindInBag(place));
    const ItemBaseAttribute* kind = item ? Table.FindItem(item->Id) : nullptr;
    PracticeHero& player = Field.GetPlayer();
    const bool isSack = kind && kind->Type == ItemType::BagSack;
    // A sack is refused when the bag cannot grow, before any of it is consumed.
    if (!kind || kind->ItemUseType != byServer || !CanUse(player, *kind) ||
        (isSack && !HasClosedSlots(ContainerType::NormalBag, 1)))
    {
        Field.Tell(MakeAnswer(request, false));
        return;
    }
    if (const uint32_t quest = Field.Quests.FindQuestOf(item->Id))
    {
        Field.Tell(MakeAnswer(request, false)); // it is free again, and the offer holds it
        Field.Quests.OfferByThing(quest, place);
        return;
    }
    PracticeRecord record(21511);
    record.At(4).Write(place.Container);
    record.At(5).Write(uint8_t(place.Slot));
    record.At(8).Write(item->Id);
    Field.Tell(std::move(record));

    // A copy, because Put overwrites the slot that item points to. From there on the code uses
    // kind, which is in the table.
    ItemRecord rest = *item;
    rest.Count -= std::min<uint16_t>(rest.Count, kind->UseConsume);
    Put(place, rest.Count == 0 ? ThingRecord() : rest);
    if (isSack)
    {
        Enlarge(ContainerType::NormalBag, 1);
    }

    Field.Quests.ShowThing(kind->Id);
    Field.Pets.Eat(*kind);
    Field.Helpers.Eat(*kind);
    // Text without a leading number gives 0. The same gain serves HP and MP when both flags are
    // set, each up to its maximum: 280 and 50 with a maximum of 300 make 300.
    const auto gain = uint32_t(std::atoi(kind->SpecialValue.c_str()));
    PracticeStrength& strength = player.Strength;
    strength.HP = std::min(strength.HP + (kind->UseSpecialLimit & GivesHP ? gain : 0), strength.MaxHP);
    strength.MP = std::min(strength.MP + (kind->UseSpecialLimit & GivesMP ? gain : 0), strength.MaxMP);
    Field.Fighters.TellHealth(Field.PlayerId, strength);
}

// The piece must be appraised, fit this slot and suit the hero. An empty or other thing gives
// false, so Wear asks this only when something is carried.
bool PracticeThings::CanWear(const PracticeHero& hero, const ThingRecord& thing, int32_t slot) const
{
    const auto* piece = std::get_if<EquipmentRecord>(&thing);
    const EquipBaseAttribute* kind = piece ? Table.FindPiece(piece->Id) : nullptr;
    return kind && piece->AppraisalScores == 0 && IsSlotFor(slot, kind->EquipType) && IsFor(hero, *kind);
}

// What is in the bag and what he wears there change places; one of them may be nothing.
void PracticeThings::Wear(const NetMessage& request)
{
    ByteReader reader = request.GetReader(5);
    const ThingPlace inBag = ReadThingPlace(reader), onBody = {ContainerType::Worn, reader.Read<uint8_t>()};
    PracticeHero& player = Field.GetPlayer();
    const ThingRecord *carried = FindInBag(inBag), *worn = player.Belongings.Find(onBody);
    // Something must be there to move. A piece taken off has to go into the bag of its kind, even
    // when another is put on in exchange.
    const bool isDone = carried && worn && !(IsEmpty(*carried) && IsEmpty(*worn)) &&
                        (IsEmpty(*carried) || CanWear(player, *carried, onBody.Slot)) &&
                        (IsEmpty(*worn) || Table.Find(worn)->BagFlag == inBag.Container);
    Field.Tell(MakeAnswer(request, isDone));
    if (!isDone)
    {
        return;
    }
    ThingRecord putOn = *carried;
    const ThingRecord takenOff = *worn;
    if (const ThingAttribute* kind = Table.Find(&putOn))
    {
        Bind(putOn, *kind, ThingBinding::WhenWorn);
    }
    // Both slots are emptied before either is filled, so no thing is in two places for the game.
    // The worn slot is filled last and through Change, so Dress sees the final state and runs
    // once.
    Put(inBag, {});
    Put(onBody, {});
    Put(inBag, takenOff);
    Change(onBody, putOn);
}

void PracticeThings::KeepShortcuts(const NetMessage& request)
{
    constexpr size_t size = 196;
    // The groups are replaced as a whole, so a message of another size is dropped without an
    // answer and the old ones stay.
    if (request.GetData().size() == size)
    {
        ByteReader reader = request.GetReader(0);
        Field.GetPlayer().Belongings.Shortcuts = ShortcutNotice(reader).Groups;
    }
}
