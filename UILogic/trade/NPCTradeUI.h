#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/trade/NPCSellManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/trade/GoodsWindow.h"
#include "UILogic/window/BalanceTexts.h"

// A merchant's shop: his goods, page by page, what the player has sold him, and the way to have things mended. A right
// click in the bag sells.
class NPCTradeUI final : public GameManager,
                         public GoodsWindow,
                         public INPCSellEvent,
                         public IBagUIEvent,
                         public Singleton<NPCTradeUI>
{
public:
    NPCTradeUI();
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    void OnHidden() override;

    const GoodsList& GetList() const override { return NPCSellManager::Instance().GetGoods(); }
    void OnGoodsClick(const Goods& goods, bool rightButton) override;
    void ShowCoin(const UI::IGUIElement& row, size_t coin, bool isShown, Currency paidWith) override;
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnShopOpened(bool isOpen) override;
    void OnBuyBackChanged() override { Cells.RefreshAll(); }
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    void MendAll();

    BalanceTexts Balances;
};
