#pragma once

#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/map/IMapEvent.h"
#include "UILogic/hud/MapMarks.h"
#include "UILogic/window/LayoutWindow.h"

// A large map: all of a land from above, with its places, and who is there as far as the player sees them. A click
// leads to that place. He can also look at the other lands.
class AreaMapUI final : public GameManager, public LayoutWindow, public IMapEvent, public Singleton<AreaMapUI>
{
public:
    void SetUp() override;
    void SlowTick() override;

private:
    struct Sign
    {
        MapMark Mark;
        glm::vec2 Place;
        std::u16string_view Name, About = {}; // until somebody comes or leaves
    };

    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    UI::GUIRect GetHintPlace(const UI::IGUIElement& element) const override;
    void OnShown() override { ShowOwnLand(); }
    void OnMapLoaded(const glm::vec3&) override { IsShown() ? ShowOwnLand() : void(); }

    void ShowOwnLand();
    void AddLand(uint32_t map);
    void ShowLand(uint32_t map);
    bool IsOwnLand() const;

    std::vector<Sign> FindSigns() const;                      // the topmost last
    std::optional<Sign> FindSignAt(UI::GUIPoint point) const; // of the picture
    static void ShowMark(UI::IGUIElement& widget, MapMark mark, UI::GUIPoint middle);
    void ShowSign(UI::IGUIElement& widget, const Sign& sign) const;

    // Between the world and the picture.
    float GetPixelsPerUnit() const;
    UI::GUIPoint FindPoint(const glm::vec2& place) const;
    glm::vec2 FindPlace(UI::GUIPoint point) const;

    uint32_t Land = 0; // whose map is shown
    float Reach = 1;   // of its picture
    UI::ElementRef<UI::GUIListBox> Lands;
    UI::ElementRef<> Map;
    std::vector<UI::ElementRef<>> Marks; // as many as there have been at once
};
