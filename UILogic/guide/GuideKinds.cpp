/*
 * Holds the tables that say for the guide steps what to point at, when they are done and when a
 * pop-up is due, together with the functions that the tables refer to. These are polled and look
 * at quests, bags, pets, mounts and windows afresh each time; what has to be remembered lies in
 * the step, in HasArrived and WasClicked. An empty target means that there is nothing to point at
 * now. GuideChain gets a single row by step type through FindQuestGuideKind, or a whole table by
 * chain number through GetGuideKinds, so the order of the rows matters in both cases.
 */
#include "UILogic/guide/GuideKinds.h"

#include "gui/widget/GUIManager.h"
#include "gui/widget/GUITabBar.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/bag/BagManage.h"
#include "logic/mount/MountGridManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/quest/QstManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "UILogic/automation/AutoFightUI.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/SysBarUI.h"
#include "UILogic/pet/PetSysMainUI.h"
#include "UILogic/quest/CQuestTraceUI.h"
#include "UILogic/quest/NpcTalkUI.h"
#include "UILogic/quest/QstInfoUI.h"
#include "UILogic/quest/QstViewUI.h"
#include "UILogic/quest/QuestText.h"
#include "UILogic/skill/SkillViewUI.h"

#include <algorithm>
#include <glm/geometric.hpp>

using enum GuideKind::Pointer;
using enum UI::GUINotice;
using Target = UI::ElementRef<>;

