#pragma once

#include "logic/world/IMapEvent.h"
#include "UILogic/LayoutWindow.h"

// A menu that goes away with a click elsewhere, with Escape, and with the map. In its layout, it uses Escape.
class PopUpWindow : public LayoutWindow, public IMapEvent
{
protected:
    ~PopUpWindow() = default;

    // With its corner there, or as near as the picture has room for it.
    void ShowAt(UI::GUIPoint corner);

private:
    bool OnWidgetEvent(const UI::GUIEvent& event) final;
    void Refresh() final;
    void OnMapUnloading() final { Hide(); }
};
