/*
 * Shows rows of the chat in a list box and sorts out the clicks on them. Add only puts a row into
 * a queue; Update moves waiting rows into the box and closes the oldest when MostRows is reached.
 * Rows and the items of the box are kept in step, and OnEvent relies on that to find the row of a
 * clicked widget. From there a click goes to the menu of a player or to the code for links.
 */
#include "UILogic/chat/ChatList.h"

#include "gui/layout/UILoader.h"
#include "gui/widget/GUIManager.h"
#include "gui/widget/GUIRichText.h"
#include "platform/Text.h"
#include "UILogic/chat/ChatLinks.h"
#include "UILogic/chat/ChatPictures.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/tooltip/SuspendMng.h"

#include <algorithm>

namespace
{
// NameData is the "&" between bar and brace, by which AddItem knows a name when it picks the
// colour of a link.
constexpr std::u16string_view NameEnd = u"|&}", NameData = NameEnd.substr(1, 1);

// Others write these texts, and what a link leads to names a widget, which must not pass for one of the game: what is
// neither a name nor a link of the chat loses its brace.
std::u16string DropOtherLinks(std::u16string text)
{
    for (size_t open = 0; (open = text.find(u'{', open)) != text.npos;)
    {
        // Without a bar or brace the search gives npos, at which substr would throw. Limited to
        // the size, the rest is empty and the brace goes.
        const size_t bar = std::min(text.find_first_of(u"{|}", open + 1), text.size());
        const std::u16string_view data = std::u16string_view(text).substr(bar);
        if (data.starts_with(NameEnd) || BeginsLinkData(data))
        {
            ++open;
        }
        else
        {
            // The position stays, as the next character has moved into it and may be a brace
            // itself: "{{Bob|&}" becomes "{Bob|&}".
            text.erase(open, 1);
        }
    }
    return text;
}
}

std::u16string MarkName(std::u16string_view name)
{
    return u"{" + UI::GetLinkWords(name) + std::u16string(NameEnd);
}

ChatList::ChatList(UI::ElementRef<UI::GUIListBox> list, std::string_view font) : List(list), Font(font)
{
    List->SetBottomAligned(true);
}

void ChatList::Add(ChatRow row)
{
    New.push_back(std::move(row));
    // More than MostRows would never stay in the list: of 100 rows added between two frames, the
    // last 61 wait.
    if (New.size() > MostRows)
    {
        New.pop_front();
    }
}

void ChatList::Clear()
{
    New.clear();
    Rows.clear();
    List->ClearItem();
}

void ChatList::Update()
{
    if (New.empty())
    {
        return;
    }
    constexpr size_t mostAtOnce = 2; // in a list that was there before
    // Has to be found before rows are added, since they change how far the list reaches and thus
    // where its lower edge lies.
    const UI::ElementRef<UI::GUIListItem> read = FindRead();
    // A list without rows takes all that waits at once; otherwise ten waiting rows need five
    // frames.
    for (size_t count = Rows.empty() ? New.size() : std::min(New.size(), mostAtOnce); count > 0; --count)
    {
        if (Rows.size() == MostRows)
        {
            Rows.front().Item->Close();
            Rows.pop_front();
        }
        // The item is built while the row still lies in New; only afterwards is the row moved out.
        const UI::ElementRef<> item = AddItem(New.front());
        Rows.push_back({std::move(New.front()), item});
        New.pop_front();
    }
    // The index is asked for only now, because closing old rows shifts it.
    read ? List->ScrollTo(read->GetIndex()) : ShowNewest();
}

void ChatList::ShowNewest()
{
    List->ScrollTo(List->GetListCount() - 1);
}

// The row at the lower edge, if newer ones lie below it.
UI::ElementRef<UI::GUIListItem> ChatList::FindRead() const
{
    const UI::GUIListItem* newest = List->GetListItem(List->GetListCount() - 1);
    const float height = List->GetLocalRect().GetHeight();
    const float hidden = newest ? newest->GetLocalRect().Bottom - height : 0;
    // The scroll position is taken as a share of what does not fit: a list 100 high whose rows
    // reach down to 300 hides 200, and at 0.5 its edge lies at 200.
    const float edge = height + hidden * List->GetScrollBar().GetScrollPos();
    // The 1 allows for small differences, which must not pass for scrolling up. An empty list has
    // hidden at 0 and returns before the null pointer is used.
    if (hidden <= 0 || newest->GetLocalRect().Bottom <= edge + 1)
    {
        return {};
    }
    int32_t index = List->GetListCount() - 1;
    // With rows 20 high and the edge at 200, this stops at index 9, whose bottom is 200.
    while (index > 0 && List->GetListItem(index)->GetLocalRect().Bottom > edge + 1)
    {
        --index;
    }
    return List->GetListItem(index);
}

UI::ElementRef<> ChatList::AddItem(const ChatRow& row) const
{
    // Beside the list's scroll bar, however few rows there are: what comes later would not fit.
    constexpr float gap = 4;
    const UI::GUIScrollBar& bar = List->GetScrollBar();
    const float width = List->GetLocalRect().GetWidth() - (bar.IsVisible() ? bar.GetLocalRect().GetWidth() + gap : 0);
    const UITemplate& look = UILoader::Instance().GetTemplate(Font);
    UI::GUIListItem& item = List->AddItem();
    // The text begins with no height; it gets one from its words, and the item takes that over at
    // the end.
    UI::GUIRichText& text = UI::GUIManager::Instance().AddRichText(UI::GUIRect::FromEdges(0, 0, width, 0), &item);
    text.Init("", look.Font, row.Color);
    text.SetTextFormat(UI::TextWrap);
    UI::TextRules rules = text.GetRules();
    rules.FindPicture = FindChatPicture;
    rules.Indent = row.Indent;
    text.SetRules(rules);
    // The colour is copied, since this function may be called when the row passed in is gone.
    text.SetLinkLook([color = row.Color](std::u16string_view data)
                     { return data == NameData ? color : GetChatLinkColor(data); });
    text.SetAuto(true);
    text.SetText(DropOtherLinks(row.Text));
    UI::GUIRect place = item.GetLocalRect();
    place.Bottom = place.Top + text.GetLocalRect().GetHeight();
    item.SetRect(place);
    return item;
}

bool ChatList::OnEvent(const UI::GUIEvent& event) const
{
    const bool isLeft = event.Is(UI::GUINotice::Left);
    // The parent of the clicked words is the text, and the parent of that is the item by which the
    // row is found.
    const UI::IGUIElement* text = isLeft || event.Is(UI::GUINotice::TextClicked) ? event.Element->GetParent() : nullptr;
    const auto entry = std::ranges::find_if(Rows, [&](const Entry& each)
                                            { return text && each.Item && each.Item.Get() == text->GetParent(); });
    if (entry == Rows.end())
    {
        return false;
    }
    if (isLeft)
    {
        SuspendMng::Instance().HideAll(); // what a click has shown
        return false;
    }
    const ChatRow row = entry->Row; // it may go in what follows
    // A name takes number 0, so the links behind it count from 1: number 2 is link 1 of the line,
    // and number 0 gives -1, the name. A later "&" written by others stays a link, for which
    // FindSupport has nothing.
    const int32_t link = event.Element->GetUserID() - int32_t(!row.Name.empty());
    if (link < 0) // whatever others write can look like a name
    {
        PlayerMenu::Instance().OpenFor(row.Name);
    }
    else
    {
        ActivateChatLink({row.Line, size_t(link), Utf8ToWide(event.Element->GetName()), event.Element});
    }
    return true;
}
