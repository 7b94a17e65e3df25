/*
 * Shows the player's figure wearing a piece from the mall, and turns it step by step while the
 * window is shown. SetUp must run before anything else, because the figure exists only from then
 * on.
 */
#include "UILogic/trade/MallTryOnUI.h"

#include "gui/widget/GUIManager.h"
#include "logic/world/object/GameObjectManager.h"

constexpr int32_t Reset = 221302;

void MallTryOnUI::SetUp()
{
    Open("TryOnUI.xml", "MallTryOnUI", Placing::AsDrawn);
    Figure.emplace(Find("MallTryOnModel"));
    Turner = {Find<UI::GUIButton>("ModeLeftBtn"), Find<UI::GUIButton>("ModeRightBtn")};
}

void MallTryOnUI::Step()
{
    if (IsShown())
    {
        Figure->Turn(Turner.GetTurn());
    }
}

void MallTryOnUI::TryOn(const Equipment& piece)
{
    const Player& player = GetMainPlayer();
    // Starts from the player's own parts each time, so pieces tried earlier do not add up.
    Figure->ShowRole(player.GetLook(), piece.GetAttributes().Dress(player.GetParts()));
    Show();
}

void MallTryOnUI::PlaceBeside(const UI::GUIRect& mall)
{
    constexpr float lower = 13;
    const float width = GetWindow()->GetLocalRect().GetWidth();
    // If the mall ends at 900 and this window is 200 wide, a screen of 1024 has no room on the
    // right, so it goes to the left.
    const bool hasRoom = mall.Right + width <= UI::GUIManager::Instance().GetLocalRect().Right;
    GetWindow()->SetPosition({hasRoom ? mall.Right : mall.Left - width, mall.Top + lower});
}

bool MallTryOnUI::OnClick(int32_t id)
{
    if (id == Reset)
    {
        Figure->SetAngle(ModelPreview::TowardsPlayer);
    }
    return id == Reset;
}
