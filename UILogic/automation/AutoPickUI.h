#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/LayoutWindow.h"

// The choice of things that are picked up while the player fights automatically.
class AutoPickUI final : public GameManager, public LayoutWindow, public Singleton<AutoPickUI>
{
public:
    void SetUp() override;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override { Refresh(); }
    void Refresh() override;
};
