#pragma once

#include "gui/widget/GUITabBar.h"
#include "logic/trade/GoodsList.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// Base of windows in which somebody sells: his goods with their prices, tab by tab and page by page.
class GoodsWindow : public LayoutWindow, public ICellOwner
{
protected:
    // Its widgets, by their ids, and the keys of the tabs' texts up to their numbers. What is 0 is not there.
    struct Widgets
    {
        int32_t TabBar, FirstRow, RowCount;
        int32_t FirstCell; // in the rows
        int32_t PreviousPage, NextPage, PageText, PageCountText = 0, FirstPage = 0, LastPage = 0;
        std::string_view TabTexts;
    };
    explicit GoodsWindow(const Widgets& widgets) : Ids(widgets) {}
    ~GoodsWindow() = default;

    void OpenGoods(std::string_view layout, int32_t window);
    // From the first page on. Who looks at them already stays where he is, as far as that is there.
    void ShowGoods();

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    bool IsGoodsCell(int32_t id) const { return id >= Ids.FirstCell && id < Ids.FirstCell + Ids.RowCount; }
    GoodsKey MakeKey(const Goods& goods) const;

    CellGroup Cells{*this};

private:
    virtual const GoodsList& GetList() const = 0;
    virtual void OnGoodsClick(const Goods& goods, bool rightButton) = 0;
    // Of a price: gold, silver, copper, in a row of the layout.
    virtual void ShowCoin(const UI::IGUIElement& row, size_t coin, bool isShown, Currency paidWith) = 0;
    // Its cell has a mark.
    virtual bool IsChosen(const Goods&) const { return false; }
    // Another page, or the same one with other goods.
    virtual void OnPageShown() {}

    void ShowTabs();
    void ShowPage(size_t page);
    void ShowPageNumber(); // and where one can go from it
    void ShowPrice(const UI::IGUIElement& row, const Goods& goods);
    size_t GetPageCount() const;
    uint8_t GetTab() const;
    // Of the page that is shown, from 0 on. Null without one.
    const Goods* FindGoods(int32_t row) const;
    bool ClickRow(int32_t row, bool rightButton);

    const Widgets Ids;
    UI::ElementRef<UI::GUITabBar> Tabs;
    size_t Page = 0;
};
