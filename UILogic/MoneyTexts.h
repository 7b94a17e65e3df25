#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/thing/CurrencyManager.h"
#include "platform/Text.h"

// Three texts or edits of a window that hold an amount: gold, silver and copper, as FindAll() gives them.
struct MoneyTexts
{
    void Show(uint64_t amount) const
    {
        const Coins coins = SplitMoney(amount);
        Widgets[0]->SetText(Format(u"%u", amount / 10'000)); // of many things together, more than anybody can have
        Widgets[1]->SetText(Format(u"%u", coins.Silver));
        Widgets[2]->SetText(Format(u"%u", coins.Copper));
    }
    void Clear() const
    {
        std::ranges::for_each(Widgets, [](const UI::ElementRef<>& widget) { widget->SetText(u""); });
    }
    // What the player has typed; far too much is the most that anybody can have.
    uint64_t Get() const
    {
        constexpr uint64_t values[] = {10'000, 100, 1};
        uint64_t amount = 0;
        for (size_t i = 0; i < std::size(values); ++i)
        {
            const int64_t coins = ParseNumber<int64_t>(WideToUtf8(Widgets[i]->GetText())).value_or(0);
            amount += values[i] * uint64_t(std::clamp<int64_t>(coins, 0, CurrencyManager::MostMoney));
        }
        return std::min<uint64_t>(amount, CurrencyManager::MostMoney);
    }

    std::vector<UI::ElementRef<>> Widgets;
};
