#include "UILogic/RenameBoxUI.h"

#include "gui/input/PreUIMessage.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

constexpr int32_t WindowId = 512050, NameEdit = 512051, OkButton = 512052, CancelButton = 512053;

void RenameBoxUI::SetUp()
{
    Open("RenameBoxUI.xml", WindowId);
    Name = Find<UI::GUIEdit>(NameEdit);
    Name->SetEventReceiver(this); // the Enter key, too
    PreUIMessage::Instance().Add(this);
}

void RenameBoxUI::Ask(const std::u16string& question, const std::u16string& name, OnName onName)
{
    Hide(); // the function of a question before may hold something
    Find("TextTitle")->SetText(question);
    Name->SetText(name);
    Show();
    Name->SetEdit(true);
    Name->SelectAll(); // what he types takes its place
    Answer = std::move(onName);
}

void RenameBoxUI::Agree()
{
    const OnName answer = Answer; // which may end the question itself
    const std::u16string name = Name->GetText();
    if (name.empty() || !answer || answer(name))
    {
        Hide();
    }
}

bool RenameBoxUI::OnClick(int32_t id)
{
    if (id == OkButton)
    {
        Agree();
    }
    else if (id == CancelButton)
    {
        Hide();
    }
    return id == OkButton || id == CancelButton;
}

bool RenameBoxUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.IsRelease(VK_RETURN))
    {
        Agree();
        return true;
    }
    return false;
}

// Escape means the question, and not its edit.
bool RenameBoxUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message == WM_KEYDOWN && wParam == VK_ESCAPE)
    {
        Name->SetEdit(false);
    }
    return false;
}
