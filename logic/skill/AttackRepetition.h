#pragma once

#include "Lib_Base/Inc/CountDownTimer.h"
#include "logic/world/object/ObjectRef.h"

// The plain attack of the player goes on by itself, until he does something else or his target has gone.
class AttackRepetition
{
public:
    // He attacks that one now.
    void Begin(const GameObject* target)
    {
        Target = ObjectRef(target);
        IsWanted = false;
    }
    // Another blow follows as soon as it can.
    void GoOn() { IsWanted = true; }
    void Stop() { IsWanted = false; }
    // Until the next one.
    void Rest()
    {
        constexpr int32_t interval = 500; // milliseconds
        Pause.Start(interval);
    }

    // The target of the next blow. Null as long as there is time, or none is wanted.
    GameObject* TakeDue()
    {
        if (!IsWanted || !Pause.IsTimeUp())
        {
            return nullptr;
        }
        GameObject* target = Target.Find();
        IsWanted = target; // another one is not meant
        return target;
    }

private:
    bool IsWanted = false;
    CMSTimer Pause;
    ObjectRef Target;
};
