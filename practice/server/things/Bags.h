#pragma once

#include "practice/server/Area.h"
#include "practice/server/things/Things.h"

// Where the player keeps his things: he moves them about in his bags, and between them and the storage.
class PracticeBags final : public PracticeArea
{
public:
    explicit PracticeBags(PracticeField& field);

private:
    void Destroy(const NetMessage& request);
    void Move(const NetMessage& request);
    void Exchange(const NetMessage& request);
    void Exchange(const NetMessage& request, bool isSecondEmpty);
    void Split(const NetMessage& request);
    void Merge(const NetMessage& request);
    void Tidy(const NetMessage& request);
    void Transfer(const NetMessage& request);
    void MoveMoney(const NetMessage& request);

    // Those of a request, in one container. Null where there is none, and for the second one when it is the first
    // again.
    struct SlotPair
    {
        ThingRecord *First, *Second;
    };
    SlotPair FindSlots(const NetMessage& request, size_t offset = 5);
    // In a bag, or in a storage: the request ends with its keeper, and the player has to be with him.
    ThingRecord* FindSlot(const NetMessage& request, const ThingPlace& place);
    bool IsWithKeeper(uint32_t npc);

    PracticeThings& Things;
};
