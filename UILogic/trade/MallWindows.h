#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "logic/trade/MallManager.h"
#include "UILogic/trade/GoodsWindow.h"
#include "UILogic/window/BalanceTexts.h"

// What both malls share. A click chooses something and asks how many the player buys; a right click only chooses it, to
// try it on.
class MallUIBase : public GameManager, public GoodsWindow, public IMallEvent
{
protected:
    // Where the window shows what he has.
    struct Purse
    {
        Currency Kind;
        int32_t FirstText, TextCount;
    };
    // The ids of all widgets count from the first one.
    MallUIBase(MallType mall, std::string_view layout, int32_t firstId, std::vector<Purse> purses);
    ~MallUIBase() = default;

public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override;

    const GoodsList& GetList() const override { return MallManager::Instance().GetGoods(Mall); }
    void OnGoodsClick(const Goods& goods, bool rightButton) override;
    void ShowCoin(const UI::IGUIElement& row, size_t coin, bool isShown, Currency paidWith) override;
    void OnPageShown() override { Chosen.reset(); }
    bool IsChosen(const Goods& goods) const override { return Chosen == MakeKey(goods); }

    void OnMallOpened(MallType mall, bool isOpen) override;

    void TryOn();

    const MallType Mall;
    const std::string_view Layout;
    const int32_t First;
    const std::vector<Purse> Purses;
    BalanceTexts Balances;
    std::optional<GoodsKey> Chosen; // on the page that is shown
};

class CommonMallUI final : public MallUIBase, public Singleton<CommonMallUI>
{
public:
    CommonMallUI();
};

class WelfareMallUI final : public MallUIBase, public Singleton<WelfareMallUI>
{
public:
    WelfareMallUI();
};
