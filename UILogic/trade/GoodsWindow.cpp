/*
 * Shows goods from a list that the derived class supplies, a fixed number of rows at a time. The
 * current tab and Page decide which goods a row stands for, and FindGoods works this out anew for
 * drawing, cells and clicks, so nothing is stored per row. Changes of page go through ShowPage,
 * which fills the rows, tells the derived class and then repaints the cells. OpenGoods has to run
 * first, since it finds the tab bar and numbers the cells.
 */
#include "UILogic/trade/GoodsWindow.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "UILogic/cell/ThingCell.h"

#include <algorithm>

void GoodsWindow::OpenGoods(std::string_view layout, int32_t window)
{
    Open(layout, window);
    Tabs = Find<UI::GUITabBar>(Ids.TabBar);
    for (int32_t row = 0; row < Ids.RowCount; ++row)
    {
        // The cells have the same name in each row, so they are looked up within it and get ids of
        // their own. GetCell and OnCellClick subtract FirstCell to get the row back.
        const UI::ElementRef<> cell = Find(Ids.FirstRow + row)->FindChild("ItemBtn");
        cell->SetID(Ids.FirstCell + row);
        Cells.Add(cell);
    }
}

void GoodsWindow::ShowGoods()
{
    ShowTabs();
    // The derived windows call this before Show, so IsShown still tells whether the player was
    // looking already. If not, or if his tab is gone from the list, he starts at the first tab and
    // page.
    if (IsShown() && size_t(Tabs->GetCurrentTab()) < GetList().GetTabs().size())
    {
        ShowPage(Page);
        return;
    }
    Tabs->SelectTab(0);
    ShowPage(0);
}

void GoodsWindow::ShowTabs()
{
    const std::vector<uint8_t> tabs = GetList().GetTabs();
    for (int32_t i = 0; i < Tabs->GetTabCount(); ++i)
    {
        const bool isThere = size_t(i) < tabs.size();
        UI::GUIButton& button = *Tabs->GetTabButton(i);
        button.SetVisible(isThere);
        // The number in the list picks the text, not the position: with tabs 2 and 5, the second
        // button gets the text whose key ends in 5.
        button.SetText(isThere ? GetMessageText(std::string(Ids.TabTexts) + std::to_string(tabs[size_t(i)])) : u"");
    }
}

uint8_t GoodsWindow::GetTab() const
{
    const std::vector<uint8_t> tabs = GetList().GetTabs();
    const auto tab = size_t(Tabs->GetCurrentTab());
    return tab < tabs.size() ? tabs[tab] : 0;
}

size_t GoodsWindow::GetPageCount() const
{
    const size_t goods = GetList().GetGoods(GetTab()).size(), rows = size_t(Ids.RowCount);
    // Rounds up: 21 goods in 10 rows make (21 + 9) / 10 = 3 pages. An empty tab still counts as
    // one page, which keeps the subtraction in ShowPage from wrapping.
    return std::max<size_t>((goods + rows - 1) / rows, 1);
}

const Goods* GoodsWindow::FindGoods(int32_t row) const
{
    const std::span<const Goods> goods = GetList().GetGoods(GetTab());
    // With 10 rows, row 3 of page 2 is index 23. The row must not be negative, as the sum would
    // wrap into the page before; ClickRow checks this for clicks.
    const size_t index = Page * size_t(Ids.RowCount) + size_t(row);
    return index < goods.size() ? &goods[index] : nullptr;
}

GoodsKey GoodsWindow::MakeKey(const Goods& goods) const
{
    // Holds values and no pointer, so it can outlive the list. The tab is the one shown now, so
    // the goods must come from it.
    return {GetTab(), goods.Index, goods.Sample->GetId(), goods.Price, goods.PaidWith, goods.Sample->GetCount()};
}

void GoodsWindow::ShowPage(size_t page)
{
    // Cuts off what is too far: the SIZE_MAX of the last-page arrow, or a page that is gone since
    // the list became shorter.
    Page = std::min(page, GetPageCount() - 1);
    for (int32_t i = 0; i < Ids.RowCount; ++i)
    {
        const UI::ElementRef<> row = Find(Ids.FirstRow + i);
        const Goods* goods = FindGoods(i);
        row->SetVisible(goods != nullptr);
        if (goods)
        {
            const UI::ElementRef<> name = row->FindChild("ItemName");
            name->SetText(goods->Sample->GetName());
            ShowPrice(*row, *goods);
        }
    }
    ShowPageNumber();
    // Has to come before the repaint, which asks IsChosen: a derived class may drop its choice
    // here.
    OnPageShown();
    Cells.RefreshAll();
}

