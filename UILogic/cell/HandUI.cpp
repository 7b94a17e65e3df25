#include "UILogic/cell/HandUI.h"

#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIManager.h"
#include "logic/world/CursorManager.h"
#include "platform/WindowMessages.h"

void HandUI::SetUp()
{
    Open("HandUI.xml", "HandWin");
    HandShow::BeginAnew().AddListener(this);
    PreUIMessage::Instance().Add(this);
}

void HandUI::OnHandChanged()
{
    const HandShow& hand = HandShow::Instance();
    if (!hand.IsHolding())
    {
        Hide();
        return;
    }
    const UI::ElementRef<> icon = Find("Icon");
    icon->SetVertexBase(true);
    icon->SetTexture(hand.GetSource().Icon);
    icon->SetTextureRect(hand.GetSource().IconRect);
    const Window::Point pointer = CursorManager::Instance().GetMousePos();
    Follow({float(pointer.X), float(pointer.Y)});
    Show();
}

void HandUI::Follow(UI::GUIPoint pointer)
{
    const UI::ElementRef<> hand = Find("Hand");
    const UI::GUIRect place = hand->GetLocalRect();
    hand->SetPosition(UI::Floor(pointer - UI::GUIPoint{place.GetWidth() / 2, place.GetHeight() / 2}));
}

bool HandUI::OnWindowMessage(uint32_t message, uintptr_t, intptr_t lParam)
{
    switch (message)
    {
    case WM_MOUSEMOVE:
        if (HandShow::Instance().IsHolding())
        {
            Follow({float(LowWord(lParam)), float(HighWord(lParam))});
        }
        return false;
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN: return HandShow::Instance().IsHolding() && OnPress(message);
    case WM_LBUTTONUP:
    case WM_RBUTTONUP: return Press != 0 && Press + 1 == message && std::exchange(Press, 0) != 0;
    default: return false;
    }
}

// True when it means what he carries, and not what is there.
bool HandUI::OnPress(uint32_t message)
{
    const bool isBack = message == WM_RBUTTONDOWN;
    if (!isBack && UI::GUIManager::Instance().IsMouseOverGUI())
    {
        return false;
    }
    Press = message;
    isBack ? HandShow::Instance().Clear() : HandShow::Instance().Drop({HandKind::Ground});
    return true;
}
