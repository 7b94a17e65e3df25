/*
 * Reads the rules of guilds from an XML file into tables and answers questions from them. Read
 * goes through three sections and hands their rows to ReadDefaults, ReadKind and ReadLevels. For a
 * level, ReadLevel collects the costs and lets Apply spread the pairs of type and value over the
 * fields of the record. The Find methods return pointers into the maps, so these last no longer
 * than the rules themselves.
 */
#include "logic/guild/ConsortiaRules.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

namespace
{
void ReadResources(const XMLRow& row, ResourceSet& resources)
{
    // The order is that of the indices in a ResourceSet, so "Crystal" is number 2. Apply counts
    // its production types in the same order.
    constexpr const char* names[] = {"Wood", "Ore", "Crystal", "Food"};
    for (size_t i = 0; i < resources.size(); ++i)
    {
        row.Read(names[i], resources[i]);
    }
}

// Not beyond what the number holds.
uint32_t Truncate(float value)
{
    // Clamped as a double, since a float cannot hold UINT32_MAX: it would round up to 4294967296,
    // which no longer fits. Thus 7.9 becomes 7, and -3 becomes 0.
    return uint32_t(std::clamp<double>(value, 0, UINT32_MAX));
}

void Apply(int32_t type, float value, BuildingLevelRecord& level)
{
    constexpr int32_t firstShrine = 101, firstResource = 30;
    switch (type)
    {
    case 1: level.CanJoinUnion = value == 1; return;
    case 2: level.CanFoundUnion = value == 1; return;
    case 3: level.UnionSize = Truncate(value); return;
    default: break;
    }
    // Type 32 is Production[2]. Type 103 passes the first comparison too, but 73 is beyond the
    // resources, so it goes on to ShrineValues[2]. Types outside both ranges are ignored.
    if (type >= firstResource && size_t(type - firstResource) < level.Production.size())
    {
        level.Production[size_t(type - firstResource)] = Truncate(value);
    }
    else if (type >= firstShrine && size_t(type - firstShrine) < ShrineValueCount)
    {
        level.ShrineValues[size_t(type - firstShrine)] = Truncate(value);
    }
}

BuildingLevelRecord ReadLevel(const XMLRow& row)
{
    BuildingLevelRecord level;
    row.Read("InstructionID", level.Instruction);
    row.Read("FatherID", level.Father.Kind);
    row.Read("FatherLevel", level.FatherLevel);
    row.Read("ConsumeItemID", level.Item);
    row.Read("Time", level.Seconds);
    ReadResources(row, level.Cost);
    std::vector<int32_t> types;
    std::vector<float> values;
    row.Read("Type", types);
    row.Read("Value", values);
    // The two lists belong together by index. When their lengths differ, no pair can be trusted to
    // match, and none is applied.
    for (size_t i = 0; types.size() == values.size() && i < types.size(); ++i)
    {
        Apply(types[i], values[i], level);
    }
    return level;
}
}

bool ConsortiaRules::Read(const XMLBase& file)
{
    const std::vector<XMLRow> roots = file.GetRoots("Consortia");
    const auto read = [&](const char* name, void (ConsortiaRules::*readRow)(const XMLRow&))
    {
        const std::vector<XMLRow> sections = roots.empty() ? std::vector<XMLRow>() : roots[0].GetRows(name);
        for (const XMLRow& row : sections.empty() ? std::vector<XMLRow>() : sections[0].GetRows())
        {
            (this->*readRow)(row);
        }
        // A section that is there but has no rows counts as present.
        return !sections.empty();
    };
    // Three separate calls, not one chain of &&, so that a missing section does not keep the later
    // ones from being read.
    const bool hasDefaults = read("DefaultValue", &ConsortiaRules::ReadDefaults);
    const bool hasKinds = read("BuildInfo", &ConsortiaRules::ReadKind);
    const bool hasLevels = read("BuildingImpact", &ConsortiaRules::ReadLevels);
    return hasDefaults && hasKinds && hasLevels;
}

// Each element has some of them.
void ConsortiaRules::ReadDefaults(const XMLRow& row)
{
    row.Read("ConsortiaMaxMemberNum", MostMembers);
    row.Read("ConsortiaItem", FoundingItem);
    row.Read("UnionItem", UnionItem);
    row.Read("SpeedBuildItem", SpeedItems);
    row.Read("AppendQueueItem", QueueItems);
}

void ConsortiaRules::ReadKind(const XMLRow& row)
{
    BuildingKind id;
    if (!row.Read("ID", id))
    {
        return;
    }
    BuildingKindRecord kind;
    row.Read("LimitNum", kind.Limit);
    row.Read("DescriptionID", kind.Description);
    row.Read("Texture", kind.Texture);
    std::array<float, 4> sides{};
    row.Read("IconRect", sides);
    kind.Icon = UI::GUIRect::FromEdges(sides[0], sides[1], sides[2], sides[3]);
    // For an ID that comes twice, the first row stays.
    Kinds.try_emplace(id, std::move(kind));
}

void ConsortiaRules::ReadLevels(const XMLRow& row)
{
    BuildingKind id;
    // Here too the first row of a kind wins, once it has brought a level. Within that row it is
    // the other way round: a repeated level number overwrites the earlier one.
    if (!row.Read("ID", id) || Levels.contains(id))
    {
        return;
    }
    for (const XMLRow& level : row.GetRows())
    {
        uint8_t number = 0;
        level.Read("Clevel", number);
        Levels[id][number] = ReadLevel(level);
    }
}

const BuildingKindRecord* ConsortiaRules::FindBuildingKind(BuildingKind kind) const
{
    return FindMapValue(Kinds, kind);
}

const BuildingLevelRecord* ConsortiaRules::FindBuildingLevel(BuildingKind kind, uint32_t level) const
{
    const auto* levels = FindMapValue(Levels, kind);
    // The keys have 8 bits. Without the comparison, level 256 would turn into 0 and find the wrong
    // record.
    return levels && level <= UINT8_MAX ? FindMapValue(*levels, uint8_t(level)) : nullptr;
}

uint8_t ConsortiaRules::GetMaxLevel(BuildingKind kind) const
{
    const auto* levels = FindMapValue(Levels, kind);
    // The map is sorted by level, so its last key is the highest, even if there are gaps below it.
    return levels && !levels->empty() ? levels->rbegin()->first : 0;
}
