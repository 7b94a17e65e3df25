#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <vector>

// A class that TimerManager calls back after a time. Its timers end with it.
class ITimer
{
public:
    virtual void OnTimer(int32_t identifier, uintptr_t userValue) = 0;

protected:
    ~ITimer();
};

// Looks at the timers in each slow tick of the game. A listener may add and remove timers inside OnTimer.
class TimerManager : public Singleton<TimerManager>
{
public:
    // A timer is known by its listener and identifier: adding it again arms it anew with the new values.
    void AddTimer(ITimer* listener, int32_t identifier, uint32_t milliseconds, bool repeat, uintptr_t userValue);
    void RemoveTimer(ITimer* listener, int32_t identifier);
    void RemoveTimers(ITimer* listener);
    void Clear();

    void Update();

private:
    struct Entry
    {
        ITimer* Listener;
        int32_t Identifier;
        bool Active;
        bool Repeat;
        uint32_t Period;
        uint64_t Start;
        uintptr_t UserValue;
    };

    Entry* Find(ITimer* listener, int32_t identifier);

    std::vector<Entry> Entries;
};
