/*
 * Runs the guild window: it sets up the tabs and their helpers, fills the names at the top, and
 * opens the list of buildings when a picture of the village is clicked. Opening the window picks a
 * tab and asks for a refresh, which writes the names and ends in ShowTabs, where the village, the
 * advice and the tabs follow from whether the player has a guild. Clicks on pictures arrive as
 * widget events and are led to OnClick. Notices about a new guild or alliance lead to a question
 * for its name.
 */
#include "UILogic/guild/ConsortiaMainUI.h"

#include "core/script/LuaSystem.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIWindow.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/chat/ChatLogic.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/guild/UnionManager.h"
#include "logic/talk/NpcVisit.h"
#include "UILogic/guild/ConsortiaBuildUp.h"
#include "UILogic/window/RenameBoxUI.h"

using enum BuildingKind;

namespace
{
constexpr int32_t WindowId = 390001, ChairmanText = 390002, FirstViceChairman = 390003, ViceChairmanCount = 4,
                  QueueButton = 390060, NameText = 390061, FirstOfVillage = 390100, LastOfVillage = 390125,
                  Advice = 390126;
constexpr int32_t HallTab = 0, MemberTab = 1, GuildTab = 2;

// What stands in the village.
struct Picture
{
    int32_t Id;
    std::vector<BuildingKind> Kinds;
};
// These ids open the list of buildings, with the kinds beside them. Other ids from 390100 to
// 390125 appear and vanish with the village, but OnClick finds nothing for them here.
const Picture Pictures[] = {
    {390100, {Wood, Ore, Crystal, Food}},
    {390101, SubBuildingListUI::Shrines},
    {390104, {QuestBoard}},
    {390107, {Hall}},
    {390108, {Storage}},
    {390109, {TrainingGround}},
    {390111, {WarDrum}},
};
}

void ConsortiaMainUI::SetUp()
{
    Open("Consortia.xml", WindowId);
    Tabs = Find<UI::GUITabBar>("ConTabBar");
    for (const Picture& picture : Pictures)
    {
        const UI::ElementRef<> shown = Find(picture.Id);
        shown->SetCanHover(true);
        shown->SetEventReceiver(this); // or the window takes the click for the end of a drag
        if (UI::As<UI::GUIWindow>(shown.Get()))
        {
            shown->SetEnable(false); // nobody drags it either
        }
    }
    Members.SetUp(*this);
    Guilds.SetUp(*this);
    Unions.SetUp(*this);
    Confirm.SetUp();
    Buildings.SetUp();
    ConsortiaNoticeRegister::Instance().AddListener(this);
    // Scripts open and close the window through the same call.
    LuaSystem::Instance().Bind("UIShow.ShowConsortiaUI", [] { Instance().Toggle(); });
}

void ConsortiaMainUI::OnShown()
{
    Tabs->SelectTab(GetGuild().HasConsortia() ? HallTab : GuildTab);
    // A wish that was never answered blocks its button no longer than until the window is opened
    // again.
    Guilds.EnableRequests();
    Unions.EnableRequests();
    RefreshLater();
}

void ConsortiaMainUI::Refresh()
{
    const MainConsortia& guild = GetGuild();
    // May be null, and then the text is cleared.
    const ConsortiaMember* chairman = guild.GetChairman();
    Find(NameText)->SetText(guild.GetName());
    Find(ChairmanText)->SetText(chairman ? chairman->Name : u"");
    std::vector<std::u16string> names;
    for (const auto& [role, member] : guild.GetMemberTable())
    {
        if (member.Duty == ConsortiaDuty::ViceChairman)
        {
            names.push_back(member.Name);
        }
    }
    // Makes exactly four names: further ones are dropped, and missing ones become empty. With two
    // vice chairmen the third and fourth texts are emptied, so nobody who has lost the duty
    // remains there.
    names.resize(ViceChairmanCount);
    for (int32_t i = 0; i < ViceChairmanCount; ++i)
    {
        Find(FirstViceChairman + i)->SetText(names[size_t(i)]);
    }
    ShowTabs();
}

// A player without a guild reads how to get one.
void ConsortiaMainUI::ShowTabs()
{
    const bool hasGuild = GetGuild().HasConsortia();
    FindOptional(Advice)->SetVisible(!hasGuild);
    for (int32_t part = FirstOfVillage; part <= LastOfVillage; ++part)
    {
        FindOptional(part)->SetVisible(hasGuild);
    }
    Tabs->SetTabEnable(HallTab, hasGuild);
    Tabs->SetTabEnable(MemberTab, hasGuild);
    // Relies on the order of the tab numbers: 0 and 1 need a guild, 2 and above do not. Who loses
    // his guild while he looks at his members is moved to the list of guilds, and who looks at a
    // later tab stays there.
    if (!hasGuild && Tabs->GetCurrentTab() < GuildTab)
    {
        Tabs->SelectTab(GuildTab);
    }
}

// A picture of the village need not be a button, and may have others in it.
bool ConsortiaMainUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    const UI::IGUIElement* picture =
        event.Is(UI::MouseAction::LeftUp) ? UI::GUIManager::Instance().GetHoverElement() : nullptr;
    // The walk goes from the element under the mouse up through its parents until OnClick takes an
    // id. OnClick already opens the list, so the loop must stop at the first that accepts. An
    // element inside 390104 with an id unknown here thus opens what 390104 stands for. At the top
    // picture is null, and the event counts as not handled.
    while (picture && !OnClick(picture->GetID()))
    {
        picture = picture->GetParent();
    }
    return picture;
}

bool ConsortiaMainUI::OnClick(int32_t id)
{
    if (id == QueueButton)
    {
        ConsortiaBuildUp::Instance().Show();
        return true;
    }
    const auto picture = std::ranges::find(Pictures, id, &Picture::Id);
    if (picture == std::end(Pictures))
    {
        // Tells OnWidgetEvent to try the parent.
        return false;
    }
    Buildings.ShowKinds(picture->Kinds);
    return true;
}

// He stays with the NPC until he has a name. The visit ends with the question, whatever ends that.
void ConsortiaMainUI::OnConsortiaNotice(const ConsortiaNotice& notice)
{
    const bool isGuild = notice.What == ConsortiaNotice::Kind::NameGuild;
    // Shared, because the function given to Ask holds it too and is called after this method has
    // returned.
    const auto visit = std::make_shared<NpcVisit>([] { RenameBoxUI::Instance().Hide(); });
    // Begin stands last, so a notice of another kind never starts a visit.
    if ((!isGuild && notice.What != ConsortiaNotice::Kind::NameUnion) || !visit->Begin(notice.Asker))
    {
        return;
    }
    RenameBoxUI::Instance().Ask(GetMessageText(isGuild ? "CreateConsName" : "CreateUnionName"), u"",
                                [isGuild, visit](const std::u16string& name)
                                {
                                    // Read when the name is given, from the visit that the
                                    // question keeps.
                                    const uint32_t npc = visit->GetNpc();
                                    return isGuild ? ConsortiaManager::Instance().CreateConsortia(name, npc)
                                                   : UnionManager::Instance().CreateUnion(name, npc);
                                });
}

void ConsortiaMainUI::OnConsortiaNews(const std::u16string& news)
{
    ChatLogic::Instance().AddSystemMessage(news);
}
