#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/LayoutWindow.h"

// Twelve buttons that open and close the main windows, as scripts do (table "UIShow"). One whose window is not there is
// off.
class SysBarUI final : public GameManager, public LayoutWindow, public Singleton<SysBarUI>
{
public:
    void SetUp() override;

    // Where it begins on the screen.
    float GetLeft() const;
    // For those who point at one.
    UI::ElementRef<> GetButton(int32_t id) const { return Find(id); }

private:
    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Refresh() override;
};
