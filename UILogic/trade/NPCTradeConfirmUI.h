#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/trade/GoodsList.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/CountEdit.h"
#include "UILogic/window/LayoutWindow.h"

#include <functional>

// Asks how many of something the player buys, and shows what they cost together.
class TradeQuestion final : public LayoutWindow, public ICellOwner, public ICurrencyEvent
{
public:
    using OnCount = std::function<void(uint32_t count)>;

    // Its widgets, by their ids. An amount has as many texts as kinds of coins, and two sets of their pictures: the
    // second one is for what is bound to the player. A layout need not have these.
    struct Amount
    {
        int32_t FirstText, FirstCoin;
    };
    struct Widgets
    {
        std::string_view Layout;
        int32_t Window, Icon, Name, Number, More, Fewer, Confirm, Cancel;
        int32_t CoinKinds;
        Amount Unit, Total, Held;
    };
    explicit TradeQuestion(const Widgets& widgets) : Ids(widgets) {}

    void SetUp();
    void Ask(const Goods& goods, OnCount onCount);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override { Answer = {}; }
    void OnBalanceChanged(Currency) override { ShowPrice(); }
    CellView GetCell(int32_t id) const override;

    void ShowAmount(const Amount& place, uint64_t amount);
    // Of as many as he can pay, at most.
    void ShowPrice();
    void Agree();

    const Widgets Ids;
    CellGroup Cells{*this};
    CountEdit Number;
    Goods Wanted;
    OnCount Answer;
};

// The question for money, and the one for crystals.
class NPCTradeConfirmUI final : public GameManager, public Singleton<NPCTradeConfirmUI>
{
public:
    NPCTradeConfirmUI();
    void SetUp() override;

    // In place of a question before. The function hears of it when the player agrees to one at least.
    void Open(const Goods& goods, TradeQuestion::OnCount onCount);
    void Hide();
    bool IsShown() const { return ForMoney.IsShown() || ForCrystals.IsShown(); }

private:
    TradeQuestion ForMoney, ForCrystals;
};
