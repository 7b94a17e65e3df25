/*
 * Loads the groups of objects shown on each map, and the texts about maps, from two XML files. The
 * table gives places and structure, the other file names and descriptions in the player's
 * language; they are joined by id while loading. Lookups afterwards only search the finished maps.
 */
#include "logic/minimap/MapObjGroupConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

namespace
{
struct ObjectText
{
    std::u16string Name, Description;
};

// The first attributes of some elements count by their place, whatever they are called.
template <typename Value>
Value ReadAttribute(const XMLRow& row, size_t place)
{
    const auto attributes = row.GetAttributes();
    Value value{};
    // A place beyond the last attribute gives 0 or an empty text.
    if (place < attributes.size())
    {
        row.Read(std::string(attributes[place].first).c_str(), value);
    }
    return value;
}

std::map<uint32_t, ObjectText> ReadObjectTexts(const XMLBase& texts)
{
    std::map<uint32_t, ObjectText> found;
    for (XMLRow row : texts.GetRows("MapObj"))
    {
        // If an id occurs twice, both rows write to the same entry, so the later text wins.
        ObjectText& text = found[ReadAttribute<uint32_t>(row, 0)];
        row.Read("Name", text.Name);
        row.Read("Discrip", text.Description);
    }
    return found;
}

MapObj ReadObject(const XMLRow& row, const std::map<uint32_t, ObjectText>& texts)
{
    MapObj object;
    std::array<float, 2> place{};
    row.Read("MapObjID", object.Id);
    row.Read("Pos", place);
    row.Read("ObjKey", object.Key);
    object.Place = {place[0], place[1]};
    // An object without a text is still kept, with an empty name and description.
    if (const ObjectText* text = FindMapValue(texts, object.Id))
    {
        object.Name = text->Name;
        object.Description = text->Description;
    }
    return object;
}

MapObjGroup ReadGroup(const XMLRow& row, const std::map<uint32_t, ObjectText>& texts)
{
    MapObjGroup group;
    row.Read("GroudID", group.Id);
    row.Read("ObjType", group.ObjType);
    row.Read("IsOpen", group.IsOpen);
    for (XMLRow object : row.GetRows("MapObj"))
    {
        group.Objects.push_back(ReadObject(object, texts));
    }
    return group;
}
}

MapObjGroupConfig::MapObjGroupConfig()
{
    const std::string& folder = ClientConfig::Instance().GetLocalizationPath();
    XMLBase table, texts;
    // Both files are needed. If either fails to load, nothing is filled in and every lookup gives
    // null.
    if (!table.Load(folder + "Settings/Sys/Map.xml") || !texts.Load(folder + "Text/MapText.xml"))
    {
        return;
    }
    ReadGroups(table, texts);
    for (XMLRow row : texts.GetRows("Map"))
    {
        uint32_t map = 0;
        row.Read("MapID", map);
        row.Read("Discrip", MapTexts[map]);
    }
}

void MapObjGroupConfig::ReadGroups(const XMLBase& table, const XMLBase& texts)
{
    // The texts must be read first, as the groups copy them while they are built.
    const std::map<uint32_t, ObjectText> objectTexts = ReadObjectTexts(texts);
    std::map<uint32_t, std::u16string> names;
    for (XMLRow row : texts.GetRows("MapObjGroud"))
    {
        names[ReadAttribute<uint32_t>(row, 0)] = ReadAttribute<std::u16string>(row, 1);
    }
    for (XMLRow area : table.GetRows("AreaMap"))
    {
        for (XMLRow map : area.GetRows("Map"))
        {
            // Makes an entry even for a map without groups, so FindMapGroups gives an empty table
            // for it and null only for an unlisted map. A map listed in two areas collects the
            // groups of both.
            Groups& groups = Maps[ReadAttribute<uint32_t>(map, 0)];
            for (XMLRow row : map.GetRows("MapObjGroud"))
            {
                MapObjGroup group = ReadGroup(row, objectTexts);
                // A group without a text gets an empty name.
                group.Name = names[group.Id];
                // A later group with the same id replaces the earlier one on that map.
                groups.insert_or_assign(group.Id, std::move(group));
            }
        }
    }
}

const MapObjGroupConfig::Groups* MapObjGroupConfig::FindMapGroups(uint32_t map) const
{
    return FindMapValue(Maps, map);
}

const std::u16string* MapObjGroupConfig::FindMapText(uint32_t map) const
{
    return FindMapValue(MapTexts, map);
}
