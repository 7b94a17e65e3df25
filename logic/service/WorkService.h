#pragma once

#include "core/message/RecordReceiver.h"
#include "core/message/SendRecord.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/TimerManager.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/talk/NpcVisit.h"
#include "logic/thing/ThingContainers.h"
#include "records/ServiceRecords.h"

#include <map>
#include <span>
#include <vector>

class IWorkEvent : public virtual ListenerBase
{
public:
    // Another window of the service is open now, or none.
    virtual void OnWorkOpened() = 0;
    // Something else lies in its slots, a thing there has changed, or an answer has come.
    virtual void OnWorkChanged() = 0;

protected:
    ~IWorkEvent() = default;
};

// What NPCs do to the player's things: they strengthen, appraise, set gems … He chooses the work in a talk, puts things
// from his bags into the slots of its window, and asks for it. The slots hold the things until he takes them out or
// leaves; one that is used up or replaced leaves by itself.
class WorkService : public GameManager,
                    public RecordReceiver,
                    public INPCTalkInjector,
                    public IContainerEvent,
                    public ITimer
{
public:
    static constexpr int32_t NoWindow = -1;

    void SetUp() override;
    void Release() override;

    void AddListener(IWorkEvent* listener) { Listeners.Add(listener); }

    // One of its windows is open at a time. Without an NPC he can walk about.
    void Open(int32_t window, uint32_t npc = 0);
    void Close();
    int32_t GetWindow() const { return Window; }

    // Why the thing cannot lie in that slot: the key of what the player reads. Null when it can.
    virtual const char* Check(const Thing& thing, int32_t slot) const = 0;

    // In place of what lies there. The player reads why not.
    bool Put(const ThingPlace& place, int32_t slot);
    // Into the first of these that takes it, better into an empty one.
    void Offer(const ThingPlace& place, std::span<const int32_t> slots);
    virtual void Remove(int32_t slot);

    // Null for an empty slot, as for one that holds another kind of thing.
    const Thing* GetThing(int32_t slot) const;
    const Item* GetItem(int32_t slot) const;
    const Equipment* GetPiece(int32_t slot) const;

    // An answer has yet to come. After ten seconds nobody waits for it any more.
    bool IsWaiting() const { return IsAsking; }

protected:
    struct Entry
    {
        const char* Label; // the key of what he chooses in a talk
        int32_t Window;
    };

    static constexpr float UsualReach = 8; // of the NPC, as the server sees it

    // For whoever has that bit among his services.
    WorkService(uint32_t service, std::vector<Entry> entries, ThingLockState lock, float reach = UsualReach);
    ~WorkService() = default;

    uint32_t GetNpc() const { return Visit.GetNpc(); }
    static bool IsNearNpc(uint32_t npc);
    std::vector<ThingPlace> GetPlaces(int32_t slot) const;
    // Also several stacks at once, in place of what lies there. Nobody is asked.
    void Hold(int32_t slot, std::span<const ThingPlace> places);
    void Clear();
    void TellChanged();

    // What the open work takes beside the piece; none when it takes nothing, or before it is known.
    struct Material
    {
        uint32_t Thing = 0, Count = 0;
    };
    virtual Material GetMaterial() const { return {}; }

    // Tells the player why not, and is false. Without a text he reads nothing; "{%Thing}" in it is the material.
    virtual bool Refuse(const char* key, const Thing* thing = nullptr) const;

    template <typename Request>
    void Ask(Request request)
    {
        SendRecord(std::move(request));
        BeginWaiting();
    }
    // For each answer. False when nothing was asked.
    bool Settle();
    void BeginWaiting();
    // The answer has come, or will not any more.
    virtual void StopWaiting();

    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;

private:
    // He has chosen that entry, and stands before the NPC.
    virtual void Begin(int32_t entry, uint32_t npc) { Open(entry, npc); }
    // The slot that has to be filled before that one, and takes its content along when it is emptied.
    virtual int32_t GetBase(int32_t slot) const { return slot; }
    virtual void OnPut(int32_t /*slot*/) {}
    // The key of what the player reads when something else holds the thing that he wants to put into a slot.
    virtual const char* GetLockedText() const { return ""; }

    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnThingsChanged() override;
    void OnTimer(int32_t, uintptr_t) override { StopWaiting(); }
    void DropWhatHasLeft();
    bool Take(int32_t slot);

    const uint32_t Service;
    const std::vector<Entry> Entries;
    const ThingLockState Lock;
    const float Reach;

    NpcVisit Visit;
    int32_t Window = NoWindow;
    std::map<int32_t, std::vector<ThingLock>> Slots;
    uint32_t Unanswered = 0;
    bool IsAsking = false;
    Register<IWorkEvent> Listeners;
};
