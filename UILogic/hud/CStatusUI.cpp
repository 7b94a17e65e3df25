/*
 * Fills the player's own portrait from the main player's state and turns presses on it into a
 * selection, a menu or another window. SetUp has to come first, since the later methods use the
 * elements that it looks up. ShowMore copies numbers, gauges and team state into the widgets,
 * while the fury effect and the mode picture change only when their remembered state does. The
 * place of the fury bar, kept since SetUp, decides both what the hint says and where it stands.
 */
#include "UILogic/hud/CStatusUI.h"

#include "core/config/FrameInfo.h"
#include "gui/widget/GUIManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/hud/PKSysUI.h"
#include "UILogic/hud/PlayerAttributeUI.h"

namespace
{
constexpr int32_t WindowId = 430000, ModeButton = 430008, FuryId = 430009, FuryText = 430010;
constexpr int32_t LeaderMark = 430011, MenuId = 430020, SheetItem = 430021, LeaveTeamItem = 430022;
}

void CStatusUI::SetUp()
{
    OpenPortrait("StatusUI.xml", WindowId, ObjectStatusGroupUI::Kind::Own);
    Show();
    Menu = Open("StatusUI.xml", MenuId);
    Menu->SetVisible(false); // it may lie in the portrait
    Mode = Find(ModeButton);
    FuryBar = Find(FuryId);
    // Kept before the gauge gets the bar, because the pointer test needs the whole place even when
    // little or no fury is shown.
    FuryPlace = FuryBar->GetRect();
    Fury = GaugeBar(FuryBar);
    FindOptional(FuryText)->SetVisible(false); // it is read at the pointer
    ShowLayerEventList::Instance().Add(this);
}

GameObject* CStatusUI::GetObject() const
{
    return &GetMainPlayer();
}

void CStatusUI::ShowMore(const GameObject& player)
{
    SecondText->SetText(WriteNumbers(player.GetMP(), player.GetMaxMP()));
    Life.Show(player.GetHP(), player.GetMaxHP());
    Mana.Show(player.GetMP(), player.GetMaxMP());
    Fury.Show(player.GetSP(), player.GetMaxSP());
    // Without the first test, 0 of 0 would count as full; 100 of 100 is furious, 99 of 100 is not.
    const bool isFurious = player.GetSP() != 0 && player.GetSP() == player.GetMaxSP();
    // The exchange stores the new state and yields the old one, so the effect is bound or unbound
    // once at a change, not with every refresh.
    if (std::exchange(IsFurious, isFurious) != isFurious)
    {
        isFurious ? FuryBar->BindEffect() : FuryBar->UnbindEffect();
    }
    ShowMode(PKMode(player.GetPKMode()));
    Find(LeaderMark)->SetVisible(TeamLogic::Instance().IsLeader());
    Find(LeaveTeamItem)->SetEnable(TeamLogic::Instance().HasTeam());
}

void CStatusUI::ShowMode(PKMode mode)
{
    // ShownMode starts as Unknown, so the first known mode replaces the layout's picture.
    if (std::exchange(ShownMode, mode) != mode)
    {
        const UI::ElementRef<> button = PKSysUI::Instance().GetModeButton(mode);
        Mode->SetTexture(button->GetTexture());
        Mode->SetTextureRect(button->GetTextureRect());
        Mode->SetText(PKSysLogic::GetModeName(mode));
    }
}

bool CStatusUI::OnClick(int32_t id)
{
    // Closed before the id is looked at, so a click that the switch does not know closes the menu
    // as well.
    Menu->SetVisible(false);
    switch (id)
    {
    case ModeButton: PKSysUI::Instance().Toggle(); return true;
    case SheetItem: PlayerAttributeUI::Instance().Show(); return true;
    case LeaveTeamItem: TeamLogic::Instance().LeaveTeam(); return true;
    default: return false;
    }
}

bool CStatusUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::MouseAction::LeftDown) || event.Is(UI::GUINotice::TextClicked))
    {
        TargetGameObjectManager::Instance().SelectTarget(GetObject());
        return true;
    }
    if (event.Is(UI::MouseAction::RightDown))
    {
        Menu->SetPosition(event.GetPoint());
        Menu->SetVisible(true);
        UI::GUIManager::Instance().Top(*Menu);
        return true;
    }
    return PortraitUI::OnWidgetEvent(event);
}

// Also where the bar has nothing to show.
bool CStatusUI::IsFuryPointed(const UI::IGUIElement& element) const
{
    // The first test keeps a foreign window that covers the bar from getting the fury hint.
    return element.IsInside(*GetWindow()) &&
           FuryPlace.Contains({float(CurrentFrame.CursorPos.X), float(CurrentFrame.CursorPos.Y)});
}

std::u16string CStatusUI::GetHint(const UI::IGUIElement& element) const
{
    const GameObject& player = *GetObject();
    if (IsFuryPointed(element))
    {
        return u"SP:" + WriteNumbers(player.GetSP(), player.GetMaxSP());
    }
    return element.GetID() == ModeButton ? PKSysLogic::GetModeMeaning(PKMode(player.GetPKMode()))
                                         : PortraitUI::GetHint(element);
}

UI::GUIRect CStatusUI::GetHintPlace(const UI::IGUIElement& element) const
{
    return IsFuryPointed(element) ? FuryPlace : PortraitUI::GetHintPlace(element);
}

// A press in the world closes the menu.
void CStatusUI::OnMouseObjects(MouseButton button, std::span<const uint32_t>, const glm::vec3&)
{
    if (button == MouseButton::LeftDown || button == MouseButton::RightDown)
    {
        Menu->SetVisible(false);
    }
}
