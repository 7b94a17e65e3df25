#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/social/Petitions.h"
#include "logic/trade/TradeManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/trade/TradePets.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/MoneyTexts.h"

// A trade with another player: what each of them offers, and the steps to its end. A right click in the bag offers a
// thing, one on the offer takes it back. Before that, it asks the player whether he wants to trade.
class TradeUI final : public GameManager,
                      public LayoutWindow,
                      public ICellOwner,
                      public ITradeEvent,
                      public IBagUIEvent,
                      public Singleton<TradeUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Pets.OnEvent(event) || Cells.OnEvent(event); }
    void OnHidden() override;
    void Refresh() override;

    CellView GetCell(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnTradeWanted(const PlayerObject* asker) override;
    void OnTradeOpened(bool isOpen) override;
    void OnTradeChanged() override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    void Lock();

    Petitions Wishes;
    MoneyTexts OwnMoney, OtherMoney;
    uint64_t Corrected = 0; // his money, when
    CellGroup Cells{*this};
    TradePets Pets;
    UI::ElementRef<> PetWindow; // in which a layout may have them, beside the first one
};
