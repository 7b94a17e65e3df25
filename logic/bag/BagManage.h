#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/thing/ThingContainers.h"

class IBagEvent : public virtual ListenerBase
{
public:
    // Somebody wants the player to see his bag, or no longer.
    virtual void OnBagWanted(bool /*isShown*/) {}
    // He has more or less of that thing in both bags together.
    virtual void OnAmountChanged(uint32_t /*thing*/) {}
    // He wants to use a thing. True: the listener does something else with it.
    virtual bool OnUseWanted(const ThingPlace&) { return false; }
    // He has clicked one. True when that was for the listener.
    virtual bool OnPicked(const ThingPlace&) { return false; }

protected:
    ~IBagEvent() = default;
};

// What is in the player's bags, the normal one and that for quests, and what he does with it.
class BagManage final : public GameManager, public IContainerEvent, public Singleton<BagManage>
{
public:
    void SetUp() override;
    void Release() override { Amounts.clear(); }

    void AddListener(IBagEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IBagEvent* listener) { Listeners.Remove(listener); }

    // Things of that id in both bags, the normal one first. Those that are locked count only if the caller says so.
    std::vector<ThingPlace> FindThings(uint32_t thing, bool alsoLocked = false) const;
    uint32_t CountThings(uint32_t thing, bool alsoLocked = false) const;
    // For so many of them at once, together with what is there.
    bool HasRoomFor(const Thing& thing, uint32_t count) const;

    void ShowBag(bool isShown);
    void NotifyPicked(const ThingPlace& place);

    // The player means this one. Listeners may take it; else it is used, or put on.
    ThingResult RequestUse(const ThingPlace& place);
    // Nobody is asked.
    ThingResult UseThing(const ThingPlace& place);
    ThingResult UseThingById(uint32_t thing);

private:
    void OnThingsChanged() override;

    std::map<uint32_t, uint32_t> Amounts; // that listeners know of
    Register<IBagEvent> Listeners;
};
