#pragma once

#include <cstdint>
#include <map>
#include <string>

// What duties, titles and buildings of guilds are called. An empty text for what the file does not have.
class ConsortiaText
{
public:
    // False when it is missing or damaged.
    bool Load(const std::string& languageFolder);

    struct Building
    {
        std::u16string Name, Description;
    };
    const Building& GetBuilding(uint16_t id) const;
    const std::u16string& GetLevelText(uint16_t id) const;
    const std::u16string& GetTitle(uint32_t title) const;
    const std::u16string& GetDuty(uint32_t duty) const;

private:
    std::map<uint16_t, Building> Buildings;
    std::map<uint32_t, std::u16string> LevelTexts, Titles, Duties;
};
