#pragma once

#include "Lib_Base/Inc/Singleton.h"

// Shift and a click put a thing of the bag or a place of the map into the line that the player writes.
class ChatWndEventManager final : public Singleton<ChatWndEventManager>
{
public:
    void SetUp();
};
