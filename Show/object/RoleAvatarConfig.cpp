/*
 * Turns a role's race, sex and job into the key of its model and reads two XML tables when the
 * configuration is constructed: a look with its actions for each key, and pairs of kind and hair
 * style. MakeRoleModelKey yields the same kind and sub-kind under which LoadAvatarMax stores its
 * rows, so its result can go straight to FindAvatarMax.
 */
#include "Show/object/RoleAvatarConfig.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/XMLBase.h"

#include <algorithm>

// From 1 on; what the table lacks comes after its last entry.
template <typename Table, typename Value>
static uint32_t GetPlace(const Table& table, const Value& value)
{
    // A value that is not found gives the end of the table, so its place is the length plus one.
    // Among the jobs, 4 is at index 2 and gets 3, while 3 is missing and gets 5.
    return uint32_t(std::ranges::find(table, value) - std::begin(table)) + 1;
}

RoleModelKey MakeRoleModelKey(const RoleLook& role)
{
    static constexpr std::pair<uint8_t, uint8_t> racesAndSexes[] = {{1, 1}, {1, 2}, {2, 1}, {4, 2}};
    static constexpr uint8_t jobs[] = {1, 2, 4, 8};
    return {GetPlace(racesAndSexes, std::pair(role.Race, role.Sex)), GetPlace(jobs, role.Job)};
}

HVObjectDesc BuildRoleDesc(const RoleLook& role, const AvatarParts& parts)
{
    // A role outside the tables gets 5 here, for which FindAvatarMax has no entry. Model file,
    // mount and heights keep their empty defaults and are left to the caller.
    const RoleModelKey key = MakeRoleModelKey(role);
    HVObjectDesc description;
    description.Kind = key.Kind;
    description.SubKind = key.SubKind;
    description.Parts = parts;
    return description;
}

void ReadAvatarParts(const XMLRow& row, AvatarParts& parts)
{
    // Entry i fills parts[i], so the order here has to be that of the array; the assertion below
    // checks only the number.
    static constexpr const char* names[][2] = {
        {"BodyID", "BodyLevel"},           {"HeadID", "HeadLevel"},     {"GlovesID", "GlovesLevel"},
        {"BootsID", "BootsLevel"},         {"TopID", "TopLevel"},       {"ShoulderID", "ShoulderLevel"},
        {"NeckID", "NeckLevel"},           {"BackID", "BackLevel"},     {"LeftHoldID", "LeftHoldLevel"},
        {"RightHoldID", "RightHoldLevel"}, {"ShieldID", "ShieldLevel"},
    };
    static_assert(std::size(names) == std::tuple_size<AvatarParts::array>());
    for (size_t i = 0; i < std::size(names); ++i)
    {
        row.Read(names[i][0], parts[i].Id);
        row.Read(names[i][1], parts[i].Level);
    }
}

RoleAvatarConfig::RoleAvatarConfig()
{
    LoadAvatarMax();
    LoadSpecialHead();
}

const RoleAvatarConfig::Avatar* RoleAvatarConfig::FindAvatarMax(const RoleModelKey& key) const
{
    return FindMapValue(Avatars, key);
}

void RoleAvatarConfig::LoadAvatarMax()
{
    XMLBase table;
    table.Load("./GameObjects/AvatarBase/AvatarMax.xml");
    Avatar avatar;
    for (XMLRow row : table.GetRows("RoleAvatar"))
    {
        avatar.Look = {}; // but a row without actions has those of the one before
        row.Read("Tribe", avatar.Look.Kind);
        row.Read("Work", avatar.Look.SubKind);
        row.Read("ActionID", avatar.EntryAction);
        row.Read("ActionEndID", avatar.IdleAction);
        ReadAvatarParts(row, avatar.Look.Parts);
        if (avatar.Look.Kind < 5 && avatar.Look.SubKind < 5) // no role has others
        {
            // When several rows have the same key, the last one wins.
            Avatars.insert_or_assign({avatar.Look.Kind, avatar.Look.SubKind}, avatar);
        }
    }
}

void RoleAvatarConfig::LoadSpecialHead()
{
    XMLBase table;
    table.Load("./GameObjects/AvatarBase/SpecialHeadConfig.xml");
    for (XMLRow row : table.GetRows("SpecialHair"))
    {
        // Declared inside the loop, so that nothing carries over from one row to the next, unlike
        // the actions in LoadAvatarMax.
        uint32_t kind = 0;
        uint8_t style = 0;
        row.Read("Tribe", kind);
        row.Read("HairStyle", style);
        SpecialHeads.emplace(kind, style);
    }
}
