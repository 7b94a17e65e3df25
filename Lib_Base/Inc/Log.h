#pragma once

#include <cstdint>

// Diagnostic lines go to the standard error stream and, as long as the folder "Log" exists, into one file a day for
// each category. LogLines says what becomes of a message. Safe on every thread.
[[gnu::format(printf, 2, 3)]] void WriteLog(const char* category, const char* format, ...);

// The common category "SYS".
[[gnu::format(printf, 1, 2)]] void LogSys(const char* format, ...);

// For the player: a modal box titled "Error". Without a display it is a log line.
[[gnu::format(printf, 1, 2)]] void ShowErrorBox(const char* format, ...);

// The local time as one decimal number.
enum class TimeCode
{
    CalendarSeconds,
    YearToMinute, // yyMMddHHmm
    YearToDay,    // years since 1900, month, day
    TimeOfDay,    // HHmmss
    MonthToSecond // MMddHHmmss
};
uint64_t GetTimeCode(TimeCode kind);

// Reports that never stop the game. ASSERT goes on; the statement after IF_NOT runs only when the condition is false,
// and the one after IF_OK only when it is true. Each source has its own format, so that no flood hides those of others.
#define ASSERT(condition) ((condition) ? void() : LogSys("★ASSERT(%s)★in " __FILE__ ", %d", #condition, __LINE__))
#define IF_NOT(condition)                                                                                              \
    if ((condition) ? false : (LogSys("★IF_NOT(%s)★ in " __FILE__ ", %d", #condition, __LINE__), true))
#define IF_OK(condition)                                                                                               \
    if ((condition) ? true : (LogSys("★IF_OK(%s)★ in " __FILE__ ", %d", #condition, __LINE__), false))
