/*
 * Replaces searching and substituting functions in Lua's string table with ones that match through
 * ScriptPattern. The arguments are read as views into Lua's own strings, a matcher is set up over
 * the whole text, and a search moves it from one start to the next until it answers with the end
 * of a match. Matches travel as a pair of pointers, from which positions, captures or replacement
 * texts are made. gmatch() keeps its progress in the upvalues of a closure, while gsub() collects
 * its result in a Lua buffer.
 */
#include "core/script/ScriptStrings.h"

#include "core/script/ScriptLimits.h"
#include "core/script/ScriptPattern.h"

#include <algorithm>
#include <cstring>
#include <optional>

namespace
{
// The view points into the string that Lua owns, so it holds only while that value stays on the
// stack or in an upvalue. A number is turned into a string in place; anything else raises a Lua
// error.
std::string_view CheckText(lua_State* state, int index)
{
    size_t size = 0;
    const char* text = luaL_checklstring(state, index, &size);
    return {text, size};
}

// The optional third argument: where to begin, from the end when it is negative.
size_t GetStart(lua_State* state, size_t size)
{
    // Positions of scripts count from 1, the result from 0. With a size of 5, -1 becomes 5 and
    // then offset 4. A start of 0, or one too far before the text, ends at 0, and one behind the
    // text at its size, so substr() in Find() never throws.
    lua_Integer start = luaL_optinteger(state, 3, 1);
    start += start < 0 ? lua_Integer(size) + 1 : 0;
    return std::clamp<lua_Integer>(start - 1, 0, size);
}

// End is one past the last character, so an empty match has both pointers equal.
struct Place
{
    const char* Start;
    const char* End;
};

// The first match from there on.
std::optional<Place> Search(ScriptPattern& pattern, const char* start, const char* last)
{
    // The last start is included: at the end of the text an empty match is still possible.
    for (; start <= last; ++start)
    {
        if (const char* end = pattern.Match(start))
        {
            return Place{start, end};
        }
    }
    return std::nullopt;
}

std::optional<Place> SearchPlain(lua_State* state, std::string_view text, std::string_view part)
{
    // The cost of both lengths is charged before the search, since memmem() runs in one go without
    // a Lua instruction in between.
    ScriptLimits::Spend(state, text.size() + part.size());
    auto* found = static_cast<const char*>(memmem(text.data(), text.size(), part.data(), part.size()));
    return found ? std::optional(Place{found, found + part.size()}) : std::nullopt;
}

enum class Wanted
{
    Place,
    Captures
};

// find() and match() share the search and differ in what they push: find() gives the positions and
// then captures, match() the captures alone. The plain search is for find() only.
template <Wanted What>
int Find(lua_State* state)
{
    std::string_view text = CheckText(state, 1);
    std::string_view part = CheckText(state, 2);
    std::string_view rest = text.substr(GetStart(state, text.size()));
    bool isAnchored = part.starts_with('^');
    // The matcher gets the whole text, not just the rest, and the pattern without its "^".
    // Anchoring is done below, by allowing a single start.
    ScriptPattern pattern(state, text, part.data() + isAnchored);

    // A pattern without special characters needs no matcher. With a true fourth argument the
    // special ones count as ordinary text, and a leading "^" is then searched for as well, because
    // SearchPlain() gets the uncut part.
    bool isPlain = What == Wanted::Place && (lua_toboolean(state, 4) || !strpbrk(part.data(), "^$*+?.([%-"));
    auto found = isPlain ? SearchPlain(state, rest, part)
                         : Search(pattern, rest.begin(), isAnchored ? rest.begin() : rest.end());
    if (!found)
    {
        lua_pushnil(state);
        return 1;
    }
    if (What == Wanted::Captures)
    {
        return pattern.PushCaptures(found->Start, found->End);
    }
    // The first position counts from 1 and the last one is inclusive: "ll" in "hello" lies at
    // offsets 2 to 4, which gives 3 and 4. An empty match at the beginning gives 1 and 0.
    lua_pushinteger(state, found->Start - text.begin() + 1);
    lua_pushinteger(state, found->End - text.begin());
    return 2 + (pattern.HasCaptures() ? pattern.PushCaptures(found->Start, found->End) : 0);
}

// One step of gmatch(): the text, the pattern and where to go on are kept with the function.
int FindNext(lua_State* state)
{
    std::string_view text = CheckText(state, lua_upvalueindex(1));
    ScriptPattern pattern(state, text, lua_tostring(state, lua_upvalueindex(2)));
    auto found = Search(pattern, text.begin() + lua_tointeger(state, lua_upvalueindex(3)), text.end());
    if (!found)
    {
        return 0;
    }
    bool isEmpty = found->Start == found->End;
    // After an empty match the next search begins one character further, or it would find the same
    // one forever. For "ab" and "x*" the kept offsets are 1, 2 and 3; 3 is past the end, so the
    // fourth call returns nothing and the loop of the script ends.
    lua_pushinteger(state, found->End - text.begin() + isEmpty);
    lua_replace(state, lua_upvalueindex(3));
    return pattern.PushCaptures(found->Start, found->End);
}

int FindAll(lua_State* state)
{
    CheckText(state, 1);
    CheckText(state, 2);
    // The closure takes exactly the top three values, so further arguments have to go and the
    // offset 0 comes last. The checks above have already turned numbers into strings, which
    // FindNext() relies on.
    lua_settop(state, 2);
    lua_pushinteger(state, 0);
    lua_pushcclosure(state, FindNext, 3);
    return 1;
}

// The third argument, in which "%1" stands for a capture and "%0" for the match.
void AddReplacementText(lua_State* state, luaL_Buffer& result, const ScriptPattern& pattern, Place match)
{
    std::string_view text = CheckText(state, 3);
    for (const char* at = text.begin(); at < text.end(); ++at)
    {
        bool isEscape = *at == '%';
        at += isEscape; // the last one is followed by the zero that ends each text
        // After "%", a character that is no digit stands for itself, so "%%" gives "%". "%1" asks
        // for capture 0, as PushCapture() counts from 0.
        if (!isEscape || !isdigit(static_cast<unsigned char>(*at)))
        {
            luaL_addchar(&result, *at);
        }
        else if (*at == '0')
        {
            luaL_addlstring(&result, match.Start, match.End - match.Start);
        }
        else
        {
            pattern.PushCapture(*at - '1', match.Start, match.End);
            luaL_addvalue(&result);
        }
    }
}

// Adds what takes the place of one match. The buffer may keep pieces of its own on the stack, so
// each path has to leave there just the one value that luaL_addvalue() takes away.
void AddReplacement(lua_State* state, luaL_Buffer& result, const ScriptPattern& pattern, Place match)
{
    switch (lua_type(state, 3))
    {
    case LUA_TFUNCTION:
        lua_pushvalue(state, 3);
        // The function lies below its arguments, and PushCaptures() tells how many of them there
        // are.
        lua_call(state, pattern.PushCaptures(match.Start, match.End), 1);
        break;
    case LUA_TTABLE:
        pattern.PushCapture(0, match.Start, match.End);
        lua_gettable(state, 3);
        break;
    default: AddReplacementText(state, result, pattern, match); return;
    }
    // nil or false from the function or table leaves the match as it was. Numbers pass the next
    // check, because lua_isstring() accepts them.
    if (!lua_toboolean(state, -1))
    {
        lua_pop(state, 1);
        lua_pushlstring(state, match.Start, match.End - match.Start);
    }
    else if (!lua_isstring(state, -1))
    {
        luaL_error(state, "invalid replacement value (a %s)", luaL_typename(state, -1));
    }
    luaL_addvalue(&result);
}

int ReplaceAll(lua_State* state)
{
    std::string_view text = CheckText(state, 1);
    const char* part = luaL_checkstring(state, 2);
    int kind = lua_type(state, 3);
    luaL_argcheck(state, kind == LUA_TTABLE || kind == LUA_TFUNCTION || lua_isstring(state, 3), 3,
                  "string/function/table expected");
    // A text of n characters has room for at most n + 1 matches, one before each character and one
    // at the end, so the default sets no limit.
    lua_Integer most = luaL_optinteger(state, 4, text.size() + 1);
    bool isAnchored = *part == '^';
    ScriptPattern pattern(state, text, part + isAnchored);

    luaL_Buffer result;
    luaL_buffinit(state, &result);
    lua_Integer count = 0;
    const char* at = text.begin();
    // An anchored pattern gets one try at the beginning; the rest of the text is then added
    // unchanged after the loop.
    for (bool goesOn = true; goesOn && count < most; goesOn = !isAnchored)
    {
        const char* end = pattern.Match(at);
        if (end)
        {
            ++count;
            AddReplacement(state, result, pattern, {at, end});
        }
        // Only a match with characters moves the position by itself. After an empty one, or none,
        // a character is copied to get ahead: "abc" with "x*" and "-" becomes "-a-b-c-" with a
        // count of 4.
        if (end && end > at)
        {
            at = end;
        }
        else if (at < text.end())
        {
            luaL_addchar(&result, *at++);
        }
        else
        {
            break;
        }
    }
    luaL_addlstring(&result, at, text.end() - at);
    luaL_pushresult(&result);
    lua_pushinteger(state, count);
    return 2;
}

// Lua's own goes through all repetitions of an empty text.
int Repeat(lua_State* state)
{
    std::string_view text = CheckText(state, 1);
    lua_Integer count = luaL_checkinteger(state, 2);
    luaL_Buffer result;
    luaL_buffinit(state, &result);
    // A count of zero or less gives an empty text.
    for (; count > 0 && !text.empty(); --count)
    {
        luaL_addlstring(&result, text.data(), text.size());
    }
    luaL_pushresult(&result);
    return 1;
}
}

void MendStringLibrary(lua_State* state)
{
    constexpr luaL_Reg functions[] = {{"find", Find<Wanted::Place>},
                                      {"match", Find<Wanted::Captures>},
                                      {"gmatch", FindAll},
                                      {"gfind", FindAll},
                                      {"gsub", ReplaceAll},
                                      {"rep", Repeat},
                                      {nullptr, nullptr}};
    // Only the functions named here are replaced in the existing table; the others stay. The table
    // is left on the stack and has to be popped.
    luaL_register(state, LUA_STRLIBNAME, functions);
    lua_pop(state, 1);
}
