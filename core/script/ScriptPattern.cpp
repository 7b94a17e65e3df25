/*
 * Matches Lua patterns by backtracking. Match starts at one place of the text, and MatchParts
 * walks along the pattern; at a capture or a repetition the rest of the pattern goes to MatchFrom,
 * and a null from there makes the caller try its next possibility or give up. Captures are
 * recorded on the way and taken back when the rest fails. PushCaptures and PushCapture read them
 * after a success, while the text must still exist. The work is charged to the script's time
 * through Spend.
 */
#include "core/script/ScriptPattern.h"

#include "core/script/ScriptLimits.h"

#include <algorithm>
#include <cctype>
#include <cstdint>
#include <cstring>
#include <utility>

namespace
{
// Bounds the recursion on the machine's stack. Each repeated item and each bracket may go one
// deeper: "a?b?c?" needs up to four calls of MatchFrom within each other.
constexpr int DeepestPattern = 200;

// A capital turns the class round: for '7' and 'D' isdigit() says yes, the letter is a capital,
// and the answer is false. What names no class, like the dot in "%.", stands for itself.
bool IsInClass(unsigned char character, unsigned char letter)
{
    bool isInside = false;
    switch (std::tolower(letter))
    {
    case 'a': isInside = std::isalpha(character); break;
    case 'c': isInside = std::iscntrl(character); break;
    case 'd': isInside = std::isdigit(character); break;
    case 'l': isInside = std::islower(character); break;
    case 'p': isInside = std::ispunct(character); break;
    case 's': isInside = std::isspace(character); break;
    case 'u': isInside = std::isupper(character); break;
    case 'w': isInside = std::isalnum(character); break;
    case 'x': isInside = std::isxdigit(character); break;
    case 'z': isInside = character == 0; break;
    default: return character == letter;
    }
    return isInside != (std::isupper(letter) != 0);
}

// The set from behind its '[' to its ']'.
bool IsInSet(unsigned char character, const char* set, const char* end)
{
    // The answer for a hit: true, but false in a set that begins with '^', which is then skipped.
    bool inside = *set != '^';
    for (set += !inside; set < end; ++set)
    {
        auto first = static_cast<unsigned char>(*set);
        if (first == '%')
        {
            if (IsInClass(character, *++set))
            {
                return inside;
            }
        }
        else if (set[1] == '-' && set + 2 < end)
        {
            // A range such as "a-z". In "[a-]" nothing follows the '-' within the set, so 'a' and
            // '-' are compared one by one instead.
            set += 2;
            if (first <= character && character <= static_cast<unsigned char>(*set))
            {
                return inside;
            }
        }
        else if (first == character)
        {
            return inside;
        }
    }
    return !inside;
}

// The character, class or set with which the pattern begins.
std::string_view TakeItem(lua_State* state, const char* pattern)
{
    const char* end = pattern + 1;
    if (*pattern == '%' && !*end++)
    {
        luaL_error(state, "malformed pattern (ends with '%%')");
    }
    if (*pattern == '[')
    {
        end += *end == '^';
        do // a ']' in the first place belongs to the set
        {
            // Steps over a '%', so that "%]" doesn't close the set. For "[]a]" the loop takes ']'
            // and 'a' before it stops, and the item is all four characters.
            end += *end == '%' && end[1];
            if (!*end++)
            {
                luaL_error(state, "malformed pattern (missing ']')");
            }
        } while (*end != ']');
        ++end;
    }
    return {pattern, end};
}

bool IsItem(unsigned char character, std::string_view item)
{
    switch (item.front())
    {
    case '.': return true;
    case '%': return IsInClass(character, item[1]);
    case '[': return IsInSet(character, item.data() + 1, &item.back());
    default: return character == static_cast<unsigned char>(item.front());
    }
}
}

ScriptPattern::ScriptPattern(lua_State* state, std::string_view text, const char* pattern)
    : State(state), Begin(text.data()), End(Begin + text.size()), Pattern(pattern)
{
}

