#include "Lib_Base/Inc/XMLBase.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <cctype>
#include <strings.h>
#include <utility>

namespace
{
// The parser calls itself for each level and compares each attribute with all before it, so a hostile file could
// exhaust the stack or hold up the game.
constexpr int DeepestNesting = 500;
constexpr ptrdiff_t MostAttributes = 1000;

// What follows decides between an element and a tag that the parser only skips.
bool IsElement(std::string_view tag)
{
    auto first = static_cast<unsigned char>(tag[1]);
    return first == '_' || first >= 127 || std::isalpha(first);
}

// Where the tag, comment or the like ends that the text begins with.
size_t FindEnd(std::string_view text)
{
    constexpr std::pair<std::string_view, std::string_view> plain[] = {{"<!--", "-->"}, {"<![CDATA[", "]]>"}};
    for (auto [start, end] : plain)
    {
        if (text.starts_with(start))
        {
            return text.find(end, start.size());
        }
    }
    size_t at = text.find_first_of(IsElement(text) ? "\"'>" : ">");
    while (at != text.npos && text[at] != '>')
    {
        size_t quoted = text.find(text[at], at + 1);
        at = quoted == text.npos ? quoted : text.find_first_of("\"'>", quoted + 1);
    }
    return at;
}

// Looks at the tags as the parser will. Only declarations end by rules of their own, and nobody asks for them: they
// become tags that it skips.
bool IsTooMuch(std::string& text)
{
    int depth = 0;
    for (size_t at = text.find('<'); at != text.npos && at + 1 < text.size(); at = text.find('<', at + 1))
    {
        if (text[at + 1] == '?')
        {
            text[at + 1] = '!';
        }
        std::string_view tag = std::string_view(text).substr(at);
        size_t end = FindEnd(tag);
        if (IsElement(tag) && std::ranges::count(tag.substr(0, end), '=') > MostAttributes)
        {
            return true;
        }
        if (end == tag.npos)
        {
            return false;
        }
        bool opens = IsElement(tag) && tag[end - 1] != '/';
        depth = std::max(depth + opens - (tag[1] == '/'), 0);
        if (depth > DeepestNesting)
        {
            return true;
        }
        at += end;
    }
    return false;
}

// The encoding that the first line declares; UTF-8 without one.
bool IsUtf8(std::string_view text)
{
    std::string_view declaration = text.starts_with("<?xml") ? text.substr(0, text.find("?>")) : "";
    size_t encoding = declaration.find("encoding");
    size_t value = declaration.find_first_of("\"'", encoding);
    return encoding == declaration.npos || value == declaration.npos ||
           strncasecmp(declaration.data() + value + 1, "UTF", 3) == 0;
}

// The parser trusts characters and numeric references to be whole. After a broken one it would read on behind the next
// quote or tag, or behind the end of the text. So both become plain characters.
void MendText(std::string& text)
{
    size_t following = 0; // bytes that belong to the first one of a character
    for (size_t at = text.size(); at-- > 0;)
    {
        auto byte = static_cast<unsigned char>(text[at]);
        if (byte >= 0xC0 && following < 1u + (byte >= 0xE0) + (byte >= 0xF0))
        {
            text[at] = '?';
        }
        following = (byte & 0xC0) == 0x80 ? following + 1 : 0;
    }
    for (size_t at = text.find("&#"); at != text.npos; at = text.find("&#", at + 1))
    {
        size_t end = text.find_first_not_of("x0123456789abcdefABCDEF", at + 2);
        if (end == text.npos || text[end] != ';')
        {
            text[at] = '?';
        }
    }
}
}

bool XMLBase::Load(const std::string& path)
{
    Document.Clear();
    Document.ClearError();
    Document.SetTabSize(0); // nobody asks for rows and columns
    auto text = Files::ReadText(path);
    if (text && !IsUtf8(*text))
    {
        text = AnsiToUtf8(*text);
    }
    if (text)
    {
        MendText(*text);
    }
    if (text && !IsTooMuch(*text))
    {
        std::erase(*text, '\r');
        Document.Parse(text->c_str(), nullptr, TIXML_ENCODING_UTF8);
    }
    if (!text || Document.Error() || !GetRootElement())
    {
        LogSys("XML Load Failed %s", path.c_str());
        return false;
    }
    return true;
}
