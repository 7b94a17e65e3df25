#pragma once

#include "core/message/NetMessage.h"
#include "Lib_Base/Inc/Register.h"

// Receives records and window messages from the bus, once it is registered there. Its registrations end with it.
class MessageObserver : public virtual ListenerBase
{
public:
    virtual void OnRecord(const NetMessage&) {}

    // True when no later receiver may have the message.
    virtual bool OnWindowMessage(uint32_t /*message*/, uintptr_t /*wParam*/, intptr_t /*lParam*/) { return false; }

protected:
    ~MessageObserver() = default;
};
