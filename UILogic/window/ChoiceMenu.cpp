/*
 * Shows a window of choices below a button and tells a function which one was clicked: the id
 * after the window's own is choice 0.
 */
#include "UILogic/window/ChoiceMenu.h"

void ChoiceMenu::SetUp(std::string_view layout, int32_t window, std::function<void(int32_t choice)> choose)
{
    Open(layout, window, Placing::AsDrawn)->SetVisible(false); // it may lie in another window
    First = window + 1;
    Choose = std::move(choose);
}

void ChoiceMenu::OpenBelow(const UI::IGUIElement& button)
{
    ToggleAt({button.GetRect().Left, button.GetRect().Bottom});
}

bool ChoiceMenu::OnClick(int32_t id)
{
    // Closed before the call, so the function finds the menu already gone.
    Hide();
    Choose(id - First);
    return true;
}
