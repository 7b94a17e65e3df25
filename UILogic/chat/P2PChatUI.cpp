/*
 * Holds a private talk in which a page of at most ten lines moves over what ChatLogic keeps.
 * Partner, Newer and Notice are the whole state of the view: Refresh rebuilds the rows from them,
 * and whatever changes them asks for a Refresh, at once or later. A line that is sent is not added
 * here; it appears when ChatLogic reports a record of this talk.
 */
#include "UILogic/chat/P2PChatUI.h"

#include "core/message/TellPlayer.h"
#include "gui/input/PreUIMessage.h"
#include "gui/widget/GUIEditBase.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ChatRecordUI.h"
#include "UILogic/chat/ChatUI.h"
#include "UILogic/chat/TalkRow.h"
#include "UILogic/window/RoleIndividualUI.h"

#include <algorithm>

namespace
{
constexpr int32_t WindowId = 890001, PartnerName = 890002, UpButton = 890004, DownButton = 890005, LineEdit = 890006,
                  FaceButton = 890010, SendButton = 890011, CloseButton = 890012, HistoryList = 890013,
                  RecordButton = 890014, Portrait = 890015;
constexpr size_t MostShown = 10;

// Only of one who is near.
std::string GetFace(const std::u16string& name)
{
    const ProxyPlayer* player = GameObjectManager::Instance().FindProxyPlayerByName(name);
    return player ? RoleIndividualUI::GetPortraitTexture(player->GetLook()) : "";
}

// A notice takes the place of both the speaker and the words of the line.
ChatRow MakeRow(const ChatRecord& line)
{
    const char* notice = GetTalkNotice(line);
    return notice ? MakeTalkRow(GetMessageText("SystemWarningForP2P"), GetMessageText(notice))
                  : MakeTalkRow(line.Speaker + u' ' + TimeTools::FormatClock(line.Time), line.Text);
}
}

void P2PChatUI::SetUp()
{
    Open("chatprivately.xml", WindowId);
    SetCloseButtons({CloseButton});
    History = Find<UI::GUIListBox>(HistoryList);
    History->GetScrollBar().SetVisible(false); // the arrows lead to older lines
    Rows = ChatList(History, "T_ChatHistoryFont");
    Find(LineEdit)->SetEventReceiver(this); // or nobody hears that he writes there
    ChatLogic::Instance().AddListener(this);
    PreUIMessage::Instance().Add(this);
}

void P2PChatUI::OpenWith(const std::u16string& name)
{
    if (std::exchange(Partner, name) != name)
    {
        Find(LineEdit)->SetText({}); // it was for somebody else
    }
    // Each opening starts at the newest line and without an old notice, even for the same partner.
    Newer = 0;
    Notice = nullptr;
    Find(PartnerName)->SetText(name);
    RoleIndividualUI::ShowFace(*Find(Portrait), GetFace(name));
    Show();
    Refresh();
    Find<UI::GUIEditBase>(LineEdit)->SetEdit(true);
}

void P2PChatUI::Refresh()
{
    const std::deque<ChatRecord>& talk = ChatLogic::Instance().GetPrivateList(Partner);
    // The talk may have become shorter since the last time, as when ChatRecordUI removes it;
    // without the limit the subtraction below would wrap around.
    Newer = std::min(Newer, talk.size());
    const size_t end = talk.size() - Newer, begin = end - std::min(end, MostShown);
    Rows.Clear();
    for (size_t i = begin; i < end; ++i)
    {
        Rows.Add(MakeRow(talk[i]));
    }
    if (Notice)
    {
        Rows.Add(MakeTalkRow(GetMessageText("SystemWarningForP2P"),
                             std::u16string(TalkHeadColour).append(GetMessageText(Notice))));
    }
    Rows.Update();
    const UI::GUIListItem* last = History->GetListItem(History->GetListCount() - 1);
    // Tall rows may not fit even when there are fewer than ten. Then the up arrow works although
    // begin is 0, and each step leaves out one more of the newest lines. An empty list has no last
    // item to measure.
    const bool isCut = last && last->GetLocalRect().Bottom > History->GetLocalRect().GetHeight();
    Find(UpButton)->SetEnable(begin > 0 || isCut);
    Find(DownButton)->SetEnable(Newer > 0);
}

