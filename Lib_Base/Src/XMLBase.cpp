#include "Lib_Base/Inc/XMLBase.h"

#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Src/MendTags.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <pugixml.hpp>

namespace
{
// Nothing that the game reads is nearly as large, and a hostile file takes sixteen times as much when it is parsed.
constexpr size_t LargestText = 64 << 20;

bool Parse(pugi::xml_document& document, const std::string& text, pugi::xml_encoding encoding)
{
    // Line breaks in attributes are part of the texts that players read.
    constexpr unsigned options = (pugi::parse_default | pugi::parse_trim_pcdata) & ~pugi::parse_wconv_attribute;
    return bool(document.load_buffer(text.data(), text.size(), options, encoding));
}

bool ParseAny(pugi::xml_document& document, std::string text)
{
    if (text.starts_with("\xFF\xFE") || text.starts_with("\xFE\xFF")) // UTF-16
    {
        return Parse(document, text, pugi::encoding_auto);
    }
    text = ContentToUtf8(std::move(text));
    return Parse(document, text, pugi::encoding_utf8) || Parse(document, MendTags(text), pugi::encoding_utf8);
}
}

bool XMLBase::Load(const std::string& path)
{
    Document = std::make_shared<pugi::xml_document>();
    auto text = Files::ReadText(path);
    bool isWhole = text && text->size() <= LargestText && ParseAny(*Document, std::move(*text));
    if (!isWhole)
    {
        LogSys("XML Load Failed %s", path.c_str());
    }
    return isWhole;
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
