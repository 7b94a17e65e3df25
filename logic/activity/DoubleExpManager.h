#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/ActivityRecords.h"

class IDoubleExpEvent : public virtual ListenerBase
{
public:
    virtual void OnDoubleExpChanged() = 0;
    virtual void OnDoubleExpUsedUp() = 0;

protected:
    ~IDoubleExpEvent() = default;
};

// The time in which the player's fights count twice: some is his own, and some a present of the server. He begins and
// stops it as he likes.
class DoubleExpManager final : public GameManager, public RecordReceiver, public Singleton<DoubleExpManager>
{
public:
    void SetUp() override;

    void AddListener(IDoubleExpEvent* listener) { Listeners.Add(listener); }

    bool IsOn() const { return On; }
    // In seconds.
    uint32_t GetUserTime() const { return UserSeconds; }
    uint32_t GetSystemTime() const { return SystemSeconds; }

    // Nothing happens when it is on already. False without any time.
    bool RequestStart() const;
    void RequestStop() const;

private:
    void OnState(const DoubleExpState& state);
    void OnUsedUp(const DoubleExpUsedUp&);

    bool On = false;
    uint32_t UserSeconds = 0, SystemSeconds = 0;
    Register<IDoubleExpEvent> Listeners;
};