void P2PChatUI::OnChatRecord(const ChatRecord& line)
{
    if (IsOfTalk(line, Partner))
    {
        // A new line of this talk brings the view back to the bottom, wherever the player has
        // turned to.
        Newer = 0;
        Notice = nullptr;
        RefreshLater();
    }
}

void P2PChatUI::OnChatResult(const ChatResult& result)
{
    if (result.Given == ChatResult::BlockedByTarget)
    {
        ShowNotice("ChatDestInThatBlack");
    }
}

// At the bottom, where he looks.
void P2PChatUI::ShowNotice(const char* textKey)
{
    // Only the pointer is kept, so the key must outlive the notice; the callers here pass
    // literals.
    Notice = textKey;
    Newer = 0;
    RefreshLater();
}

void P2PChatUI::Send()
{
    const UI::ElementRef<UI::GUIEditBase> edit = Find<UI::GUIEditBase>(LineEdit);
    const std::u16string text = edit->GetText();
    edit->SetEdit(!text.empty()); // with nothing to say, he has his keys again
    if (text.empty())
    {
        return;
    }
    using Refusal = ChatLogic::Refusal;
    // Goes to ChatLogic and not through ChatUI::Say, because a blocked partner is reported as a
    // row in the talk. The field is emptied only when nothing was refused.
    const Refusal refusal =
        ChatLogic::Instance().Send({.Channel = ChatChannel::Private, .Text = text, .Target = Partner});
    if (refusal == Refusal::None)
    {
        edit->SetText({});
    }
    else if (refusal == Refusal::TargetIsBlocked) // he need not type it again
    {
        ShowNotice("ChatDestInBlack");
    }
    else
    {
        TellPlayer(ChatUI::GetTextKey(refusal));
    }
}

bool P2PChatUI::SendIfTyping()
{
    const bool isTyping = IsShown() && Find<UI::GUIEditBase>(LineEdit)->IsEditing();
    if (isTyping)
    {
        Send();
    }
    // True even when the line was empty, so that ChatUI does not hand the same Enter on to
    // ChatInWinUI.
    return isTyping;
}

void P2PChatUI::InsertWords(std::u16string_view words)
{
    const UI::ElementRef<UI::GUIEditBase> edit = Find<UI::GUIEditBase>(LineEdit);
    edit->InsertText(words);
    // The click that chose the words may have taken the focus from the line.
    edit->SetEdit(true);
}

// Escape means the window, and not the line in it.
bool P2PChatUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (message == WM_KEYDOWN && wParam == VK_ESCAPE)
    {
        Find<UI::GUIEditBase>(LineEdit)->SetEdit(false);
    }
    return false;
}

void P2PChatUI::OnHidden()
{
    Find<UI::GUIEditBase>(LineEdit)->SetEdit(false);
    // The picker was handed the field of this window, so it does not stay without it.
    CEmotionManager::Instance().Hide();
}

void P2PChatUI::Turn(int32_t lines)
{
    if (Find(lines > 0 ? UpButton : DownButton)->IsEnable()) // it may be held beyond the last one
    {
        // Added as signed numbers, since the down arrow passes -1: Newer goes from 3 to 2.
        Newer = size_t(int32_t(Newer) + lines);
        Refresh();
    }
}

bool P2PChatUI::OnClick(int32_t id)
{
    switch (id)
    {
    case UpButton: Turn(1); return true;
    case DownButton: Turn(-1); return true;
    case SendButton: Send(); return true;
    case RecordButton: ChatRecordUI::Instance().OpenFor(Partner); return true;
    case FaceButton:
    {
        const UI::GUIRect button = Find(FaceButton)->GetRect();
        CEmotionManager::Instance().TogglePicker(button.GetPosition(), Find<UI::GUIEditBase>(LineEdit));
        return true;
    }
    default: return false;
    }
}

bool P2PChatUI::OnWidgetEvent(const UI::GUIEvent& event)
{
    // An arrow that is held goes on turning by the same way as a click.
    return event.Is(UI::GUINotice::Held) ? OnClick(event.Element->GetID()) : Rows.OnEvent(event);
}
