#include "UILogic/quest/CQuestTraceUI.h"

#include "gui/layout/UILoader.h"
#include "gui/text/ColorMarkup.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIRichText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/GameObjectInfoRegistry.h"
#include "UILogic/quest/QuestLink.h"

namespace
{
constexpr int32_t MainWindow = 351001, PageTabs = 351002, TraceList = 351100;
constexpr int32_t ShowButton = 351003, HideButton = 351004, NextButton = 351009;

std::u16string Paint(const std::u16string& text, const char* colour)
{
    return ColorToCode(CQuestConifg::Instance().GetColor(colour)) + text + std::u16string(ResetColorCode);
}

std::u16string GetTitleLine(const QuestEntry& entry)
{
    const QuestLocaleRecord* locale = CQuestConifg::Instance().GetLocale(entry.Quest->ID);
    if (!locale)
    {
        return {};
    }
    const std::u16string title = Format(u"[%s]%s", CQuestConifg::Instance().GetTypeText(locale->Type), locale->Title);
    return entry.State == QuestState::Completable
               ? Paint(title + GetMessageText("CompleteMark"), "QuestTraceTitleCompleted")
               : Paint(title, "QuestTraceTitleIncompleted");
}

std::u16string GetReplyLine(const QuestEntry& entry)
{
    const NPCLocal* responder = GameObjectInfoRegistry::Instance().GetLocalName(entry.Quest->Responder.Name);
    return u"- " + Paint(GetMessageText("ReplyQuest"), "QuestTraceReplyText") +
           MakeQuestLink(responder ? responder->ShowName : std::u16string(), QuestSpot::Responder);
}
}

void CQuestTraceUI::SetUp()
{
    Open("QuestTraceUI.xml", MainWindow);
    PlaceInPicture();
    Rows = Find<UI::GUIListBox>(TraceList);
    Tabs = Find<UI::GUITabBar>(PageTabs);
    QstManager::Instance().AddListener(this);
    FoldList(false);
    RefreshLater();
}

void CQuestTraceUI::FoldList(bool isFolded)
{
    Rows->SetVisible(!isFolded);
    Find(ShowButton)->SetVisible(isFolded);
    Find(HideButton)->SetVisible(!isFolded);
}

// The tabs are for the first pages; the button leads to all.
void CQuestTraceUI::ShowPage(size_t page)
{
    Page = page;
    Tabs->SelectTab(int32_t(std::min(page, size_t(Tabs->GetTabCount() - 1))));
    RefreshLater();
}

void CQuestTraceUI::Refresh()
{
    std::vector<const QuestEntry*> quests = QstManager::Instance().GetTracePage(Page);
    while (quests.empty() && Page > 0)
    {
        ShowPage(Page - 1);
        quests = QstManager::Instance().GetTracePage(Page);
    }
    Rows->ClearItem();
    for (const QuestEntry* quest : quests)
    {
        AddQuest(*quest);
    }
}

void CQuestTraceUI::AddQuest(const QuestEntry& entry)
{
    constexpr float indent = 10;
    const uint32_t quest = entry.Quest->ID;
    AddLine(GetTitleLine(entry), quest, 0);
    if (entry.State == QuestState::Completable)
    {
        AddLine(GetReplyLine(entry), quest, indent);
        return;
    }
    for (size_t i = 0; i < MostQuestTargets && entry.Targets[i].Config; ++i)
    {
        AddLine(GetTargetLine(entry.Targets[i], i), quest, indent);
    }
}

void CQuestTraceUI::AddLine(const std::u16string& text, uint32_t quest, float indent)
{
    constexpr float rim = 8;
    UI::GUIListItem& row = Rows->AddItem();
    row.SetID(int32_t(quest));
    const UITemplate& look = UILoader::Instance().GetTemplate("T_MainFonts3");
    const UI::GUIRect place = row.GetLocalRect();
    UI::GUIRichText& line = UI::GUIManager::Instance().AddRichText(
        UI::GUIRect::FromEdges(rim + indent, 0, place.GetWidth(), place.GetHeight()), &row, int32_t(quest));
    line.Init("", look.Font, look.FontColor);
    line.SetTextFormat(UI::TextMiddle);
    line.SetText(text);
}

bool CQuestTraceUI::OnClick(int32_t id)
{
    switch (id)
    {
    case NextButton: ShowPage(Page + 1); return true;
    case ShowButton:
    case HideButton: FoldList(id == HideButton); return true;
    default: return false;
    }
}

bool CQuestTraceUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    if (event.Is(UI::GUINotice::TabChanged))
    {
        ShowPage(size_t(std::max(Tabs->GetCurrentTab(), 0)));
        return true;
    }
    const std::optional<QuestSpot> spot =
        event.Is(UI::GUINotice::TextClicked) ? FindQuestSpot(event.Element->GetName()) : std::nullopt;
    if (spot)
    {
        QstManager::Instance().GoToQuestPlace(uint32_t(event.Element->GetParent()->GetID()), *spot);
    }
    return spot.has_value();
}

// What a quest asks for, over its lines.
std::u16string CQuestTraceUI::GetHint(const UI::IGUIElement& element) const
{
    if (element.GetID() == ShowButton || element.GetID() == HideButton)
    {
        return GetMessageText("QuestTraceBtnHover");
    }
    const QuestEntry* entry =
        element.IsInside(*Rows) ? QstManager::Instance().FindQuest(uint32_t(element.GetID())) : nullptr;
    const QuestLocaleRecord* locale = entry ? CQuestConifg::Instance().GetLocale(entry->Quest->ID) : nullptr;
    constexpr int32_t green = 2, yellow = 4;
    return locale ? ColorizeText(UI::GetPlainText(locale->QuestTargetDescription2, {.Links = true}),
                                 entry->State == QuestState::Completable ? green : yellow)
                  : std::u16string();
}
