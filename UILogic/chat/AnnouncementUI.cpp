/*
 * Keeps a list box in step with the announcements and shows on a sign how many are unread. A
 * change, or the showing of the window, only asks for a refresh; the refresh adds the missing rows
 * at the front and drops the surplus ones at the end. While the window is hidden its rows stay as
 * they are, and only the count is brought up to date.
 */
#include "UILogic/chat/AnnouncementUI.h"

#include "core/script/LuaSystem.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIText.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "UILogic/chat/TalkRow.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 892001, RowList = 892002, NothingText = 892003;
constexpr int32_t Sign = 900520, SignButton = 900521, UnreadCount = 900522;
}

void AnnouncementUI::SetUp()
{
    Open("AnnouncementUI.xml", WindowId);
    PlaceInMiddle();
    Open("AnnouncementSign.xml", Sign); // or that of the round map
    SetHints({{SignButton, "Announcements"}});
    Rows = Find<UI::GUIListBox>(RowList);
    AnnouncementList::Instance().AddListener(this);
    LuaSystem::Instance().Bind("UIShow.ShowAnnouncementUI", [] { Instance().Toggle(); });
    // What came before the listener was added has raised no event here, so sign and count are set
    // once by hand.
    OnAnnouncementChanged();
}

void AnnouncementUI::OnAnnouncementChanged()
{
    if (AnnouncementList::Instance().GetCount() > 0)
    {
        Find(Sign)->SetVisible(true);
    }
    RefreshLater();
}

bool AnnouncementUI::OnClick(int32_t id)
{
    if (id == SignButton)
    {
        Toggle();
    }
    return id == SignButton;
}

void AnnouncementUI::Refresh()
{
    AnnouncementList& all = AnnouncementList::Instance();
    if (IsShown())
    {
        ShowNew();
        // Before the count below is taken, so that what the open window shows is no longer
        // counted.
        all.MarkRead();
    }
    constexpr size_t most = 99; // that have room on the sign
    const size_t unread = std::min(all.CountUnread(), most);
    Find(UnreadCount)->SetVisible(unread > 0);
    Find(UnreadCount)->SetText(Format(u"%u", unread));
}

// Above those that are there. Whoever has scrolled down is left with what he reads.
void AnnouncementUI::ShowNew()
{
    const AnnouncementList& all = AnnouncementList::Instance();
    // Both are taken before a row is added. The row that is read is held itself, since its index
    // grows with each row put in front of it.
    const UI::ElementRef<UI::GUIListItem> newest = Rows->GetListItem(0), read = FindRead();
    size_t count = 0;
    // The row's ID is the number of its announcement. If the top row's one has left the list, or
    // there are no rows, the count runs to the end and all are added.
    while (count < all.GetCount() && !(newest && all.GetNewest(count)->Number == newest->GetID()))
    {
        ++count;
    }
    // From the oldest missing one to the newest: with 7, 6, 5 in the list and 5 on top, the count
    // is 2, and 6 goes in before 7.
    while (count > 0)
    {
        AddRow(*all.GetNewest(--count));
    }
    while (size_t(Rows->GetListCount()) > all.GetCount())
    {
        Rows->RemoveItem(Rows->GetListCount() - 1);
    }
    Rows->ScrollTo(read ? read->GetIndex() : 0);
    Find(NothingText)->SetVisible(all.GetCount() == 0);
}

// The row at the upper edge, if newer ones lie above it.
UI::ElementRef<UI::GUIListItem> AnnouncementUI::FindRead() const
{
    const UI::GUIListItem* oldest = Rows->GetListItem(Rows->GetListCount() - 1);
    const float hidden = oldest ? oldest->GetLocalRect().Bottom - Rows->GetLocalRect().GetHeight() : 0;
    const float edge = hidden * Rows->GetScrollBar().GetScrollPos();
    int32_t index = 0;
    // With 500 of rows in a box of 200, 300 are hidden, and a scroll position of 0.5 puts the edge
    // at 150. Even at 1 the last row ends below the edge, so the loop stops in time.
    while (hidden > 0 && Rows->GetListItem(index)->GetLocalRect().Bottom <= edge)
    {
        ++index;
    }
    return index > 0 ? Rows->GetListItem(index) : nullptr;
}

void AnnouncementUI::AddRow(const Announcement& news)
{
    constexpr float gap = 4;           // before the scroll bar, whether it is there or not
    constexpr uint32_t mostLines = 20; // somebody may send nothing but line feeds
    const UITemplate& look = UILoader::Instance().GetTemplate("T_ChatRecordFont");
    const ChatRow words = MakeTalkRow(TimeTools::FormatClock(news.Time), news.Text);
    UI::GUIListItem& row = Rows->AddItemToFront();
    row.SetID(news.Number);
    UI::GUIText& text = UI::GUIManager::Instance().AddText(
        UI::GUIRect::FromEdges(0, 0, Rows->GetScrollBar().GetLocalRect().Left - gap, 0), &row);
    text.SetFont(look.Font);
    text.SetFontColor(look.FontColor);
    text.SetTextFormat(UI::TextWrap);
    text.SetRules({.Indent = words.Indent, .MostLines = mostLines});
    text.SetAuto(true);
    text.SetText(words.Text);
    // Only now is the height of the wrapped text known; the row takes it and keeps its width.
    UI::GUIRect place = row.GetLocalRect();
    place.Bottom = place.Top + text.GetLocalRect().GetHeight();
    row.SetRect(place);
}
