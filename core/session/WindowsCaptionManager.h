#pragma once

#include "core/message/MessageObserver.h"
#include "Lib_Base/Inc/Singleton.h"

// Writes the chosen server and line into the title of the game's window.
class WindowsCaptionManager final : public MessageObserver, public Singleton<WindowsCaptionManager>
{
public:
    void SetUp();
    void Update(const NetMessage& message) override;
};
