#include "practice/server/things/Bags.h"

#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/thing/ContainerRecords.h"
#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "practice/Villagers.h"

#include <algorithm>
#include <glm/geometric.hpp>

PracticeBags::PracticeBags(PracticeField& field) : PracticeArea(field), Things(field.Get<PracticeThings>())
{
    On(21501, &PracticeBags::Destroy);
    On(21502, &PracticeBags::Move);
    On(21503, &PracticeBags::Exchange);
    On(21504, &PracticeBags::Split);
    On(21506, &PracticeBags::Merge);
    On(21514, &PracticeBags::Transfer);
    On(21515, &PracticeBags::MoveMoney);
    On(21516, &PracticeBags::Tidy);
}

ThingRecord* PracticeBags::FindSlot(const NetMessage& request, const ThingPlace& place)
{
    PracticeBelongings& owned = Field.GetPlayer().Belongings;
    const size_t end = request.GetData().size();
    const auto keeper = request.GetReader(end - sizeof(uint32_t)).Read<uint32_t>();
    return IsStorage(place.Container) && IsWithKeeper(keeper) ? owned.Find(place) : owned.FindInBag(place);
}

bool PracticeBags::IsWithKeeper(uint32_t npc)
{
    constexpr float reach = NpcVisit::TalkReach + 1; // the player may be some steps further than his game has told
    const auto villager = std::ranges::find(GetVillagers(), npc, &Villager::Npc);
    if (villager == GetVillagers().end() || !(villager->Services & KeepsThings))
    {
        return false;
    }
    const PracticeFigure& keeper = *Field.Get<PracticeNeighbours>().Find(npc);
    return Field.Get<PracticeNeighbours>().IsSeen(keeper) &&
           glm::distance(keeper.GetGoal(), Field.GetPlayer().Place) <= reach;
}

PracticeBags::SlotPair PracticeBags::FindSlots(const NetMessage& request, size_t offset)
{
    ByteReader reader = request.GetReader(offset);
    const ThingPlace first = ReadThingPlace(reader), second = {first.Container, reader.Read<uint8_t>()};
    return {FindSlot(request, first), first == second ? nullptr : FindSlot(request, second)};
}

// Between a storage and a bag. Rewards are only taken.
void PracticeBags::Transfer(const NetMessage& request)
{
    ByteReader reader = request.GetReader(5);
    const ThingPlace stored = ReadThingPlace(reader), carried = ReadThingPlace(reader);
    const ThingRecord *thing = FindSlot(request, stored), *other = Field.GetPlayer().Belongings.FindInBag(carried);
    const ThingAttribute *kind = Things.GetTable().Find(thing), *otherKind = Things.GetTable().Find(other);
    const bool canStore = stored.Container == ContainerType::NormalStorage && otherKind && otherKind->Storage;
    const bool isDone = thing && other && IsStorage(stored.Container) && (kind || otherKind) &&
                        (!kind || kind->BagFlag == carried.Container) && (!otherKind || canStore);
    Field.Tell(MakeThingAnswer(request, isDone));
    if (isDone)
    {
        const ThingRecord brought = *other, taken = *thing;
        Things.Put(stored, {});
        Things.Put(carried, taken);
        Things.Put(stored, brought);
        Field.Get<PracticeQuests>().OnThingsChanged();
    }
}

void PracticeBags::MoveMoney(const NetMessage& request)
{
    using enum Currency;
    PracticePurse& purse = Field.Get<PracticePurse>();
    const bool isDeposit = request.GetReader().Read<bool>();
    const auto [from, to] = isDeposit ? std::pair(Money, StoredMoney) : std::pair(StoredMoney, Money);
    ByteReader reader = request.GetReader(8);
    const auto keeper = reader.Read<uint32_t>(), amount = reader.Read<uint32_t>();
    if (purse.CanEarn(to, amount) && IsWithKeeper(keeper) && purse.Pay(from, amount))
    {
        purse.Earn(to, amount);
    }
}

void PracticeBags::Destroy(const NetMessage& request)
{
    ThingRecord* slot = FindSlots(request).First;
    const ThingAttribute* kind = Things.GetTable().Find(slot);
    const bool isDone = kind && kind->Destroy;
    if (isDone)
    {
        *slot = {};
    }
    Field.Tell(MakeThingAnswer(request, isDone));
    Field.Get<PracticeQuests>().OnThingsChanged();
}

// Into an empty slot.
void PracticeBags::Move(const NetMessage& request)
{
    Exchange(request, true);
}

void PracticeBags::Exchange(const NetMessage& request)
{
    Exchange(request, false);
}

void PracticeBags::Exchange(const NetMessage& request, bool isSecondEmpty)
{
    const auto [first, second] = FindSlots(request);
    const bool isDone = first && second && !IsEmpty(*first) && IsEmpty(*second) == isSecondEmpty;
    if (isDone)
    {
        std::swap(*first, *second);
    }
    Field.Tell(MakeThingAnswer(request, isDone));
}

void PracticeBags::Split(const NetMessage& request)
{
    const auto [first, second] = FindSlots(request, 4);
    const auto count = request.GetReader(7).Read<uint8_t>();
    auto* stack = std::get_if<ItemRecord>(first);
    const bool isDone = stack && second && IsEmpty(*second) && count != 0 && count < stack->Count;
    PracticeRecord answer(21505);
    answer.At(4).Write(!isDone);
    answer.At(5).WriteBytes(request.GetData().subspan(4, 4));
    if (isDone)
    {
        ItemRecord part = *stack;
        part.Count = count;
        part.Guid = PracticeThingTable::MakeGuid();
        stack->Count -= count;
        *second = part;
        answer.At(12).WriteBytes(std::as_bytes(std::span(part.Guid)));
    }
    answer.At(28);
    Field.Tell(std::move(answer));
}

void PracticeBags::Merge(const NetMessage& request)
{
    const auto [first, second] = FindSlots(request);
    auto *from = std::get_if<ItemRecord>(first), *to = std::get_if<ItemRecord>(second);
    const bool isDone =
        from && to && IsSameStack(*from, *to) && to->Count < Things.GetTable().FindItem(to->Id)->Overlap;
    PracticeRecord answer(request.GetIdentifier());
    answer.At(4).Write(!isDone);
    answer.At(5).WriteBytes(request.GetData().subspan(5, 3));
    if (isDone)
    {
        Things.Join(*from, *to);
        answer.At(8).Write(from->Count);
        answer.At(10).Write(to->Count);
    }
    answer.At(16);
    Field.Tell(std::move(answer));
    if (isDone && from->Count == 0)
    {
        *first = {};
    }
}

void PracticeBags::Tidy(const NetMessage& request)
{
    const auto type = request.GetReader(5).Read<ContainerType>();
    const bool isDone = FindSlot(request, {type, 0}) != nullptr;
    Field.Tell(MakeThingAnswer(request, isDone));
    if (isDone)
    {
        Things.Tidy(type);
    }
}
