/*
 * Mirrors the server's account of the double time and passes its news on to the listeners. A
 * request changes nothing here: On and the seconds move only when the next DoubleExpState arrives.
 */
#include "logic/activity/DoubleExpManager.h"

#include "core/message/SendRecord.h"

#include <algorithm>

void DoubleExpManager::SetUp()
{
    Receive(&DoubleExpManager::OnState);
    Receive(&DoubleExpManager::OnUsedUp);
}

void DoubleExpManager::OnState(const DoubleExpState& state)
{
    On = state.IsOn;
    // A negative count becomes 0; cast as it is, -1 would turn into 4294967295 seconds.
    UserSeconds = uint32_t(std::max(state.UserSeconds, 0));
    SystemSeconds = uint32_t(std::max(state.SystemSeconds, 0));
    Listeners.Notify([](IDoubleExpEvent& listener) { listener.OnDoubleExpChanged(); });
}

void DoubleExpManager::OnUsedUp(const DoubleExpUsedUp&)
{
    Listeners.Notify([](IDoubleExpEvent& listener) { listener.OnDoubleExpUsedUp(); });
}

bool DoubleExpManager::RequestStart() const
{
    const bool hasTime = UserSeconds != 0 || SystemSeconds != 0;
    if (!On && hasTime)
    {
        SendRecord(BeginDoubleExpRequest());
    }
    // True also when it is on already and nothing was sent, even with both counts at 0.
    return On || hasTime;
}

void DoubleExpManager::RequestStop() const
{
    if (On)
    {
        SendRecord(StopDoubleExpRequest());
    }
}
