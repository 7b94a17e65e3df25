#pragma once

#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/GameManager.h"
#include "UILogic/hud/ObjectStatusGroupUI.h"
#include "UILogic/window/GaugeBar.h"
#include "UILogic/window/LayoutWindow.h"

// The portraits of the player and of his target: face, name, level, life, mana and statuses. In the
// layouts, the ids of these widgets follow that of the window.
//
// A portrait looks at whom it shows in each slow tick: whatever has changed him, it is right again.
class PortraitUI : public GameManager, public LayoutWindow
{
public:
    void SlowTick() final;

protected:
    void OpenPortrait(std::string_view layout, int32_t window, ObjectStatusGroupUI::Kind statuses);

    // Null for nobody.
    virtual GameObject* GetObject() const = 0;
    // All that only this portrait has.
    virtual void ShowMore(const GameObject& object) = 0;

    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;

    static std::u16string WriteNumbers(uint32_t value, uint32_t most);

    UI::ElementRef<UI::GUIText> Name;
    UI::ElementRef<> Level, SecondText; // that one over his mana
    GaugeBar Life, Mana;

private:
    UI::ElementRef<> Face, LifeText;
    ObjectStatusGroupUI Statuses;
};
