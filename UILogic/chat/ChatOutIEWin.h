#pragma once

#include "logic/chat/ChatLogic.h"
#include "platform/Window.h"

// The chat as a page in a window of its own beside the game's.
class ChatOutIEWin final : public IChatUIEvent, public Singleton<ChatOutIEWin>
{
public:
    ~ChatOutIEWin() { ShowPage(false); }

    void SetUp() { ChatLogic::Instance().AddListener(this); }

    void ShowPage(bool isShown);

private:
    void OnChatRecord(const ChatRecord& line) override;
    void OnChatResult(const ChatResult& result) override;
    void OnFrame() override;

    void Add(const ChatRecord& line);
    void Fill(uint8_t filter);
    void Tell(size_t most); // the oldest lines that wait
    void Answer(const PageCall& call);
    void Send(ChatChannel channel, const std::u16string& text, const std::u16string& target);

    bool IsShown = false;
    std::deque<PageCall> Lines; // that the page does not know yet
};