void GoodsWindow::ShowPageNumber()
{
    const size_t count = GetPageCount();
    const std::u16string number = Format(u"%u", uint32_t(Page + 1)), last = Format(u"%u", uint32_t(count));
    Find(Ids.PageText)->SetText(Ids.PageCountText ? number : number + u"/" + last);
    if (Ids.PageCountText)
    {
        Find(Ids.PageCountText)->SetText(last);
    }
    const std::pair<int32_t, bool> arrows[] = {{Ids.FirstPage, Page > 0},
                                               {Ids.PreviousPage, Page > 0},
                                               {Ids.NextPage, Page + 1 < count},
                                               {Ids.LastPage, Page + 1 < count}};
    for (const auto& [button, isOn] : arrows)
    {
        if (button)
        {
            Find(button)->SetEnable(isOn);
        }
    }
}

void GoodsWindow::ShowPrice(const UI::IGUIElement& row, const Goods& goods)
{
    const bool isMoney = goods.PaidWith == Currency::Money || goods.PaidWith == Currency::BindMoney;
    // A price in another currency has no gold or silver; all of it goes into the copper place,
    // which is shown even for 0.
    const Coins coins = isMoney ? SplitMoney(goods.Price) : Coins{0, 0, goods.Price};
    const struct
    {
        // Leading zeros are hidden, but not those in between: 2 gold and 5 copper show a silver 0
        // too.
        const char* Text;
        uint64_t Count;
        bool IsShown;
    } parts[] = {{"GoldText", coins.Gold, coins.Gold > 0},
                 {"SilverText", coins.Silver, coins.Gold > 0 || coins.Silver > 0},
                 {"CopperText", coins.Copper, true}};
    for (size_t i = 0; i < std::size(parts); ++i)
    {
        const UI::ElementRef<> text = row.FindChild(parts[i].Text);
        text->SetText(Format(u"%u", parts[i].Count));
        text->SetVisible(parts[i].IsShown);
        ShowCoin(row, i, parts[i].IsShown, goods.PaidWith);
    }
}

CellView GoodsWindow::GetCell(int32_t id) const
{
    const Goods* goods = FindGoods(id - Ids.FirstCell);
    CellView view = ShowThing(goods ? goods->Sample.get() : nullptr);
    view.IsChosen = goods && IsChosen(*goods);
    return view;
}

bool GoodsWindow::ClickRow(int32_t row, bool rightButton)
{
    if (row < 0 || row >= Ids.RowCount)
    {
        return false;
    }
    // A click on an empty row does nothing, yet it counts as handled.
    if (const Goods* goods = FindGoods(row))
    {
        OnGoodsClick(*goods, rightButton);
    }
    return true;
}

void GoodsWindow::OnCellClick(int32_t id, bool rightButton)
{
    ClickRow(id - Ids.FirstCell, rightButton);
}

bool GoodsWindow::OnClick(int32_t id)
{
    // The minimum keeps page 0 from wrapping when one page is taken off. The other targets may lie
    // too far, as ShowPage limits them.
    const std::pair<int32_t, size_t> pages[] = {{Ids.FirstPage, 0},
                                                {Ids.PreviousPage, Page - std::min<size_t>(Page, 1)},
                                                {Ids.NextPage, Page + 1},
                                                {Ids.LastPage, SIZE_MAX}};
    const auto page = std::ranges::find(pages, id, &std::pair<int32_t, size_t>::first);
    // Arrows that the layout lacks have id 0, so a widget without an id must not match them.
    if (id != 0 && page != std::end(pages))
    {
        ShowPage(page->second);
        return true;
    }
    return ClickRow(id - Ids.FirstRow, false);
}

bool GoodsWindow::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        ShowPage(0);
    }
    return (event.Is(UI::GUINotice::RightClicked) && ClickRow(event.Element->GetID() - Ids.FirstRow, true)) ||
           Cells.OnEvent(event);
}
