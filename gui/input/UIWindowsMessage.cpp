/*
 * Translates window messages into one shared Event and offers it to the GUIManager. The Event is
 * filled first, because the checks on clicks read position and button from it. WidgetPress and
 * WorldPress remember where the last clicks went, so that a quick second click which would land on
 * the other side is swallowed. Press then remembers the swallowed button, and its release or
 * double click is swallowed too.
 */
#include "gui/input/UIWindowsMessage.h"

#include "gui/widget/GUIManager.h"
#include "platform/Clock.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"

using namespace UI;

namespace
{
constexpr int32_t WheelStep = 120;

// Indexed by message minus WM_MOUSEMOVE, so the order must follow the message numbers:
// WM_RBUTTONDOWN is 0x204, less 0x200 gives 4, which is RightDown.
constexpr MouseAction MouseActions[] = {
    MouseAction::Moved, // from WM_MOUSEMOVE on
    MouseAction::LeftDown,     MouseAction::LeftUp,      MouseAction::LeftDouble, MouseAction::RightDown,
    MouseAction::RightUp,      MouseAction::RightDouble, MouseAction::MiddleDown, MouseAction::MiddleUp,
    MouseAction::MiddleDouble, MouseAction::Wheel,
};
}

bool UIWindowsMessage::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (!GUIManager::Exists())
    {
        return false;
    }
    if (message == WM_DEVICE_RESET && wParam == 1)
    {
        GUIManager::Instance().RebuildAll();
    }
    if (message == WM_KILLFOCUS)
    {
        // Keys released while another window has the focus send nothing here, so they would seem
        // held on return.
        Event.IsDown = Event.Shift = Event.Ctrl = false;
        GUIManager::Instance().OnInputLost(Event);
    }
    const bool isInput = Read(message, wParam, lParam);
    // Stands before OnInputEvent, so that the widget which has just appeared never sees the press.
    if (TakenPress::IsPress(message) && IsMeantForWorld())
    {
        return Press.Begin(message, true);
    }
    const bool taken = isInput && GUIManager::Instance().OnInputEvent(Event);
    Event.Alt = false; // nobody tells when it is released while another window has the keys
    const bool isOver = TakenPress::IsPress(message) ? Press.Begin(message, IsSecondClick(taken)) : Press.Owns(message);
    return taken || isOver;
}

MousePress UIWindowsMessage::GetPress() const
{
    return {int(Event.Mouse), {Event.MouseX, Event.MouseY}, Clock::Milliseconds()};
}

// True for a press on no widget, shortly after one on a widget in the same place.
bool UIWindowsMessage::IsSecondClick(bool isOnWidget)
{
    const bool isSecond = !isOnWidget && WidgetPress.IsRepeatedBy(GetPress());
    if (!isSecond)
    {
        (isOnWidget ? WidgetPress : WorldPress) = GetPress();
    }
    // A swallowed press is not stored, so WidgetPress still holds the click that did reach a
    // widget.
    return isSecond;
}

// The same the other way round: the widget was not there when the player began to click.
bool UIWindowsMessage::IsMeantForWorld()
{
    const IGUIElement* element = GUIManager::Instance().HitTest(Event.GetPoint());
    // A hit on the manager itself means that no widget lies there.
    const bool isOnWidget = element && element != &GUIManager::Instance();
    const bool isMeant = isOnWidget && WorldPress.IsRepeatedBy(GetPress());
    WorldPress = isMeant ? GetPress() : WorldPress;
    return isMeant;
}

// False for what is no input.
bool UIWindowsMessage::Read(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    if (WM_MOUSEMOVE <= message && message <= WM_MOUSEWHEEL)
    {
        Event.Kind = GUIEventKind::Mouse;
        Event.Mouse = MouseActions[message - WM_MOUSEMOVE];
        Event.MouseX = LowWord(lParam);
        Event.MouseY = HighWord(lParam);
        // The upper half of wParam holds the turn of the wheel: -240 gives -2 steps. Other mouse
        // messages leave the old count.
        Event.WheelSteps = message == WM_MOUSEWHEEL ? HighWord(intptr_t(wParam)) / WheelStep : Event.WheelSteps;
        return true;
    }
    switch (message)
    {
    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_SYSKEYDOWN:
    case WM_SYSKEYUP:
        ReadKey(uint32_t(wParam), message == WM_KEYDOWN || message == WM_SYSKEYDOWN, message >= WM_SYSKEYDOWN);
        Event.Repeats = lParam & KeyRepeats;
        return true;
    case WM_CHAR:
    case WM_IME_CHAR:
        Event.Kind = GUIEventKind::Key;
        Event.Character = char16_t(wParam);
        Event.Key = message == WM_CHAR ? uint32_t(wParam) : Event.Key;
        Event.IsCharacter = true;
        Event.IsDown = false;
        return true;
    case WM_MOVE:
        Event.Kind = GUIEventKind::WindowMoved;
        Event.MouseX = LowWord(lParam);
        Event.MouseY = HighWord(lParam);
        return true;
    default: return false;
    }
}

void UIWindowsMessage::ReadKey(uint32_t key, bool isDown, bool withAlt)
{
    Event.Kind = GUIEventKind::Key;
    Event.Key = key;
    Event.IsCharacter = false;
    Event.IsDown = isDown;
    Event.Alt = withAlt;
    // Shift and Ctrl change only with their own keys and stay as they were for all others.
    Event.Shift = key == VK_SHIFT ? isDown : Event.Shift;
    Event.Ctrl = key == VK_CONTROL ? isDown : Event.Ctrl;
}
