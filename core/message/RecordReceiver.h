#pragma once

#include "core/message/MessageSubject.h"

#include <functional>
#include <unordered_map>

// Receives records as the structs that read them. A damaged one reaches nobody.
class RecordReceiver : public MessageObserver
{
protected:
    // From now on, until the receiver stops listening. There is one function for each kind of record.
    template <typename Self, typename Kind>
    void Receive(void (Self::*handle)(const Kind&))
    {
        Handlers[Kind::Identifier] = [handle](RecordReceiver& self, const NetMessage& message)
        {
            if (const Kind* record = message.As<Kind>())
            {
                (static_cast<Self&>(self).*handle)(*record);
            }
        };
        MessageSubject::Instance().Attach(Kind::Identifier, this);
    }

private:
    using Handler = std::function<void(RecordReceiver&, const NetMessage&)>;

    void OnRecord(const NetMessage& message) final
    {
        Handler handler = Handlers.at(message.GetIdentifier()); // a copy: the receiver may end in this call
        handler(*this, message);
    }

    std::unordered_map<uint16_t, Handler> Handlers;
};
