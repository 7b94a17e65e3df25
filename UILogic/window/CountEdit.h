#pragma once

#include "core/message/MessageObserver.h"
#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIEdit.h"

// The number in a question such as how many to buy: the player types it, or changes it with arrows. The question has it
// as a member, and says how far it goes.
class CountEdit final : public MessageObserver
{
public:
    // The window hears all that happens to it, also the Enter key.
    void Open(UI::ElementRef<UI::GUIEdit> edit, UI::IEventReceiver& window);

    // From that one on. He can type at once, and digits do not use what lies on the bar.
    void Begin(uint32_t count = 1) { Set(count); }
    void Step(int32_t by); // one at least
    // What is above becomes that.
    void Limit(uint64_t most);
    // 0 also for an empty edit.
    uint32_t Get() const;

private:
    void Set(uint32_t count);
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    UI::ElementRef<UI::GUIEdit> Edit;
};
