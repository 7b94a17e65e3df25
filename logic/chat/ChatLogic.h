#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/CountDownTimer.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ChatRecord.h"

#include <deque>
#include <functional>
#include <map>
#include <optional>

// The windows of the chat. A line is good during the call.
class IChatUIEvent : public virtual ListenerBase
{
public:
    virtual void OnChatRecord(const ChatRecord&) {}
    virtual void OnChatResult(const ChatResult&) {}
    virtual void OnTalkBubble(uint32_t /*object*/, const std::u16string& /*text*/) {}
    virtual void OnSlowTick() {}
    virtual void OnFrame() {}

protected:
    ~IChatUIEvent() = default;
};

// What is said: sends the player's lines, keeps the latest of all and tells the windows. Nothing is stored on the disk.
class ChatLogic final : public GameManager, public RecordReceiver, public Singleton<ChatLogic>
{
public:
    void SetUp() override;
    void Update() override;
    void SlowTick() override;
    void Release() override;

    void AddListener(IChatUIEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IChatUIEvent* listener) { Listeners.Remove(listener); }

    // Why a line did not leave. Without a team or a guild it counts as sent, and the windows hear why not.
    enum class Refusal
    {
        None,
        TooSoon,
        TooLong,
        TargetIsBlocked,
        TargetIsSelf,
        CampTooSoon,
        NameTooLong // nobody has such a one
    };
    // Only channel, text, links and, for one who is spoken to alone, the target count.
    Refusal Send(const ChatRecord& line);

    // Lines of the game itself.
    void AddLocalMessage(const std::u16string& text, ChatChannel channel, bool isNews = false);
    void AddSystemMessage(const std::u16string& text) { AddLocalMessage(text, ChatChannel::System); }
    void ShowTalkBubble(uint32_t object, const std::u16string& text);

    // The oldest first, and good until the next line comes.
    std::vector<const ChatRecord*> GetRecords(uint8_t filter) const;
    std::vector<const ChatRecord*> GetSayRecords() const; // whispers
    const std::deque<ChatRecord>& GetPrivateList(const std::u16string& partner) const;
    void RemovePrivateList(const std::u16string& partner) { PrivateLists.erase(partner); }

    // Calls the function once, now or later, with what that link of a kept line leads to; with null when nobody knows.
    // Of those that wait for the same link, only the latest is called.
    using LinkReceiver = std::function<void(const ChatField* data)>;
    void RequestLink(int32_t line, size_t link, LinkReceiver receiver);

    // The channels that the server sends. Lines of the game itself are always shown.
    void SetChannelFilter(uint8_t filter);
    uint8_t GetChannelFilter() const { return Filter; }
    // Where the player's next line goes.
    void SetInputChannel(ChatChannel channel) { InputChannel = channel; }
    ChatChannel GetInputChannel() const { return InputChannel; }

private:
    struct LinkRequest
    {
        int32_t Line;
        size_t Link;
        LinkReceiver Receiver;
    };

    void OnMessage(const ChatMessage& message);
    void OnAnswer(const ChatAnswer& answer);
    void OnLinkData(const ChatLinkData& data);

    std::optional<Refusal> Refuse(const ChatRecord& line);
    void Store(ChatRecord& line); // which gets a number if it has none
    void StorePrivate(const ChatRecord& line);
    void Tell(const ChatRecord& line);
    void TellResult(const ChatResult& result);
    // What waits for that line's links gets them. Who asks anew in this call waits.
    void AnswerLinkRequests(int32_t line, const std::vector<ChatField>& links);

    std::deque<ChatRecord> Lines;
    std::map<std::u16string, std::deque<ChatRecord>> PrivateLists; // by partner
    std::vector<LinkRequest> LinkRequests;
    int16_t LastLocalId = 0;
    uint8_t Filter = AllChannels;
    ChatChannel InputChannel = ChatChannel::Local;
    CMSTimer Pause;
    CountDownTimer CampPause;
    Register<IChatUIEvent> Listeners;
};
