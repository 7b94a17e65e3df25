#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/LayoutWindow.h"

#include <array>

// What the player wants to see on his map and over heads, and to hear. The map and the sound follow at once; who gives
// up gets back what there was.
class SystemSetUI final : public GameManager, public LayoutWindow, public Singleton<SystemSetUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void Refresh() override;
};
