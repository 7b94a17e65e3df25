#pragma once

#include "logic/trade/stall/StallData.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/CountEdit.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/MoneyTexts.h"

#include <functional>

// What a cell shows of something that is for sale.
CellView ShowStallEntry(const StallEntry& entry);

// Asks how many of something the player sells or buys, and for how much.
class StallQuestion final : public LayoutWindow, public ICellOwner
{
public:
    using OnAnswer = std::function<void(uint32_t count, uint32_t price)>;

    // The window has that id, and its widgets have the next ones.
    void Open(std::string_view layout, int32_t window, bool isForSale);

    // In place of a question before. Who sells chooses the price of one, from that one on; who buys sees what all of
    // them cost. The function hears of it when he agrees, and ends with the question.
    void Ask(const StallEntry& entry, uint32_t most, OnAnswer onAnswer);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override { Answer = {}; }
    CellView GetCell(int32_t id) const override;

    void ShowPrice(uint64_t price);
    void Check();
    void Agree();

    int32_t First = 0;
    bool IsForSale = false;
    CellGroup Cells{*this};
    CountEdit Number;
    MoneyTexts Money; // what one costs, or all of them
    StallEntry Entry;
    uint32_t Most = 0;
    OnAnswer Answer;
};
