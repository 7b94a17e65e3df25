#include "UILogic/quest/QstInfoUI.h"

#include "core/message/AskPlayer.h"
#include "core/script/LuaSystem.h"
#include "gui/text/ColorMarkup.h"
#include "gui/widget/GUICheckBox.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/MapManager.h"
#include "UILogic/ListRow.h"

namespace
{
constexpr int32_t MainWindow = 360001, PageTabs = 360002, GiveUpButton = 360008, HereBox = 360009, CountText = 360010;
constexpr int32_t AcceptedList = 360003, AcceptedArea = 360004, OpenList = 360005, OpenArea = 360006;

// Where the player has to go for it next.
int32_t GetNextMap(const QuestEntry& entry)
{
    return entry.IsAccepted() ? entry.Quest->Responder.Map : entry.Quest->Giver.Map;
}

std::u16string GetRowText(const QuestEntry& entry)
{
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(entry.Quest->ID);
    if (!locale)
    {
        return Format(u"%u", entry.Quest->ID);
    }
    const std::u16string text =
        Format(u"[%s]Lv.%u%s", CQuestConifg::Instance().GetTypeText(locale->Type), locale->Level, locale->Title);
    return ColorizeText(text, int32_t(entry.Quest->TitleColor)) +
           (entry.State == QuestState::Completable ? GetMessageText("CompleteMark") : u"");
}
}

void QstInfoUI::SetUp()
{
    Open("QuestInfoUI.xml", MainWindow);
    PlaceInPicture();
    LuaSystem::Instance().Bind("UIShow.ShowQuestInfo", [] { Instance().Toggle(); });
    Tabs[0].Rows = Find<UI::GUIListBox>(AcceptedList);
    Tabs[0].Page.Open(Find<UI::GUIContainer>(AcceptedArea), QuestPage::Links::Lead);
    Tabs[1].Rows = Find<UI::GUIListBox>(OpenList);
    Tabs[1].Page.Open(Find<UI::GUIContainer>(OpenArea), QuestPage::Links::Lead);
    QstManager::Instance().AddListener(this);
    RefreshLater();
}

void QstInfoUI::Refresh()
{
    FillList(Tabs[0], true);
    FillList(Tabs[1], false);
    Find(CountText)->SetText(
        Format(u"%u / %u", QstManager::Instance().CountAcceptedQuests(), QstManager::MostAccepted));
}

// What was open stays open as long as it is there.
void QstInfoUI::FillList(Tab& tab, bool isAccepted)
{
    const bool isOnlyHere = !isAccepted && Find<UI::GUICheckBox>(HereBox)->IsChecked();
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
    const auto open = int32_t(tab.Page.GetQuest());
    const int32_t width = int32_t(tab.Rows->GetLocalRect().GetWidth());
    tab.Rows->ClearItem();
    for (const auto& [map, quests] : maps)
    {
        const MapConfig* config = MapManager::Instance().FindMapConfig(uint32_t(map));
        AddRow(*tab.Rows, "T_Row", {{config ? config->Caption : u"", 6, width, GetColorRecord(4)}});
        for (const QuestEntry* entry : quests)
        {
            AddRow(*tab.Rows, "T_Row", {{GetRowText(*entry), 6, width}}, int32_t(entry->Quest->ID));
        }
    }
    const int32_t first = maps.empty() ? -1 : 1; // below the name of its map
    const int32_t row = open ? tab.Rows->FindRow(open) : -1;
    tab.Rows->ActiveList(row < 0 ? first : row);
    ShowChosen(tab);
}

void QstInfoUI::ShowChosen(Tab& tab)
{
    const int32_t quest = tab.Rows->GetActiveId();
    if (quest <= 0)
    {
        tab.Page.Clear();
        return;
    }
    tab.Page.Begin(uint32_t(quest));
    tab.Page.AddDescription();
    tab.Page.AddTargets();
    tab.Page.AddRewards();
}

bool QstInfoUI::OnClick(int32_t id)
{
    if (id == GiveUpButton)
    {
        AskToGiveUp();
    }
    return id == GiveUpButton;
}

void QstInfoUI::AskToGiveUp()
{
    const int32_t quest = Tabs[0].Rows->GetActiveId();
    if (quest > 0)
    {
        AskPlayer(GetMessageText("GiveUpQuestConfirm"),
                  [quest] { QstManager::Instance().GiveUpQuest(uint32_t(quest)); });
    }
}

bool QstInfoUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        if (Find<UI::GUITabBar>(PageTabs)->GetCurrentTab() == 1)
        {
            QstManager::Instance().RequestQuestList();
        }
        return true;
    }
    if (event.Is(UI::GUINotice::Checked) && event.Element->GetID() == HereBox)
    {
        RefreshLater();
        return true;
    }
    for (Tab& tab : Tabs)
    {
        if (event.Is(UI::GUINotice::RowClicked) && event.Element->IsInside(*tab.Rows))
        {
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

std::u16string QstInfoUI::GetHint(const UI::IGUIElement& element) const
{
    return element.GetID() == GiveUpButton ? GetMessageText("QuestGiveUpSuspend") : std::u16string();
}
