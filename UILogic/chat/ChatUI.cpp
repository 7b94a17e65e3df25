/*
 * Builds the parts of the chat in an order that their links to each other need, and turns refusals
 * and results into texts for the player. A line is judged twice: Say gets a refusal at once from
 * ChatLogic, while a result comes later through OnChatResult. Both go by a text key, and an empty
 * key means silence. Enter is handled here for both chat windows, the private one being asked
 * first.
 */
#include "UILogic/chat/ChatUI.h"

#include "core/message/TellPlayer.h"
#include "gui/widget/GUIManager.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/social/RelationManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/chat/CChatBubbleUI.h"
#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatOutIEWin.h"
#include "UILogic/chat/ChatWndEventManager.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/chat/PlayerMenu.h"

namespace
{
// The default covers each outcome that has no text here; callers take the empty key as nothing to
// tell.
std::string_view GetResultKey(const ChatResult& result)
{
    switch (result.Given)
    {
    case ChatResult::Forbidden: return "ChatForbided";
    case ChatResult::WhisperRefused: return "ChatWhisperFlited";
    case ChatResult::TargetOffline: return "ChatOffline";
    case ChatResult::NoGuild: return "ChatNoGuild";
    case ChatResult::NoWorldItem: return "ChatNoWorldPowerItem";
    case ChatResult::NoTeam: return "ChatNoTeam";
    case ChatResult::WorldFull: return "ChatWorldMsgFull";
    case ChatResult::BlockedByTarget: return "ChatDestInThatBlack";
    case ChatResult::WorldTooSoon: return "WorldDelayInTime";
    default: return "";
    }
}
}

void ChatUI::SetUp()
{
    ChatLogic::Instance().AddListener(this);
    CEmotionManager::BeginAnew().SetUp(); // before all that shows faces
    ChatInWinUI::BeginAnew().SetUp();
    P2PChatUI::BeginAnew().SetUp();
    CChatBubbleUI::BeginAnew().SetUp();
    ChatOutIEWin::BeginAnew().SetUp();
    // It registers with the bag, the pet window and both chat windows, so ChatInWinUI and
    // P2PChatUI must have been begun anew before it.
    ChatWndEventManager::BeginAnew().SetUp();
    PlayerMenu::BeginAnew().SetUp();
    MessageSubject::Instance().AddWindowReceiver(this);
    // Speaks to ChatInWinUI and ChatOutIEWin, so it has to wait until both exist.
    SetMode(Mode::Window);
}

void ChatUI::Release()
{
    // The listener goes before the two chat windows with which it has registered.
    ChatWndEventManager::Destroy();
    ChatOutIEWin::Destroy();
    CChatBubbleUI::Destroy();
    P2PChatUI::Destroy();
    ChatInWinUI::Destroy();
    CEmotionManager::Destroy();
    PlayerMenu::Destroy();
}

void ChatUI::SetMode(Mode mode)
{
    ChatInWinUI::Instance().ShowChat(mode == Mode::Window);
    ChatOutIEWin::Instance().ShowPage(mode == Mode::Page);
}

void ChatUI::StartPrivateChat(const std::u16string& name)
{
    if (name != GetMainPlayer().GetName())
    {
        P2PChatUI::Instance().OpenWith(name);
        RelationManager::Instance().SetMark(name, false);
    }
}

// P2PChatUI::Send uses these keys too, for the refusals that it does not show within the talk.
std::string_view ChatUI::GetTextKey(ChatLogic::Refusal refusal)
{
    using enum ChatLogic::Refusal;
    switch (refusal)
    {
    case TooSoon: return "Delay";
    case TooLong: return "ChatToMany";
    case NameTooLong: return "ChatOffline";
    case TargetIsBlocked: return "ChatDestInBlack";
    case TargetIsSelf: return "ChatDestIsSelf";
    case CampTooSoon: return "ChatLineTooQuick";
    default: return "";
    }
}

std::u16string ChatUI::GetText(const ChatResult& result)
{
    const std::string_view key = GetResultKey(result);
    const std::u16string text = key.empty() ? u"" : GetMessageText(key);
    const bool hasTime = result.Given == ChatResult::WorldTooSoon;
    // Only WorldTooSoon carries a number to be read: with a Value of 30 the text is that of
    // UWorldMsgWill, then 30, then that of WorldDelayInTime.
    return hasTime ? GetMessageText("UWorldMsgWill") + Format(u"%u", result.Value) + text : text;
}

bool ChatUI::Say(const ChatRecord& line)
{
    const ChatLogic::Refusal refusal = ChatLogic::Instance().Send(line);
    // A refusal without a key is not told, yet the line still counts as not sent, since the return
    // value goes by the refusal alone.
    if (const std::string_view key = GetTextKey(refusal); !key.empty())
    {
        TellPlayer(key);
    }
    return refusal == ChatLogic::Refusal::None;
}

void ChatUI::OnChatResult(const ChatResult& result)
{
    if (const std::string_view key = GetResultKey(result); !key.empty())
    {
        TellPlayerText(key, GetText(result));
    }
}

void ChatUI::OnTalkBubble(uint32_t object, const std::u16string& text)
{
    CChatBubbleUI::Instance().ShowBubble(text, object);
}

// The release of a key belongs to its press: a question that was answered with it, or has gone meanwhile with what was
// typed there, is none of the chat's.
bool ChatUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (wParam != VK_RETURN || (message != WM_KEYDOWN && message != WM_KEYUP))
    {
        return false;
    }
    if (message == WM_KEYDOWN)
    {
        // A held key repeats WM_KEYDOWN, so what counts is the state at the last repeat before the
        // release.
        WasTyping = UI::GUIManager::Instance().IsTyping();
        return false;
    }
    // Typing at the press and still typing at the release gives equal values, and the chat takes
    // the key. If the field has closed between them, true meets false and nothing happens. A
    // release without a press finds nullopt, which equals neither, and the exchange leaves nullopt
    // behind so that one press serves one release.
    return std::exchange(WasTyping, std::nullopt) == UI::GUIManager::Instance().IsTyping() &&
           (P2PChatUI::Instance().SendIfTyping() || ChatInWinUI::Instance().OnEnter());
}
