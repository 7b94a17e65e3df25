#include "UILogic/chat/ChatUI.h"

#include "core/message/TellPlayer.h"
#include "logic/object/GameObjectManager.h"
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
    CEmotionManager::Instance().SetUp(); // before all that shows faces
    ChatInWinUI::Instance().SetUp();
    P2PChatUI::Instance().SetUp();
    CChatBubbleUI::Instance().SetUp();
    ChatOutIEWin::Instance().SetUp();
    ChatWndEventManager::Instance().SetUp();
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

void ChatUI::OnChatResult(const ChatResult&) {}

void ChatUI::OnTalkBubble(uint32_t object, const std::u16string& text)
{
    CChatBubbleUI::Instance().ShowBubble(text, object);
}

bool ChatUI::OnWindowMessage(uint32_t, uintptr_t, intptr_t)
{
    return false;
}
