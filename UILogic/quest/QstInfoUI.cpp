/*
 * Keeps two lists of quests, the accepted and the acceptable ones, grouped by map, each with a
 * page for the chosen quest. Quest events and the filter box ask for a refresh, and Refresh fills
 * both lists. FillList finds the earlier choice again through the quest that the page still holds,
 * then ShowChosen brings the page in line with the active row. Quest rows carry the quest's ID,
 * and the names of maps stand between them without one.
 */
#include "UILogic/quest/QstInfoUI.h"

#include "core/message/AskPlayer.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/map/MapManager.h"
#include "UILogic/pet/PetActivityWindows.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>

namespace
{
constexpr int32_t MainWindow = 360001, PageTabs = 360002, PetsButton = 360007, GiveUpButton = 360008, HereBox = 360009,
                  CountText = 360010;
constexpr int32_t AcceptedList = 360003, AcceptedArea = 360004, OpenList = 360005, OpenArea = 360006;

// Where the player has to go for it next.
int32_t GetNextMap(const QuestEntry& entry)
{
    // Open targets do not count here: an accepted quest stands under the map of its responder from
    // the start.
    return entry.IsAccepted() ? entry.Quest->Responder.Map : entry.Quest->Giver.Map;
}

std::u16string GetRowText(const QuestEntry& entry)
{
    const std::u16string heading = CQuestConifg::Instance().GetHeading(*entry.Quest);
    // A quest without a heading is listed by its bare ID, so that it can still be chosen.
    if (heading.empty())
    {
        return Format(u"%u", entry.Quest->ID);
    }
    return heading + (entry.State == QuestState::Completable ? GetMessageText("CompleteMark") : u"");
}
}

void QstInfoUI::SetUp()
{
    Open("QuestInfoUI.xml", MainWindow);
    PlaceInMiddle();
    LuaSystem::Instance().Bind("UIShow.ShowQuestInfo", [] { Instance().Toggle(); });
    constexpr int32_t rowHeight = 20;
    // The order is fixed: 0 is accepted and 1 is open. Refresh, ShowChosen, OnClick and the test
    // for the current tab all count on it.
    Tabs[0].Rows = FindList(AcceptedList, rowHeight);
    Tabs[0].Page.Open(Find<UI::GUIContainer>(AcceptedArea), QuestPage::Kind::Accepted);
    Tabs[1].Rows = FindList(OpenList, rowHeight);
    Tabs[1].Page.Open(Find<UI::GUIContainer>(OpenArea), QuestPage::Kind::New);
    Pages = Find<UI::GUITabBar>(PageTabs);
    OnlyHere = Find<UI::GUICheckBox>(HereBox);
    Count = Find(CountText);
    SetHints({{GiveUpButton, "QuestGiveUpSuspend"}, {PetsButton, "QuestPetDispatchSuspend"}});
    QstManager::Instance().AddListener(this);
    RefreshLater();
}

UI::IGUIElement* QstInfoUI::FindQuestRow(uint32_t quest) const
{
    UI::IGUIElement* row = nullptr;
    for (const Tab& tab : Tabs)
    {
        row = row ? row : tab.Rows->GetListItem(tab.Rows->FindRow(int32_t(quest)));
    }
    return row;
}

// It opens on what he has accepted.
void QstInfoUI::OnHidden()
{
    Pages->SelectTab(0);
}

void QstInfoUI::Refresh()
{
    FillList(Tabs[0], true);
    FillList(Tabs[1], false);
    Count->SetText(Format(u"%u / %u", QstManager::Instance().CountAcceptedQuests(), QstManager::MostAccepted));
}

