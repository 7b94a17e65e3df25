#pragma once

#include <array>
#include <cstddef>
#include <lua.hpp>
#include <string_view>

// Lua's patterns, as its manual describes them. Lua's own functions take years for some and overflow the stack with
// others. Here the time counts as the script's, and a pattern that is nested too deeply is an error.
class ScriptPattern
{
public:
    // Both texts are the caller's and end with a zero. One inside ends the pattern.
    ScriptPattern(lua_State* state, std::string_view text, const char* pattern);

    // The end of the match that begins there; null when there is none.
    const char* Match(const char* start);

    // The parts in brackets of the last match, or the whole match when there are none. Answers their number.
    int PushCaptures(const char* start, const char* end) const;
    void PushCapture(int index, const char* start, const char* end) const;
    bool HasCaptures() const { return CaptureCount > 0; }

private:
    struct Capture
    {
        static constexpr ptrdiff_t Open = -1;
        static constexpr ptrdiff_t Place = -2; // "()" gives the place and no text

        const char* Start;
        ptrdiff_t Length;
    };

    // Where a match of the rest of the pattern ends; null when there is none.
    const char* MatchFrom(const char* at, const char* pattern);
    const char* MatchParts(const char* at, const char* pattern);
    const char* OpenCapture(const char* at, const char* pattern);
    const char* CloseCapture(const char* at, const char* pattern);

    // The same for a class that may stand there more or less often; the rest begins behind its sign.
    const char* MatchLongest(const char* at, std::string_view item, size_t least, size_t most);
    const char* MatchShortest(const char* at, std::string_view item);

    // The end of what matches one part, of which the pattern is moved behind.
    const char* MatchSpecial(const char* at, const char*& pattern);
    const char* MatchBalanced(const char* at, const char*& pattern);
    const char* MatchFrontier(const char* at, const char*& pattern);
    const char* MatchCapture(const char* at, int index);
    bool MatchesOne(const char* at, std::string_view item);

    void Spend(size_t steps);

    lua_State* State;
    const char* Begin;
    const char* End;
    const char* Pattern;
    std::array<Capture, LUA_MAXCAPTURES> Captures;
    int CaptureCount = 0;
    int Depth = 0;
    size_t Steps = 0;
};
