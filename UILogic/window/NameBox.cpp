#include "UILogic/window/NameBox.h"

#include "gui/input/PreUIMessage.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

void NameBox::SetUp(const Layout& layout, int32_t mostLetters)
{
    Ids = layout;
    Open(layout.File, layout.Window);
    Name = Find<UI::GUIEdit>(layout.Edit);
    Name->SetEventReceiver(this); // the Enter key, too
    Name->SetMaxText(mostLetters == 0 ? Name->GetMaxText() : mostLetters);
    PreUIMessage::Instance().Add(this);
}

void NameBox::Ask(const std::u16string& name, OnName onName)
{
    Hide(); // the function of a question before may hold something
    Name->SetText(name);
    Show();
    Name->SetEdit(true);
    Name->SelectAll(); // what he types takes its place
    Answer = std::move(onName);
}

void NameBox::Agree()
{
    const OnName answer = Answer; // which may end the question itself
    const std::u16string name = Name->GetText();
    if (name.empty() || !answer || answer(name))
    {
        Hide();
    }
}

bool NameBox::OnClick(int32_t id)
{
    if (id == Ids.OkButton)
    {
        Agree();
    }
    else if (id == Ids.CancelButton)
    {
        Hide();
    }
    return id == Ids.OkButton || id == Ids.CancelButton;
}

bool NameBox::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.IsRelease(VK_RETURN))
    {
        Agree();
        return true;
    }
    return false;
}

// Escape means the question, and not its edit.
bool NameBox::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message == WM_KEYDOWN && wParam == VK_ESCAPE)
    {
        Name->SetEdit(false);
    }
    return false;
}
