#pragma once

#include "logic/quest/NPCManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// The menu of an NPC. Scripts write its texts and show it; here are its options and cells.
class NPCFunUI final : public GameManager,
                       public LayoutWindow,
                       public ICellOwner,
                       public INPCFunEvent,
                       public Singleton<NPCFunUI>
{
public:
    void SetUp() override;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override;
    void OnHidden() override;

    CellView GetCell(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;

    void OnFunSlotChanged() override { Cells.RefreshAll(); }
    void OnFunClose() override { Hide(); }

    CellGroup Cells{*this};
};
