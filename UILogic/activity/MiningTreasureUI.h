#pragma once

#include "logic/activity/LostTreasuryMng.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// One treasure map: its words lead to the place, and there the player digs.
class MiningTreasureUI final : public GameManager,
                               public LayoutWindow,
                               public ICellOwner,
                               public ILostTreasuryEvent,
                               public IContainerEvent,
                               public Singleton<MiningTreasureUI>
{
public:
    void SetUp() override;

    void UseMap(const ThingPlace& place);

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
    void OnDigResult(uint8_t result) override;
    void OnThingsChanged() override { RefreshLater(); }
    void OnLockChanged(const ThingPlace&, bool) override { RefreshLater(); }

    CellView GetCell(int32_t id) const override;
    ThingPlace FindMap() const; // in the bag; nowhere once it is gone

    ThingGuid Map{}; // which it keeps on the way to another place
    CellGroup Cells{*this};
};
