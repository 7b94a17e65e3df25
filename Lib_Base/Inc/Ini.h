#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace sbase
{
// The content of an ini file, read once. Names are compared as they are written, blanks and letter case included.
// A section that appears twice holds the keys of its last heading.
class CIni
{
public:
    // With `report`, a file, section or key that is missing is shown to the player.
    CIni(std::string_view path, bool report);

    // 0 when it is missing or not a number.
    int32_t GetInt(std::string_view section, std::string_view key) const;

    // "NULL" when it is missing.
    std::string GetString(std::string_view section, std::string_view key) const;

private:
    using Keys = std::map<std::string, std::string, std::less<>>;

    void Parse(std::string_view text);
    const std::string* Find(std::string_view section, std::string_view key) const;

    std::map<std::string, Keys, std::less<>> Sections;
    std::string Path;
    bool Report;
};
}
