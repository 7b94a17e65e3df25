#pragma once

#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/trade/NPCSellManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/ItemBagsUI.h"
#include "UILogic/LayoutWindow.h"

// A merchant's shop: his goods, page by page, what the player has sold him, and the way to have things mended. A right
// click in the bag sells.
class NPCTradeUI final : public GameManager,
                         public LayoutWindow,
                         public ICellOwner,
                         public INPCSellEvent,
                         public ICurrencyEvent,
                         public IBagUIEvent,
                         public Singleton<NPCTradeUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override;

    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnShopOpened(bool isOpen) override;
    void OnBuyBackChanged() override { Cells.RefreshAll(); }
    void OnBalanceChanged(Currency currency) override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    void ShowTabs();
    void ShowPage(size_t page);
    size_t GetPageCount() const;
    uint8_t GetTab() const;
    // Of the page that is shown, from 0 on. Null without one.
    const Goods* FindGoods(int32_t row) const;
    void Choose(int32_t row, bool rightButton);
    void MendAll();

    UI::ElementRef<UI::GUITabBar> Tabs;
    CellGroup Cells{*this};
    size_t Page = 0;
};
