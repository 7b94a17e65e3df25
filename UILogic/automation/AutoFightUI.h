#pragma once

#include "gui/world/ImageUIButton.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/world/object/GameObjectPropertyManager.h"
#include "UILogic/cell/CellGroup.h"
#include "UILogic/window/LayoutWindow.h"

// How the player wants to fight automatically, and the button that begins it. A picture beside the world reminds him as
// long as it goes on, and a click on it ends that.
class AutoFightUI final : public GameManager,
                          public LayoutWindow,
                          public ICellOwner,
                          public IAutoFightEvent,
                          public IGameObjectPropertyEvent,
                          public IReceiver,
                          public Singleton<AutoFightUI>
{
public:
    void SetUp() override;
    void Release() override { ShowReminder(false); }

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override { RefreshLater(); }
    void Refresh() override;
    void OnAutoFightChanged() override;
    void OnPropertyChanged(uint32_t object, ObjectProperty property) override;

    void OnReceive(const ImageUIEvent& event) override;

    CellView GetCell(int32_t id) const override;
    float GetCoolDown(int32_t id) const override;
    HandSource GetHandSource(int32_t id) const override;
    HandTarget GetHandTarget(int32_t id) const override;

    void TakeOptions() const;
    void ShowReminder(bool isShown);

    CellGroup Cells{*this};
    CImageUIElement* Reminder = nullptr; // while it is shown
};
