#pragma once

#include "gui/widget/ElementRef.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/thing/CurrencyManager.h"
#include "platform/Text.h"

// Texts or edits of a window that hold an amount, as FindAll() gives them: gold, silver and copper, or one for
// crystals.
struct MoneyTexts
{
    void Show(uint64_t amount) const
    {
        if (Widgets.size() == 1)
        {
            Widgets[0]->SetText(Format(u"%u", amount));
            return;
        }
        const Coins coins = SplitMoney(amount);
        Widgets[0]->SetText(Format(u"%u", coins.Gold));
        Widgets[1]->SetText(Format(u"%u", coins.Silver));
        Widgets[2]->SetText(Format(u"%u", coins.Copper));
    }
    void Clear() const
    {
        std::ranges::for_each(Widgets, [](const UI::ElementRef<>& widget) { widget->SetText(u""); });
    }
    // What the player has typed as coins; far too much is the most that anybody can have.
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
