#pragma once

#include "gui/draw/GUIRect.h"

#include <map>
#include <string>

// Characters that are parts of a picture, such as the digits of damage.
class CharImageMap
{
public:
    CharImageMap() = default;
    // A file of the language's image texts. One that cannot be read knows no characters.
    explicit CharImageMap(const std::string& file);

    const std::string& GetPicture() const { return Picture; }
    // Its part of the picture, in texels. Null when it is not in the map.
    const UI::GUIRect* Find(char16_t character) const;

private:
    std::string Picture;
    std::map<char16_t, UI::GUIRect> Sources;
};
