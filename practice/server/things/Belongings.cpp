/*
 * Gives a new role its open slots and starting money, and finds the slot that belongs to a place.
 */
#include "practice/server/things/Belongings.h"

#include "Lib_Base/Inc/FindMapValue.h"

PracticeBelongings::PracticeBelongings()
{
    for (const auto& [type, count] : {std::pair(ContainerType::NormalBag, 45),
                                      {ContainerType::QuestBag, 20},
                                      {ContainerType::NormalStorage, 40},
                                      {ContainerType::RewardStorage, 20},
                                      {ContainerType::Worn, 13}})
    {
        Slots[type].resize(size_t(count));
    }
    // The marks only group digits: 1'23'45 is 12345 and 50'00 is 5000.
    Money = {{Currency::Money, 1'23'45},
             {Currency::StoredMoney, 0},
             {Currency::BindMoney, 50'00},
             {Currency::Crystal, 120},
             {Currency::BindCrystal, 30}};
}

ThingRecord* PracticeBelongings::Find(const ThingPlace& place)
{
    std::vector<ThingRecord>* slots = FindMapValue(Slots, place.Container);
    // A negative slot becomes a huge number in the cast and fails the comparison, so -1 gives
    // null. The pointer holds only until the container is resized.
    return slots && size_t(place.Slot) < slots->size() ? &(*slots)[size_t(place.Slot)] : nullptr;
}

ThingRecord* PracticeBelongings::FindInBag(const ThingPlace& place)
{
    return IsBag(place.Container) ? Find(place) : nullptr;
}