namespace
{
constexpr int32_t BagTabs = 110060, QuestBagTab = 3, CellsOnPage = 20;
constexpr int32_t QuestTabs = 360002, OpenQuestsTab = 1, OpenQuestArea = 360006;
constexpr int32_t SkillTabs = 120031, FirstSpecialSkill = 120200;
constexpr int32_t AcceptButton = 350002, HandInButton = 350004;
constexpr int32_t PetWindow = 410000, PetCross = 410001, PetCallButton = 410017, NestButton = 415001,
                  HatchButton = 415002;
constexpr int32_t ActivitiesButton = 900508;

// A widget that the player can see. Most windows are hidden, and need no search.
Target FindShown(int32_t id)
{
    for (UI::IGUIElement* window : UI::GUIManager::Instance().GetChildren())
    {
        if (!window->IsVisible())
        {
            continue;
        }
        if (UI::IGUIElement* widget = window->GetID() == id ? window : window->FindChildByID(id))
        {
            // The first visible window that has the number decides: if its widget is not on the
            // screen, the search ends with nothing.
            return widget->IsOnScreen() ? widget : nullptr;
        }
    }
    return {};
}

// Bakes the number into a function of the form that GuideKind::Target wants.
template <int32_t Id>
Target FindWidget(GuideStep&)
{
    return FindShown(Id);
}

bool IsOnTab(int32_t bar, int32_t tab)
{
    const auto* tabs = UI::As<UI::GUITabBar>(FindShown(bar).Get());
    return tabs && tabs->GetCurrentTab() == tab;
}

// The button of a tab that is not open yet.
Target FindTab(int32_t bar, int32_t tab)
{
    const auto* tabs = UI::As<UI::GUITabBar>(FindShown(bar).Get());
    // Empty once the tab is open, so the mark goes away as soon as the player is there.
    return tabs && tabs->GetCurrentTab() != tab ? tabs->GetTabButton(tab) : nullptr;
}

template <typename Window>
bool IsWindowOpen(GuideStep&)
{
    return Window::Instance().IsShown();
}

// The button of the bar at the bottom right that opens this window; none while it is open. They count from left to
// right, and the second row after the first.
template <int32_t Index, typename Window>
Target FindSysButton(GuideStep&)
{
    constexpr int32_t row = 6, first = 442001, second = 442051;
    // Index 5 gives 442006, the last of the first row; index 7 gives 442051 + 7 - 6 = 442052 in
    // the second.
    return Window::Instance().IsShown()
               ? Target()
               : SysBarUI::Instance().GetButton(Index < row ? first + Index : second + Index - row);
}

// Quests

QuestState GetState(GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    // A quest that is not in the list reads as None. Where one that was handed in has to count as
    // well, the callers add IsOver.
    return quest ? quest->State : QuestState::None;
}

bool IsOver(GuideStep& step)
{
    return QstManager::Instance().WasSubmitted(step.Quest);
}

bool HasBegun(GuideStep& step)
{
    const QuestState state = GetState(step);
    return IsOver(step) || state == QuestState::InProgress || state == QuestState::Completable;
}

// All that it asked for.
bool IsAllDone(GuideStep& step)
{
    return IsOver(step) || GetState(step) == QuestState::Completable;
}

// The same window has the offer, before the player has the quest, and the thanks at its end.
bool IsOffered(GuideStep& step)
{
    return QstViewUI::Instance().IsShown() && QstViewUI::Instance().GetQuest() == step.Quest;
}

// The state tells the two uses of the window apart: Acceptable goes with the button that accepts,
// Completable with the one that hands in.
template <int32_t Button, QuestState Due>
Target FindOfferButton(GuideStep& step)
{
    return IsOffered(step) && GetState(step) == Due ? FindShown(Button) : Target();
}

// One talks about a quest to have it, to hand it in, or because it asks for that: the next step tells.
enum NextStep : uint32_t
{
    Accept = 1,
    HandIn = 5
};

bool IsTalkDue(GuideStep& step)
{
    const QuestState state = GetState(step);
    // The last case also takes a talk that ends its chain, where NextType is 0. Such a talk is due
    // until the quest can be handed in.
    return step.NextType == Accept   ? state == QuestState::Acceptable
           : step.NextType == HandIn ? state == QuestState::Completable
                                     : state != QuestState::Completable;
}

bool HasTalked(GuideStep& step)
{
    // It is enough that the quest's page is open while the talk is due. The second half covers a
    // player who has already gone further, for example one who has accepted the quest before this
    // was asked.
    const bool isHeard = IsOffered(step) && IsTalkDue(step);
    return isHeard || (step.NextType == Accept   ? HasBegun(step)
                       : step.NextType == HandIn ? IsOver(step)
                                                 : IsAllDone(step));
}

Target FindTalkEntry(GuideStep& step)
{
    // Row keys carry the sort of row above bit 23 and the quest number below it: quest 5 is looked
    // for as 5, then as 16777221. The row of the quest itself goes before the one for talk.
    constexpr uint32_t quest = 0, talk = 1 << 24;
    const NpcTalkUI& window = NpcTalkUI::Instance();
    if (window.IsShown() && IsTalkDue(step))
    {
        UI::IGUIElement* row = window.FindEntryRow(quest | step.Quest, QstManager::Instance());
        return row ? row : window.FindEntryRow(talk | step.Quest, QstManager::Instance());
    }
    return {};
}

bool IsNear(const QuestPlace& place, float reach)
{
    // The map is compared first, because positions on different maps say nothing about each other.
    return MapManager::Instance().GetCurMapID() == place.Map &&
           glm::distance(GetMainPlayer().GetGroundPosition(), place.Position) < reach;
}

// A player who has set out needs no direction.
bool IsOnHisWay(const GuideStep& step, const QuestPlace& place)
{
    constexpr float near = 20;
    // If he stops 20 or more away from the place, this turns false again and the direction comes
    // back.
    return step.WasClicked && (IsNear(place, near) || GetMainPlayer().IsOnTheWay());
}

Target FindResponder(GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    // While the quest is still in progress there is no reason to visit the responder, so nothing
    // is shown.
    const bool isDue = quest && quest->State == QuestState::Completable && !IsOnHisWay(step, quest->Quest->Responder);
    return isDue ? CQuestTraceUI::Instance().FindLink(step.Quest, QuestSpot::Responder) : nullptr;
}

// He stands before him, or all is done.
bool HasMetResponder(GuideStep& step)
{
    // The bare quest number finds only the row of the quest itself, not the one for talk, which
    // has a higher key.
    const bool isTalking =
        NpcTalkUI::Instance().IsShown() && NpcTalkUI::Instance().FindEntryRow(step.Quest, QstManager::Instance());
    return IsOver(step) || (GetState(step) == QuestState::Completable && (isTalking || IsOffered(step)));
}

bool IsTargetDone(GuideStep& step, size_t target)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    // With a target number out of range, or without the quest in the list, only the state of the
    // whole quest decides.
    return IsAllDone(step) || (quest && target < MostQuestTargets && quest->Targets[target].IsDone);
}

