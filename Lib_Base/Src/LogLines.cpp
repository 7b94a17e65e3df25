/*
 * Turns a format and its arguments into one log line, with control and text direction characters
 * made blanks, and limits how often each format gets through.
 */
#include "Lib_Base/Inc/LogLines.h"

#include "platform/Text.h"

#include <algorithm>
#include <array>
#include <cstdio>

using namespace std::chrono;

static bool IsCommand(char16_t unit)
{
    constexpr struct
    {
        char16_t First, Last;
    } ranges[] = {{0, 0x1F}, {0x7F, 0x9F}, {0x61C, 0x61C}, {0x200E, 0x200F}, {0x2028, 0x202E}, {0x2066, 0x2069}};
    return std::ranges::any_of(ranges, [=](auto range) { return unit >= range.First && unit <= range.Last; });
}

std::string LogLines::Format(const char* format, va_list arguments)
{
    std::array<char, 1024> text;
    if (vsnprintf(text.data(), text.size(), format, arguments) < 0)
    {
        return format;
    }
    // vsnprintf may have cut a long text in the middle of a UTF-8 character.
    std::u16string line = Utf8ToWide(WithoutCutSequence(text.data()));
    std::ranges::replace_if(line, IsCommand, u' ');
    return WideToUtf8(line);
}

std::optional<std::string> LogLines::Take(const char* format, va_list arguments)
{
    constexpr milliseconds pause{50};
    const Time now = steady_clock::now(), latest = now + 1000 * pause;
    Time& madeUpFor = MadeUpFor[format];
    // Each line moves the format's time on by 50 ms, up to 50 s ahead of now: 1000 lines at once,
    // then 20 in a second.
    const Time next = std::max(madeUpFor, now) + pause;
    if (next > latest)
    {
        return std::nullopt;
    }
    madeUpFor = next;
    bool isLast = next + pause > latest;
    return Format(format, arguments) + (isLast ? " (too many lines like this; some are left out)" : "");
}
