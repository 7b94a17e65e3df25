#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/PKSysLogic.h"
#include "UILogic/LayoutWindow.h"

// What a mode is called, and what it means for the player.
struct PKModeText
{
    PKMode Mode;
    int32_t Button;
    const char *Name, *Meaning; // keys
};
const PKModeText& GetPKModeText(PKMode mode); // of peace for an unknown one

// The modes, of which the player chooses one.
class PKSysUI final : public GameManager, public LayoutWindow, public Singleton<PKSysUI>
{
public:
    void SetUp() override { Open("PKSysUI.xml", 901001); }

    // Whose picture stands for the mode.
    UI::ElementRef<> GetModeButton(PKMode mode) const { return Find(GetPKModeText(mode).Button); }

private:
    bool OnClick(int32_t id) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
};
