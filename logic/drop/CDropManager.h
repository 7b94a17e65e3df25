#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/drop/DropObject.h"
#include "logic/world/control/TargetGameObjectManager.h"

#include <deque>

struct ExperienceGain;

class IDropEvent : public virtual ListenerBase
{
public:
    // How it went when somebody picked something up for the receiver.
    virtual void OnPickResult(PickResult result, uint32_t receiver) = 0;

protected:
    ~IDropEvent() = default;
};

// What lies on the ground after a fight, and what else the player gains by it: he sees things fly, and picks them up.
class CDropManager final : public GameManager,
                           public RecordReceiver,
                           public TargetGameObjectEvent,
                           public Singleton<CDropManager>
{
public:
    void SetUp() override;
    void SlowTick() override;

    void AddListener(IDropEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IDropEvent* listener) { Listeners.Remove(listener); }

    // Asks the server for it, from anywhere. It is asked twice a second at most: what the player wants sooner waits.
    void PickUp(uint32_t drop);
    // He goes there first.
    void WalkToPickUp(uint32_t drop);

private:
    void OnPickCollectable(uint32_t drop) override { WalkToPickUp(drop); }
    void OnDrop(const DropNotice& notice);
    void Show(const DroppedThing& thing, const ObjectRef& dropper, bool canPick);
    void OnRelease(const DropRelease& release);
    void AskForNext();
    void OnPicked(const PickAnswer& answer);
    void OnExperience(const ExperienceGain& gain);

    Register<IDropEvent> Listeners;
    std::deque<ObjectRef> Wanted; // the server was asked for the first one
    CMSTimer Patience;            // runs after each request
};
