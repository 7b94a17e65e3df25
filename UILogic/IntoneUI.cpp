/*
 * Shows the main player's chant as a bar that grows from the left, and hides the window when no
 * chant is running.
 */
#include "UILogic/IntoneUI.h"

#include "logic/object/GameObjectManager.h"

void IntoneUI::SetUp()
{
    Open("IntoneUI.xml", 121101);
    PlaceInPicture();
    Bar = Find(121102);
    FullBar = Bar->GetLocalRect();
}

void IntoneUI::Update()
{
    const ObjectIntonate& chant = GameObjectManager::Instance().GetMainPlayer().GetIntonate();
    if (chant.IsIntoning())
    {
        UI::GUIRect place = FullBar;
        // Measured from the full bar, as the current one is already cut. With a quarter left, 200
        // pixels become 150.
        place.Right = place.Left + std::floor(FullBar.GetWidth() * (1 - chant.GetPartLeft()));
        Bar->SetRect(place);
    }
    if (chant.IsIntoning() != IsShown())
    {
        chant.IsIntoning() ? Show() : Hide();
    }
}
