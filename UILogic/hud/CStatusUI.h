#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/fight/PKSysLogic.h"
#include "Show/ShowLayerEvent.h"
#include "UILogic/hud/PortraitUI.h"

// The player's own portrait, with his fury, whom he fights, and a menu. A click on it selects him.
class CStatusUI final : public PortraitUI, public ShowLayerEvent, public Singleton<CStatusUI>
{
public:
    void SetUp() override;

private:
    GameObject* GetObject() const override;
    void ShowMore(const GameObject& player) override;
    void ShowMode(PKMode mode);

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    bool IsFuryPointed(const UI::IGUIElement& element) const;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    UI::GUIRect GetHintPlace(const UI::IGUIElement& element) const override;
    void OnMouseObjects(MouseButton button, std::span<const uint32_t> objects, const glm::vec3& ground) override;

    UI::ElementRef<> FuryBar, Mode, Menu;
    GaugeBar Fury;
    UI::GUIRect FuryPlace;              // of a full bar, on the screen
    bool IsFurious = false;             // as far as that can be
    PKMode ShownMode = PKMode::Unknown; // the layout's own picture
};
