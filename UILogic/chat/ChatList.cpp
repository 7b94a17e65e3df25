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
constexpr std::u16string_view NameData = u"&";
}

std::u16string MarkName(std::u16string_view name)
{
    return u"{" + std::u16string(name) + u"|" + std::u16string(NameData) + u"}";
}

ChatList::ChatList(UI::ElementRef<UI::GUIListBox> list, std::string_view font) : List(list), Font(font)
{
    List->SetBottomAligned(true);
}

void ChatList::Add(ChatRow row)
{
    Rows.push_back({std::move(row), {}});
    ++Hidden;
    if (Rows.size() > MostRows)
    {
        Rows.front().Item->Close();
        Rows.pop_front();
        Hidden = std::min(Hidden, Rows.size());
    }
}

void ChatList::Clear()
{
    Rows.clear();
    Hidden = 0;
    List->ClearItem();
}

void ChatList::Update()
{
    if (Hidden == 0)
    {
        return;
    }
    for (size_t i = Rows.size() - std::exchange(Hidden, 0); i < Rows.size(); ++i)
    {
        Rows[i].Item = AddItem(Rows[i].Row);
    }
    List->ScrollTo(List->GetListCount() - 1);
}

UI::ElementRef<> ChatList::AddItem(const ChatRow& row) const
{
    // Beside the scroll bar, whether it is there or not: what comes later would not fit.
    const float width = List->GetLocalRect().GetWidth() - List->GetScrollBar().GetLocalRect().GetWidth();
    const UITemplate& look = UILoader::Instance().GetTemplate(Font);
    UI::GUIListItem& item = List->AddItem();
    UI::GUIRichText& text = UI::GUIManager::Instance().AddRichText(UI::GUIRect::FromEdges(0, 0, width, 0), &item);
    text.Init("", look.Font, row.Color);
    text.SetTextFormat(UI::TextWrap);
    UI::TextRules rules = text.GetRules();
    rules.FindPicture = FindChatPicture;
    text.SetRules(rules);
    text.SetLinkLook([color = row.Color](std::u16string_view data)
                     { return data == NameData ? color : GetChatLinkColor(data); });
    text.SetAuto(true);
    text.SetText(row.Text);
    UI::GUIRect place = item.GetLocalRect();
    place.Bottom = place.Top + text.GetLocalRect().GetHeight();
    item.SetRect(place);
    return item;
}

bool ChatList::OnEvent(const UI::GUIEvent& event) const
{
    const bool isLeft = event.Is(UI::GUINotice::Left);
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
    const std::u16string data = Utf8ToWide(event.Element->GetName());
    if (data == NameData)
    {
        PlayerMenu::Instance().OpenFor(row.Name);
        return true;
    }
    const auto index = size_t(event.Element->GetUserID()) - size_t(!row.Name.empty());
    ActivateChatLink({row.Line, index, data, event.Element});
    return true;
}
