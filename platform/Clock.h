#pragma once

#include <cstdint>
#include <ctime>
#include <optional>

// The one source of time for waits, time-outs, frames and dates. It runs by itself until somebody sets it by hand:
// tests do, and a game that is played without a display moves it by the same step in every frame.
class Clock
{
public:
    // Since the process started, never 0. Callers that keep 32 bits take differences in unsigned arithmetic.
    static uint64_t Milliseconds();

    // Since 1970, UTC.
    static int64_t CalendarSeconds();

    // Calendar seconds as date and time of the player's time zone; nothing for a year that no calendar holds.
    static std::optional<tm> LocalTime(int64_t calendarSeconds);

    // Waits. A clock that is set by hand moves on by that time instead, and other threads get a moment to run.
    static void Sleep(uint32_t milliseconds);

    static void SetByHand(uint64_t milliseconds, int64_t calendarSeconds);
    static void Advance(uint64_t milliseconds); // only by hand; the calendar follows
    static void RunByItself();
};
