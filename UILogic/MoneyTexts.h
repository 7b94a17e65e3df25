#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/thing/CurrencyManager.h"

// Three texts or edits of a window that hold an amount: gold, silver and copper.
struct MoneyTexts
{
    void Show(uint64_t amount) const
    {
        const Coins coins = SplitMoney(amount);
        Gold->SetText(Format(u"%u", coins.Gold));
        Silver->SetText(Format(u"%u", coins.Silver));
        Copper->SetText(Format(u"%u", coins.Copper));
    }

    UI::ElementRef<> Gold, Silver, Copper;
};