// One target after the other.
Target FindQuestTarget(GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    constexpr float there = 12;
    // Here BindID is the position of the target within the quest, from 0 on.
    const uint32_t target = step.Record.BindID;
    const QuestTargetRecord* config = quest && target < MostQuestTargets ? quest->Targets[target].Config : nullptr;
    // Target 0 may be shown at once, target 2 only after target 1 is done. Within 12 of the place
    // nothing is shown, even if he never clicked the link.
    const bool isDue = config && !quest->Targets[target].IsDone && (target == 0 || quest->Targets[target - 1].IsDone) &&
                       !IsNear(config->Place, there) && !IsOnHisWay(step, config->Place);
    // The spots of the targets follow one another from FirstTarget on, so the position can simply
    // be added.
    const auto spot = QuestSpot(uint32_t(QuestSpot::FirstTarget) + target);
    return isDue ? CQuestTraceUI::Instance().FindLink(step.Quest, spot) : nullptr;
}

Target FindFirstTarget(GuideStep& step)
{
    return CQuestTraceUI::Instance().FindLink(step.Quest, QuestSpot::FirstTarget);
}

Target FindQuestButton(GuideStep& step)
{
    const uint32_t level = GetMainPlayer().GetLevel();
    // Both ends of the range count: levels 10 and 20 still get the button.
    return MapManager::Instance().GetCurMapID() == 0 && level >= 10 && level <= 20 ? FindSysButton<7, QstInfoUI>(step)
                                                                                   : Target();
}

Target FindOpenQuest(GuideStep& step)
{
    UI::IGUIElement* row = IsOnTab(QuestTabs, OpenQuestsTab) ? QstInfoUI::Instance().FindQuestRow(step.Quest) : nullptr;
    // The list can have the row without it being on the screen; then there is nothing to point at.
    return row && row->IsOnScreen() ? row : nullptr;
}

// Also serves as the end of the step before it in QuestKinds: once the link can be found, the
// right quest has been picked.
Target FindGiver(GuideStep& step)
{
    const Target area = IsOnTab(QuestTabs, OpenQuestsTab) ? FindShown(OpenQuestArea) : Target();
    return area ? FindQuestLink(*area, step.Quest, QuestSpot::Giver) : nullptr;
}

// Places

// Other maps have a place with the same numbers.
bool LeadsElsewhere(const GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    // Targets that are done, or whose map number is negative, do not hold the player to another
    // map.
    const auto isElsewhere = [map = MapManager::Instance().GetCurMapID()](const QuestEntry::Target& target)
    { return target.Config && !target.IsDone && target.Config->Place.Map >= 0 && target.Config->Place.Map != map; };
    return quest && std::ranges::any_of(quest->Targets, isElsewhere);
}

bool HasArrived(GuideStep& step)
{
    constexpr float reach = 10;
    const bool isNear = glm::distance(GetMainPlayer().GetGroundPosition(), step.Record.Place) < reach;
    // Once true it stays true, so walking away does not undo the step. As long as an open target
    // lies on another map, being near the numbers does not count.
    step.HasArrived = step.HasArrived || (isNear && !LeadsElsewhere(step));
    return step.HasArrived;
}

bool IsThereForQuest(GuideStep& step)
{
    // HasArrived is asked only while the quest is in progress. Otherwise passing the place before
    // accepting would be remembered, and the step would end too early.
    return IsAllDone(step) || (GetState(step) == QuestState::InProgress && HasArrived(step));
}

bool IsThereAfterOffer(GuideStep& step)
{
    const QuestState state = GetState(step);
    // Unlike IsThereForQuest, a quest that is merely on offer is enough here for the arrival to
    // count.
    return IsOver(step) || (state != QuestState::None && state != QuestState::Dropped && HasArrived(step));
}

// Things

// Not while he does something with it.
std::optional<ThingPlace> FindStepThing(GuideStep& step)
{
    const std::vector<ThingPlace> places = BagManage::Instance().FindThings(step.Record.BindID);
    // If the thing lies in several places, the first one found is used.
    return places.empty() ? std::nullopt : std::optional(places.front());
}

bool HasThing(GuideStep& step)
{
    return BagManage::Instance().CountThings(step.Record.BindID, true) != 0;
}

// Without a pet, the egg was sold or lies elsewhere.
bool IsHatched(GuideStep& step)
{
    return !HasThing(step) && !PetSysManager::Instance().GetPetList().empty();
}

bool HasCalledPet(GuideStep&)
{
    return PetSysManager::Instance().GetMainPetId() != 0;
}

bool IsRiding(GuideStep&)
{
    return MountGridManager::Instance().IsRiding();
}

