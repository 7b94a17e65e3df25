#pragma once

#include "platform/Clock.h"

#include <algorithm>
#include <cstdint>
#include <optional>

// A count-down that its owner asks. It does not notice when somebody sets the calendar. One that was never started has
// run out.
//
// It counts whole units of the clock, from the one that begins nearest to the start, so all seconds on the screen
// change together. The first number stays for half a second to one and a half, each other for one, and the end is at
// most half a second early or late. One of a single second ends with the clock's second: whoever looks at another
// count-down after each sees every number. Milliseconds are exact.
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
    void Restart() { StartUnit = Units(Clock::Milliseconds() + (Duration == 1 ? 0 : UnitMilliseconds / 2)); }
    void Stop() { *this = CountDown(); }

    bool IsStarted() const { return StartUnit.has_value(); }
    int32_t GetDuration() const { return Duration; }
    bool IsTimeUp() const { return GetRemaining() == 0; }
    int32_t GetRemaining() const
    {
        if (!IsStarted())
        {
            return 0;
        }
        int64_t passed = std::max<int64_t>(Units(Clock::Milliseconds()) - *StartUnit, 0);
        return int32_t(std::max<int64_t>(Duration - passed, 0));
    }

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
    static int64_t Units(uint64_t milliseconds) { return int64_t(milliseconds / UnitMilliseconds); }

    int32_t Duration;
    std::optional<int64_t> StartUnit;
};

using CountDownTimer = CountDown<1000>; // whole seconds
using CMSTimer = CountDown<1>;          // milliseconds
