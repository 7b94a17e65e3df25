#include "UILogic/chat/ChatUI.h"

#include "core/message/TellPlayer.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "platform/WindowMessages.h"
#include "UILogic/chat/CChatBubbleUI.h"
#include "UILogic/chat/CEmotionManager.h"
#include "UILogic/chat/ChatInWinUI.h"
#include "UILogic/chat/ChatOutIEWin.h"
#include "UILogic/chat/ChatWndEventManager.h"
#include "UILogic/chat/P2PChatUI.h"
#include "UILogic/chat/PlayerMenu.h"

void ChatUI::SetUp()
{
    ChatLogic::Instance().AddListener(this);
    CEmotionManager::BeginAnew().SetUp(); // before all that shows faces
    ChatInWinUI::BeginAnew().SetUp();
    P2PChatUI::BeginAnew().SetUp();
    CChatBubbleUI::BeginAnew().SetUp();
    ChatOutIEWin::BeginAnew().SetUp();
    ChatWndEventManager::BeginAnew().SetUp();
    PlayerMenu::BeginAnew();
    MessageSubject::Instance().AddWindowReceiver(this);
    SetMode(Mode::Window);
}

void ChatUI::Release()
{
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
    Now = mode;
    ChatInWinUI::Instance().ShowChat(mode == Mode::Window);
    ChatOutIEWin::Instance().ShowPage(mode == Mode::Page);
}

void ChatUI::StartPrivateChat(const std::u16string& name)
{
    if (name != GetMainPlayer().GetName())
    {
        P2PChatUI::Instance().OpenWith(name);
    }
}

void ChatUI::Say(const ChatRecord& line)
{
    using enum ChatLogic::Refusal;
    switch (ChatLogic::Instance().Send(line))
    {
    case None: return;
    case TooSoon: return TellPlayer("Delay");
    case TooLong:
    case TooLarge: return TellPlayer("ChatToMany");
    case TargetIsBlocked: return TellPlayer("ChatDestInBlack");
    case TargetIsSelf: return TellPlayer("ChatDestIsSelf");
    case CampTooSoon: return TellPlayer("ChatLineTooQuick");
    }
}

void ChatUI::OnChatResult(const ChatResult& result)
{
    switch (result.Given)
    {
    case ChatResult::Forbidden: return TellPlayer("ChatForbided");
    case ChatResult::WhisperRefused: return TellPlayer("ChatWhisperFlited");
    case ChatResult::TargetOffline: return TellPlayer("ChatOffline");
    case ChatResult::NoGuild: return TellPlayer("ChatNoGuild");
    case ChatResult::NoWorldItem: return TellPlayer("ChatNoWorldPowerItem");
    case ChatResult::NoTeam: return TellPlayer("ChatNoTeam");
    case ChatResult::WorldFull: return TellPlayer("ChatWorldMsgFull");
    case ChatResult::BlockedByTarget: return TellPlayer("ChatDestInThatBlack");
    case ChatResult::WorldTooSoon:
    {
        constexpr std::string_view end = "WorldDelayInTime";
        const MessageTextManager& texts = MessageTextManager::Instance();
        return GetPlayerNotices().ShowMessage(GetMessageText("UWorldMsgWill") + Format(u"%u", result.Value) +
                                                  GetMessageText(end),
                                              texts.GetViewingArea(end), texts.GetChatType(end));
    }
    default: return;
    }
}

void ChatUI::OnTalkBubble(uint32_t object, const std::u16string& text)
{
    CChatBubbleUI::Instance().ShowBubble(text, object);
}

// The release of a key belongs to its press: a question that was answered with it, or has gone meanwhile, is none of
// the chat's.
bool ChatUI::OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t)
{
    if (wParam != VK_RETURN || (message != WM_KEYDOWN && message != WM_KEYUP))
    {
        return false;
    }
    if (message == WM_KEYDOWN)
    {
        IsEnterPressed = true;
        return false;
    }
    return std::exchange(IsEnterPressed, false) &&
           (P2PChatUI::Instance().SendIfTyping() || ChatInWinUI::Instance().OnEnter());
}
