#pragma once

#include "core/message/MessageSubject.h"
#include "gui/input/TakenPress.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/drag/HandShow.h"
#include "logic/thing/ThingContainers.h"
#include "UILogic/window/LayoutWindow.h"

// Draws what the player carries at his cursor. A click outside of all widgets drops it on the ground; the right button
// and Escape give it back, and so does whatever happens to the thing meanwhile.
class HandUI final : public GameManager,
                     public LayoutWindow,
                     public MessageObserver,
                     public IHandEvent,
                     public IContainerEvent,
                     public Singleton<HandUI>
{
public:
    void SetUp() override;
    void Release() override { HandShow::Destroy(); }

private:
    void OnHandChanged() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnSlotChanged(const ThingPlace& place) override;
    void OnLockChanged(const ThingPlace& place, bool) override { OnSlotChanged(place); }

    bool UsePress(uint32_t message, UI::GUIPoint pointer);
    void Follow(UI::GUIPoint pointer);

    UI::ElementRef<> Picture;
    TakenPress Press;
    uint64_t DropTime = 0; // on the ground
};
