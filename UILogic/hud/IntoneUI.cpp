/*
 * Shows the bar only while the main player intones, and hides it otherwise.
 */
#include "UILogic/hud/IntoneUI.h"

#include "logic/world/object/GameObjectManager.h"

void IntoneUI::SetUp()
{
    Fasten(*Open("IntoneUI.xml", 121101));
    Bar = GaugeBar(Find(121102));
}

void IntoneUI::Update()
{
    const ObjectIntonate& chant = GetMainPlayer().GetIntonate();
    if (chant.IsIntoning())
    {
        // With 0.25 left, the bar shows 0.75.
        Bar.Show(1 - chant.GetPartLeft());
    }
    if (chant.IsIntoning() != IsShown())
    {
        chant.IsIntoning() ? Show() : Hide();
    }
}
