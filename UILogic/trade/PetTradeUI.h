#pragma once

#include "logic/pet/PetEventHub.h"
#include "logic/trade/TradeManager.h"
#include "UILogic/LayoutWindow.h"
#include "UILogic/pet/PetList.h"

// The pets in a trade, beside its window: what each of them offers, and all that the player has. It is there when one
// of them has any.
class PetTradeUI final : public LayoutWindow, public ITradeEvent, public IPetEvent
{
public:
    void SetUp();

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
    void OnTradeOpened(bool) override { OnTradeChanged(); }
    void OnTradeChanged() override;
    void OnPetsChanged() override { OnTradeChanged(); }

    RowTable Own, Other; // what they offer, by slot
    PetList Pets;
};
