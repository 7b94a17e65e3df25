#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CurrencyManager.h"

// Three texts or edits of a window that hold an amount: gold, silver and copper, as FindAll() gives them.
struct MoneyTexts
{
    void Show(uint64_t amount) const
    {
        const Coins coins = SplitMoney(amount);
        Widgets[0]->SetText(Format(u"%u", coins.Gold));
        Widgets[1]->SetText(Format(u"%u", coins.Silver));
        Widgets[2]->SetText(Format(u"%u", coins.Copper));
    }

    std::vector<UI::ElementRef<>> Widgets;
};
