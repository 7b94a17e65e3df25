#pragma once

#include <chrono>
#include <cstdarg>
#include <map>
#include <optional>
#include <string>

// Turns messages into lines for a log or a terminal. Parts of them come from outside: from the server, from other
// players, from files that were downloaded.
class LogLines
{
public:
    // By printf rules. The line has the first 1023 bytes, without a character cut in two. It can neither command a
    // terminal nor forge further lines: control characters, line breaks and marks that turn the direction of writing
    // become blanks.
    [[gnu::format(printf, 1, 0)]] static std::string Format(const char* format, va_list arguments);

    // The same; nothing for a line to leave out, since a flood of them would fill the disk and hold up every frame.
    // Each format is counted by itself, so that no flood hides the other lines: 1000 pass at once, and then 20 a second
    // of real time. The last one before a gap says so.
    [[gnu::format(printf, 2, 0)]] std::optional<std::string> Take(const char* format, va_list arguments);

private:
    using Time = std::chrono::steady_clock::time_point;

    std::map<const char*, Time> MadeUpFor; // when the lines of that format no longer count
};
