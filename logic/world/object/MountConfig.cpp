/*
 * Loads the tables of mounts in the constructor and answers lookups from them afterwards.
 * ReadTable walks a file and calls one function for the row of a mount and another for each of its
 * levels, and these fill maps that mostly go by mount and level. The maps do not change after
 * that, so the pointers that the lookups return hold as long as the object itself.
 */
#include "logic/world/object/MountConfig.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/XMLBase.h"
#include "Show/object/HVObjectDesc.h"

#include <algorithm>

namespace
{
// Tables have a row for each mount, and in it one for each level.
template <typename ReadMount, typename ReadLevel>
void ReadTable(const std::string& path, ReadMount readMount, ReadLevel readLevel)
{
    XMLBase table;
    table.Load(path);
    for (const XMLRow& mount : table.GetRows())
    {
        uint16_t id = 0;
        // Without an ID the whole row is passed over, with all its levels.
        if (mount.Read("ID", id))
        {
            // The mount is always read before its levels.
            readMount(id, mount);
            std::ranges::for_each(mount.GetRows(), [&](const XMLRow& level) { readLevel(id, level); });
        }
    }
}

uint8_t ReadLevelNumber(const XMLRow& row)
{
    uint8_t level = 0;
    row.Read("Level", level);
    return level;
}
}

// An object in the shape of an animal sits on nothing until that is over.
void RideClientConfig::ChangeLook(HVObjectDesc& look) const
{
    if (look.Kind != HVObjectDesc::NormalModel)
    {
        PutUnder(look);
        // Added to the height that is there, so a look may go through here only once. With a
        // HeadDisplayHeight of 1, a name at 2 moves to 3, and a second call would move it to 4.
        look.NameHeight += HeadDisplayHeight;
    }
}

void RideClientConfig::PutUnder(HVObjectDesc& look) const
{
    // These four are overwritten and not added to, so a look that already has a mount can simply
    // be given another.
    look.MountFile = ModelFile;
    look.SeatBone = SeatBone;
    look.MountConfigValue = Action;
    look.SeatOffset = SeatOffset;
}

MountConfig::MountConfig()
{
    const std::string settings = ClientConfig::Instance().GetSysSettingsPath();
    // For tables that keep everything in the rows of the levels.
    constexpr auto nothing = [](uint16_t, const XMLRow&) {};
    ReadTable(settings + "Mount/RideStrConfig.xml", nothing,
              [this](uint16_t mount, const XMLRow& row) { AddStrength(mount, row); });
    ReadTable(settings + "Mount/RideClientConfig.xml", nothing,
              [this](uint16_t mount, const XMLRow& row) { AddRide(mount, row); });
    // The only table here from the localization path, as its texts depend on the language. The
    // first function takes the name and description of the mount, the second the texts of a level.
    ReadTable(
        ClientConfig::Instance().GetLocalizationPath() + "Text/MountDescription.xml",
        [this](uint16_t mount, const XMLRow& row)
        {
            row.Read("Name", Descriptions[mount].Name);
            row.Read("Description", Descriptions[mount].Text);
        },
        [this](uint16_t mount, const XMLRow& row)
        {
            // The order is that of LevelTexts: index 0 is for riding, 1 to 6 for having the mount
            // ready. The loop runs over the size of LevelTexts, so this list must be just as long.
            constexpr const char* texts[] = {"Ride", "Equip1", "Equip2", "Equip3", "Equip4", "Equip5", "Equip6"};
            LevelTexts& level = Levels[{mount, ReadLevelNumber(row)}];
            for (size_t i = 0; i < level.size(); ++i)
            {
                row.Read(texts[i], level[i]);
            }
        });
    ReadTable(settings + "UIModel/Ride3DUIConfig.xml", nothing,
              [this](uint16_t mount, const XMLRow& row)
              {
                  // When a level comes twice, the later row writes over the same entry, whereas
                  // AddRide and AddStrength keep the first.
                  Placement& placement = Placements[{mount, ReadLevelNumber(row)}];
                  row.Read("OffsetY", placement.OffsetY);
                  row.Read("Scale", placement.Scale);
              });
    XMLBase places;
    places.Load(settings + "Mount/RideGridConfig.xml");
    for (const XMLRow& row : places.GetRows())
    {
        // The order of the rows is kept, and it is what tells one place from the next.
        RideGridConfig& place = Places.emplace_back();
        row.Read("PlayerLevel", place.PlayerLevel);
        row.Read("Silver", place.Silver);
        row.Read("Gold", place.Gold);
        row.Read("ItemID", place.Item);
    }
}

