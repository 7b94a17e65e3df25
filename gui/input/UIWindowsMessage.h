#pragma once

#include "core/message/MessageSubject.h"
#include "gui/draw/GUIRect.h"
#include "gui/input/TakenPress.h"
#include "gui/widget/GUIEvent.h"
#include "Lib_Base/Inc/GameManager.h"
#include "platform/MousePress.h"

// Turns window messages into input for the widgets. What a widget takes reaches nobody behind it, and neither does the
// second of two clicks, when its window has closed or opened with the first.
class UIWindowsMessage final : public GameManager, public MessageObserver, public Singleton<UIWindowsMessage>
{
public:
    void SetUp() override { MessageSubject::Instance().AddWindowReceiver(this); }

    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    // The latest input, for scripts. What it does not bring itself is left from earlier input.
    const UI::GUIEvent& GetLastEvent() const { return Event; }

private:
    bool Read(uint32_t message, uintptr_t wParam, intptr_t lParam);
    void ReadKey(uint32_t key, bool isDown, bool withAlt);
    MousePress GetPress() const;
    bool IsSecondClick(bool isOnWidget);
    bool IsMeantForWorld();

    UI::GUIEvent Event;
    MousePress WidgetPress, WorldPress; // the latest on a widget, and on none
    TakenPress Press;
};
