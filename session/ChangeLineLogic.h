/*
 * Declares the listener interface for line changes and the manager that feeds it. Listeners get
 * either an event or a refusal, and they read the lines themselves with GetLines() once
 * ListReceived has come.
 */
#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "records/SessionRecords.h"
#include "records/WorldRecords.h"

class IChangeLineEvent : public virtual ListenerBase
{
public:
    // The numbers have a gap: 1 is not used, so Reconnecting is 3 and LineEntered is 4.
    enum class Event
    {
        ListReceived = 0,
        Accepted = 2,
        Reconnecting,
        LineEntered
    };
    enum class Refusal
    {
        Full,
        SameLine,
        InInstance,
        Other
    };

    virtual void OnChangeLineEvent(Event event) = 0;
    virtual void OnChangeLineError(Refusal reason) = 0;

protected:
    // Protected, so nobody can delete a listener through this interface.
    ~IChangeLineEvent() = default;
};

// Moves the player to another line of the same server.
class ChangeLineLogic final : public GameManager, public RecordReceiver, public Singleton<ChangeLineLogic>
{
public:
    void SetUp() override;

    void AddListener(IChangeLineEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IChangeLineEvent* listener) { Listeners.Remove(listener); }

    void RequestLineList();
    // A reference to the member itself: the next list replaces its content, so keep no pointers
    // into it.
    const std::vector<ServerLine>& GetLines() const { return Lines; }

    // True when the server is asked; otherwise the listeners hear why not.
    bool RequestChangeLine(uint8_t line);

private:
    void OnLineEntry(const LineEntry& entry);
    void OnLineList(const LineList& list);
    void OnAnswer(const LineChangeAnswer& answer);
    void OnReconnectOrder(const ReconnectOrder& order);
    void Notify(IChangeLineEvent::Event event);
    void Refuse(IChangeLineEvent::Refusal reason);

    std::vector<ServerLine> Lines;
    Register<IChangeLineEvent> Listeners;
};
