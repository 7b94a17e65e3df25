#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "UILogic/window/ChoiceMenu.h"
#include "UILogic/window/GaugeBar.h"

// The portrait of the pet that is out, with whether it fights by itself, and a menu for it.
class PetInfoUI final : public GameManager, public LayoutWindow, public Singleton<PetInfoUI>
{
public:
    void SetUp() override;
    void SlowTick() override;

    // The menu for it; a second click on the same portrait closes it.
    void OpenMenu(const UI::IGUIElement& portrait) { Menu.OpenBelow(portrait); }

private:
    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    static void Choose(int32_t choice);

    GaugeBar Life, Mana;
    ChoiceMenu Menu;
};
