/*
 * Keeps the pets that both sides offer in a trade. Put locks an own pet, marks it as waiting and
 * asks the server, whose answer makes it offered or empties the slot again; Remove and its answer
 * lead the way back. Review finds pets whose lock no longer holds. The slots of the other side
 * have no such steps: IsNew compares, SetOther replaces, and the log gets both.
 */
#include "logic/trade/OfferedPets.h"

#include "core/message/SendRecord.h"
#include "core/message/TellPlayer.h"
#include "logic/pet/PetSysManager.h"

#include <algorithm>

using enum TradeSide;
using enum TradeLogRecord::Kind;

static std::shared_ptr<const PetRecord> Copy(const PetLock& pet)
{
    // The log needs the pet as it is now, so the record is copied instead of shared. The lock must
    // hold a pet, as the pointer is followed unchecked.
    return std::make_shared<const PetRecord>(*pet.GetPet());
}

const PetRecord* OfferedPets::Get(TradeSide side, size_t slot) const
{
    if (slot >= SlotCount)
    {
        return nullptr;
    }
    const OwnPet& own = OwnPets[slot];
    // An own pet counts only once the server has accepted it; while it waits for that, the slot
    // looks empty.
    return side == Other ? OtherPets[slot].get() : own.IsOffered ? own.Lock.GetPet() : nullptr;
}

bool OfferedPets::IsWaiting() const
{
    return std::ranges::any_of(OwnPets, &OwnPet::IsWaiting);
}

bool OfferedPets::HasRoom() const
{
    const size_t given = size_t(std::ranges::count_if(OwnPets, &OwnPet::IsOffered));
    const size_t gained = size_t(std::ranges::count_if(OtherPets, [](const auto& pet) { return pet != nullptr; }));
    // Pets given away still stand in the list: with 5 of them, 1 given and 2 gained, 5 - 1 + 2 = 6
    // must not exceed MostPets.
    return PetSysManager::Instance().GetPetList().size() - given + gained <= PetSysManager::MostPets;
}

bool OfferedPets::Put(uint32_t pet)
{
    const auto find = [this](uint32_t id)
    { return std::ranges::find(OwnPets, id, [](const OwnPet& own) { return own.Lock.GetId(); }); };
    if (find(pet) != OwnPets.end())
    {
        return false; // a double click
    }
    // An empty lock has the id 0, so the search for 0 gives the first free slot.
    const auto free = find(0);
    PetLock lock = free == OwnPets.end() ? PetLock() : PetLock(pet, PetSysManager::InTrade);
    if (!lock)
    {
        TellPlayer(free == OwnPets.end() ? "Trade_PetUpLimit" : "Trade_PetBusy");
        return false;
    }
    *free = {.Lock = std::move(lock), .IsWaiting = true};
    SendRecord(OfferPetRequest{uint32_t(free - OwnPets.begin()), pet});
    return true;
}

OfferChange OfferedPets::Settle(const PetOffered& answer, TradeLog& log)
{
    if (answer.Slot >= SlotCount)
    {
        return OfferChange::None;
    }
    OwnPet& own = OwnPets[answer.Slot];
    const bool isHere = own.Lock && own.Lock.GetId() == answer.Pet;
    if (!isHere || own.IsOffered)
    {
        // A yes for a pet that is not held in this slot means that the server offers something
        // else than the player sees. A no, or an answer that comes twice, changes nothing.
        return answer.IsDone && !isHere ? OfferChange::Wrong : OfferChange::None;
    }
    own.IsWaiting = false;
    own.IsOffered = answer.IsDone;
    if (answer.IsDone)
    {
        log.Note({.Side = Own, .What = Added, .Slot = answer.Slot, .Pet = Copy(own.Lock)});
    }
    else
    {
        // The slot is empty before the old lock goes at the end of this block, so whatever that
        // sets off finds it free.
        const OwnPet refused = std::exchange(own, {});
    }
    return OfferChange::Made;
}

bool OfferedPets::Remove(size_t slot)
{
    // Get comes first: it checks the range and that the pet is offered. The exchange then lets
    // only the first click ask.
    const bool isAsked = Get(Own, slot) && !std::exchange(OwnPets[slot].IsWaiting, true);
    if (isAsked)
    {
        SendRecord(TakePetBackRequest{uint32_t(slot), OwnPets[slot].Lock.GetId()});
    }
    return isAsked;
}

OfferChange OfferedPets::Settle(const PetTakenBack& answer, bool canChange, TradeLog& log)
{
    if (!Get(Own, answer.Slot))
    {
        return OfferChange::None;
    }
    OwnPet& own = OwnPets[answer.Slot];
    own.IsWaiting = false;
    if (answer.IsDone)
    {
        if (!canChange)
        {
            return OfferChange::Wrong; // as with a thing
        }
        log.Note({.Side = Own, .What = Removed, .Slot = answer.Slot, .Pet = Copy(own.Lock)});
        const OwnPet freed = std::exchange(own, {});
    }
    return OfferChange::Made;
}

OfferChange OfferedPets::Review(bool canChange)
{
    // The id outlives the hold on the pet, which tells a lost pet from an empty slot with its id
    // of 0.
    const auto isGone = [](const OwnPet& own) { return own.Lock.GetId() != 0 && !own.Lock; };
    if (std::ranges::none_of(OwnPets, isGone))
    {
        return OfferChange::None;
    }
    // Decided before any slot is touched, so Wrong leaves the offer as it was.
    if (!canChange)
    {
        return OfferChange::Wrong;
    }
    for (OwnPet& own : OwnPets)
    {
        if (isGone(own))
        {
            own = {};
        }
    }
    return OfferChange::Made;
}

bool OfferedPets::IsNew(size_t slot, const PetRecord* pet) const
{
    // No pet counts as an empty record, so two empty slots are equal, and pets are compared by
    // content instead of by pointer.
    const auto getRecord = [](const PetRecord* each) { return each ? *each : PetRecord(); };
    return slot < OtherPets.size() && getRecord(OtherPets[slot].get()) != getRecord(pet);
}

void OfferedPets::SetOther(size_t slot, std::shared_ptr<const PetRecord> pet, TradeLog& log)
{
    // The slot is not checked here; IsNew does that and has to come first.
    const std::shared_ptr<const PetRecord> before = std::exchange(OtherPets[slot], pet);
    if (before)
    {
        log.Note({.Side = Other, .What = Removed, .Slot = slot, .Pet = before});
    }
    if (pet)
    {
        log.Note({.Side = Other, .What = Added, .Slot = slot, .Pet = pet});
    }
}