void MountConfig::AddRide(uint16_t mount, const XMLRow& row)
{
    RideClientConfig ride;
    ride.Mount = mount;
    ride.Level = ReadLevelNumber(row);
    row.Read("RideStatusID", ride.RideStatus);
    row.Read("EquipStatusID", ride.EquipStatus);
    row.Read("BoneID", ride.SeatBone);
    row.Read("OffsetX", ride.SeatOffset[0]);
    row.Read("OffsetY", ride.SeatOffset[1]);
    row.Read("OffsetZ", ride.SeatOffset[2]);
    row.Read("Action", ride.Action);
    row.Read("ModelFile", ride.ModelFile);
    row.Read("HeadDisplayHeight", ride.HeadDisplayHeight);
    row.Read("Texture", ride.Texture);
    std::array<float, 4> icon{};
    row.Read("Icon", icon);
    ride.Icon = UI::GUIRect::FromEdges(icon[0], icon[1], icon[2], icon[3]);
    // Rows with a status of 0 are refused before anything is stored, so a search for status 0
    // finds no mount. For a level that comes twice, try_emplace keeps the first row.
    if (ride.RideStatus == 0 || ride.EquipStatus == 0 || !Rides.try_emplace({mount, ride.Level}, ride).second)
    {
        LogSys("Mount %u has level %u twice, or without a status", mount, ride.Level);
        return;
    }
    // Reached only by rows that were stored, so refused ones do not count.
    ++LevelCounts[mount];
}

void MountConfig::AddStrength(uint16_t mount, const XMLRow& row)
{
    const uint8_t level = ReadLevelNumber(row);
    RideStrConfig strength;
    row.Read("Silver", strength.Silver);
    std::vector<int32_t> items, counts;
    row.Read("StrItemID", items);
    row.Read("ItemNum", counts);
    // Items and counts belong together by their position. The shorter list sets the end, so that
    // neither is read past its last element.
    for (size_t i = 0; i < std::min(items.size(), counts.size()); ++i)
    {
        strength.Materials.push_back({uint32_t(items[i]), uint32_t(counts[i])});
    }
    // Lists of unequal length cost the level its whole entry: with three items and two counts, two
    // materials are put together above, but nothing is stored.
    if (items.size() != counts.size() || !Strengths.try_emplace({mount, level}, std::move(strength)).second)
    {
        LogSys("What level %u of mount %u takes is told twice, or without all counts", level, mount);
    }
}

const RideClientConfig* MountConfig::FindRideClientConfig(uint16_t mount, uint8_t level) const
{
    return FindMapValue(Rides, Key(mount, level));
}

const RideClientConfig* MountConfig::FindByRideStatus(uint16_t status) const
{
    // Goes through all entries, since the map is not sorted by status. If several match, the
    // lowest mount wins, and of that its lowest level.
    const auto found = std::ranges::find(Rides, status, [](const auto& entry) { return entry.second.RideStatus; });
    return found == Rides.end() ? nullptr : &found->second;
}

const RideClientConfig* MountConfig::FindByModel(std::string_view file) const
{
    // The file name must match exactly, including case. Levels that share a model cannot be told
    // apart this way: the lowest one is returned.
    const auto found = std::ranges::find(Rides, file, [](const auto& entry) { return entry.second.ModelFile; });
    return found == Rides.end() ? nullptr : &found->second;
}

uint16_t MountConfig::GetMountIdByEquipStatus(uint16_t status) const
{
    const auto found = std::ranges::find(Rides, status, [](const auto& entry) { return entry.second.EquipStatus; });
    return found == Rides.end() ? 0 : found->second.Mount;
}

const RideStrConfig* MountConfig::FindStrengthenConfig(uint16_t mount, uint8_t level) const
{
    return FindMapValue(Strengths, Key(mount, level));
}

uint8_t MountConfig::GetMaxStrengthenLevel(uint16_t mount) const
{
    // This is the number of levels stored and not the highest one, so levels have to run from 1
    // without a gap. Levels 1, 2 and 3 give 3, and so would 1, 2 and 4.
    const uint8_t* count = FindMapValue(LevelCounts, mount);
    return count ? *count : 0;
}

const MountConfig::Description* MountConfig::FindMountDescription(uint16_t mount) const
{
    return FindMapValue(Descriptions, mount);
}

const MountConfig::LevelTexts* MountConfig::FindLevelDescription(uint16_t mount, uint8_t level) const
{
    return FindMapValue(Levels, Key(mount, level));
}

const MountConfig::Placement* MountConfig::FindUIModelConfig(uint16_t mount, uint8_t level) const
{
    return FindMapValue(Placements, Key(mount, level));
}
