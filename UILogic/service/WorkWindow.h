#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"
#include "logic/thing/CurrencyManager.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"
#include "UILogic/window/MoneyTexts.h"

#include <array>
#include <functional>

// Base of the windows in which somebody works on the player's things: cells for what is needed, a price, and a button.
// One is shown as long as its service has it open. A derived class names its widgets in SetUp(), and shows its own
// values in Refresh(), which follows each change of the slots.
class WorkWindow : public LayoutWindow, public ICellOwner, public IBagUIEvent, public IWorkEvent
{
protected:
    WorkWindow() = default;
    ~WorkWindow() = default;

    void Open(std::string_view layout, WidgetKey window, WorkService& service, int32_t number, HandKind hand);
    // The same for the first window of a layout that calls it as it likes.
    void OpenFirst(std::string_view layout, WorkService& service, int32_t number, HandKind hand);
    static constexpr int32_t NoSlot = -1;

    // The cell shows the slot. A right click in the bag fills them in the order of these calls. Without one, the
    // derived class says what it shows.
    void AddCell(int32_t cell, int32_t slot = NoSlot);
    // Gold, silver and copper: the texts, their coins, and those of bound money. A layout need not have coins.
    void AddPrice(const std::array<WidgetKey, 9>& row, PaymentMode mode);
    void AddPrice(int32_t firstText, int32_t firstCoin, PaymentMode mode);
    void AddPrice(int32_t firstText) { Price = FindAll(firstText, 3); } // whose coins stay
    // The button is off while the service waits.
    void AddRequest(int32_t button, std::function<void()> request);

    void ShowPrice(uint64_t price); // nothing for 0
    void RefreshCells() { Cells.RefreshAll(); }
    void ShowText(WidgetKey widget, const std::u16string& text) { Find(widget)->SetText(text); }

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;
    void OnHidden() override;

private:
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;
    bool OnBagSlotAction(const ThingPlace& place, Action action) override;
    void OnWorkOpened() override;
    void OnWorkChanged() override;

    void Serve(WorkService& service, int32_t number, HandKind hand);
    int32_t GetSlot(int32_t cell) const;

    WorkService* Service = nullptr;
    int32_t Number = WorkService::NoWindow;
    HandKind Hand = HandKind::None;
    uint64_t Asked = 0; // when the player has last asked for work
    CellGroup Cells{*this};
    std::vector<std::pair<int32_t, int32_t>> Slots;                  // of cells
    std::vector<std::pair<int32_t, std::function<void()>>> Requests; // of buttons
    std::vector<UI::ElementRef<>> Price;                             // its three texts
};
