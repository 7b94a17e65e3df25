/*
 * Declares the window that joins the menu to three sources of events: window messages for Escape,
 * the line logic for lists, entries and refusals, and the message box for a wait that has run out.
 */
#pragma once

#include "core/message/MessageBox.h"
#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "session/ChangeLineLogic.h"
#include "UILogic/window/LayoutWindow.h"

// The menu behind Escape, where no window takes that: settings, another line, the way out.
class MainOptionUI final : public GameManager,
                           public LayoutWindow,
                           public MessageObserver,
                           public IChangeLineEvent,
                           public IMessageBoxEvent,
                           public Singleton<MainOptionUI>
{
public:
    void SetUp() override;

private:
    bool OnClick(int32_t id) override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void OnChangeLineEvent(Event event) override;
    void OnChangeLineError(Refusal reason) override;
    void OnMessageBoxResult(const MessageBoxResult& result) override;

    void ShowLines();
    // Takes 0 for the way back; another number asks for that line.
    void ChooseLine(uint8_t line);
};
