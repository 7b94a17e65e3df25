#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/LayoutWindow.h"

// The settings of what is seen on the map and over heads, and heard. All of them hold at once; closing the window
// without its OK brings back those before.
class SystemSetUI final : public GameManager, public LayoutWindow, public Singleton<SystemSetUI>
{
public:
    void SetUp() override;
    void Release() override { Hide(); }

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    void OnShown() override;
    void OnHidden() override;

    void OnChanged(UI::IGUIElement& widget) const;
    void ShowAll() const;
    void Reset() const;

    std::vector<float> Before; // it was opened, in the order of the settings
};
