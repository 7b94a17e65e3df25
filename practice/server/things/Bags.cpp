/*
 * Carries out the player's requests to move, split, merge, store, tidy and destroy his things, and
 * to deposit or withdraw money. Requests about things first turn places into slots through
 * FindSlot, which opens a storage only while its keeper is near. An unusable slot is null, and the
 * handlers turn that into a refusal instead of a change. The slots belong to the player's
 * belongings, so the pointers reach straight into them. Money goes through the purse, and the
 * quests hear of things destroyed or transferred.
 */
#include "practice/server/things/Bags.h"

#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <glm/geometric.hpp>

PracticeBags::PracticeBags(PracticeField& field) : PracticeArea(field), Things(field.Get<PracticeThings>())
{
    On(&PracticeBags::Destroy);
    On(&PracticeBags::Move);
    On(&PracticeBags::Exchange);
    On(&PracticeBags::Split);
    On(&PracticeBags::Merge);
    On(&PracticeBags::Transfer);
    On(&PracticeBags::MoveMoney);
    On(&PracticeBags::Tidy);
}

ThingRecord* PracticeBags::FindSlot(const ThingPlace& place, uint32_t keeper)
{
    PracticeBelongings& owned = Field.GetPlayer().Belongings;
    // A storage out of its keeper's reach falls through to FindInBag, which gives null for
    // anything that is not a bag.
    return IsStorage(place.Container) && IsWithKeeper(keeper) ? owned.Find(place) : owned.FindInBag(place);
}

bool PracticeBags::IsWithKeeper(uint32_t npc)
{
    constexpr float reach = NpcVisit::TalkReach + 1; // the player may be some steps further than his game has told
    const auto villager = std::ranges::find(GetVillagers(), npc, &Villager::Npc);
    // A number that is no villager's, or a villager without this service, is turned away before
    // the figure is looked up and dereferenced.
    if (villager == GetVillagers().end() || !(villager->Services & KeepsThings))
    {
        return false;
    }
    const PracticeFigure& keeper = *Field.Get<PracticeNeighbours>().Find(npc);
    return Field.Get<PracticeNeighbours>().IsSeen(keeper) &&
           glm::distance(keeper.GetGoal(), Field.GetPlayer().Place) <= reach;
}

PracticeBags::SlotPair PracticeBags::FindSlots(const ThingWay& way, uint32_t keeper)
{
    // A way back to the same slot has no second end, so a stack can't be merged with itself or
    // split onto itself.
    return {FindSlot(way.From, keeper), way.From == way.To ? nullptr : FindSlot(way.To, keeper)};
}

// Between a storage and a bag. Rewards are only taken.
void PracticeBags::Transfer(const TransferRequest& request)
{
    const ThingPlace &stored = request.Stored, &carried = request.Carried;
    const ThingRecord *thing = FindSlot(stored, request.Keeper),
                      *other = Field.GetPlayer().Belongings.FindInBag(carried);
    const ThingAttribute *kind = Things.GetTable().Find(thing), *otherKind = Things.GetTable().Find(other);
    // What goes into a storage must be allowed there by its kind, and only the normal storage
    // takes anything.
    const bool canStore = stored.Container == ContainerType::NormalStorage && otherKind && otherKind->Storage;
    // One side may be empty, not both. With both filled they change places, and what is taken out
    // must belong in the bag it goes to.
    const bool isDone = thing && other && IsStorage(stored.Container) && (kind || otherKind) &&
                        (!kind || kind->BagFlag == carried.Container) && (!otherKind || canStore);
    Field.Tell(ThingTransferred{!isDone, stored, carried});
    if (isDone)
    {
        // Copies, because the pointers lead to the very slots that are overwritten next.
        const ThingRecord brought = *other, taken = *thing;
        Things.Put(stored, {});
        Things.Put(carried, taken);
        Things.Put(stored, brought);
        Field.Get<PracticeQuests>().OnThingsChanged();
    }
}

