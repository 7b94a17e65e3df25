#pragma once

#include "core/message/MessageObserver.h"
#include "Lib_Base/Inc/Register.h"
#include "Lib_Base/Inc/Singleton.h"

#include <memory>

// The message bus: brings each received record to the observers of its identifier, and each window message to the
// window receivers until one takes it; both in the order of registration. Who leaves inside a call is skipped from
// then on, and who joins gets the next message. Logic thread only.
class MessageSubject : public Singleton<MessageSubject>
{
public:
    void Attach(uint16_t identifier, MessageObserver* observer) { GetTopic(identifier).Observers.Add(observer); }
    void Detach(uint16_t identifier, MessageObserver* observer) { GetTopic(identifier).Observers.Remove(observer); }
    void SetMessage(const NetMessage& message);

    void AddWindowReceiver(MessageObserver* observer) { WindowReceivers.Add(observer); }
    void RemoveWindowReceiver(MessageObserver* observer) { WindowReceivers.Remove(observer); }
    bool PostWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);

    // Each identifier has a line on the output for its first record in a frame, and one here for all that followed.
    void EndFrame();

private:
    struct Topic
    {
        Register<MessageObserver> Observers;
        uint32_t Arrived = 0; // in this frame
    };

    Topic& GetTopic(uint16_t identifier);

    std::vector<std::unique_ptr<Topic>> Topics{UINT16_MAX + 1}; // by identifier, made on first use
    std::vector<uint16_t> ArrivedTopics;
    Register<MessageObserver> WindowReceivers;
};
