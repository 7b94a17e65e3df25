/*
 * Gives elapsed and calendar time, either from the system or from a value set by hand.
 * HandMilliseconds decides which: while it isn't 0, both readings come from it, and Sleep advances
 * it instead of waiting in full.
 */
#include "platform/Clock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <thread>

namespace
{
using namespace std::chrono;

const steady_clock::time_point Start = steady_clock::now();

// Both by hand; 0 milliseconds means that the clock runs by itself.
std::atomic<uint64_t> HandMilliseconds;
std::atomic<int64_t> HandCalendarOffset; // calendar milliseconds less clock milliseconds
}

uint64_t Clock::Milliseconds()
{
    if (uint64_t byHand = HandMilliseconds)
    {
        return byHand;
    }
    return 1 + duration_cast<milliseconds>(steady_clock::now() - Start).count();
}

int64_t Clock::CalendarSeconds()
{
    if (uint64_t byHand = HandMilliseconds)
    {
        return (HandCalendarOffset + int64_t(byHand)) / 1000;
    }
    return duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
}

std::optional<tm> Clock::LocalTime(int64_t calendarSeconds)
{
    time_t time = calendarSeconds;
    tm local{};
    return localtime_r(&time, &local) ? std::optional(local) : std::nullopt;
}

void Clock::Sleep(uint32_t time)
{
    bool byHand = HandMilliseconds != 0;
    if (byHand)
    {
        Advance(time);
    }
    std::this_thread::sleep_for(milliseconds(byHand && time > 1 ? 1 : time));
}

void Clock::SetByHand(uint64_t time, int64_t calendarSeconds)
{
    // 0 would let the clock run by itself.
    time = std::max<uint64_t>(time, 1);
    // Set at 5000 ms and 100 s, the offset is 95000; at 7000 ms the calendar reads (95000 + 7000)
    // / 1000 = 102 s. It is stored before the time, so a thread that sees the clock come under
    // manual control finds it there.
    HandCalendarOffset = calendarSeconds * 1000 - int64_t(time);
    HandMilliseconds = time;
}

void Clock::Advance(uint64_t time)
{
    if (HandMilliseconds)
    {
        HandMilliseconds += time;
    }
}

void Clock::RunByItself()
{
    HandMilliseconds = 0;
}