void PracticeBags::MoveMoney(const MoveMoneyRequest& request)
{
    using enum Currency;
    PracticePurse& purse = Field.Get<PracticePurse>();
    const auto [from, to] = request.IsDeposit ? std::pair(Money, StoredMoney) : std::pair(StoredMoney, Money);
    // Pay comes last as it takes the money at once; a failed check before it costs nothing.
    // Without CanEarn, Earn would cut the sum at the limit and the rest would be lost.
    if (purse.CanEarn(to, request.Amount) && IsWithKeeper(request.Keeper) && purse.Pay(from, request.Amount))
    {
        purse.Earn(to, request.Amount);
    }
}

void PracticeBags::Destroy(const DestroyRequest& request)
{
    ThingRecord* slot = FindSlot(request.Place, request.Keeper);
    const ThingAttribute* kind = Things.GetTable().Find(slot);
    const bool isDone = kind && kind->Destroy;
    if (isDone)
    {
        *slot = {};
    }
    Field.Tell(ThingRemoved{!isDone, request.Place});
    Field.Get<PracticeQuests>().OnThingsChanged();
}

bool PracticeBags::Swap(const SlotPair& slots, bool isSecondEmpty)
{
    const auto& [first, second] = slots;
    // Move asks for an empty second slot and Exchange for a filled one, so neither can do the
    // other's work.
    const bool isDone = first && second && !IsEmpty(*first) && IsEmpty(*second) == isSecondEmpty;
    if (isDone)
    {
        std::swap(*first, *second);
    }
    return isDone;
}

void PracticeBags::Move(const MoveRequest& request)
{
    Field.Tell(ThingMoved{!Swap(FindSlots(request.Way, request.Keeper), true), request.Way});
}

void PracticeBags::Exchange(const ExchangeRequest& request)
{
    Field.Tell(ThingsExchanged{!Swap(FindSlots(request.Way, request.Keeper), false), request.Way});
}

void PracticeBags::Split(const SplitRequest& request)
{
    const auto [first, second] = FindSlots(request.Way, request.Keeper);
    // For a null slot, or one that holds no item, get_if gives null, and the split is refused.
    auto* stack = std::get_if<ItemRecord>(first);
    ThingSplit answer{.IsRefused = true, .Way = request.Way, .Count = request.Count};
    // A stack of 10 can give away 1 to 9; all 10 would leave an empty stack behind.
    if (stack && second && IsEmpty(*second) && request.Count != 0 && request.Count < stack->Count)
    {
        ItemRecord part = *stack;
        part.Count = request.Count;
        // The part is a copy of the stack and would otherwise share its identity.
        part.Guid = PracticeThingTable::MakeGuid();
        stack->Count -= request.Count;
        *second = part;
        answer.IsRefused = false;
        answer.Guid = part.Guid;
    }
    Field.Tell(answer);
}

void PracticeBags::Merge(const MergeRequest& request)
{
    const auto [first, second] = FindSlots(request.Way, request.Keeper);
    auto *from = std::get_if<ItemRecord>(first), *to = std::get_if<ItemRecord>(second);
    ThingsMerged answer{.IsRefused = true, .Way = request.Way};
    // A full target refuses, even if the things are alike.
    if (from && to && IsSameStack(*from, *to) && to->Count < Things.GetTable().FindItem(to->Id)->Overlap)
    {
        Things.Join(*from, *to);
        answer = {false, request.Way, from->Count, to->Count};
    }
    Field.Tell(answer);
    // Only after the answer has its counts: from points into this slot and must not be read once
    // it is cleared.
    if (!answer.IsRefused && from->Count == 0)
    {
        *first = {};
    }
}

void PracticeBags::Tidy(const TidyRequest& request)
{
    // The first slot stands for the whole container: it is found only if that is open and within
    // reach.
    const bool isDone = FindSlot({request.Container, 0}, request.Keeper) != nullptr;
    Field.Tell(ContainerTidied{!isDone, request.Container});
    if (isDone)
    {
        Things.Tidy(request.Container);
    }
}
