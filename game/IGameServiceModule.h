#pragma once

#include "platform/Window.h"

// What the host drives. All operations are called on the host's thread.
class IGameServiceModule
{
public:
    // Start-up parameters, before Initialize. The first value given for a key is kept; false for a later one. The game
    // logs in with "userid", "key" (the password) and "from", at "loginaddress" in place of the server in its settings;
    // with "autoenter" it goes on into the world without asking.
    virtual bool SetParameter(const char16_t* key, const char16_t* value) = 0;

    // Starts the game on threads of its own. The window must outlive the module's threads.
    virtual bool Initialize(Window& window) = 0;

    // Queues the message for the game.
    virtual void OnWindowMessage(uint32_t message, uintptr_t wParam, intptr_t lParam) = 0;

    // Ends the game and deletes the module object. False when a thread was still busy after 5 seconds: then the
    // process must end without running its destructors.
    virtual bool Release() = 0;

protected:
    ~IGameServiceModule() = default;
};

extern "C" IGameServiceModule* CreateModule();
