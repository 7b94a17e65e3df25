#pragma once

#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/bag/StorageManager.h"
#include "logic/thing/CurrencyManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/window/BalanceTexts.h"

// What the player has left with a keeper, on one page, and the rewards that wait for him there, on the other.
class StorageUI final : public GameManager,
                        public ContainerWindow,
                        public IStorageEvent,
                        public IBagUIEvent,
                        public Singleton<StorageUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnHidden() override { StorageManager::Instance().Close(); }

    ThingPlace GetPlace(int32_t cell) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnStorageOpened(bool isOpen) override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    void ShowPage();

    BalanceTexts Balances;
    UI::ElementRef<UI::GUITabBar> Pages;
};
