/*
 * Keeps the things that both sides offer in a trade. An own slot holds a lock in Asked from Put
 * until the server answers, then in Offered until the thing is taken back, and Shown remembers the
 * record that the player agreed to. Review compares Shown with what now lies in the bag, and
 * reports Wrong if they differ when nothing may change any more. The slots of the other side are
 * simply replaced by SetOther, and both sides write to the log.
 */
#include "logic/trade/OfferedThings.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"

#include <algorithm>

using enum TradeSide;
using enum TradeLogRecord::Kind;

static void TellThing(const char* key, const Thing* thing)
{
    if (thing)
    {
        TellPlayerText(key, GetMessageText(key) + thing->GetName() + Format(u"*%u", thing->GetCount()));
    }
}

const Thing* OfferedThings::Get(TradeSide side, int32_t slot) const
{
    if (slot < 0 || slot >= SlotCount)
    {
        return nullptr;
    }
    if (side == Other)
    {
        return OtherThings[size_t(slot)].get();
    }
    // The thing is looked up in its place each time, so the caller sees its present state, not the
    // one in Shown.
    const std::optional<ThingPlace> place = OwnSlots[size_t(slot)].Offered.GetPlace();
    return place ? FindThing(*place) : nullptr;
}

int32_t OfferedThings::FindFreeSlot() const
{
    // A slot still waiting for its answer is taken too, or two quick offers would go to the same
    // one.
    const auto free = std::ranges::find_if(OwnSlots, [](const OwnSlot& slot) { return !slot.Asked && !slot.Offered; });
    return free == OwnSlots.end() ? -1 : int32_t(free - OwnSlots.begin());
}

bool OfferedThings::IsWaiting() const
{
    return std::ranges::any_of(OwnSlots, [](const OwnSlot& slot) { return slot.Asked || slot.IsLeaving; });
}

bool OfferedThings::Put(const ThingPlace& place, int32_t slot)
{
    const Thing* thing = FindThing(place);
    const bool isSlot = slot >= 0 && slot < SlotCount;
    if (!isSlot || place.Container != ContainerType::NormalBag || !thing || thing->IsLocked())
    {
        return false;
    }
    if (thing->GetHead().IsBound)
    {
        TellPlayer("TradeThingisBind");
        return false;
    }
    OwnSlot& own = OwnSlots[size_t(slot)];
    if (own.Asked || own.Offered)
    {
        return false;
    }
    // Locked before the server is asked, so the thing cannot be put into a second slot while the
    // answer is on its way.
    own.Asked = ThingLock(place, ThingLockState::Trade);
    SendRecord(OfferThingRequest{place, uint8_t(slot)});
    return true;
}

OfferChange OfferedThings::Settle(const TradeThingAnswer& answer, TradeLog& log)
{
    if (answer.Slot >= SlotCount)
    {
        return OfferChange::None;
    }
    OwnSlot& slot = OwnSlots[answer.Slot];
    const bool isDone = answer.Given == TradeResult::Done;
    // This answer is not for the thing waiting here. A yes is harmless if that thing is already
    // offered; for one that is neither, the server would give what the player does not see.
    if (slot.Asked.GetPlace() != answer.Place)
    {
        const bool isKnown = slot.Offered.GetPlace() == answer.Place;
        return isDone && !isKnown ? OfferChange::Wrong : OfferChange::None;
    }
    // Taken out of the slot in either case. After a refusal the lock ends with this variable, and
    // the thing is free again.
    ThingLock asked = std::exchange(slot.Asked, {});
    if (isDone)
    {
        slot.Shown = FindThing(answer.Place)->GetRecord();
        slot.Offered = std::move(asked);
        log.Note({.Side = Own, .What = Added, .Slot = answer.Slot, .Copy = Thing::Create(slot.Shown)});
    }
    return OfferChange::Made;
}

bool OfferedThings::Remove(int32_t slot)
{
    // An empty slot or one out of range stops at Get, and a second click finds IsLeaving already
    // set.
    const bool isAsked = Get(Own, slot) && !std::exchange(OwnSlots[size_t(slot)].IsLeaving, true);
    if (isAsked)
    {
        SendRecord(TakeThingBackRequest{uint8_t(slot)});
    }
    return isAsked;
}

OfferChange OfferedThings::Settle(const TradeRemovalAnswer& answer, bool canChange, TradeLog& log)
{
    if (answer.Slot >= SlotCount)
    {
        return OfferChange::None;
    }
    OwnSlot& slot = OwnSlots[answer.Slot];
    // The wait is over even if the server refuses; the thing then stays offered.
    slot.IsLeaving = false;
    if (answer.Given == TradeResult::Done && slot.Offered)
    {
        if (!canChange)
        {
            return OfferChange::Wrong; // the other one has locked for it, and he may still give it
        }
        log.Note({.Side = Own, .What = Removed, .Slot = answer.Slot, .Copy = Thing::Create(slot.Shown)});
        // Empties the slot first; the old locks go only at the end of this block.
        const OwnSlot freed = std::exchange(slot, {});
    }
    return OfferChange::Made;
}

OfferChange OfferedThings::Review(bool canChange, bool mayLeave)
{
    for (OwnSlot& slot : OwnSlots)
    {
        const std::optional<ThingPlace> place = slot.Offered.GetPlace();
        // An empty slot gives an empty record, equal to its empty Shown. If 3 of 10 offered pieces
        // are used up, the record says 7 and differs: Shown follows while changes are allowed,
        // otherwise the offer is Wrong.
        const ThingRecord record = place ? FindThing(*place)->GetRecord() : ThingRecord();
        // A thing that leaves as the trade is carried out keeps its Shown, which TellResult needs
        // afterwards.
        if (record == slot.Shown || (!place && mayLeave))
        {
            continue;
        }
        if (!canChange)
        {
            return OfferChange::Wrong;
        }
        slot.Shown = record;
    }
    return OfferChange::Made;
}

bool OfferedThings::IsNew(size_t slot, const Thing* thing) const
{
    // Nothing counts as an empty record, so an empty slot that stays empty is not new.
    const auto getRecord = [](const Thing* each) { return each ? each->GetRecord() : ThingRecord(); };
    return slot < OtherThings.size() && getRecord(OtherThings[slot].get()) != getRecord(thing);
}

void OfferedThings::SetOther(size_t slot, std::shared_ptr<const Thing> thing, TradeLog& log)
{
    // IsNew has to come first, as the slot is not checked here. A replaced thing is logged as
    // removed and then as added.
    const std::shared_ptr<const Thing> before = std::exchange(OtherThings[slot], thing);
    if (before)
    {
        log.Note({.Side = Other, .What = Removed, .Slot = slot, .Copy = before});
    }
    if (thing)
    {
        log.Note({.Side = Other, .What = Added, .Slot = slot, .Copy = thing});
    }
}

void OfferedThings::TellResult() const
{
    for (const OwnSlot& slot : OwnSlots)
    {
        // Taken from Shown, because by now the things themselves may have left the bag.
        TellThing("Trade_You_Lost", Thing::Create(slot.Shown).get());
    }
    for (const auto& thing : OtherThings)
    {
        TellThing("Trade_You_Get", thing.get());
    }
}
