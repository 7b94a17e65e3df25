#pragma once

#include "UILogic/window/MoneyTexts.h"

// Texts of a window that show what the player has. The window has it as a member, and does no more than to name them.
class BalanceTexts final : public ICurrencyEvent
{
public:
    void Add(Currency currency, std::vector<UI::ElementRef<>> texts)
    {
        CurrencyManager::Instance().AddListener(this);
        Texts.emplace_back(currency, MoneyTexts{std::move(texts)});
        OnBalanceChanged(currency);
    }

private:
    void OnBalanceChanged(Currency currency) override
    {
        for (const auto& [kind, texts] : Texts)
        {
            if (kind == currency)
            {
                texts.Show(CurrencyManager::Instance().Get(kind));
            }
        }
    }

    std::vector<std::pair<Currency, MoneyTexts>> Texts;
};
