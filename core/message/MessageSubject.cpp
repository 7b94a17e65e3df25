#include "core/message/MessageSubject.h"

#include "Lib_Base/Inc/Output.h"

void MessageSubject::SetMessage(const NetMessage& message)
{
    uint16_t identifier = message.GetIdentifier();
    Topic& topic = GetTopic(identifier);
    if (topic.Arrived++ == 0)
    {
        ArrivedTopics.push_back(identifier);
        size_t count = topic.Observers.GetCount();
        count ? PrintLine("Found %zu observer(s) for message type: %u", count, identifier)
              : PrintLine("unknown message, type: %u", identifier);
    }
    topic.Observers.NotifyPresentUntil(
        [&](MessageObserver& observer)
        {
            observer.OnRecord(message);
            return false;
        });
}

bool MessageSubject::PostWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam)
{
    return WindowReceivers.NotifyPresentUntil([&](MessageObserver& receiver)
                                              { return receiver.OnWindowMessage(message, wParam, lParam); });
}

void MessageSubject::EndFrame()
{
    for (uint16_t identifier : ArrivedTopics)
    {
        uint32_t arrived = std::exchange(GetTopic(identifier).Arrived, 0);
        if (arrived > 1)
        {
            PrintLine("message type %u came %u more times", identifier, arrived - 1);
        }
    }
    ArrivedTopics.clear();
}

MessageSubject::Topic& MessageSubject::GetTopic(uint16_t identifier)
{
    auto& topic = Topics[identifier];
    if (!topic)
    {
        topic = std::make_unique<Topic>();
    }
    return *topic;
}
