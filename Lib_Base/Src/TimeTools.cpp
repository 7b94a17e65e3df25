/*
 * Reads and writes points in time and durations, in seconds. Both kinds of input go through
 * SixNumbers, which insists on exactly six fields; the callers then hand them to mktime or weigh
 * them as lengths. The formatters take their fields from Clock::LocalTime, or from Duration for a
 * length of time, and give empty text where there is no local time. Server time is the local clock
 * plus an offset that SetServerTime must have set before.
 */
#include "Lib_Base/Inc/TimeTools.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Clock.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <optional>

namespace
{
constexpr std::string_view Commas = ",,,,,";

// Six numbers without sign with exactly these characters between them.
std::optional<std::array<int32_t, 6>> SixNumbers(std::string_view text, std::string_view separators, bool mayBeEmpty)
{
    std::array<int32_t, 6> numbers;
    for (size_t i = 0; i < numbers.size(); ++i)
    {
        // Five separators stand between six numbers, so the last number takes all the rest.
        // Anything behind it is then not a digit and fails the whole text.
        size_t end = i < separators.size() ? text.find(separators[i]) : text.size();
        std::string_view number = text.substr(0, end);
        if (end == text.npos || (number.empty() && !mayBeEmpty) || number.find_first_not_of("0123456789") != text.npos)
        {
            return std::nullopt;
        }
        numbers[i] = ToInt(number);
        // Skips the separator, too; behind the last number there is none, hence the limit.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return numbers;
}

// Answers -1 for text that does not fit, as mktime does for a time that it cannot express. Values
// beyond their range are not refused: mktime carries month 13 over into January of the next year.
int64_t ParseLocalTime(std::string_view text, std::string_view separators)
{
    auto numbers = SixNumbers(text, separators, false);
    if (!numbers)
    {
        return -1;
    }
    tm local{};
    // tm counts years from 1900 and months from 0.
    local.tm_year = (*numbers)[0] - 1900;
    local.tm_mon = (*numbers)[1] - 1;
    local.tm_mday = (*numbers)[2];
    local.tm_hour = (*numbers)[3];
    local.tm_min = (*numbers)[4];
    local.tm_sec = (*numbers)[5];
    // Lets mktime find out whether summer time holds on that day; 0 would shift summer dates by an
    // hour where it does.
    local.tm_isdst = -1;
    return mktime(&local);
}

std::u16string FormatDay(const tm& local)
{
    return Format(u"%d-%02d-%02d", local.tm_year + 1900LL, local.tm_mon + 1, local.tm_mday);
}

std::u16string FormatTimeOfDay(const tm& local)
{
    return Format(u"%02d:%02d:%02d", local.tm_hour, local.tm_min, local.tm_sec);
}

// Hours are not cut into days, and negative lengths count as 0. 90061 seconds give 25 hours, 1
// minute and 1 second.
struct Duration
{
    explicit Duration(int64_t seconds)
        : Hours(std::max<int64_t>(seconds, 0) / 3600), Minutes(std::max<int64_t>(seconds, 0) / 60 % 60),
          Seconds(std::max<int64_t>(seconds, 0) % 60)
    {
    }

    int64_t Hours, Minutes, Seconds;
};
}

int64_t TimeTools::Now()
{
    return Clock::CalendarSeconds();
}

int64_t TimeTools::GetServerTime()
{
    return Now() + ServerOffset;
}

void TimeTools::SetServerTime(int64_t serverTime)
{
    // Only the difference is kept, so server time goes on with the local clock between two calls.
    ServerOffset = serverTime - Now();
}

int64_t TimeTools::ParseDateTimeText(std::string_view text)
{
    return ParseLocalTime(text, "-- ::");
}

int64_t TimeTools::ParseShortTime(std::string_view text)
{
    return ParseLocalTime(text, Commas);
}

// Years, months, days, hours, minutes and seconds, where an empty field counts as 0: ",,1,,," is
// one day, 86400. A year has 365 days here and a month 30. Answers -1 when the fields are not six.
int64_t TimeTools::ParseDuration(std::string_view text)
{
    auto numbers = SixNumbers(text, Commas, true);
    if (!numbers)
    {
        return -1;
    }
    constexpr int64_t day = 24 * 60 * 60;
    constexpr int64_t seconds[] = {365 * day, 30 * day, day, 60 * 60, 60, 1};
    // The type of the start value is the type of the sum: a plain 0 would add up in 32 bits, which
    // 69 years of seconds exceed.
    return std::inner_product(numbers->begin(), numbers->end(), seconds, int64_t(0));
}

std::u16string TimeTools::FormatDateTime(int64_t time)
{
    auto local = Clock::LocalTime(time);
    return local ? FormatDay(*local) + u' ' + FormatTimeOfDay(*local) : u"";
}

std::u16string TimeTools::FormatTime(int64_t time)
{
    auto local = Clock::LocalTime(time);
    return local ? FormatTimeOfDay(*local) : u"";
}

std::u16string TimeTools::FormatClock(int64_t time)
{
    auto local = Clock::LocalTime(time);
    auto today = Clock::LocalTime(Now());
    // The day of the year alone would take the same day of another year for today.
    bool isToday = local && today && local->tm_year == today->tm_year && local->tm_yday == today->tm_yday;
    return isToday ? FormatTime(time) : FormatDateTime(time);
}

std::u16string TimeTools::FormatHourMinute(int64_t time)
{
    auto local = Clock::LocalTime(time);
    return local ? Format(u"%d:%d", local->tm_hour, local->tm_min) : u"";
}

std::u16string TimeTools::FormatMinuteSecondWords(int64_t time)
{
    auto local = Clock::LocalTime(time);
    return local ? Format(u"%d%s%d%s", local->tm_min, GetMessageText("Minute"), local->tm_sec, GetMessageText("Second"))
                 : u"";
}

// The hours appear only when there are some: 75 gives "01:15" and 3675 gives "1:01:15".
std::u16string TimeTools::FormatDurationClock(int64_t seconds)
{
    Duration time(seconds);
    std::u16string hours = time.Hours != 0 ? Format(u"%d:", time.Hours) : u"";
    return hours + Format(u"%02d:%02d", time.Minutes, time.Seconds);
}

std::u16string TimeTools::FormatHoursWords(int64_t seconds)
{
    return Format(u"%d%s", Duration(seconds).Hours, GetMessageText("Hour"));
}

std::u16string TimeTools::FormatDuration(int64_t seconds)
{
    const Duration time(seconds);
    const std::u16string hours = time.Hours == 0 ? u"" : Format(u"%d%s", time.Hours, GetMessageText("Hour"));
    // Minutes of 0 are left out only when no hours stand before them, so 3605 seconds keep their 0
    // minutes between 1 hour and 5 seconds. The seconds always appear, and a length of 0 is not
    // empty text.
    const std::u16string minutes =
        hours.empty() && time.Minutes == 0 ? u"" : Format(u"%d%s", time.Minutes, GetMessageText("Minute"));
    return hours + minutes + Format(u"%d%s", time.Seconds, GetMessageText("Second"));
}
