/*
 * Lists the quests of one trace page as lines of text with links, and lets the player follow them.
 * Quest events and page changes ask for a refresh, and Refresh then builds all rows anew from
 * QstManager. Each row carries its quest's ID as user ID, by which clicks and hints find the entry
 * again. Whenever the rows are rebuilt or folded, the plate is fitted to them.
 */
#include "UILogic/quest/CQuestTraceUI.h"

#include "gui/layout/UILoader.h"
#include "gui/text/ColorMarkup.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIRichText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "UILogic/quest/QuestText.h"
#include "UILogic/window/ListRow.h"

#include <algorithm>

namespace
{
constexpr int32_t MainWindow = 351001, PageTabs = 351002, TraceList = 351100;
constexpr int32_t ShowButton = 351003, HideButton = 351004, NextButton = 351009;
constexpr float Indent = 10;

// Empty when the quest has no locale record. The mark of a completable quest is joined on before
// painting, so it takes the colour of the title.
std::u16string GetTitleLine(const QuestEntry& entry)
{
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(entry.Quest->ID);
    if (!locale)
    {
        return {};
    }
    const std::u16string title = Format(u"[%s] %s", CQuestConifg::Instance().GetTypeText(locale->Type), locale->Title);
    return entry.State == QuestState::Completable
               ? PaintQuestText(title + GetMessageText("CompleteMark"), "QuestTraceTitleCompleted")
               : PaintQuestText(title, "QuestTraceTitleIncompleted");
}

// To the first target that is still open, or to whom he reports.
QuestSpot GetNextSpot(const QuestEntry& entry)
{
    // A slot without Config holds no target, so it must not count as an open one.
    const auto isOpen = [](const QuestEntry::Target& target) { return target.Config && !target.IsDone; };
    const auto next = std::ranges::find_if(entry.Targets, isOpen);
    // The spots of the targets follow each other from FirstTarget on. With the first two targets
    // done, the third is found at index 2, which gives FirstTarget + 2.
    return next == entry.Targets.end()
               ? QuestSpot::Responder
               : QuestSpot(size_t(QuestSpot::FirstTarget) + size_t(next - entry.Targets.begin()));
}

std::u16string GetReplyLine(const QuestEntry& entry)
{
    // When the responder has no local name, the link is still made, with no words in it.
    const NPCLocal* responder = GameObjectInfoRegistry::Instance().GetLocalName(entry.Quest->Responder.Name);
    return u"- " + PaintQuestText(GetMessageText("ReplyQuest"), "QuestTraceReplyText") +
           MakeQuestLink(responder ? responder->ShowName : std::u16string(), QuestSpot::Responder);
}
}

void CQuestTraceUI::SetUp()
{
    Open("QuestTraceUI.xml", MainWindow);
    Show();
    Plate = GetWindow()->FindChild("Plate"); // if it has one
    Rows = Find<UI::GUIListBox>(TraceList);
    Tabs = Find<UI::GUITabBar>(PageTabs);
    SetHints({{ShowButton, "QuestTraceBtnHover"}, {HideButton, "QuestTraceBtnHover"}});
    QstManager::Instance().AddListener(this);
    // Folding touches Rows and, through FitPlate, Plate as well, so it has to come after both have
    // been found.
    FoldList(false);
    RefreshLater();
}

UI::IGUIElement* CQuestTraceUI::FindLink(uint32_t quest, QuestSpot spot) const
{
    return FindQuestLink(*Rows, quest, spot);
}

// One of the two buttons is seen at a time. The plate is fitted last, because its height depends
// on whether the rows are visible.
void CQuestTraceUI::FoldList(bool isFolded)
{
    Rows->SetVisible(!isFolded);
    Find(ShowButton)->SetVisible(isFolded);
    Find(HideButton)->SetVisible(!isFolded);
    FitPlate();
}

// It ends below the last line, or below the buttons while the lines are folded away.
void CQuestTraceUI::FitPlate()
{
    constexpr float rim = 5;
    // Without rows the index is -1. A null row counts as height 0 below.
    const UI::GUIListItem* last = Rows->GetListItem(Rows->GetListCount() - 1);
    UI::GUIRect lines = Rows->GetLocalRect(), plate = Plate->GetLocalRect();
    // The bottom of the last row is the height of all rows. With the list's top at 40 and that
    // bottom at 60, the list ends at 100 and the plate is 105 high; folded, it is 45 high.
    lines.Bottom = lines.Top + (last ? last->GetLocalRect().Bottom : 0);
    plate.Bottom = plate.Top + (Rows->IsVisible() ? lines.Bottom : lines.Top) + rim;
    Rows->SetRect(lines);
    Plate->SetRect(plate);
}

// The tabs are for the first pages; the button leads to all.
void CQuestTraceUI::ShowPage(size_t page)
{
    Page = page;
    // Page itself is not limited: with three tabs, page 5 selects tab 2, but Page stays 5 and its
    // quests are listed.
    Tabs->SelectTab(int32_t(std::min(page, size_t(Tabs->GetTabCount() - 1))));
    RefreshLater();
}

void CQuestTraceUI::Refresh()
{
    const QstManager& manager = QstManager::Instance();
    std::vector<const QuestEntry*> quests = manager.GetTracePage(Page);
    // The page may have lost its last quest since it was chosen. This goes back page by page until
    // one has quests or page 0 is reached. Going through ShowPage keeps the selected tab in step
    // with Page.
    while (quests.empty() && Page > 0)
    {
        ShowPage(Page - 1);
        quests = manager.GetTracePage(Page);
    }
    Rows->ClearItem();
    for (const QuestEntry* quest : quests)
    {
        AddQuest(*quest);
    }
    // Tab 0 is left alone, so it does not vanish with the quests; each later one is seen only
    // while its page has some.
    for (int32_t page = 1; page < Tabs->GetTabCount(); ++page)
    {
        Tabs->GetTabButton(page)->SetVisible(!manager.GetTracePage(size_t(page)).empty());
    }
    Find(NextButton)->SetVisible(!manager.GetTracePage(1).empty());
    Plate->SetVisible(!quests.empty());
    FitPlate();
}

