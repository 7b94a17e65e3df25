#pragma once

#include "logic/world/deportment/ObjectAction.h"
#include "platform/Ref.h"

class GameObject;

// How an object behaves: it decides which actions are played, whether the object takes new steps, and when it is over.
// A special behaviour, for GameObject::SetDeportment(). It may be used again once it
// has ended, and it may end, and be let go, in any of its calls.
class DeportmentState : public Counted
{
public:
    // A behaviour gives way to one whose number is not greater.
    virtual uint32_t GetType() const = 0;

    virtual void Enter() {}
    virtual void Exit() {}
    virtual void OnSlowTick() {}  // more than 50 ms apart
    virtual void OnFixedStep() {} // every 20 ms
    // One that was played once is over.
    virtual void OnActionEnded(ObjectAction) {}
    // Whether the object may walk.
    virtual bool AcceptsMoveSteps() const;

    // Null while no object behaves so.
    GameObject* GetOwner() const { return Owner; }

private:
    friend GameObject;
    GameObject* Owner = nullptr;
};
