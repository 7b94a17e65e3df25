/*
 * Switches words between a text for reading and a field for writing, of which Swap shows one at a
 * time. Owner tells whose words are shown, and Unsent whose draft the field holds. Advance
 * compares the two to decide whether the draft goes on or the shown words are copied anew.
 */
#include "UILogic/guild/EditableWords.h"

#include "gui/input/PreUIMessage.h"
#include "logic/guild/ConsortiaManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

void EditableWords::Open(UI::ElementRef<UI::GUIText> text, UI::ElementRef<UI::GUIEditBase> edit,
                         ConsortiaWords::Kind kind)
{
    What = kind;
    Text = text;
    Edit = edit;
    if (const UI::GUIFont* font = Edit->GetFont())
    {
        // As many as fit when somebody writes them here.
        Text->SetRules({.MostLines = uint32_t(Edit->GetLocalRect().GetHeight()) / uint32_t(font->GetLineHeight())});
    }
    Swap(false);
    PreUIMessage::Instance().Add(this);
}

void EditableWords::Show(const std::u16string& words, uint32_t owner)
{
    Text->SetText(words);
    if (std::exchange(Owner, owner) != owner)
    {
        Swap(false);
    }
}

void EditableWords::Advance()
{
    const bool isWriting = Edit->IsVisible();
    const std::u16string words = isWriting ? Edit->GetText() : u"";
    // On opening, the check runs with empty words, so it must accept these from whoever may write.
    if (!IsPossible(GetGuild().CheckNotice(words, What), ConsortiaResult::Written))
    {
        return;
    }
    if (isWriting)
    {
        // Forgets the draft, so the next opening starts from the shown text. After Escape it is
        // kept: with Unsent 7 and Owner 7 the field returns unchanged, with Owner 9 it is filled
        // again.
        Unsent = 0;
        GetGuild().SetNotice(words, What);
    }
    else if (std::exchange(Unsent, Owner) != Owner)
    {
        Edit->SetText(Text->GetText());
    }
    Swap(!isWriting);
}

void EditableWords::Swap(bool isWriting)
{
    Text->SetVisible(!isWriting);
    Edit->SetVisible(isWriting);
    Edit->SetEdit(isWriting);
}

// Escape means the field, and not the window.
bool EditableWords::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    const bool leaves = message == WM_KEYDOWN && wParam == VK_ESCAPE && Edit->IsEditing();
    if (leaves)
    {
        Swap(false);
    }
    return leaves;
}
