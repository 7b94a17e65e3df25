/*
 * Declares a window of two pages that draws a keeper's storage through a cell group and answers
 * the group's questions about what each cell shows, gives and takes. Changes of slots, locks,
 * capacity and money reach it as listener calls, and the handlers written here end in redrawing
 * cells.
 */
#pragma once

#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/StorageManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/ItemBagsUI.h"
#include "UILogic/LayoutWindow.h"

// What the player has left with a keeper, on one page, and the rewards that wait for him there, on the other.
class StorageUI final : public GameManager,
                        public LayoutWindow,
                        public ICellOwner,
                        public IStorageEvent,
                        public IContainerEvent,
                        public ICurrencyEvent,
                        public IBagUIEvent,
                        public Singleton<StorageUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    // The storage is closed along with the window, so no keeper's storage stays open behind a
    // hidden one.
    void OnHidden() override { StorageManager::Instance().Close(); }

    CellView GetCell(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    void OnStorageOpened(bool isOpen) override;
    void OnSlotChanged(const ThingPlace& place) override;
    // A lock changes how the thing in the slot is drawn, so the slot's own path serves.
    void OnLockChanged(const ThingPlace& place, bool) override { OnSlotChanged(place); }
    // Whichever container has grown, all cells are asked for anew.
    void OnCapacityChanged(ContainerType) override { Cells.RefreshAll(); }
    void OnBalanceChanged(Currency currency) override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;

    void ShowPage();
    ThingPlace GetPlace(int32_t cell) const;

    UI::ElementRef<UI::GUITabBar> Pages;
    CellGroup Cells{*this};
};
