#pragma once

#include "gui/draw/GUIRect.h"
#include "records/BuildingRecords.h"

#include <map>
#include <string>
#include <vector>

class XMLBase;
class XMLRow;

struct BuildingKindRecord
{
    uint8_t Limit = 0; // so many of them
    uint16_t Description = 0;
    std::string Texture;
    UI::GUIRect Icon;
};

// What a building gives on a level, and what it takes to get there.
struct BuildingLevelRecord
{
    uint16_t Instruction = 0; // its text, while it is being built
    BuildingId Father;        // has to stand first, if any,
    uint8_t FatherLevel = 0;  // on that level
    int32_t Item = -1;        // is used up; -1 for none
    uint32_t Seconds = 0;
    ResourceSet Cost{};

    ResourceSet Production{};
    bool CanJoinUnion = false, CanFoundUnion = false;
    uint32_t UnionSize = 0;
    ::ShrineValues ShrineValues{};
};

// The rules of guilds, as the game checks them before it asks the server.
class ConsortiaRules
{
public:
    static constexpr int32_t NoItem = -1;

    // False when a part of them is missing.
    bool Read(const XMLBase& file);

    uint32_t GetMostMembers() const { return MostMembers; }
    int32_t GetFoundingItem() const { return FoundingItem; }
    int32_t GetUnionItem() const { return UnionItem; }
    // Things that shorten the work, and those that open the second site.
    const std::vector<int32_t>& GetSpeedItems() const { return SpeedItems; }
    const std::vector<int32_t>& GetQueueItems() const { return QueueItems; }

    // Null for what the table does not have.
    const BuildingKindRecord* FindBuildingKind(BuildingKind kind) const;
    const BuildingLevelRecord* FindBuildingLevel(BuildingKind kind, uint32_t level) const;
    uint8_t GetMaxLevel(BuildingKind kind) const; // 0 for none

private:
    void ReadDefaults(const XMLRow& row);
    void ReadKind(const XMLRow& row);
    void ReadLevels(const XMLRow& row);

    uint8_t MostMembers = 0;
    int32_t FoundingItem = 0, UnionItem = 0;
    std::vector<int32_t> SpeedItems, QueueItems;
    std::map<BuildingKind, BuildingKindRecord> Kinds;
    std::map<BuildingKind, std::map<uint8_t, BuildingLevelRecord>> Levels;
};
