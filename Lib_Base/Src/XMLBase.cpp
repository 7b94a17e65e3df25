#include "Lib_Base/Inc/XMLBase.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <strings.h>
#include <utility>

namespace
{
// The parser calls itself for each level and compares each attribute with all before it, so a hostile file could
// exhaust the stack or hold up the game.
constexpr int DeepestNesting = 500;
constexpr ptrdiff_t MostAttributes = 1000;

// Where the tag, comment or the like ends that the text begins with.
size_t FindEnd(std::string_view text)
{
    constexpr std::pair<std::string_view, std::string_view> withoutAttributes[] = {
        {"<!--", "-->"}, {"<![CDATA[", "]]>"}, {"<!", ">"}, {"<?", ">"}, {"</", ">"}};
    for (auto [start, end] : withoutAttributes)
    {
        if (text.starts_with(start))
        {
            return text.find(end);
        }
    }
    size_t at = text.find_first_of("\"'>");
    while (at != text.npos && text[at] != '>')
    {
        size_t quoted = text.find(text[at], at + 1);
        at = quoted == text.npos ? quoted : text.find_first_of("\"'>", quoted + 1);
    }
    return at;
}

bool IsTooMuch(std::string_view text)
{
    int depth = 0;
    while (depth <= DeepestNesting)
    {
        text.remove_prefix(std::min(text.find('<'), text.size()));
        if (text.size() < 2)
        {
            return false;
        }
        size_t end = FindEnd(text);
        bool closes = text[1] == '/';
        bool isElement = !closes && text[1] != '!' && text[1] != '?';
        if (isElement && std::ranges::count(text.substr(0, end), '=') > MostAttributes)
        {
            return true;
        }
        if (end == text.npos)
        {
            return false;
        }
        bool opens = isElement && text[end - 1] != '/';
        depth = std::max(depth + opens - closes, 0);
        text.remove_prefix(end + 1);
    }
    return true;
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
