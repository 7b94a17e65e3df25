/*
 * Lays darkness, a picture and words over the screen, as strong as PrologueScreen says. SetUp fits
 * the picture once; after that OnPrologueScreenChanged shows or hides the window and sets the
 * strength of its layers.
 */
#include "UILogic/window/ContinueUI.h"

#include "gui/draw/GUIRenderManager.h"
#include "logic/prologue/PrologueSceneManager.h"

#include <algorithm>
#include <cmath>

void ContinueUI::SetUp()
{
    Open("ContinueUI.xml", "ContinueUI");
    // White takes on the colour of SetImageColor, so black with a changing alpha can darken what
    // lies behind.
    GetWindow()->SetTexture(&UI::GUIRenderManager::Instance().GetWhite());
    GetWindow()->SetTextureRect(UI::GUIRect::FromEdges(0, 0, 1, 1));
    GetWindow()->SetVertexBase(true);
    FitPicture();
    PrologueSceneManager::Instance().GetScreen().AddListener(this);
}

// All of it is seen on every screen, over the words.
void ContinueUI::FitPicture()
{
    constexpr UI::GUIPoint drawnFor{1024, 768};
    constexpr float gap = 12;
    const UI::GUIRect screen = GetWindow()->GetLocalRect(), drawn = Find("Picture")->GetLocalRect();
    // The smaller ratio, so that nothing is cut off: 1280 by 768 gives min(1.25, 1) = 1.
    const float scale = std::min(screen.GetWidth() / drawnFor.X, screen.GetHeight() / drawnFor.Y);
    const float left = std::floor((screen.GetWidth() - drawn.GetWidth() * scale) / 2);
    const float bottom = Find("Words")->GetLocalRect().Top - gap;
    Find("Picture")->SetRect(
        UI::GUIRect::FromEdges(left, bottom - std::floor(drawn.GetHeight() * scale), screen.GetWidth() - left, bottom));
}

void ContinueUI::OnPrologueScreenChanged(const PrologueScreen& screen)
{
    // Either layer is enough to keep the window; it goes when both have faded to 0.
    const bool isShown = screen.GetDarkness() > 0 || screen.GetPicture() > 0;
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