// Tries this one place only; a match further on takes another call.
const char* ScriptPattern::Match(const char* start)
{
    CaptureCount = 0;
    return MatchFrom(start, Pattern);
}

const char* ScriptPattern::MatchFrom(const char* at, const char* pattern)
{
    if (++Depth > DeepestPattern)
    {
        luaL_error(State, "pattern too complex");
    }
    const char* end = MatchParts(at, pattern);
    --Depth;
    return end;
}

// Single items are matched in the loop without going deeper. A part that fails sets the place to
// null, which ends the loop.
const char* ScriptPattern::MatchParts(const char* at, const char* pattern)
{
    Spend(1);
    while (at && *pattern)
    {
        char next = pattern[1];
        if (*pattern == '(' || *pattern == ')')
        {
            return *pattern == '(' ? OpenCapture(at, pattern + 1) : CloseCapture(at, pattern + 1);
        }
        // An anchor only as the last character; elsewhere a '$' is matched as itself.
        if (*pattern == '$' && !next)
        {
            return at == End ? at : nullptr;
        }
        // strchr() would also find the zero that ends its list, so next is tested first. A lone
        // '%' goes on to the error in TakeItem.
        if (*pattern == '%' && next && std::strchr("bf0123456789", next))
        {
            at = MatchSpecial(at, pattern);
            continue;
        }
        std::string_view item = TakeItem(State, pattern);
        pattern = item.end();
        switch (*pattern)
        {
        case '?': return MatchLongest(at, item, 0, 1);
        case '*': return MatchLongest(at, item, 0, SIZE_MAX);
        case '+': return MatchLongest(at, item, 1, SIZE_MAX);
        case '-': return MatchShortest(at, item);
        default: at = MatchesOne(at, item) ? at + 1 : nullptr;
        }
    }
    return at;
}

const char* ScriptPattern::OpenCapture(const char* at, const char* pattern)
{
    if (CaptureCount == int(Captures.size()))
    {
        luaL_error(State, "too many captures");
    }
    bool isPlace = *pattern == ')';
    Captures[CaptureCount++] = {at, isPlace ? Capture::Place : Capture::Open};
    const char* end = MatchFrom(at, pattern + isPlace);
    // Gives the entry back, since an earlier repetition may try again with another length.
    CaptureCount -= !end;
    return end;
}

const char* ScriptPattern::CloseCapture(const char* at, const char* pattern)
{
    // Looks for the innermost open bracket: in "((a)b)" the first ')' closes capture 1 and the
    // second capture 0.
    int last = CaptureCount - 1;
    while (last >= 0 && Captures[last].Length != Capture::Open)
    {
        --last;
    }
    if (last < 0)
    {
        luaL_error(State, "invalid pattern capture");
    }
    Captures[last].Length = at - Captures[last].Start;
    const char* end = MatchFrom(at, pattern);
    if (!end)
    {
        // A repetition inside the brackets may reach this ')' again at another place, and then
        // needs the capture open.
        Captures[last].Length = Capture::Open;
    }
    return end;
}

const char* ScriptPattern::MatchLongest(const char* at, std::string_view item, size_t least, size_t most)
{
    size_t count = 0;
    while (count < most && MatchesOne(at + count, item))
    {
        ++count;
    }
    // From the most down to the least: "a*ab" on "aaab" counts 3, finds no "ab" behind them, and
    // succeeds with 2. If fewer than the least were counted, the loop doesn't run.
    for (size_t tried = count + 1; tried-- > least;)
    {
        if (const char* end = MatchFrom(at + tried, item.end() + 1))
        {
            return end;
        }
    }
    return nullptr;
}

const char* ScriptPattern::MatchShortest(const char* at, std::string_view item)
{
    for (;; ++at)
    {
        // The rest is tried before one more character is taken: "a-b" on "aab" fails at 0 and 1,
        // finds the 'b' at 2 and ends at 3.
        const char* end = MatchFrom(at, item.end() + 1);
        if (end || !MatchesOne(at, item))
        {
            return end;
        }
    }
}

