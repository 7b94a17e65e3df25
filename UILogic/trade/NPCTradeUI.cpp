/*
 * Runs an NPC's shop: buying, buying back, selling from the bags and mending. The NPCSellManager
 * opens and closes the window, which listens to the bags only in between. The cells are of two
 * kinds, goods in the rows and things to buy back, told apart by their ids; the base handles the
 * first kind. Deals are only passed on to the managers, and the window changes neither goods nor
 * balance itself.
 */
#include "UILogic/trade/NPCTradeUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/service/EquipmentMendManager.h"
#include "logic/world/control/PickMode.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/trade/NPCTradeConfirmUI.h"

namespace
{
constexpr int32_t WindowId = 171001, FirstRow = 171010, RowCount = 10, PreviousPage = 171020, PageText = 171021,
                  NextPage = 171022, TabBar = 171023, FirstBuyBack = 171024, BuyBackCount = 6, GoldText = 171030,
                  MendOneButton = 171040, MendAllButton = 171041;
// Ten ids from here on, 171050 to 171059, must stay clear of the buy-back places 171024 to 171029,
// as IsGoodsCell goes by the range alone.
constexpr int32_t FirstGoodsCell = 171050; // in the rows, which have ids in the layout
}

NPCTradeUI::NPCTradeUI()
    : GoodsWindow({.TabBar = TabBar,
                   .FirstRow = FirstRow,
                   .RowCount = RowCount,
                   .FirstCell = FirstGoodsCell,
                   .PreviousPage = PreviousPage,
                   .NextPage = NextPage,
                   .PageText = PageText,
                   .TabTexts = "NPCSellTab_"})
{
}

void NPCTradeUI::SetUp()
{
    OpenGoods("NPCTrade.xml", WindowId);
    // Joins the group that OpenGoods has filled, so a repaint of the goods also renews what can be
    // bought back.
    Cells.Add(FindAll(FirstBuyBack, BuyBackCount));
    SetHints({{MendOneButton, "ME_SP_MendSingle"}, {MendAllButton, "ME_SP_MendAll"}});
    NPCSellManager::Instance().AddListener(this);
    Balances.Add(Currency::Money, FindAll(GoldText, 3));
}

void NPCTradeUI::OnShopOpened(bool isOpen)
{
    if (!isOpen)
    {
        Hide();
        return;
    }
    // Only for as long as the shop is open, because OnBagSlotAction sells; OnHidden takes it back.
    ItemBagsUI::Instance().AddListener(this);
    ShowGoods();
    Show();
}

// Open questions about the deal end with it.
void NPCTradeUI::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
    NPCTradeConfirmUI::Instance().Hide();
    // Ends a pick that the mend button began, whose function asks for the NPC of this shop.
    PickMode::Instance().End();
    NPCSellManager::Instance().Close();
}

CellView NPCTradeUI::GetCell(int32_t id) const
{
    if (IsGoodsCell(id))
    {
        return GoodsWindow::GetCell(id);
    }
    const auto& sold = NPCSellManager::Instance().GetBuyBackList();
    // Id 171026 is index 2. With only two things sold this is past the end, and the cell is drawn
    // without a thing.
    const auto index = size_t(id - FirstBuyBack);
    return ShowThing(index < sold.size() ? sold[index].get() : nullptr);
}

void NPCTradeUI::OnCellClick(int32_t id, bool rightButton)
{
    if (IsGoodsCell(id))
    {
        GoodsWindow::OnCellClick(id, rightButton);
    }
    else if (rightButton)
    {
        // A left click on these places does nothing.
        NPCSellManager::Instance().BuyBack(size_t(id - FirstBuyBack));
    }
}

// A right click buys one at once.
void NPCTradeUI::OnGoodsClick(const Goods& goods, bool rightButton)
{
    // Holds the key rather than the goods, since the list may have changed by the time the
    // question is answered.
    const auto buy = [key = MakeKey(goods)](uint32_t count) { NPCSellManager::Instance().Buy(key, count); };
    rightButton ? buy(1) : NPCTradeConfirmUI::Instance().Open(goods, buy);
}

void NPCTradeUI::ShowCoin(const UI::IGUIElement& row, size_t coin, bool isShown, Currency paidWith)
{
    constexpr const char *plain[] = {"GoldPic", "SilverPic", "CopperPic"},
                         *bound[] = {"BanGoldPic", "BanSilverPic", "BanCopperPic"};
    // Each coin has a plain and a bound picture in the row. At most one is visible, and neither
    // when ShowPrice leaves the coin out.
    const bool isBound = paidWith == Currency::BindMoney;
    UI::ElementRef<>(row.FindChild(plain[coin]))->SetVisible(isShown && !isBound);
    UI::ElementRef<>(row.FindChild(bound[coin]))->SetVisible(isShown && isBound);
}

// When it costs more by the time of his answer, he is asked again.
void NPCTradeUI::MendAll()
{
    const EquipmentMendManager& mending = EquipmentMendManager::Instance();
    if (!mending.CanMendAll())
    {
        return;
    }
    const uint32_t price = mending.GetMendAllCost();
    const Coins cost = SplitMoney(price);
    // Offers the sum as a whole and coin by coin, so the message can use either form.
    AskPlayer(FillText("ME_MendALLCue", {{u"{%Money}", DescribeMoney(price, true)},
                                         {u"{%gNum}", Format(u"%u", cost.Gold)},
                                         {u"{%sNum}", Format(u"%u", cost.Silver)},
                                         {u"{%bNum}", Format(u"%u", cost.Copper)}}),
              [this, price]
              {
                  EquipmentMendManager& mending = EquipmentMendManager::Instance();
                  // Asked at 500, he pays without another question if it is 450 by now, while 620
                  // leads back to MendAll. That starts with CanMendAll again, so no new question
                  // comes up when mending is no longer possible.
                  mending.GetMendAllCost() > price ? MendAll() : mending.MendAll(NPCSellManager::Instance().GetNpc());
              });
}

bool NPCTradeUI::OnClick(int32_t id)
{
    switch (id)
    {
    case MendOneButton:
        // The button only begins the picking. The mending follows once a place is picked, and the
        // NPC is looked up then, not now.
        PickMode::Instance().Begin(
            GameCursor::Appraise, [](const ThingPlace& place)
            { EquipmentMendManager::Instance().MendOne(NPCSellManager::Instance().GetNpc(), place); });
        return true;
    case MendAllButton: MendAll(); return true;
    default: return GoodsWindow::OnClick(id);
    }
}

bool NPCTradeUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    // A plain click is not taken up here and gives false. Other actions on a slot offer its thing
    // for sale and give true, whatever comes of the sale.
    if (action != Action::Click)
    {
        NPCSellManager::Instance().Sell(place);
    }
    return action != Action::Click;
}
