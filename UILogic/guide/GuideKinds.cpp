#include "UILogic/guide/GuideKinds.h"

#include "gui/widget/GUIManager.h"
#include "gui/widget/GUITabBar.h"
#include "Lib_Base/Inc/Strings.h"
#include "logic/object/GameObjectManager.h"
#include "logic/pet/PetSysManager.h"
#include "logic/quest/QstManager.h"
#include "logic/thing/BagManage.h"
#include "logic/world/MapManager.h"
#include "UILogic/automation/AutoFightUI.h"
#include "UILogic/hud/BottomBarUI.h"
#include "UILogic/hud/SysBarUI.h"
#include "UILogic/ItemBagsUI.h"
#include "UILogic/pet/PetSysMainUI.h"
#include "UILogic/quest/CQuestTraceUI.h"
#include "UILogic/quest/NpcTalkUI.h"
#include "UILogic/quest/QstInfoUI.h"
#include "UILogic/quest/QstViewUI.h"
#include "UILogic/quest/QuestText.h"
#include "UILogic/SkillViewUI.h"

#include <algorithm>
#include <glm/geometric.hpp>

using enum GuideKind::Pointer;
using enum UI::GUINotice;
using Target = UI::ElementRef<>;

namespace
{
constexpr int32_t BagTabs = 110060, QuestBagTab = 3, CellsOnPage = 20;
constexpr int32_t QuestTabs = 360002, OpenQuestsTab = 1, OpenQuestArea = 360006;
constexpr int32_t SkillTabs = 120031, SpecialSkillTab = 1, FirstSpecialSkill = 120200;
constexpr int32_t AcceptButton = 350002, HandInButton = 350004;
constexpr int32_t PetWindow = 410000, PetCross = 410001, PetCallButton = 410017, NestButton = 415001;
constexpr int32_t ActivitiesButton = 900508;

// A widget that the player can see.
Target FindShown(int32_t id)
{
    UI::IGUIElement* widget = UI::GUIManager::Instance().FindElementByID(id);
    return widget && widget->IsOnScreen() ? widget : nullptr;
}

Target FindTab(int32_t bar, int32_t tab)
{
    auto* tabs = UI::As<UI::GUITabBar>(FindShown(bar).Get());
    return tabs ? tabs->GetTabButton(tab) : nullptr;
}

bool IsOnTab(int32_t bar, int32_t tab)
{
    const auto* tabs = UI::As<UI::GUITabBar>(FindShown(bar).Get());
    return tabs && tabs->GetCurrentTab() == tab;
}

template <int32_t Id>
Target FindWidget(GuideStep&)
{
    return FindShown(Id);
}

// A button of the bar at the bottom right, from left to right, and the second row after the first.
template <int32_t Index>
Target FindSysButton(GuideStep&)
{
    constexpr int32_t row = 6, first = 442001, second = 442051;
    return SysBarUI::Instance().GetButton(Index < row ? first + Index : second + Index - row);
}

template <typename Window>
bool IsWindowOpen(GuideStep&)
{
    return Window::Instance().IsShown();
}

// Quests

QuestState GetState(const GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    return quest ? quest->State : QuestState::None;
}

bool HasBegun(GuideStep& step)
{
    const QuestState state = GetState(step);
    return state == QuestState::InProgress || state == QuestState::Completable || state == QuestState::Submitted;
}

bool IsOver(GuideStep& step)
{
    return GetState(step) == QuestState::Submitted;
}

// What he says is the offer, before he has the quest, and the thanks at its end.
bool IsOffered(GuideStep& step)
{
    return QstViewUI::Instance().IsShown() && QstViewUI::Instance().GetQuest() == step.Quest;
}

Target FindTalkEntry(GuideStep& step)
{
    constexpr uint32_t quest = 0, talk = 1 << 24;
    const NpcTalkUI& window = NpcTalkUI::Instance();
    for (const uint32_t kind : {quest, talk})
    {
        UI::IGUIElement* row =
            window.IsShown() ? window.FindEntryRow(kind | step.Quest, QstManager::Instance()) : nullptr;
        if (row)
        {
            return row;
        }
    }
    return {};
}

template <int32_t Button>
Target FindOfferButton(GuideStep& step)
{
    return IsOffered(step) ? FindShown(Button) : Target();
}

Target FindResponder(GuideStep& step)
{
    const bool isDue = GetState(step) == QuestState::Completable;
    return isDue ? CQuestTraceUI::Instance().FindLink(step.Quest, QuestSpot::Responder) : nullptr;
}

// He stands before him, or all is done.
bool HasMetResponder(GuideStep& step)
{
    return IsOver(step) || (GetState(step) == QuestState::Completable && (FindTalkEntry(step) || IsOffered(step)));
}

// One target after the other.
Target FindQuestTarget(GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    const uint32_t target = step.Record.BindID;
    const bool isDue = quest && target < MostQuestTargets && (target == 0 || quest->Targets[target - 1].IsDone);
    const auto spot = QuestSpot(uint32_t(QuestSpot::FirstTarget) + target);
    return isDue ? CQuestTraceUI::Instance().FindLink(step.Quest, spot) : nullptr;
}

bool IsTargetDone(GuideStep& step)
{
    const QuestEntry* quest = QstManager::Instance().FindQuest(step.Quest);
    const uint32_t target = step.Record.BindID;
    return IsOver(step) || GetState(step) == QuestState::Completable ||
           (quest && target < MostQuestTargets && quest->Targets[target].IsDone);
}

Target FindQuestButton(GuideStep& step)
{
    const uint32_t level = GetMainPlayer().GetLevel();
    return MapManager::Instance().GetCurMapID() == 0 && level >= 10 && level <= 20 ? FindSysButton<7>(step) : Target();
}

Target FindOpenQuest(GuideStep& step)
{
    UI::IGUIElement* row = IsOnTab(QuestTabs, OpenQuestsTab) ? QstInfoUI::Instance().FindQuestRow(step.Quest) : nullptr;
    return row && row->IsOnScreen() ? row : nullptr;
}

Target FindGiver(GuideStep& step)
{
    const Target area = IsOnTab(QuestTabs, OpenQuestsTab) ? FindShown(OpenQuestArea) : Target();
    return area ? FindQuestLink(*area, step.Quest, QuestSpot::Giver) : nullptr;
}

// Places

bool HasArrived(GuideStep& step)
{
    constexpr float reach = 10;
    std::vector<float> place = ParseCommaFloatList(step.Record.StringParam);
    place.resize(2);
    const float distance = glm::distance(GetMainPlayer().GetGroundPosition(), glm::vec2(place[0], place[1]));
    step.HasArrived = step.HasArrived || distance < reach;
    return step.HasArrived;
}

bool IsThereForQuest(GuideStep& step)
{
    return IsOver(step) || (GetState(step) == QuestState::InProgress && HasArrived(step));
}

bool IsThereAfterOffer(GuideStep& step)
{
    const QuestState state = GetState(step);
    return state != QuestState::None && state != QuestState::Dropped && HasArrived(step);
}

// Things

std::optional<ThingPlace> FindStepThing(const GuideStep& step, ContainerType bag)
{
    for (const ThingPlace& place : BagManage::Instance().FindThings(step.Record.BindID))
    {
        if (place.Container == bag)
        {
            return place;
        }
    }
    return {};
}

bool HasThing(GuideStep& step)
{
    return !BagManage::Instance().FindThings(step.Record.BindID, true).empty();
}

bool IsThingUsed(GuideStep& step)
{
    return !HasThing(step);
}

Target FindBagButton(GuideStep& step)
{
    return HasThing(step) ? FindSysButton<6>(step) : Target();
}

Target FindThingCell(GuideStep& step, ContainerType bag)
{
    const std::optional<ThingPlace> place = FindStepThing(step, bag);
    return place && ItemBagsUI::Instance().IsShown() ? ItemBagsUI::Instance().FindCell(*place) : Target();
}

Target FindEggTab(GuideStep& step)
{
    const std::optional<ThingPlace> egg = FindStepThing(step, ContainerType::NormalBag);
    return egg ? FindTab(BagTabs, egg->Slot / CellsOnPage) : Target();
}

bool IsEggSeen(GuideStep& step)
{
    return !HasThing(step) || FindThingCell(step, ContainerType::NormalBag);
}

// Skills

Target FindSpecialSkill(GuideStep& step)
{
    return IsOnTab(SkillTabs, SpecialSkillTab) ? FindShown(FirstSpecialSkill + uint8_t(step.Record.BindID)) : Target();
}

Target FindArtifactSkill(GuideStep& step)
{
    constexpr size_t slot = 2;
    return IsThereForQuest(step) && !IsOver(step) ? BottomBarUI::Instance().FindCell(slot) : Target();
}

Target FindActivities(GuideStep& step)
{
    return GetMainPlayer().GetLevel() >= uint8_t(step.Record.BindID) ? FindShown(ActivitiesButton) : Target();
}

bool IsInProgress(GuideStep& step)
{
    return GetState(step) == QuestState::InProgress;
}

Target FindFirstTarget(GuideStep& step)
{
    return CQuestTraceUI::Instance().FindLink(step.Quest, QuestSpot::FirstTarget);
}

Target Nowhere(GuideStep&)
{
    return {};
}

// Those of quest chains come first, by their types from 1 on.
constexpr GuideKind Kinds[] = {
    {"QuestAccept", Tip, Clicked, FindOfferButton<AcceptButton>, HasBegun},
    {"QuestResponder", Tip, TextClicked, FindResponder, HasMetResponder},
    {"QuestTarget", Tip, TextClicked, FindQuestTarget, IsTargetDone},
    {"QuestTalk", Tip, RowClicked, FindTalkEntry, IsOffered},
    {"QuestHandIn", Tip, Clicked, FindOfferButton<HandInButton>, IsOver},
    {"QuestSysbar", Arrow, Clicked, FindQuestButton, IsWindowOpen<QstInfoUI>},
    {"QuestInfoTab", Tip, None, [](GuideStep&) { return FindTab(QuestTabs, OpenQuestsTab); },
     [](GuideStep& step) { return HasBegun(step) || IsOnTab(QuestTabs, OpenQuestsTab); }},
    {"QuestInfoQuest", Tip, RowClicked, FindOpenQuest, HasBegun},
    {"QuestInfoGiver", Tip, TextClicked, FindGiver, HasBegun},

    {"HowToKillMonster", PopUp, TextClicked, FindFirstTarget, IsTargetDone},
    {"HowToUseArtifactSkill", Arrow, Clicked, FindArtifactSkill, IsOver},
    {"HowToRotateCameraOnDragon", PopUp, None, Nowhere, IsOver, IsInProgress},

    {"PetUseBagSysbar", Arrow, Clicked, FindBagButton, nullptr},
    {"PetUseEggTab", Tip, None, FindEggTab, IsEggSeen},
    {"PetUseEggItem", Tip, RightClicked, [](GuideStep& step) { return FindThingCell(step, ContainerType::NormalBag); },
     IsThingUsed},
    {"PetUseEggHatch", Tip, Clicked, FindWidget<NestButton>, IsThingUsed},
    {"PetUsePetSys", Arrow, Clicked, FindSysButton<5>, IsWindowOpen<PetSysMainUI>},
    {"PetUsePetCallout", Tip, Clicked, FindWidget<PetCallButton>,
     [](GuideStep&) { return PetSysManager::Instance().GetMainPetId() != 0; }},
    {"PetUseClosePetUI", Tip, Clicked, FindWidget<PetCross>, [](GuideStep&) { return !FindShown(PetWindow); }},

    {"RideEquip", PopUp, None, Nowhere, nullptr, HasThing},
    {"RideSkillSysbar", Arrow, Clicked, FindSysButton<1>, IsWindowOpen<SkillViewUI>},
    {"SpecialSkillTab", Tip, None, [](GuideStep&) { return FindTab(SkillTabs, SpecialSkillTab); },
     [](GuideStep&) { return IsOnTab(SkillTabs, SpecialSkillTab); }},
    {"SpecialSkill", Tip, Clicked, FindSpecialSkill, nullptr},

    {"QuestUseQuestItemPre", Nothing, None, Nowhere, IsThereForQuest},
    {"BagOpenSysbar", Arrow, Clicked, FindSysButton<6>, IsWindowOpen<ItemBagsUI>},
    {"BagQuestTab", Tip, None, [](GuideStep&) { return FindTab(BagTabs, QuestBagTab); },
     [](GuideStep&) { return IsOnTab(BagTabs, QuestBagTab); }},
    {"QuestItemUse", Tip, RightClicked, [](GuideStep& step) { return FindThingCell(step, ContainerType::QuestBag); },
     IsThingUsed},

    {"AutoFightPreCheck", Nothing, None, Nowhere, IsThereAfterOffer},
    {"AutoFightPop", PopUp, None, Nowhere, nullptr},
    {"AutoFightSysbar", Arrow, Clicked, FindSysButton<10>, IsWindowOpen<AutoFightUI>},

    {"ActivityPanel", Tip, Clicked, FindActivities, nullptr},
};
constexpr uint32_t QuestKindCount = 9;

constexpr std::string_view KillMonster[] = {"HowToKillMonster"}, ArtifactSkill[] = {"HowToUseArtifactSkill"},
                           DragonCamera[] = {"HowToRotateCameraOnDragon"},
                           Pet[] = {"PetUseBagSysbar", "PetUseEggTab",     "PetUseEggItem",   "PetUseEggHatch",
                                    "PetUsePetSys",    "PetUsePetCallout", "PetUseClosePetUI"},
                           Ride[] = {"RideEquip", "RideSkillSysbar", "SpecialSkillTab", "SpecialSkill"},
                           QuestItem[] = {"QuestUseQuestItemPre", "BagOpenSysbar", "BagQuestTab", "QuestItemUse"},
                           AutoFight[] = {"AutoFightPreCheck", "AutoFightPop", "AutoFightSysbar"},
                           Activity[] = {"ActivityPanel"};
struct ChainKinds
{
    uint32_t Chain;
    std::span<const std::string_view> Names;
};
constexpr ChainKinds Chains[] = {{4, KillMonster}, {7, ArtifactSkill}, {8, DragonCamera}, {11, ArtifactSkill},
                                 {19, Pet},        {29, Ride},         {39, QuestItem},   {47, AutoFight},
                                 {52, Activity},   {60, QuestItem},    {65, QuestItem},   {72, QuestItem}};
}

const GuideKind* FindQuestGuideKind(uint32_t type)
{
    return type >= 1 && type <= QuestKindCount ? &Kinds[type - 1] : nullptr;
}

std::span<const std::string_view> GetGuideKindNames(uint32_t chain)
{
    const auto found = std::ranges::find(Chains, chain, &ChainKinds::Chain);
    return found == std::end(Chains) ? std::span<const std::string_view>() : found->Names;
}

const GuideKind& GetGuideKind(std::string_view name)
{
    return *std::ranges::find(Kinds, name, &GuideKind::Name);
}
