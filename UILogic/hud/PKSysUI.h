#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/fight/PKSysLogic.h"
#include "UILogic/window/LayoutWindow.h"

// The modes for fights with other players, of which the player chooses one.
class PKSysUI final : public GameManager, public LayoutWindow, public Singleton<PKSysUI>
{
public:
    void SetUp() override { Open("PKSysUI.xml", 901001, Placing::AsDrawn); }

    // The button whose picture stands for the mode; that of peace for an unknown one.
    UI::ElementRef<> GetModeButton(PKMode mode) const;

private:
    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
};
