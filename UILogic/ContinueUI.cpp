/*
 * Follows the prologue's screen as a listener and copies its darkness, picture, words and key
 * prompt to the window at each change.
 */
#include "UILogic/ContinueUI.h"

#include "logic/prologue/PrologueSceneManager.h"

void ContinueUI::SetUp()
{
    Open("ContinueUI.xml", "ContinueUI");
    PrologueSceneManager::Instance().GetScreen().AddListener(this);
}

void ContinueUI::OnPrologueScreenChanged(const PrologueScreen& screen)
{
    const bool isShown = screen.GetDarkness() > 0 || screen.GetPicture() > 0;
    // Show and Hide run only when the state flips, not at each step of a fade.
    if (isShown != IsShown())
    {
        isShown ? Show() : Hide();
    }
    GetWindow()->SetImageColor({0, 0, 0, screen.GetDarkness()});
    const ColorRecord light{1, 1, 1, screen.GetPicture()};
    Find("Picture")->SetImageColor(light);
    Find("Words")->SetFontColor(light);
    Find("PressKey")->SetVisible(screen.AwaitsKey());
}
