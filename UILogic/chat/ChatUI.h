#pragma once

#include "core/message/MessageSubject.h"
#include "Lib_Base/Inc/GameManager.h"
#include "logic/chat/ChatLogic.h"

#include <optional>

// Begins and ends the windows of the chat, and tells the player what became of his lines.
class ChatUI final : public GameManager, public IChatUIEvent, public MessageObserver, public Singleton<ChatUI>
{
public:
    void SetUp() override;
    void Release() override;

    enum class Mode
    {
        Window, // in the game
        Page    // beside it
    };
    void SetMode(Mode mode);

    // Sends a line of the player. False when it does not leave: he is told why, and need not type it again.
    static bool Say(const ChatRecord& line);
    // What he reads then, by its name in the table of texts; empty when there is nothing to say.
    static std::string_view GetTextKey(ChatLogic::Refusal refusal);
    static std::u16string GetText(const ChatResult& result);
    // Nobody talks to himself.
    void StartPrivateChat(const std::u16string& name);

private:
    void OnChatResult(const ChatResult& result) override;
    void OnTalkBubble(uint32_t object, const std::u16string& text) override;
    bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) override;

    std::optional<bool> WasTyping; // somewhere, when Enter was pressed, if nobody else has taken that
};
