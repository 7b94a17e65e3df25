/*
 * Reads an ini file into a map of sections, each a map of keys to texts, and answers lookups from
 * it. The constructor reads and parses the whole file once; GetInt and GetString both go through
 * Find, which shows an error box for what is absent if Report is set. A file that cannot be read
 * leaves no sections, so lookups then find nothing.
 */
#include "Lib_Base/Inc/Ini.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Strings.h"
#include "platform/Files.h"
#include "platform/Text.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace
{
std::optional<std::string_view> SectionName(std::string_view line)
{
    size_t end = line.find(']');
    return line.starts_with('[') && end != line.npos ? std::optional(line.substr(1, end - 1)) : std::nullopt;
}

// Splits a line such as "Name = Big Hall ; note" into "Name" and "Big Hall ": the value ends at
// the semicolon and keeps the blank before it. Lines of one or two characters are passed over, so
// "a=" sets no key.
std::optional<std::pair<std::string_view, std::string_view>> KeyAndValue(std::string_view line)
{
    constexpr std::string_view neverFirst = "\t\r /;=\\";
    size_t equals = line.find('=');
    if (line.size() <= 2 || equals == line.npos || neverFirst.find(line[0]) != line.npos)
    {
        return std::nullopt;
    }
    std::string_view key = line.substr(0, equals);
    key = key.substr(0, key.find_last_not_of(" \t") + 1);
    std::string_view value = line.substr(equals + 1);
    value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
    return std::pair(key, value.substr(0, value.find_first_of("\t;\r")));
}
}

sbase::CIni::CIni(std::string_view path, bool report) : Path(path), Report(report)
{
    if (auto text = Files::ReadText(path))
    {
        // Converted first: the second byte of a character may look like a bracket.
        Parse(ContentToUtf8(std::move(*text)));
    }
    else if (Report)
    {
        ShowErrorBox("%s open error.", Path.c_str());
    }
}

void sbase::CIni::Parse(std::string_view text)
{
    Keys* section = nullptr;
    while (!text.empty())
    {
        std::string_view line = TakeLine(text);
        if (auto name = SectionName(line))
        {
            // A section that comes again starts empty and loses its earlier keys; after "[]",
            // entries are skipped until the next name.
            section = name->empty() ? nullptr : &(Sections[std::string(*name)] = {});
        }
        else if (auto entry = section ? KeyAndValue(line) : std::nullopt)
        {
            (*section)[std::string(entry->first)] = entry->second;
        }
    }
}

int32_t sbase::CIni::GetInt(std::string_view section, std::string_view key) const
{
    const std::string* value = Find(section, key);
    return value ? ToInt(*value) : 0;
}

// An absent value gives the text "NULL", not an empty one.
std::string sbase::CIni::GetString(std::string_view section, std::string_view key) const
{
    const std::string* value = Find(section, key);
    return value ? *value : "NULL";
}

const std::string* sbase::CIni::Find(std::string_view section, std::string_view key) const
{
    const Keys* keys = FindMapValue(Sections, section);
    if (!keys)
    {
        if (Report)
        {
            ShowErrorBox("section[%s] not found in %s!", std::string(section).c_str(), Path.c_str());
        }
        return nullptr;
    }
    const std::string* value = FindMapValue(*keys, key);
    if (!value && Report)
    {
        ShowErrorBox("section[%s], index[%s] not found in %s!", std::string(section).c_str(), std::string(key).c_str(),
                     Path.c_str());
    }
    return value;
}
