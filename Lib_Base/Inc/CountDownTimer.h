#pragma once

#include "platform/Clock.h"

#include <algorithm>
#include <cstdint>

// A count-down that its owner asks. It does not notice when somebody sets the calendar. One that was never started has
// run out.
template <uint32_t UnitMilliseconds>
class CountDown
{
public:
    explicit CountDown(int32_t duration = 0) : Duration(duration) {}

    void Start(int32_t duration)
    {
        Duration = duration;
        Restart();
    }
    void Restart() { StartTime = Clock::Milliseconds(); }
    void Stop() { *this = CountDown(); }

    bool IsStarted() const { return StartTime != 0; }
    bool IsTimeUp() const { return !IsStarted() || Elapsed() >= Duration; }
    int32_t GetRemaining() const { return IsStarted() ? int32_t(std::max<int64_t>(Duration - Elapsed(), 0)) : 0; }

    // True once when a started one has run out; it is stopped by then.
    bool CheckTimeUp()
    {
        bool isUp = IsStarted() && IsTimeUp();
        if (isUp)
        {
            Stop();
        }
        return isUp;
    }

private:
    int64_t Elapsed() const { return int64_t((Clock::Milliseconds() - StartTime) / UnitMilliseconds); }

    int32_t Duration;
    uint64_t StartTime = 0;
};

using CountDownTimer = CountDown<1000>; // whole seconds
using CMSTimer = CountDown<1>;          // milliseconds
