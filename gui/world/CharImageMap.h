#pragma once

#include "gui/draw/GUIRect.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct CharImageEntry
{
    char16_t Character;
    UI::GUIRect Source; // in texels of the picture
};

// Characters that are parts of a picture, such as the digits of damage.
class CharImageMap
{
public:
    CharImageMap() = default;
    // A file of the language's image texts. One that cannot be read knows no characters.
    explicit CharImageMap(const std::string& file);

    const std::string& GetPicture() const { return Picture; }
    // Null when it is not in the map.
    const CharImageEntry* Find(char16_t character) const;
    // Without those that are not in the map.
    std::vector<CharImageEntry> FindAll(std::u16string_view text) const;

private:
    std::string Picture;
    std::map<char16_t, CharImageEntry> Entries;
};
