#pragma once

#include "gui/widget/ElementRef.h"
#include "gui/widget/GUIEditBase.h"

#include <string>

// Words that somebody may write: a button turns the text into a field, and the next click stores what stands there. The
// text stays as it was until the server tells the new one.
class EditableWords
{
public:
    EditableWords() = default;
    EditableWords(UI::ElementRef<> text, UI::ElementRef<UI::GUIEditBase> edit) : Text(text), Edit(edit) {}

    void Show(const std::u16string& words) { Text->SetText(words); }
    bool IsWriting() const { return Edit->IsVisible(); }
    void Begin();
    std::u16string End(); // what he has written

private:
    void Swap(bool isWriting);

    UI::ElementRef<> Text;
    UI::ElementRef<UI::GUIEditBase> Edit;
};
