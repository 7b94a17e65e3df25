#pragma once

#include "Lib_Base/Inc/Register.h"

#include <cstdint>

class IStallEvent : public virtual ListenerBase
{
public:
    // The player's own stall has other things, prices or another name; or it opens, closes or waits for an answer.
    virtual void OnOwnStallChanged() {}
    // He looks at that of somebody else, or no longer.
    virtual void OnStallVisited(bool /*isOpen*/) {}
    virtual void OnVisitedStallChanged() {}
    // Somebody's stall, maybe the player's, has opened or closed or has another name.
    virtual void OnStallNamed(uint32_t /*owner*/) {}

protected:
    ~IStallEvent() = default;
};
