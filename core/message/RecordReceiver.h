#pragma once

#include "core/message/MessageSubject.h"

#include <functional>
#include <map>

// Receives records as structs. Each has its Identifier and a constructor that reads it; a damaged one is logged and
// reaches nobody.
class RecordReceiver : public MessageObserver
{
protected:
    template <typename Self, typename Record>
    void Receive(void (Self::*handle)(const Record&))
    {
        Handlers[Record::Identifier] = [=, self = static_cast<Self*>(this)](const NetMessage& message)
        {
            ByteReader reader = message.GetReader(0);
            const Record record(reader);
            if (CheckWhole(message, reader))
            {
                (self->*handle)(record);
            }
        };
        MessageSubject::Instance().Attach(Record::Identifier, this);
    }

private:
    void Update(const NetMessage& message) final { Handlers.at(message.GetIdentifier())(message); }

    std::map<uint16_t, std::function<void(const NetMessage&)>> Handlers;
};
