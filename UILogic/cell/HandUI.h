#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/drag/HandShow.h"
#include "UILogic/LayoutWindow.h"

// Draws what the player carries at his cursor. A click outside of all widgets drops it on the ground; the right button
// gives it back.
class HandUI final : public GameManager,
                     public LayoutWindow,
                     public MessageObserver,
                     public IHandEvent,
                     public Singleton<HandUI>
{
public:
    void SetUp() override;
    void Release() override { HandShow::Destroy(); }

private:
    void OnHandChanged() override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    bool OnPress(uint32_t message);
    void Follow(UI::GUIPoint pointer);

    uint32_t Press = 0; // of a button that was meant for the hand; 0 once it is up
};
