/*
 * Places a menu inside the picture and listens to window messages and the map to close it again. A
 * press outside hides the menu before the button under the pointer can react, so HasJustGone
 * carries that fact from OnWindowMessage() to ToggleAt().
 */
#include "UILogic/window/PopUpWindow.h"

#include "gui/input/PreUIMessage.h"
#include "gui/input/TakenPress.h"
#include "gui/widget/GUIManager.h"
#include "logic/world/map/MapManager.h"
#include "platform/VirtualKeys.h"

#include <algorithm>

void PopUpWindow::ShowAt(UI::GUIPoint corner)
{
    PreUIMessage::Instance().Add(this);
    MapManager::Instance().AddListener(this);
    const UI::ElementRef<> window = GetWindow();
    const UI::GUIRect picture = UI::GUIManager::Instance().GetLocalRect(), place = window->GetLocalRect();
    // In a picture 1024 wide, a window of 200 asked for at 900 lands at 824. One wider than the
    // picture starts at 0, as the inner maximum keeps the upper bound from falling below the
    // lower.
    const UI::GUIPoint goal =
        UI::Floor({std::clamp(corner.X, 0.0f, std::max(picture.GetWidth() - place.GetWidth(), 0.0f)),
                   std::clamp(corner.Y, 0.0f, std::max(picture.GetHeight() - place.GetHeight(), 0.0f))});
    window->SetPosition(window->GetPosition() + goal - window->GetRect().GetPosition());
    window->SetCanHover(true); // nothing below it is meant
    window->SetEnable(false);  // nobody drags it
    Show();
    Latest = this;
}

void PopUpWindow::ToggleAt(UI::GUIPoint corner)
{
    // Without the flag, a press on the menu's own button would close it and the click would open
    // it again. Reading it also resets it.
    std::exchange(HasJustGone, false) || IsShown() ? Hide() : ShowAt(corner);
}

bool PopUpWindow::OnWindowMessage(uint32_t message, uintptr_t key, intptr_t place)
{
    if (TakenPress::IsPress(message))
    {
        const UI::GUIPoint pointer{float(LowWord(place)), float(HighWord(place))};
        HasJustGone = IsShown() && !GetWindow()->GetRect().Contains(pointer);
        if (HasJustGone)
        {
            Hide();
        }
    }
    const bool isEscape = message == WM_KEYDOWN && key == VK_ESCAPE && IsShown();
    if (isEscape)
    {
        Hide();
    }
    // Escape is used up only if it closed the menu; a press goes on to what lies below.
    return isEscape;
}
