#pragma once

#include "Lib_Base/Inc/Register.h"

// Hears when an action that does not loop is over.
class CHVAnimationEvent : public virtual ListenerBase
{
public:
    virtual void OnAnimationEvent(uint32_t object, uint32_t action) = 0;

protected:
    ~CHVAnimationEvent() = default;
};
