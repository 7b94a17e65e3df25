#pragma once

#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "UILogic/cell/ContainerWindow.h"
#include "UILogic/window/BalanceTexts.h"

// Windows that take things from the bag. The one that was opened last is asked first.
class IBagUIEvent : public virtual ListenerBase
{
public:
    enum class Action
    {
        Click = 0,
        RightClick = 2,
        QuestRightClick = 3
    };
    // True when it has taken the thing.
    virtual bool OnBagSlotAction(const ThingPlace& place, Action action) = 0;

protected:
    ~IBagUIEvent() = default;
};

// The player's bags, page by page, and his money.
class ItemBagsUI final : public GameManager,
                         public ContainerWindow,
                         public IBagEvent,
                         public IHandEvent,
                         public Singleton<ItemBagsUI>
{
public:
    void SetUp() override;

    // From the opening of a window to its end.
    void AddListener(IBagUIEvent* listener);
    void RemoveListener(IBagUIEvent* listener);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;

    ThingPlace GetPlace(int32_t cell) const override;
    float GetCoolDown(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnBagWanted(bool isShown) override { isShown ? Show() : Hide(); }
    void OnHandChanged() override;

    bool OfferToWindows(const ThingPlace& place, IBagUIEvent::Action action);

    BalanceTexts Balances;
    UI::ElementRef<UI::GUITabBar> Pages;
    UI::ElementRef<UI::GUICheckBox> Split;
    Register<IBagUIEvent> Listeners;
    uint64_t WindowClosed = 0; // when the last one ended; 0 once there is a new one
};
