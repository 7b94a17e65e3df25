#pragma once

#include "gui/draw/GUICanvas.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/world/map/IMapEvent.h"
#include "Show/view/QZ3DAlphaBlendOutput.h"
#include "UILogic/hud/MapMarks.h"
#include "UILogic/window/LayoutWindow.h"

#include <optional>

// The round map: the land around the player from above, with everybody who stands there. A click leads to that place.
// The land and the marks on it lie over the world and below all widgets; only the rim is a window.
class MiniMapUI final : public GameManager, public LayoutWindow, public IMapEvent, public Singleton<MiniMapUI>
{
public:
    void SetUp() override;
    void Update() override;
    void SlowTick() override;

    UI::GUIRect GetPlace() const { return GetWindow()->GetRect(); } // with its buttons

private:
    // A template's picture, in its own size.
    struct Mark
    {
        UI::GUITexture* Texture = nullptr;
        UI::GUIRect Source;
    };

    bool OnClick(int32_t id) override;
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void OnMapLoaded(const glm::vec3& place) override;

    // On the screen.
    UI::GUIPoint GetMiddle() const;
    float GetRadius() const { return Map->GetLocalRect().GetWidth() / 2; }
    // Calls it with whom each mark is for, with the mark and its middle, the topmost last.
    template <typename Call>
    void ForEachMark(Call call) const;

    const UI::GUIRect& GetSource(MapMark mark) const { return Marks[size_t(mark)].Source; }

    void ShowLand();
    void DrawViews();
    void DrawMark(UI::GUICanvas& canvas, MapMark mark, UI::GUIPoint middle, const ColorRecord& colour = {}) const;
    std::optional<MiniMapObject> FindObject(UI::GUIPoint point) const; // whose mark is there
    std::u16string DescribePlace(UI::GUIPoint point) const;

    UI::ElementRef<> Map, Coordinates, TimeOfDay;
    std::optional<QZ3DAlphaBlendOutput> Land; // from the first map on
    std::array<Mark, size_t(MapMark::Count)> Marks;
    UI::GUICanvas People, Views; // those around the player; where he and his camera look
};
