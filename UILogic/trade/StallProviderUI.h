#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/trade/StallQuestion.h"
#include "UILogic/trade/StallWindow.h"

// The player's own stall. He drags things there from his bag, or clicks them there with the right button, and says for
// how much he sells them. His pets are there already, pale as long as they are not for sale.
class StallProviderUI final : public GameManager,
                              public StallWindow,
                              public IBagUIEvent,
                              public Singleton<StallProviderUI>
{
public:
    StallProviderUI() : StallWindow(450000) {}
    void SetUp() override;

private:
    const StallData& GetData() const override;
    bool OnClick(int32_t id) override;
    void OnShown() override;
    void OnHidden() override;
    void Refresh() override;
    void OnOwnStallChanged() override { RefreshLater(); }
    void OnStallNamed(uint32_t owner) override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;

    void ShowName();
    const PetData* FindPetToSell(int32_t slot) const;
    void AskPrice(const ThingPlace& place, int32_t slot);
    void AskPetPrice(uint32_t pet);
    void AskNewPrice();
    void AskToRemove(int32_t slot);
    void OpenOrClose();

    StallQuestion Question;
    uint64_t Switched = 0; // when he has last opened or closed it
};
