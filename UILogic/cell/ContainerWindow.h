#pragma once

#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// Base of windows whose cells are slots of the player's containers: what lies there is shown, carried and dropped on.
class ContainerWindow : public LayoutWindow, public ICellOwner, public IContainerEvent
{
public:
    // The frame of the cell that shows that place; false while none does.
    UI::ElementRef<> FindCell(const ThingPlace& place) const;
    // What the cell with that id shows; null for an empty one, and for other widgets.
    const Thing* FindThingIn(int32_t cell) const;

protected:
    ~ContainerWindow() = default;

    // So many more, whose ids follow each other.
    void AddCells(int32_t first, int32_t count);
    // What the cell shows now, also when there is no such slot yet.
    virtual ThingPlace GetPlace(int32_t cell) const = 0;

    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    HandSource GetHandSource(int32_t id) const override;

    CellGroup Cells{*this};

private:
    CellView GetCell(int32_t id) const final;
    HandTarget GetHandTarget(int32_t id) const final;
    void OnSlotChanged(const ThingPlace& place) final;
    void OnLockChanged(const ThingPlace& place, bool) final { OnSlotChanged(place); }
    void OnCapacityChanged(ContainerType) final { Cells.RefreshAll(); }

    std::vector<int32_t> Shown; // cells
};
