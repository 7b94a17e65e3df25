#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Calendar times are seconds since 1970, UTC. Texts show and hold them in the player's time zone; a time that no
// calendar holds gives an empty text.
class TimeTools
{
public:
    static int64_t Now();

    // The server tells its time now and then; between that it is reckoned from ours.
    static int64_t GetServerTime();
    static void SetServerTime(int64_t serverTime);

    // "2009-1-2 3:4:5"; -1 for anything else.
    static int64_t ParseDateTimeText(std::string_view text);
    // "2009,1,2,3,4,5"; -1 for anything else.
    static int64_t ParseShortTime(std::string_view text);
    // Years of 365 days, months of 30 days, days, hours, minutes and seconds, as in "0,0,1,2,3,4", in seconds. An
    // empty field is 0; -1 for anything else.
    static int64_t ParseDuration(std::string_view text);

    static std::u16string FormatDateTime(int64_t time);          // 2009-01-02 03:04:05
    static std::u16string FormatTime(int64_t time);              // 03:04:05
    static std::u16string FormatClock(int64_t time);             // today without the date
    static std::u16string FormatHourMinute(int64_t time);        // 3:4
    static std::u16string FormatMinuteSecondWords(int64_t time); // 4 min 5 s, in the words of the text tables
    static std::u16string FormatDurationClock(int64_t seconds);  // 1:05:09, or 05:09 below an hour
    static std::u16string FormatHoursWords(int64_t seconds);     // 1 h
    static std::u16string FormatDuration(int64_t seconds);       // 1 h 5 min 9 s, or 9 s below a minute

private:
    static inline int64_t ServerOffset = 0;
};
