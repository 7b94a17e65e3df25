#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/trade/GoodsList.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/cell/CountEdit.h"
#include "UILogic/LayoutWindow.h"

#include <functional>

// Asks how many of something the player buys, and shows what they cost together.
class NPCTradeConfirmUI final : public GameManager,
                                public LayoutWindow,
                                public ICellOwner,
                                public ICurrencyEvent,
                                public Singleton<NPCTradeConfirmUI>
{
public:
    using OnCount = std::function<void(uint32_t count)>;

    void SetUp() override;

    // In place of a question before. The function hears of it when the player agrees to one at least.
    void Open(const Goods& goods, OnCount onCount);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override { Answer = {}; }
    void OnBalanceChanged(Currency) override { ShowPrice(); }
    CellView GetCell(int32_t id) const override;

    void ShowMoney(int32_t firstText, int32_t firstCoin, uint64_t amount);
    // Of as many as he can pay, at most.
    void ShowPrice();
    void Agree();

    CellGroup Cells{*this};
    CountEdit Number;
    Goods Wanted;
    OnCount Answer;
};