// A quest that was open stays open as long as it is there.
void QstInfoUI::FillList(Tab& tab, bool isAccepted)
{
    // The box limits only the open quests; accepted ones are listed for every map.
    const bool isOnlyHere = !isAccepted && OnlyHere->IsChecked();
    // Being sorted by map ID, the groups keep their order from one refresh to the next. Within a
    // group, quests stand in the manager's order.
    std::map<int32_t, std::vector<const QuestEntry*>> maps;
    for (const QuestEntry& entry : QstManager::Instance().GetQuests())
    {
        const bool isMeant = isAccepted ? entry.IsAccepted() : entry.State == QuestState::Acceptable;
        const int32_t map = GetNextMap(entry);
        if (isMeant && (!isOnlyHere || map == MapManager::Instance().GetCurMapID()))
        {
            maps[map].push_back(&entry);
        }
    }
    const char* font = isAccepted ? "T_QUEST_LIST_LA" : "T_QUEST_LIST_LC";
    constexpr ColorRecord yellow = GetColorRecord(4);
    constexpr int32_t rim = 6;
    // Text ends before the scroll bar.
    const int32_t right =
        int32_t(tab.Rows->GetLocalRect().GetWidth() - tab.Rows->GetScrollBar().GetLocalRect().GetWidth());
    tab.Rows->ClearItem();
    for (const auto& [map, quests] : maps)
    {
        const MapConfig* config = MapManager::Instance().FindMapConfig(uint32_t(map));
        if (!config)
        {
            continue; // there is no way to it
        }
        // The name of a map is added without an ID. OnWidgetEvent knows such a row by its negative
        // active ID.
        AddRow(*tab.Rows, font, {{config->Caption, rim, right, yellow}});
        for (const QuestEntry* entry : quests)
        {
            AddRow(*tab.Rows, font, {{GetRowText(*entry), rim, right}}, int32_t(entry->Quest->ID));
        }
    }
    constexpr int32_t first = 1; // below the name of its map
    // If the page's quest is found at row 5, row 5 becomes active again. If it is gone, the
    // negative result is raised to 1, the first quest, since row 0 holds the name of a map.
    tab.Rows->ActiveList(std::max(tab.Rows->FindRow(int32_t(tab.Page.GetQuest())), first));
    FindOptional(isAccepted ? "NothingAccepted" : "NothingOpen")->SetVisible(maps.empty());
    ShowChosen(tab);
}

void QstInfoUI::ShowChosen(Tab& tab)
{
    // With no quest row active the ID is negative and becomes 0, which stands for no quest. A
    // plain cast would make a huge ID of it.
    tab.Page.Show(uint32_t(std::max(tab.Rows->GetActiveId(), 0)));
    // Only accepted quests can be given up, so the button follows the first page even when the
    // second one is being filled or clicked.
    Find(GiveUpButton)->SetEnable(Tabs[0].Page.GetQuest() != 0);
}

bool QstInfoUI::OnClick(int32_t id)
{
    if (id == PetsButton)
    {
        PetExamineJobUI::Instance().Toggle();
        return true;
    }
    // With no accepted quest this is 0 and nothing is asked, but the click still counts as
    // handled.
    const uint32_t quest = id == GiveUpButton ? Tabs[0].Page.GetQuest() : 0;
    if (quest != 0)
    {
        // The quest is captured by value: the page may show another one by the time the player
        // answers.
        AskPlayer(GetMessageText("GiveUpQuestConfirm"), [quest] { QstManager::Instance().GiveUpQuest(quest); });
    }
    return id == GiveUpButton;
}

bool QstInfoUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        // The open quests are asked for each time their tab is chosen. The lists are filled again
        // when OnQuestListUpdated comes.
        if (Pages->GetCurrentTab() == 1)
        {
            QstManager::Instance().RequestQuestList();
        }
        return true;
    }
    if (event.Is(UI::GUINotice::Checked) && event.Element == OnlyHere.Get())
    {
        RefreshLater();
        return true;
    }
    for (Tab& tab : Tabs)
    {
        if (event.Is(UI::GUINotice::RowClicked) && event.Element->IsInside(*tab.Rows))
        {
            // The click has already made the name active. The row of the page's quest is made
            // active again, so ShowChosen keeps to the quest that was open.
            if (tab.Rows->GetActiveId() < 0) // the name of a map
            {
                tab.Rows->ActiveList(tab.Rows->FindRow(int32_t(tab.Page.GetQuest())));
            }
            ShowChosen(tab);
            return true;
        }
        if (tab.Page.OnEvent(event))
        {
            return true;
        }
    }
    return false;
}
