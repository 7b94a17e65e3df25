#pragma once

#include "gui/draw/GUIRect.h"
#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

class XMLRow;
struct HVObjectDesc;

// A mount at one of its levels.
struct RideClientConfig
{
    // Of whoever rides it.
    void ChangeLook(HVObjectDesc& look) const;
    // The same, but his name stays where it is.
    void PutUnder(HVObjectDesc& look) const;

    uint16_t Mount = 0;
    uint8_t Level = 0;
    uint16_t RideStatus = 0, EquipStatus = 0; // of whoever rides it, and of whoever has it ready
    uint32_t SeatBone = 0;
    std::array<float, 3> SeatOffset{};
    float HeadDisplayHeight = 0; // by which his name is higher
    std::string ModelFile;
    uint32_t Action = 0; // of the rider
    std::string Texture; // with its icon
    UI::GUIRect Icon;
};

// The price of the next level.
struct RideStrConfig
{
    uint32_t Silver = 0;
    struct Material
    {
        uint32_t Item;
        uint32_t Count;
    };
    std::vector<Material> Materials;
};

// The price of one more place for a mount.
struct RideGridConfig
{
    uint32_t PlayerLevel = 0, Silver = 0, Gold = 0, Item = 0;
};

// The tables of mounts. Null for what they do not have.
class MountConfig final : public Singleton<MountConfig>
{
public:
    MountConfig();

    const RideClientConfig* FindRideClientConfig(uint16_t mount, uint8_t level) const;
    const RideClientConfig* FindByRideStatus(uint16_t status) const;
    const RideClientConfig* FindByModel(std::string_view file) const;
    uint16_t GetMountIdByEquipStatus(uint16_t status) const; // 0 for none
    const RideStrConfig* FindStrengthenConfig(uint16_t mount, uint8_t level) const;
    uint8_t GetMaxStrengthenLevel(uint16_t mount) const; // 0 for an unknown one

    const std::vector<RideGridConfig>& GetGridConfigs() const { return Places; } // one place after the other

    struct Description
    {
        std::u16string Name, Text;
    };
    const Description* FindMountDescription(uint16_t mount) const;
    // The gains of riding it, and then those of having it ready.
    using LevelTexts = std::array<std::u16string, 7>;
    const LevelTexts* FindLevelDescription(uint16_t mount, uint8_t level) const;

    // In the window.
    struct Placement
    {
        float OffsetY = 0, Scale = 1;
    };
    const Placement* FindUIModelConfig(uint16_t mount, uint8_t level) const;

private:
    using Key = std::pair<uint16_t, uint8_t>; // mount and level

    void AddRide(uint16_t mount, const XMLRow& row);
    void AddStrength(uint16_t mount, const XMLRow& row);

    std::map<Key, RideClientConfig> Rides;
    std::map<Key, RideStrConfig> Strengths;
    std::map<Key, LevelTexts> Levels;
    std::map<Key, Placement> Placements;
    std::map<uint16_t, Description> Descriptions;
    std::map<uint16_t, uint8_t> LevelCounts;
    std::vector<RideGridConfig> Places;
};
