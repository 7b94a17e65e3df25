#include "Lib_Base/Inc/XMLBase.h"

#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Src/MendTags.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <pugixml.hpp>

namespace
{
// Nothing that the game reads is nearly as large, and a hostile file takes sixteen times as much when it is parsed.
constexpr size_t LargestText = 64 << 20;

pugi::xml_parse_result Parse(pugi::xml_document& document, const std::string& text, pugi::xml_encoding encoding)
{
    // Line breaks in attributes are part of the texts that players read.
    constexpr unsigned options = (pugi::parse_default | pugi::parse_trim_pcdata) & ~pugi::parse_wconv_attribute;
    return document.load_buffer(text.data(), text.size(), options, encoding);
}

// Answers what is wrong with it, and where; empty for nothing.
std::string ParseAny(pugi::xml_document& document, std::string text)
{
    if (text.starts_with("\xFF\xFE") || text.starts_with("\xFE\xFF")) // UTF-16
    {
        auto result = Parse(document, text, pugi::encoding_auto);
        return result ? "" : std::string(": ") + result.description();
    }
    text = ContentToUtf8(std::move(text));
    auto result = Parse(document, text, pugi::encoding_utf8);
    if (result || Parse(document, MendTags(text), pugi::encoding_utf8))
    {
        return "";
    }
    auto damage = text.begin() + std::min(result.offset, ptrdiff_t(text.size()));
    return Format(" in line %d: %s", std::count(text.begin(), damage, '\n') + 1, result.description());
}
}

bool XMLBase::Load(const std::string& path)
{
    std::optional<std::string> text = Files::ReadText(path);
    if (!text)
    {
        Document.reset();
        LogSys("XML Load Failed %s", path.c_str());
        return false;
    }
    return Parse(std::move(*text), path);
}

bool XMLBase::Parse(std::string text, const std::string& name)
{
    Document = std::make_shared<pugi::xml_document>();
    const std::string problem = text.size() <= LargestText ? ParseAny(*Document, std::move(text)) : " is too large";
    if (!problem.empty())
    {
        LogSys("XML Load Failed %s%s", name.c_str(), problem.c_str());
    }
    return problem.empty();
}

std::vector<XMLRow> XMLBase::GetRows(std::string_view name) const
{
    auto roots = GetRoots();
    return roots.empty() ? roots : roots[0].GetRows(name);
}

std::vector<XMLRow> XMLBase::GetRoots(std::string_view name) const
{
    return Document ? XMLRow(Document->internal_object()).GetRows(name) : std::vector<XMLRow>();
}
