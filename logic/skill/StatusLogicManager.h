#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/bag/UseItemManager.h"
#include "logic/world/map/IMapEvent.h"
#include "logic/world/status/StatusManager.h"

class CLGStatusEvent : public virtual ListenerBase
{
public:
    // Also when the object has resisted it.
    virtual void OnStatusAdded(uint32_t /*object*/, uint16_t /*status*/) {}
    // The object still has it.
    virtual void OnStatusRemoved(uint32_t /*object*/, uint16_t /*status*/) {}
    virtual void OnStatusUpdated(uint32_t /*object*/, uint16_t /*status*/) {}

protected:
    ~CLGStatusEvent() = default;
};

// Puts on objects, and takes from them, the statuses that the server says. Some forbid the player things.
class StatusLogicManager final : public GameManager,
                                 public RecordReceiver,
                                 public IMapEvent,
                                 public IUseItemCheck,
                                 public Singleton<StatusLogicManager>
{
public:
    void SetUp() override;

    void AddListener(CLGStatusEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(CLGStatusEvent* listener) { Listeners.Remove(listener); }

    // The player wants to be rid of a status. The server decides.
    void RequestCancel(uint16_t status) const;
    // For what ends it without a word from the server.
    void EndStatus(uint32_t object, uint16_t status);

private:
    void OnList(const StatusList& list);
    void OnAdded(const StatusAdded& added);
    void OnRenewed(const StatusRenewed& renewed);
    void OnRemoved(const StatusRemoved& removed) { EndStatus(removed.Object, removed.Status); }
    void OnNumber(const StatusNumber& number);
    void OnLineChanged(uint8_t line) override;
    bool CanUseItem(const Item& item) override;

    Register<CLGStatusEvent> Listeners;
};
