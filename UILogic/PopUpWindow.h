#pragma once

#include "core/message/MessageObserver.h"
#include "logic/world/IMapEvent.h"
#include "UILogic/LayoutWindow.h"

// A menu that goes away with a click elsewhere, with Escape, and with the map.
class PopUpWindow : public LayoutWindow, public MessageObserver, public IMapEvent
{
protected:
    ~PopUpWindow() = default;

    // With its corner there, or as near as the picture has room for it.
    void ShowAt(UI::GUIPoint corner);
    // The same for a button that also closes it.
    void ToggleAt(UI::GUIPoint corner);

private:
    bool OnWindowMessage(uint32_t message, uintptr_t key, intptr_t place) final;
    void OnMapUnloading() final { Hide(); }

    bool HasJustGone = false; // with the press that may be on the button for it
};
