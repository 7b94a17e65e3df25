#include "Lib_Base/Inc/XMLBase.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <strings.h>

namespace
{
// The parser calls itself for each level, and a hostile file could exhaust the stack.
constexpr int DeepestNesting = 500;

bool IsTooDeep(std::string_view text)
{
    int depth = 0;
    while (depth <= DeepestNesting)
    {
        size_t start = text.find('<');
        size_t end = text.find('>', start);
        if (start == text.npos || end == text.npos)
        {
            return false;
        }
        bool opens = text[start + 1] != '!' && text[start + 1] != '?' && text[end - 1] != '/';
        depth += text[start + 1] == '/' ? -1 : opens;
        text.remove_prefix(start + 1);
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
    if (text && !IsTooDeep(*text))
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
