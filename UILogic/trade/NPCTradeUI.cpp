#include "UILogic/trade/NPCTradeUI.h"

#include "core/message/AskPlayer.h"
#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/thing/service/EquipmentMendManager.h"
#include "logic/world/PickMode.h"
#include "UILogic/cell/ThingCell.h"
#include "UILogic/MoneyTexts.h"
#include "UILogic/trade/NPCTradeConfirmUI.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 171001, FirstRow = 171010, RowCount = 10, PreviousPage = 171020, PageText = 171021,
                  NextPage = 171022, TabBar = 171023, FirstBuyBack = 171024, BuyBackCount = 6, GoldText = 171030,
                  MendOneButton = 171040, MendAllButton = 171041;
constexpr int32_t FirstGoodsCell = 171050; // in the rows, which have ids in the layout

void ShowPrice(const UI::IGUIElement& row, const Goods& goods)
{
    const Coins coins = SplitMoney(goods.Price);
    const bool isBound = goods.PaidWith == Currency::BindMoney;
    const struct
    {
        const char *Text, *Picture, *BoundPicture;
        uint32_t Count;
        bool IsShown;
    } parts[] = {{"GoldText", "GoldPic", "BanGoldPic", coins.Gold, goods.Price >= 10'000},
                 {"SilverText", "SilverPic", "BanSilverPic", coins.Silver, goods.Price >= 100},
                 {"CopperText", "CopperPic", "BanCopperPic", coins.Copper, true}};
    for (const auto& part : parts)
    {
        const UI::ElementRef<> text = row.FindChild(part.Text), picture = row.FindChild(part.Picture),
                               bound = row.FindChild(part.BoundPicture);
        text->SetText(Format(u"%u", part.Count));
        text->SetVisible(part.IsShown);
        picture->SetVisible(part.IsShown && !isBound);
        bound->SetVisible(part.IsShown && isBound);
    }
}
}

void NPCTradeUI::SetUp()
{
    Open("NPCTrade.xml", WindowId);
    Tabs = Find<UI::GUITabBar>(TabBar);
    for (int32_t row = 0; row < RowCount; ++row)
    {
        const UI::ElementRef<> cell = Find(FirstRow + row)->FindChild("ItemBtn");
        cell->SetID(FirstGoodsCell + row);
        Cells.Add(cell);
    }
    Cells.Add(FindAll(FirstBuyBack, BuyBackCount));
    SetHints({{MendOneButton, "ME_SP_MendSingle"}, {MendAllButton, "ME_SP_MendAll"}});
    NPCSellManager::Instance().AddListener(this);
    CurrencyManager::Instance().AddListener(this);
    OnBalanceChanged(Currency::Money);
}

void NPCTradeUI::OnShopOpened(bool isOpen)
{
    if (!isOpen)
    {
        Hide();
        return;
    }
    ItemBagsUI::Instance().AddListener(this);
    ShowTabs();
    Tabs->SelectTab(0);
    ShowPage(0);
    Show();
}

// Who has stopped dealing wants no answer either.
void NPCTradeUI::OnHidden()
{
    ItemBagsUI::Instance().RemoveListener(this);
    NPCTradeConfirmUI::Instance().Hide();
    PickMode::Instance().End();
    NPCSellManager::Instance().Close();
}

void NPCTradeUI::ShowTabs()
{
    const std::vector<uint8_t> tabs = NPCSellManager::Instance().GetGoods().GetTabs();
    for (int32_t i = 0; i < Tabs->GetTabCount(); ++i)
    {
        const bool isThere = size_t(i) < tabs.size();
        UI::GUIButton& button = *Tabs->GetTabButton(i);
        button.SetVisible(isThere);
        button.SetText(isThere ? GetMessageText(Format("NPCSellTab_%u", tabs[size_t(i)])) : u"");
    }
}

uint8_t NPCTradeUI::GetTab() const
{
    const std::vector<uint8_t> tabs = NPCSellManager::Instance().GetGoods().GetTabs();
    const auto tab = size_t(Tabs->GetCurrentTab());
    return tab < tabs.size() ? tabs[tab] : 0;
}

size_t NPCTradeUI::GetPageCount() const
{
    const size_t goods = NPCSellManager::Instance().GetGoods().GetGoods(GetTab()).size();
    return std::max<size_t>((goods + RowCount - 1) / RowCount, 1);
}