Target FindThingCell(GuideStep& step)
{
    const std::optional<ThingPlace> place = FindStepThing(step);
    // In Pet, a cell that can be found also ends the step that leads to the bag tab.
    return place && ItemBagsUI::Instance().IsShown() ? ItemBagsUI::Instance().FindCell(*place) : Target();
}

Target FindEggTab(GuideStep& step)
{
    const std::optional<ThingPlace> egg = FindStepThing(step);
    // Slot 45 lies on tab 45 / 20 = 2. If that tab is already open, FindTab gives nothing.
    return egg ? FindTab(BagTabs, egg->Slot / CellsOnPage) : Target();
}

// Without a nest, it can only be hatched as it is.
Target FindHatchButton(GuideStep&)
{
    const Target inNest = FindShown(NestButton);
    // A nest button that is shown but disabled makes way for the plain hatch button; if no nest
    // button is shown, the result is empty.
    return inNest && !inNest->IsEnable() ? FindShown(HatchButton) : inNest;
}

// For the things of a quest, as long as he has it.
template <auto Find>
Target FindForQuest(GuideStep& step)
{
    // Only a quest that is still on offer suppresses the target; in every other state Find
    // decides.
    return GetState(step) == QuestState::Acceptable ? Target() : Find(step);
}

// Skills

// The tab of the page that has the special ones.
Target FindSpecialSkillTab(GuideStep&)
{
    const auto* tabs = UI::As<UI::GUITabBar>(FindShown(SkillTabs).Get());
    // The number of the tab is not fixed here: the bar is asked which tab holds the first special
    // skill.
    const UI::IGUIElement* skill = tabs ? tabs->FindChildByID(FirstSpecialSkill) : nullptr;
    return skill ? FindTab(SkillTabs, tabs->FindTab(*skill)) : Target();
}

Target FindSpecialSkill(GuideStep& step)
{
    // Only the low byte of BindID counts: 3 and 259 both lead to widget 120203.
    return FindShown(FirstSpecialSkill + uint8_t(step.Record.BindID));
}

Target FindArtifactSkill(GuideStep& step)
{
    constexpr size_t slot = 2;
    // IsThereForQuest is also true after the quest is done, so the second test is needed to take
    // the arrow away then.
    return IsThereForQuest(step) && !IsAllDone(step) ? BottomBarUI::Instance().FindCell(slot) : Target();
}

Target FindActivities(GuideStep& step)
{
    // The level is the low byte of BindID, and the button is shown from that level on, including
    // it.
    return GetMainPlayer().GetLevel() >= uint8_t(step.Record.BindID) ? FindShown(ActivitiesButton) : Target();
}

