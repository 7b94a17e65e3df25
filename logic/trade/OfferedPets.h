#pragma once

#include "logic/pet/PetLock.h"
#include "logic/trade/TradeLog.h"
#include "records/TradeRecords.h"

// The same for pets.
class OfferedPets
{
public:
    static constexpr int32_t SlotCount = 3;

    const PetRecord* Get(TradeSide side, size_t slot) const; // null for an empty slot
    bool IsWaiting() const;                                  // for an answer of the server
    bool HasRoom() const;                                    // the player can have all that he gets

    // These two ask the server, and are false when there is nothing to ask. The player reads why not.
    bool Put(uint32_t pet);
    bool Remove(size_t slot);
    OfferChange Settle(const PetOffered& answer, TradeLog& log);
    OfferChange Settle(const PetTakenBack& answer, bool canChange, TradeLog& log);
    // One can leave the player, or be called out by the server.
    OfferChange Review(bool canChange);

    // Whether the other one has had another one there, or none.
    bool IsNew(size_t slot, const PetRecord* pet) const;
    void SetOther(size_t slot, std::shared_ptr<const PetRecord> pet, TradeLog& log);

private:
    struct OwnPet
    {
        PetLock Lock;
        bool IsOffered = false; // the server knows of it
        bool IsWaiting = false; // to be offered, or to be taken back
    };
    std::array<OwnPet, SlotCount> OwnPets;
    std::array<std::shared_ptr<const PetRecord>, SlotCount> OtherPets;
};