const Goods* NPCTradeUI::FindGoods(int32_t row) const
{
    const std::span<const Goods> goods = NPCSellManager::Instance().GetGoods().GetGoods(GetTab());
    const size_t index = Page * RowCount + size_t(row);
    return index < goods.size() ? &goods[index] : nullptr;
}

void NPCTradeUI::ShowPage(size_t page)
{
    Page = std::min(page, GetPageCount() - 1);
    for (int32_t i = 0; i < RowCount; ++i)
    {
        const UI::ElementRef<> row = Find(FirstRow + i);
        const Goods* goods = FindGoods(i);
        row->SetVisible(goods != nullptr);
        if (goods)
        {
            const UI::ElementRef<> name = row->FindChild("ItemName");
            name->SetText(goods->Sample->GetName());
            ShowPrice(*row, *goods);
        }
    }
    Find(PageText)->SetText(Format(u"%u/%u", uint32_t(Page + 1), uint32_t(GetPageCount())));
    Find(PreviousPage)->SetEnable(Page > 0);
    Find(NextPage)->SetEnable(Page + 1 < GetPageCount());
    Cells.RefreshAll();
}

CellView NPCTradeUI::GetCell(int32_t id) const
{
    if (id >= FirstGoodsCell)
    {
        const Goods* goods = FindGoods(id - FirstGoodsCell);
        return ShowThing(goods ? goods->Sample.get() : nullptr);
    }
    const auto& sold = NPCSellManager::Instance().GetBuyBackList();
    const auto index = size_t(id - FirstBuyBack);
    return ShowThing(index < sold.size() ? sold[index].get() : nullptr);
}

void NPCTradeUI::OnCellClick(int32_t id, bool rightButton)
{
    if (id >= FirstGoodsCell)
    {
        Choose(id - FirstGoodsCell, rightButton);
    }
    else if (rightButton)
    {
        NPCSellManager::Instance().BuyBack(size_t(id - FirstBuyBack));
    }
}

// A right click buys one at once.
void NPCTradeUI::Choose(int32_t row, bool rightButton)
{
    const Goods* goods = FindGoods(row);
    if (!goods)
    {
        return;
    }
    const GoodsKey key = {GetTab(), goods->Index, goods->Sample->GetId(), goods->Price, goods->PaidWith};
    const auto buy = [key](uint32_t count) { NPCSellManager::Instance().Buy(key, count); };
    rightButton ? buy(1) : NPCTradeConfirmUI::Instance().Open(*goods, buy);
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
    AskPlayer(FillText("ME_MendALLCue", {{u"{%gNum}", Format(u"%u", cost.Gold)},
                                         {u"{%sNum}", Format(u"%u", cost.Silver)},
                                         {u"{%bNum}", Format(u"%u", cost.Copper)}}),
              [this, price]
              {
                  EquipmentMendManager& mending = EquipmentMendManager::Instance();
                  mending.GetMendAllCost() > price ? MendAll() : mending.MendAll(NPCSellManager::Instance().GetNpc());
              });
}

bool NPCTradeUI::OnClick(int32_t id)
{
    switch (id)
    {
    case PreviousPage: ShowPage(Page - std::min<size_t>(Page, 1)); return true;
    case NextPage: ShowPage(Page + 1); return true;
    case MendOneButton:
        PickMode::Instance().Begin(
            GameCursor::Appraise, [](const ThingPlace& place)
            { EquipmentMendManager::Instance().MendOne(NPCSellManager::Instance().GetNpc(), place); });
        return true;
    case MendAllButton: MendAll(); return true;
    default: break;
    }
    const int32_t row = id - FirstRow;
    const bool isRow = row >= 0 && row < RowCount;
    if (isRow)
    {
        Choose(row, false);
    }
    return isRow;
}

bool NPCTradeUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        ShowPage(0);
    }
    const int32_t row = event.Is(UI::GUINotice::RightClicked) ? event.Element->GetID() - FirstRow : -1;
    if (row >= 0 && row < RowCount)
    {
        Choose(row, true);
        return true;
    }
    return Cells.OnEvent(event);
}

void NPCTradeUI::OnBalanceChanged(Currency currency)
{
    if (currency == Currency::Money)
    {
        MoneyTexts{FindAll(GoldText, 3)}.Show(CurrencyManager::Instance().Get(currency));
    }
}

bool NPCTradeUI::OnBagSlotAction(const ThingPlace& place, Action action)
{
    if (action != Action::Click)
    {
        NPCSellManager::Instance().Sell(place);
    }
    return action != Action::Click;
}
