#pragma once

#include "core/message/NetMessage.h"

#include <string>

// Decides in one phase of play what happens to the stream of window messages and records, and what runs in the frame.
// Unless it says more, it passes everything on to the message bus.
class IDataStreamControl
{
public:
    virtual void Enter();
    virtual void Leave();

    virtual void Update() {}   // every frame
    virtual void SlowTick() {} // more than 50 ms apart
    virtual void Step() {}     // every 20 ms

    // True when the message was handled.
    virtual bool OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam);
    virtual void OnNetMessage(const NetMessage& message);

protected:
    // The name stands in the lines that are printed when it comes into force and when it ends.
    explicit IDataStreamControl(std::string name) : Name(std::move(name)) {}
    ~IDataStreamControl() = default;

private:
    const std::string Name;
};

// Normal play.
class UserControl final : public IDataStreamControl
{
public:
    UserControl() : IDataStreamControl("User Data Stream Control") {}
};
