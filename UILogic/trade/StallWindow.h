#pragma once

#include "logic/trade/stall/StallManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// Base of the two windows that show a stall: its things, and what the chosen one costs.
class StallWindow : public LayoutWindow, public ICellOwner, public IStallEvent
{
protected:
    explicit StallWindow(int32_t window) : First(window) {}
    ~StallWindow() = default;

    // The window has that id, and its widgets have the next ones.
    void Open(std::string_view layout);
    void AddPetCells(); // which only its owner sees

    virtual const StallData& GetData() const = 0;

    int32_t GetSlot(int32_t cell) const; // of the stall
    int32_t GetChosenSlot() const { return Chosen; }
    const StallEntry* GetChosen() const { return GetData().Get(Chosen); }
    void Choose(int32_t slot);
    void Refresh() override;

    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    CellView GetCell(int32_t id) const override;
    void OnCellClick(int32_t id, bool rightButton) override;

    const int32_t First;

private:
    int32_t Chosen = -1;
    CellGroup Cells{*this};
};
