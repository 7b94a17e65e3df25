#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/UseItemManager.h"
#include "logic/service/WorkService.h"

enum class EnlargeWork : int32_t
{
    Bag = 0,
    StorageChoice = 1, // with money, or with a sack for it
    Storage = 2
};

// The player buys more places in his bag and his storage, one dearer than the other. The places themselves come with
// the records of the containers.
class EnlargeThingContainerMgr final : public WorkService,
                                       public IUseItemEvent,
                                       public Singleton<EnlargeThingContainerMgr>
{
public:
    EnlargeThingContainerMgr();

    void SetUp() override;
    void Release() override;

    const char* Check(const Thing& thing, int32_t slot) const override;

    // That he can still buy.
    static uint32_t GetClosedSlots(ContainerType type);
    // For so many more.
    uint64_t GetCost(ContainerType type, uint32_t slots) const;
    // The player reads why not.
    void RequestSlots(ContainerType type, uint32_t slots);
    // As if the player had chosen it in a talk with the keeper.
    void OfferStorage(uint32_t keeper) { OnTalkEntrySelected(keeper, uint32_t(EnlargeWork::StorageChoice)); }
    // From the choice to the places for money.
    void ShowStorage() { Open(int32_t(EnlargeWork::Storage), GetNpc()); }
    // With the first sack for it that he has. He is asked first.
    void RequestStorageByItem();

private:
    struct PlacePrice
    {
        uint32_t NormalBag = 0, NormalStorage = 0;
    };
    static constexpr int32_t SackSlot = 0;

    void SendSack(uint64_t sack);
    void OnCount(const EnlargeCount& count);
    void OnAnswer(const EnlargeAnswer& answer);
    void OnSackUsed(const UseSackAnswer& answer);
    void OnItemUsed(uint32_t thing) override;

    std::vector<PlacePrice> PlacePrices;
    std::map<ContainerType, uint8_t> Counts;
};
