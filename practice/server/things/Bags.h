#pragma once

#include "practice/server/Area.h"
#include "practice/server/things/Things.h"
#include "records/ContainerRecords.h"
#include "records/MoneyRecords.h"

// Where the player keeps his things: he moves them about in his bags, and between them and the storage.
class PracticeBags final : public PracticeArea
{
public:
    explicit PracticeBags(PracticeField& field);

private:
    void Destroy(const DestroyRequest& request);
    void Move(const MoveRequest& request);
    void Exchange(const ExchangeRequest& request);
    void Split(const SplitRequest& request);
    void Merge(const MergeRequest& request);
    void Tidy(const TidyRequest& request);
    void Transfer(const TransferRequest& request);
    void MoveMoney(const MoveMoneyRequest& request);

    // In a bag, or in a storage while the player is with its keeper. Null where there is none.
    ThingRecord* FindSlot(const ThingPlace& place, uint32_t keeper);
    bool IsWithKeeper(uint32_t npc);
    // Both ends of a way. The second one is null when it is the first again.
    struct SlotPair
    {
        ThingRecord *First, *Second;
    };
    SlotPair FindSlots(const ThingWay& way, uint32_t keeper);
    // False when the first slot is empty, or the second one is not what it should be.
    bool Swap(const SlotPair& slots, bool isSecondEmpty);

    PracticeThings& Things;
};
