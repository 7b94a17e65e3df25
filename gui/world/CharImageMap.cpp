/*
 * Reads a character picture's description from an XML file once, on construction, and from then on
 * just looks up which part of the picture belongs to a character.
 */
#include "gui/world/CharImageMap.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

CharImageMap::CharImageMap(const std::string& file)
{
    const std::string folder = ClientConfig::Instance().GetImageTextPath();
    XMLBase content;
    content.Load(folder + file);
    for (XMLRow row : content.GetRows("Image"))
    {
        std::string name;
        // The first Image row with a value names the picture; later ones are passed over.
        if (Picture.empty() && row.Read("Value", name))
        {
            Picture = folder + name;
        }
    }
    for (XMLRow row : content.GetRows("CharImageMap"))
    {
        std::u16string text;
        UI::GUIRect source;
        row.Read("Left", source.Left);
        row.Read("Top", source.Top);
        row.Read("Right", source.Right);
        row.Read("Bottom", source.Bottom);
        // Only the first UTF-16 unit of the value is the key, and a later row for the same one
        // replaces the earlier.
        if (row.Read("Value", text) && !text.empty())
        {
            Sources.insert_or_assign(text[0], source);
        }
    }
}

const UI::GUIRect* CharImageMap::Find(char16_t character) const
{
    return FindMapValue(Sources, character);
}
