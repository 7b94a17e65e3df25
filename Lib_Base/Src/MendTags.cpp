/*
 * Copies an XML text tag by tag into a stricter form. Mend calls MendTag until it answers false;
 * that copies the text up to the next tag and hands a start tag to MendStartTag, which has
 * MendAttribute rewrite the attributes one by one. They consume Text from the front and append to
 * Mended. Depth counts the open elements, so that an end tag without a start can be dropped.
 */
#include "Lib_Base/Src/MendTags.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace
{
class TagMender
{
public:
    explicit TagMender(std::string_view text) : Text(text) {}

    std::string Mend()
    {
        while (MendTag())
        {
        }
        return std::move(Mended);
    }

private:
    // Each answers false where the text ends or makes no sense; what stands before that is written.
    bool MendTag();
    bool MendStartTag();
    bool MendAttribute();

    std::string_view Take(size_t size)
    {
        // A find that met nothing passes npos here, and substr then takes all that is left.
        std::string_view taken = Text.substr(0, size);
        Text.remove_prefix(taken.size());
        return taken;
    }
    void SkipBlanks() { Take(Text.find_first_not_of(" \t\r\n")); }

    std::string_view Text;
    std::string Mended;
    int Depth = 0;
};

bool StartsElement(std::string_view tag)
{
    auto first = static_cast<unsigned char>(tag[1]);
    return first == '_' || first >= 0x80 || std::isalpha(first);
}

// Also takes the text before the tag.
bool TagMender::MendTag()
{
    Mended += Take(Text.find('<'));
    if (Text.size() < 2)
    {
        return false;
    }
    if (StartsElement(Text))
    {
        return MendStartTag();
    }
    // The order matters: "<" fits any tag and has to come last, which also means that find_if
    // always finds one.
    constexpr std::pair<std::string_view, std::string_view> kinds[] = {
        {"<!--", "-->"}, {"<![CDATA[", "]]>"}, {"<", ">"}};
    auto kind = std::ranges::find_if(kinds, [&](const auto& each) { return Text.starts_with(each.first); });
    size_t end = Text.find(kind->second, kind->first.size());
    if (end == Text.npos)
    {
        return false;
    }
    std::string_view tag = Take(end + kind->second.size());
    // Only the number of open elements counts, not their names.
    bool endsElement = tag[1] == '/' && Depth > 0;
    Depth -= endsElement;
    Mended += endsElement || tag.starts_with("<![") ? tag : "";
    return true;
}

bool TagMender::MendStartTag()
{
    Mended += Take(Text.find_first_of(" \t\r\n/>"));
    for (SkipBlanks(); !Text.starts_with('>') && !Text.starts_with("/>"); SkipBlanks())
    {
        if (!MendAttribute())
        {
            return false;
        }
    }
    Depth += Text.starts_with('>');
    Mended += Take(Text.find('>') + 1);
    return true;
}

bool TagMender::MendAttribute()
{
    std::string_view name = Take(Text.find_first_of(" \t\r\n=/>\"'"));
    SkipBlanks();
    if (name.empty() || !Text.starts_with('='))
    {
        return false;
    }
    Take(1);
    SkipBlanks();
    bool isQuoted = Text.starts_with('"') || Text.starts_with('\'');
    size_t end = isQuoted ? Text.find(Text[0], 1) : Text.find_first_of(" \t\r\n/>");
    if (end == Text.npos)
    {
        return false;
    }
    std::string_view value = Take(end + isQuoted);
    std::string_view quote = isQuoted ? "" : "\"";
    // Turns x=1 y="2"z='3' into x="1" y="2" z='3'; each attribute brings the blank before it.
    Mended.append(" ").append(name).append("=").append(quote).append(value).append(quote);
    return true;
}
}

std::string MendTags(std::string_view text)
{
    return TagMender(text).Mend();
}
