#pragma once

#include "logic/thing/ThingContainers.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// Asks whether an egg shall hatch, and whether in a nest. It holds both meanwhile.
class PetHatchUI final : public LayoutWindow, public ICellOwner
{
public:
    void SetUp();
    void OpenFor(const ThingPlace& egg);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override { return Cells.OnEvent(event); }
    void OnHidden() override;
    CellView GetCell(int32_t id) const override;

    ThingLock Egg, Nest;
    CellGroup Cells{*this};
};
