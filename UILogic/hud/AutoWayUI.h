#pragma once

#include "gui/widget/GUIContainer.h"
#include "gui/widget/GUITree.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/map/IMapEvent.h"
#include "UILogic/window/LayoutWindow.h"

struct MapObj;

// Where one can go on this map, and which players are near. A click leads to a place, and to a talk with whoever stands
// there; it selects a player, and the right button has his menu.
class AutoWayUI final : public GameManager, public LayoutWindow, public IMapEvent, public Singleton<AutoWayUI>
{
public:
    void SetUp() override;

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) override;
    std::u16string GetHint(const UI::IGUIElement& element) const override;
    void Refresh() override;
    void OnMapLoaded(const glm::vec3&) override { ShowPlaces(); }
    void OnObjectAdded(uint32_t) override { RefreshLater(); }
    void OnObjectRemoved(uint32_t) override { RefreshLater(); }

    void ShowPlaces();
    // Null for a group.
    const MapObj* FindPlace(const UI::IGUIElement& node) const;

    UI::ElementRef<UI::GUITree> Places;
    UI::ElementRef<UI::GUIContainer> People;
    std::vector<UI::ElementRef<>> Rows; // of people
};
