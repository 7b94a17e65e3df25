/*
 * Writes log lines to stderr and to one file per category and day in the folder Log. WriteLog,
 * LogSys and ShowErrorBox all hand their arguments to Append, where Lines drops a line that comes
 * too often; ShowErrorBox then also shows its text in the game window, if there is one. FileLock
 * covers both Lines and the files. GetTimeCode packs parts of the local time into decimal numbers,
 * one of which goes into the name of a full file that is moved aside.
 */
#include "Lib_Base/Inc/Log.h"

#include "Lib_Base/Inc/LogLines.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Clock.h"
#include "platform/Text.h"
#include "platform/Window.h"

#include <array>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <mutex>
#include <string>
#include <unistd.h>

namespace
{
constexpr long RollOverSize = 20 * 1024 * 1024;

std::mutex FileLock;
LogLines Lines;

tm LocalTime()
{
    return Clock::LocalTime(Clock::CalendarSeconds()).value_or(tm{});
}

std::string DailyName(const std::string& category, const tm& day)
{
    return category + ' ' + std::to_string(day.tm_year) + '-' + std::to_string(day.tm_mon + 1) + '-' +
           std::to_string(day.tm_mday);
}

void Append(const char* category, const char* format, va_list arguments)
{
    std::scoped_lock lock(FileLock);
    std::optional<std::string> message = Lines.Take(format, arguments);
    if (!message)
    {
        return;
    }
    WriteAtOnce(STDERR_FILENO, *message + '\n');

    tm now = LocalTime();
    std::string name = DailyName(category, now);
    std::string path = "Log/" + name + ".log";
    FILE* file = fopen(path.c_str(), "a");
    if (!file)
    {
        return;
    }
    std::array<char, 32> date;
    // asctime_r ends its text with a line break, and the 26 bytes it writes fit into date.
    fprintf(file, "%s -- %s\n", message->c_str(), asctime_r(&now, date.data()));
    fseek(file, 0, SEEK_END);
    bool full = ftell(file) >= RollOverSize;
    fclose(file);
    if (full)
    {
        std::string aside = name + '.' + std::to_string(GetTimeCode(TimeCode::TimeOfDay)) + ".log";
        std::error_code ignored;
        // rename would replace a file of that name; if there is one, the full file stays and the
        // next line tries again.
        if (!std::filesystem::exists(aside, ignored))
        {
            std::filesystem::rename(path, aside, ignored);
        }
    }
}
}

void WriteLog(const char* category, const char* format, ...)
{
    if (!category || !format)
    {
        return;
    }
    va_list arguments;
    va_start(arguments, format);
    Append(category, format, arguments);
    va_end(arguments);
}

void LogSys(const char* format, ...)
{
    if (!format)
    {
        return;
    }
    va_list arguments;
    va_start(arguments, format);
    Append("SYS", format, arguments);
    va_end(arguments);
}

void ShowErrorBox(const char* format, ...)
{
    if (!format)
    {
        return;
    }
    va_list arguments;
    va_start(arguments, format);
    Append("SYS", format, arguments);
    va_end(arguments);
    if (Window* window = GameWindow::Get())
    {
        // Append has used up the list, so it must be started anew.
        va_start(arguments, format);
        window->ShowError(u"Error", Utf8ToWide(LogLines::Format(format, arguments)));
        va_end(arguments);
    }
}

// At 14:05:09 on 9 March 2024, day is 309, minute 1405 and second 140509, so YearToMinute gives
// 2403091405 and MonthToSecond 309140509.
uint64_t GetTimeCode(TimeCode kind)
{
    tm now = LocalTime();
    uint64_t day = uint64_t(now.tm_mon + 1) * 100 + now.tm_mday;
    uint64_t minute = uint64_t(now.tm_hour) * 100 + now.tm_min;
    uint64_t second = minute * 100 + now.tm_sec;
    switch (kind)
    {
    case TimeCode::CalendarSeconds: return Clock::CalendarSeconds();
    case TimeCode::YearToMinute: return (now.tm_year % 100 * 10000 + day) * 10000 + minute;
    case TimeCode::YearToDay: return now.tm_year * 10000 + day;
    case TimeCode::TimeOfDay: return second;
    case TimeCode::MonthToSecond: return day * 1000000 + second;
    }
    return 0;
}
