/*
 * Keeps a count in an edit, whose text is the one place that holds the number: Set, Step and Limit
 * write it, and Get reads it back.
 */
#include "UILogic/window/CountEdit.h"

#include "gui/input/PreUIMessage.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Text.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

#include <algorithm>

void CountEdit::Open(UI::ElementRef<UI::GUIEdit> edit, UI::IEventReceiver& window)
{
    Edit = edit;
    Edit->SetEventReceiver(&window);
    PreUIMessage::Instance().Add(this);
}

void CountEdit::Set(uint32_t count)
{
    Edit->SetText(Format(u"%u", count));
    Edit->SetEdit(true);
    Edit->SelectAll(); // the next digit takes its place
}

void CountEdit::Step(int32_t by)
{
    // In 64 bits, so that a step down from 0 gives -1 and then 1, instead of wrapping around.
    Set(uint32_t(std::max<int64_t>(int64_t(Get()) + by, 1)));
}

void CountEdit::Limit(uint64_t most)
{
    if (Get() > most)
    {
        Edit->SetText(Format(u"%u", uint32_t(most)));
    }
}

uint32_t CountEdit::Get() const
{
    // A negative number counts as 0, or the cast would make it a huge one.
    return uint32_t(std::max(ToInt(WideToUtf8(Edit->GetText())), 0));
}

// Escape means the question, and not its edit.
bool CountEdit::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message == WM_KEYDOWN && wParam == VK_ESCAPE)
    {
        Edit->SetEdit(false);
    }
    return false;
}