void CQuestTraceUI::AddQuest(const QuestEntry& entry)
{
    const uint32_t quest = entry.Quest->ID;
    AddLine(GetTitleLine(entry), quest, 0, "QuestTraceReplyNPCName");
    // Once everything is done, the targets give way to a single line that says to whom to report.
    if (entry.State == QuestState::Completable)
    {
        AddLine(GetReplyLine(entry), quest, Indent, "QuestTraceReplyNPCName");
        return;
    }
    // The first slot without Config ends the list. The index is passed on because GetTargetLine
    // makes the spot of the link from it.
    for (size_t i = 0; i < MostQuestTargets && entry.Targets[i].Config; ++i)
    {
        AddLine(GetTargetLine(entry.Targets[i], i), quest, Indent,
                entry.Targets[i].IsDone ? "QuestTraceCompletedTracedTarget" : "QuestTraceIncompletedTracedTarget");
    }
}

// A text that is too long goes on in a second line.
void CQuestTraceUI::AddLine(const std::u16string& text, uint32_t quest, float indent, const char* linkColour)
{
    constexpr float rim = 8;
    // The row gets no text of its own. The rich text must be its first child, since FollowLine
    // looks for links in the front child.
    UI::GUIListItem& row = AddRow(*Rows, "", {});
    UI::GUIRect place = row.GetLocalRect();
    UI::GUIRichText& line = UI::GUIManager::Instance().AddRichText(
        UI::GUIRect::FromEdges(rim + indent, 0, place.GetWidth() - rim, place.GetHeight()), &row);
    // FollowLine and GetHint read the quest back from the row.
    row.SetUserID(int32_t(quest));
    line.SetUserID(int32_t(quest));
    const UITemplate& look = UILoader::Instance().GetTemplate("T_MainFonts3");
    line.Init("", look.Font, look.FontColor);
    line.SetTextFormat(UI::TextWrap | UI::TextMiddle);
    line.SetRules({.Links = true, .Indent = int32_t(Indent), .MostLines = 2});
    const CQuestConifg& config = CQuestConifg::Instance();
    line.SetLinkColors(config.GetColor(linkColour), config.GetColor("QuestInfoButtonHighlight"));
    line.SetText(text);
    // The row grows by its own height, from 0 to 20 into 0 to 40 for example, which is enough
    // because the rules allow two lines at most. The text needs the new rectangle too, as it does
    // not take it from the row here.
    if (line.GetLineCount() > 1)
    {
        place.Bottom += place.GetHeight();
        row.SetRect(place);
        line.SetRect(UI::GUIRect::FromEdges(rim + indent, 0, place.GetWidth() - rim, place.GetHeight()));
    }
}

bool CQuestTraceUI::OnClick(int32_t id)
{
    switch (id)
    {
    // No check for the last page is needed: one step too far gives an empty page, and Refresh goes
    // back from it.
    case NextButton: ShowPage(Page + 1); return true;
    case ShowButton:
    case HideButton: FoldList(id == HideButton); return true;
    default: return false;
    }
}

// A line leads where its link does, as if that had been clicked. A title leads to what is to be done next.
void CQuestTraceUI::FollowLine(UI::GUIEvent click)
{
    const UI::IGUIElement& row = *click.Element;
    const std::vector<UI::IGUIElement*>& links = row.GetChildren().front()->GetChildren();
    const QuestEntry* entry = QstManager::Instance().FindQuest(uint32_t(row.GetUserID()));
    // The event is a copy, so it can be rewritten. As it no longer says RowClicked, OnWidgetEvent
    // does not come back here with it but hands it to FollowQuestLink.
    click.Notice = UI::GUINotice::TextClicked;
    // The line's own first link goes before the rest. A line without links takes the link at the
    // next open spot of its quest, and if there is no such link on the page, the click does
    // nothing.
    click.Element = !links.empty() ? links.front() : entry ? FindLink(entry->Quest->ID, GetNextSpot(*entry)) : nullptr;
    Rows->ActiveList(-1);
    if (click.Element)
    {
        OnEvent(click);
    }
}

bool CQuestTraceUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::RowClicked))
    {
        FollowLine(event);
        return true;
    }
    if (event.Is(UI::GUINotice::TabChanged))
    {
        // A negative tab becomes page 0; cast to size_t as it is, it would be a huge page number.
        ShowPage(size_t(std::max(Tabs->GetCurrentTab(), 0)));
        return true;
    }
    return FollowQuestLink(event);
}

// What a quest asks for, over its lines.
std::u16string CQuestTraceUI::GetHint(const UI::IGUIElement& element) const
{
    // User IDs are read as quests only on direct children of the list. Other elements get the hint
    // of the base.
    const bool isRow = element.GetParent() == Rows.Get();
    const QuestEntry* entry = isRow ? QstManager::Instance().FindQuest(uint32_t(element.GetUserID())) : nullptr;
    const QuestLocaleRecord* locale = entry ? CQuestConifg::Instance().GetLocale(entry->Quest->ID) : nullptr;
    constexpr int32_t green = 2, yellow = 4;
    // The description may hold link markup, so it is made plain before it is coloured.
    return locale ? ColorizeText(UI::GetPlainText(locale->QuestTargetDescription2, {.Links = true}),
                                 entry->State == QuestState::Completable ? green : yellow)
                  : LayoutWindow::GetHint(element);
}
