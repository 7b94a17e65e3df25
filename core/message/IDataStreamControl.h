#pragma once

#include "core/message/NetMessage.h"

// Decides in one phase of play what happens to the stream of window messages and records, and what runs in the frame.
class IDataStreamControl
{
public:
    virtual void Enter() = 0;
    virtual void Leave() = 0;

    virtual void Update() {}   // every frame
    virtual void SlowTick() {} // more than 50 ms apart
    virtual void Step() {}     // every 20 ms

    // True when the message was handled.
    virtual bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) = 0;
    virtual void OnNetMessage(const NetMessage& message) = 0;

protected:
    ~IDataStreamControl() = default;
};
