#pragma once

#include "core/message/MessageSubject.h"
#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIEditBase.h"
#include "gui/widget/GUIText.h"
#include "records/ConsortiaRecords.h"

// Words that a guild or an alliance has written. A button turns the text into a field, and the next click sends what
// stands there. Nothing else does: whatever interrupts the player, he goes on where he has stopped.
class EditableWords final : public MessageObserver
{
public:
    void Open(UI::ElementRef<UI::GUIText> text, UI::ElementRef<UI::GUIEditBase> edit, ConsortiaWords::Kind kind);

    // Those of that guild or alliance. A field stays open over its own.
    void Show(const std::u16string& words, uint32_t owner);

    // The button is clicked. Who may not write at all, or not that, reads why and keeps what he has typed.
    void Advance();

private:
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;
    void Swap(bool isWriting);

    UI::ElementRef<UI::GUIText> Text;
    UI::ElementRef<UI::GUIEditBase> Edit;
    ConsortiaWords::Kind What{};
    uint32_t Owner = 0;
    uint32_t Unsent = 0; // for whom the words in the field are
};
