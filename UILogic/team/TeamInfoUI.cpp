/*
 * Shows the player's teammates in small frames. SetUp opens the same layout once for each frame
 * and keeps its widgets; SlowTick then hands the other members out to the frames from the front
 * and hides those left over. Show writes a member into his frame and records his role there. That
 * role links one tick with the next, for it tells whether the life on display is still his, and a
 * left click uses it to find whom to select.
 */
#include "UILogic/team/TeamInfoUI.h"

#include "core/message/GameSession.h"
#include "core/message/TellPlayer.h"
#include "gui/layout/UILoader.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/window/RoleIndividualUI.h"
#include "UILogic/window/RoleTexts.h"

// Of the first frame; those of the others follow.
constexpr int32_t FirstWindow = 520001, Life = 520020, Mana = 520040, Name = 520050, LeaderMark = 520060,
                  Troughs = 520080, Face = 520100, Statuses = 520120;

// Why he cannot help now.
static std::u16string DescribeState(const TeamMember& member, const PlayerObject* object)
{
    // The line is compared first, so a member on another line shows that line even if he has
    // fallen. One on this line without an object gets an empty text.
    return member.Line != CurrentSession.Line ? RoleTexts::GetLine(member.Line)
           : object && !object->CanAct()      ? GetMessageText("Team_Fallen")
                                              : u"";
}

void TeamInfoUI::SetUp()
{
    for (int32_t i = 0; i < int32_t(Frames.size()); ++i)
    {
        // Each copy has its ids moved on by its index: for i = 2 the window is 520003, the life
        // 520022 and the name 520052.
        Frame& frame = Frames[size_t(i)];
        frame.Window = Open("TeamerInfoUI.xml", FirstWindow + i, Placing::AsDrawn);
        Fasten(*frame.Window);
        frame.Name = Find(Name + i);
        frame.Troughs = Find(Troughs + i);
        frame.LeaderMark = Find(LeaderMark + i);
        frame.Face = Find(Face + i);
        frame.Life = GaugeBar(Find(Life + i));
        frame.Mana = GaugeBar(Find(Mana + i));
        frame.Statuses = ObjectStatusGroupUI(Find(Statuses + i), ObjectStatusGroupUI::Kind::Target);
    }
}

void TeamInfoUI::SlowTick()
{
    auto frame = Frames.begin();
    for (const TeamMember& member : TeamLogic::Instance().GetTeamInfo().Members)
    {
        // The player himself takes no frame, hence one frame fewer than a team can have members.
        // The second test keeps the iterator in range if he is not in the list.
        if (!IsPlayer(member.Role) && frame != Frames.end())
        {
            Show(*frame++, member);
        }
    }
    for (; frame != Frames.end(); ++frame)
    {
        frame->Window->SetVisible(false);
        frame->Statuses.Update(nullptr);
    }
}

// A member out of view keeps the life that he had when he was last seen.
void TeamInfoUI::Show(Frame& frame, const TeamMember& member) const
{
    const PlayerObject* object = member.IsOnline() ? TeamLogic::Instance().FindMemberObject(member.Role) : nullptr;
    const char* look = object ? "T_Team_Able" : "T_Team_Unable";
    frame.Window->SetVisible(true);
    frame.Window->SetTexturePos(UILoader::Instance().GetTemplate(look).TexturePos);
    frame.Name->SetText(member.Name);
    RoleIndividualUI::ShowFace(*frame.Face,
                               RoleIndividualUI::GetPortraitTexture(object ? object->GetLook() : member.Look));
    frame.Face->SetText(DescribeState(member, object));
    frame.LeaderMark->SetVisible(member.Role == TeamLogic::Instance().GetTeamInfo().Leader);
    frame.Troughs->SetVisible(member.IsOnline());
    // An online member without an object, whose role the frame already holds, meets neither
    // branch, and so his bars stay as they are.
    if (object)
    {
        frame.Life.Show(object->GetHP(), object->GetMaxHP());
        frame.Mana.Show(object->GetMP(), object->GetMaxMP());
    }
    else if (frame.Role != member.Role || !member.IsOnline()) // nobody has seen him yet, or he has none
    {
        frame.Life.Show(float(member.IsOnline()));
        frame.Mana.Show(float(member.IsOnline()));
    }
    // This has to follow the comparison above. When member 7 goes offline, his bars get 0 and the
    // role becomes 0; if he returns out of view, 0 differs from 7, so the bars get 1, and 7 is
    // recorded for the next ticks.
    frame.Role = member.IsOnline() ? member.Role : 0; // a member who comes back has not been seen yet
    frame.Statuses.Update(object);
}

bool TeamInfoUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    const bool hasMenu = event.Is(UI::GUINotice::WindowReleased);
    // A hidden frame still holds the name and role of its last member, so only visible ones may
    // take a click.
    const auto frame =
        std::ranges::find_if(Frames, [&](const Frame& each)
                             { return each.Window->IsVisible() && each.Window->GetRect().Contains(event.GetPoint()); });
    if (frame == Frames.end() || (!hasMenu && !event.Is(UI::MouseAction::LeftDown)))
    {
        return false;
    }
    if (hasMenu)
    {
        PlayerMenu::Instance().OpenFor(frame->Name->GetText());
    }
    else
    {
        PlayerObject* member = TeamLogic::Instance().FindMemberObject(frame->Role);
        TargetGameObjectManager::Instance().SelectTarget(member);
        if (!TargetGameObjectManager::Instance().GetTargetObject())
        {
            TellPlayer("Team_TooFar", {{u"{%TeamerName}", frame->Name->GetText()}});
        }
    }
    return true;
}

std::u16string TeamInfoUI::GetHint(const UI::IGUIElement& element) const
{
    for (const Frame& frame : Frames)
    {
        if (std::u16string hint = frame.Statuses.GetHint(element); !hint.empty())
        {
            return hint;
        }
    }
    return u"";
}
