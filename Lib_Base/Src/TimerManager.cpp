/*
 * Calls listeners when their time has come, as often as somebody calls Update. A timer is known by
 * its listener and identifier together. Removing one only marks it inactive, because a listener
 * may do so from inside its call while Update walks through Entries; the next Update erases what
 * is marked.
 */
#include "Lib_Base/Inc/TimerManager.h"

#include "platform/Clock.h"

#include <algorithm>

ITimer::~ITimer()
{
    // A listener may outlive the manager. While there is one, its entries must not keep a pointer
    // to a listener that is gone.
    if (TimerManager::Exists())
    {
        TimerManager::Instance().RemoveTimers(this);
    }
}

void TimerManager::AddTimer(ITimer* listener, int32_t identifier, uint32_t milliseconds, bool repeat,
                            uintptr_t userValue)
{
    Entry timer{listener, identifier, true, repeat, milliseconds, Clock::Milliseconds(), userValue};
    // Adding a known timer sets it up anew and starts its period again. This also revives one that
    // was removed but not erased yet.
    if (Entry* known = Find(listener, identifier))
    {
        *known = timer;
        return;
    }
    Entries.push_back(timer);
}

void TimerManager::RemoveTimer(ITimer* listener, int32_t identifier)
{
    if (Entry* timer = Find(listener, identifier))
    {
        timer->Active = false;
    }
}

void TimerManager::RemoveTimers(ITimer* listener)
{
    for (Entry& timer : Entries)
    {
        timer.Active = timer.Active && timer.Listener != listener;
    }
}

void TimerManager::Clear()
{
    for (Entry& timer : Entries)
    {
        timer.Active = false;
    }
}

void TimerManager::Update()
{
    std::erase_if(Entries, [](const Entry& timer) { return !timer.Active; });
    uint64_t now = Clock::Milliseconds();
    // Timers that are added inside a call wait for the next tick.
    for (size_t i = 0, count = Entries.size(); i < count; ++i)
    {
        Entry& timer = Entries[i];
        if (!timer.Active || now < timer.Start + timer.Period)
        {
            continue;
        }
        // First, so that what the listener does with this timer inside its call holds.
        timer.Active = timer.Repeat;
        // Counts from this tick, not from when the timer was due, so late ticks are not made up
        // for. A period of 100 that is served at 130 is next due at 230.
        timer.Start = now;
        timer.Listener->OnTimer(timer.Identifier, timer.UserValue);
    }
}

TimerManager::Entry* TimerManager::Find(ITimer* listener, int32_t identifier)
{
    auto found =
        std::find_if(Entries.begin(), Entries.end(),
                     [&](const Entry& timer) { return timer.Listener == listener && timer.Identifier == identifier; });
    return found == Entries.end() ? nullptr : &*found;
}
