#pragma once

#include "gui/widget/GUICheckBox.h"
#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "logic/activity/ActivitiesManager.h"
#include "logic/world/map/IMapEvent.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// What there is to do today, in a list. A second click on a row leads to whom one does it for.
class ActivityPanelUI final : public GameManager,
                              public LayoutWindow,
                              public ICellOwner,
                              public IActivityGuideEvent,
                              public IMapEvent,
                              public Singleton<ActivityPanelUI>
{
public:
    void SetUp() override;

    // It appears with the server's answer.
    void Toggle();

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
    void OnActivitiesReady() override;
    void OnLineChanged(uint8_t) override { IsDue = !WasFilled; }
    void OnMapEntered() override;

    CellView GetCell(int32_t id) const override;

    void AddActivity(uint32_t activity);
    void ShowDetails();
    void WalkToGiver();

    UI::ElementRef<UI::GUIListBox> Rows;
    UI::ElementRef<UI::GUICheckBox> OnlySoon;
    UI::ElementRef<> Description;
    CellGroup Cells{*this};
    uint32_t Chosen = 0; // activity
    CMSTimer Wait;       // for the list that he wants to see
    bool WasFilled = false;
    bool IsDue = false; // on the next map
};