// By their types, from 1 on.
constexpr GuideKind QuestKinds[] = {
    {Tip, Clicked, FindOfferButton<AcceptButton, QuestState::Acceptable>, HasBegun},
    {Tip, TextClicked, FindResponder, HasMetResponder},
    {Tip, TextClicked, FindQuestTarget, [](GuideStep& step) { return IsTargetDone(step, step.Record.BindID); }},
    {Tip, RowClicked, FindTalkEntry, HasTalked},
    {Tip, Clicked, FindOfferButton<HandInButton, QuestState::Completable>, IsOver},
    {Arrow, Clicked, FindQuestButton, [](GuideStep& step) { return HasBegun(step) || IsWindowOpen<QstInfoUI>(step); }},
    {Tip, None, [](GuideStep&) { return FindTab(QuestTabs, OpenQuestsTab); },
     [](GuideStep& step) { return HasBegun(step) || IsOnTab(QuestTabs, OpenQuestsTab); }},
    {Tip, RowClicked, FindOpenQuest, [](GuideStep& step) { return HasBegun(step) || FindGiver(step); }},
    {Tip, TextClicked, FindGiver, HasBegun},
};
// The click on the link opens the pop-up and does not end the step. That happens when target 0 is
// done or the pop-up has closed.
constexpr GuideKind KillMonster[] = {
    {PopUp, TextClicked, FindFirstTarget, [](GuideStep& step) { return IsTargetDone(step, 0); }},
};
constexpr GuideKind ArtifactSkill[] = {
    {Arrow, Clicked, FindArtifactSkill, IsAllDone},
};
// There is no widget to click: the pop-up waits for the quest to be in progress, and goes away
// when all is done.
constexpr GuideKind DragonCamera[] = {
    {PopUp, None, nullptr, IsAllDone, [](GuideStep& step) { return GetState(step) == QuestState::InProgress; }},
};
// The ends test what has been achieved, not which way was taken. A player without an egg in his
// bag who has called a pet and has no pet window open passes all seven rows in one Advance.
constexpr GuideKind Pet[] = {
    {Arrow, Clicked, [](GuideStep& step) { return HasThing(step) ? FindSysButton<6, ItemBagsUI>(step) : Target(); },
     [](GuideStep& step) { return IsHatched(step) || (HasThing(step) && IsWindowOpen<ItemBagsUI>(step)); }},
    {Tip, None, FindEggTab, [](GuideStep& step) { return IsHatched(step) || FindThingCell(step); }},
    {Tip, RightClicked, FindThingCell, IsHatched},
    {Tip, Clicked, FindHatchButton, IsHatched},
    {Arrow, Clicked, FindSysButton<5, PetSysMainUI>,
     [](GuideStep& step) { return HasCalledPet(step) || IsWindowOpen<PetSysMainUI>(step); }},
    {Tip, Clicked, FindWidget<PetCallButton>, HasCalledPet},
    {Tip, Clicked, FindWidget<PetCross>, [](GuideStep&) { return !FindShown(PetWindow); }},
};
// The pop-up waits until he has the thing, and is over once a mount is equipped. After that,
// riding ends each remaining row, however he came to ride.
constexpr GuideKind Ride[] = {
    {PopUp, None, nullptr, [](GuideStep&) { return MountGridManager::Instance().GetEquippedGrid().has_value(); },
     HasThing},
    {Arrow, Clicked, FindSysButton<1, SkillViewUI>,
     [](GuideStep& step) { return IsRiding(step) || IsWindowOpen<SkillViewUI>(step); }},
    {Tip, None, FindSpecialSkillTab, [](GuideStep& step) { return IsRiding(step) || FindShown(FirstSpecialSkill); }},
    {Tip, Clicked, FindSpecialSkill, IsRiding},
};
// The first row points nowhere and only holds the chain back until he is at the place with the
// quest. Several chains share this table.
constexpr GuideKind QuestItem[] = {
    {Nothing, None, nullptr, IsThereForQuest},
    {Arrow, Clicked, FindForQuest<FindSysButton<6, ItemBagsUI>>,
     [](GuideStep& step) { return IsAllDone(step) || IsWindowOpen<ItemBagsUI>(step); }},
    {Tip, None, FindForQuest<[](GuideStep&) { return FindTab(BagTabs, QuestBagTab); }>,
     [](GuideStep& step) { return IsAllDone(step) || IsOnTab(BagTabs, QuestBagTab); }},
    {Tip, RightClicked, FindThingCell, IsAllDone},
};
// The pop-up has neither an end nor a condition of its own: it opens as soon as the window is
// free, and closing it is what ends the step.
constexpr GuideKind AutoFight[] = {
    {Nothing, None, nullptr, IsThereAfterOffer},
    {PopUp, None, nullptr, nullptr},
    {Arrow, Clicked, FindSysButton<10, AutoFightUI>,
     [](GuideStep& step) { return AutoFightLogic::Instance().IsRunning() || IsWindowOpen<AutoFightUI>(step); }},
};
constexpr GuideKind Activity[] = {
    {Tip, Clicked, FindActivities, nullptr}, // the list also opens by itself
};
struct ChainKinds
{
    uint32_t Chain;
    std::span<const GuideKind> Kinds;
};
// GuideChain matches a table from its last row backwards, so a row added at the end shifts all the
// others to earlier records.
constexpr ChainKinds Chains[] = {{4, KillMonster}, {7, ArtifactSkill}, {8, DragonCamera}, {11, ArtifactSkill},
                                 {19, Pet},        {29, Ride},         {39, QuestItem},   {47, AutoFight},
                                 {52, Activity},   {60, QuestItem},    {65, QuestItem},   {72, QuestItem}};
}

const GuideKind* FindQuestGuideKind(uint32_t type)
{
    // Type 0, which is the default of a record, and types above 9 give null, and GuideChain leaves
    // such a step out.
    return type >= 1 && type <= std::size(QuestKinds) ? &QuestKinds[type - 1] : nullptr;
}

std::span<const GuideKind> GetGuideKinds(uint32_t chain)
{
    const auto found = std::ranges::find(Chains, chain, &ChainKinds::Chain);
    // For an unknown chain the empty span leaves no steps, so a chain that is not of quest type is
    // over as soon as it is made.
    return found == std::end(Chains) ? std::span<const GuideKind>() : found->Kinds;
}
