#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/fight/PKSysLogic.h"
#include "UILogic/window/LayoutWindow.h"

// Whom of the other players the player fights: he chooses one of the modes.
class PKSysUI final : public GameManager, public LayoutWindow, public Singleton<PKSysUI>
{
public:
    void SetUp() override { Open("PKSysUI.xml", 901001, Placing::AsDrawn); }

    // Whose picture stands for the mode; that of peace for an unknown one.
    UI::ElementRef<> GetModeButton(PKMode mode) const;

private:
    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
};