const char* ScriptPattern::MatchSpecial(const char* at, const char*& pattern)
{
    char kind = pattern[1];
    pattern += 2;
    switch (kind)
    {
    case 'b': return MatchBalanced(at, pattern);
    case 'f': return MatchFrontier(at, pattern);
    // "%1" becomes index 0, and "%0" becomes -1, which MatchCapture refuses.
    default: return MatchCapture(at, kind - '1');
    }
}

// "%bxy": from an x to the y that belongs to it.
const char* ScriptPattern::MatchBalanced(const char* at, const char*& pattern)
{
    char open = *pattern;
    if (!open || !pattern[1])
    {
        luaL_error(State, "unbalanced pattern");
    }
    char close = pattern[1];
    pattern += 2;
    if (at == End || *at != open)
    {
        return nullptr;
    }
    Spend(End - at);
    // For "%b()" on "(a(b)c)d" the level goes 1, 2, 1, 0, and the match ends before the 'd'.
    for (size_t level = 1; ++at < End;)
    {
        if (*at == close && --level == 0)
        {
            return at + 1;
        }
        // When both characters are the same, as in "%b||", the next one closes and nothing nests.
        level += *at == open && open != close;
    }
    return nullptr;
}

// "%f[set]": between a character outside the set and one inside. Both ends of the text count as zeros.
const char* ScriptPattern::MatchFrontier(const char* at, const char*& pattern)
{
    if (*pattern != '[')
    {
        luaL_error(State, "missing '[' after '%%f' in pattern");
    }
    std::string_view set = TakeItem(State, pattern);
    pattern = set.end();
    // Answers the place itself and takes up no text: "%f[%w]" matches in "hi you" before the 'h'
    // and before the 'y'.
    return !IsItem(at == Begin ? 0 : at[-1], set) && IsItem(at == End ? 0 : *at, set) ? at : nullptr;
}

// "%1": the text of that capture once more.
const char* ScriptPattern::MatchCapture(const char* at, int index)
{
    if (index < 0 || index >= CaptureCount || Captures[index].Length == Capture::Open)
    {
        luaL_error(State, "invalid capture index");
    }
    const Capture& capture = Captures[index];
    if (capture.Length == Capture::Place)
    {
        return nullptr;
    }
    Spend(capture.Length);
    // The view ends with the text, so a capture longer than what is left simply doesn't match.
    bool isRepeated = std::string_view(at, End).starts_with({capture.Start, size_t(capture.Length)});
    return isRepeated ? at + capture.Length : nullptr;
}

bool ScriptPattern::MatchesOne(const char* at, std::string_view item)
{
    // A set may be walked to its end for one character, so the cost goes by the item's length.
    Spend(item.size());
    return at < End && IsItem(*at, item);
}

// The script's time is not asked for at every character.
void ScriptPattern::Spend(size_t steps)
{
    Steps += steps;
    if (Steps > 1000)
    {
        // exchange() sets the count to zero before the call, which may leave with an error.
        ScriptLimits::Spend(State, std::exchange(Steps, 0));
    }
}

int ScriptPattern::PushCaptures(const char* start, const char* end) const
{
    int count = std::max(CaptureCount, 1);
    luaL_checkstack(State, count, "too many captures");
    for (int i = 0; i < count; ++i)
    {
        PushCapture(i, start, end);
    }
    return count;
}

void ScriptPattern::PushCapture(int index, const char* start, const char* end) const
{
    if (index == 0 && CaptureCount == 0)
    {
        lua_pushlstring(State, start, end - start);
        return;
    }
    if (index < 0 || index >= CaptureCount)
    {
        luaL_error(State, "invalid capture index");
    }
    const Capture& capture = Captures[index];
    switch (capture.Length)
    {
    // A pattern like "(a" can match to its end with the bracket still open, which shows only here.
    case Capture::Open: luaL_error(State, "unfinished capture"); break;
    // Scripts count from 1, so a place at the very start of the text gives 1.
    case Capture::Place: lua_pushinteger(State, capture.Start - Begin + 1); break;
    default: lua_pushlstring(State, capture.Start, capture.Length);
    }
}
