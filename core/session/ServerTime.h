#pragma once

#include "core/message/MessageObserver.h"
#include "Lib_Base/Inc/Singleton.h"

// Hears what time the server has.
class ServerTime final : public MessageObserver, public Singleton<ServerTime>
{
public:
    void SetUp();
    void Release();
    void Update(const NetMessage& message) override;
};
