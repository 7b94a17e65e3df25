#pragma once

#include "Lib_Base/Inc/Singleton.h"

#include <cstdint>
#include <glm/vec2.hpp>
#include <map>
#include <string>
#include <vector>

class XMLBase;

// A place that the map windows name.
struct MapObj
{
    uint32_t Id = 0;
    glm::vec2 Place{0.0f};
    std::string Key; // of the NPC who stands there, if any
    std::u16string Name, Description;
};

// Places of one kind.
struct MapObjGroup
{
    uint32_t Id = 0;
    std::u16string Name;
    int32_t ObjType = 0;
    bool IsOpen = false; // from the beginning, in lists that open and close
    std::vector<MapObj> Objects;
};

// The places of all maps, from "Settings/Sys/Map.xml", with their texts from "Text/MapText.xml".
class MapObjGroupConfig final : public Singleton<MapObjGroupConfig>
{
public:
    using Groups = std::map<uint32_t, MapObjGroup>;

    MapObjGroupConfig();

    // By their ids.
    const std::map<uint32_t, Groups>& GetMaps() const { return Maps; }
    // Null when there is none.
    const Groups* FindMapGroups(uint32_t map) const;
    const std::u16string* FindMapText(uint32_t map) const;

private:
    void ReadGroups(const XMLBase& table, const XMLBase& texts);

    std::map<uint32_t, Groups> Maps;
    std::map<uint32_t, std::u16string> MapTexts;
};

// The picture of a whole map shows it from above, with its middle at 256, 256.
constexpr glm::vec2 MapCoordToAreaMap(const glm::vec2& place)
{
    return {place.x + 256, 256 - place.y};
}
constexpr glm::vec2 AreaMapToMapCoord(const glm::vec2& point)
{
    return {point.x - 256, 256 - point.y};
}
