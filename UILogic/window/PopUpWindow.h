#pragma once

#include "core/message/MessageObserver.h"
#include "logic/world/map/IMapEvent.h"
#include "UILogic/window/LayoutWindow.h"

// A menu that goes away with a click elsewhere, with Escape, and with the map.
class PopUpWindow : public LayoutWindow, public MessageObserver, public IMapEvent
{
public:
    // The player is about to choose from one, maybe for a line that he is writing.
    static bool IsAnyShown() { return Latest && Latest->IsShown(); }

protected:
    ~PopUpWindow() { Latest = Latest == this ? nullptr : Latest; }

    // With its corner there, or as near as the picture has room for it.
    void ShowAt(UI::GUIPoint corner);
    // The same for a button that also closes it.
    void ToggleAt(UI::GUIPoint corner);

private:
    bool OnWindowMessage(uint32_t message, uintptr_t key, intptr_t place) final;
    void OnMapUnloading() final { Hide(); }

    static inline const PopUpWindow* Latest = nullptr; // a press elsewhere has closed the one before
    bool HasJustGone = false;                          // with the press that may be on the button for it
};
