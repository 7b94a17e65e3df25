#include "UILogic/PopUpWindow.h"

#include "gui/widget/GUIManager.h"
#include "logic/world/MapManager.h"

#include <algorithm>

void PopUpWindow::ShowAt(UI::GUIPoint corner)
{
    MapManager::Instance().AddListener(this);
    const UI::ElementRef<> window = GetWindow();
    const UI::GUIRect picture = UI::GUIManager::Instance().GetLocalRect(), place = window->GetLocalRect();
    window->SetPosition(
        UI::Floor({std::clamp(corner.X, 0.0f, std::max(picture.GetWidth() - place.GetWidth(), 0.0f)),
                   std::clamp(corner.Y, 0.0f, std::max(picture.GetHeight() - place.GetHeight(), 0.0f))}));
    window->SetCanHover(true); // nothing below it is meant
    window->SetEnable(false);  // nobody drags it
    Show();
    UI::GUIManager::Instance().Focus(*window); // clicks elsewhere come here first
}

bool PopUpWindow::OnWidgetEvent(const UI::GUIEvent& event)
{
    const bool isPress = event.Kind == UI::GUIEventKind::Mouse &&
                         (event.Mouse == UI::MouseAction::LeftDown || event.Mouse == UI::MouseAction::RightDown);
    if (isPress && !GetWindow()->GetRect().Contains(event.GetPoint()))
    {
        Hide();
    }
    if (event.Is(UI::GUINotice::FocusLost))
    {
        RefreshLater();
    }
    return false;
}

// One of its entries had the focus while it was held. Whoever else has it is what the player means now.
void PopUpWindow::Refresh()
{
    UI::GUIManager& manager = UI::GUIManager::Instance();
    const UI::IGUIElement* focus = manager.GetFocusElement();
    if (!focus)
    {
        manager.Focus(*GetWindow());
    }
    else if (!focus->IsInside(*GetWindow()))
    {
        Hide();
    }
}
