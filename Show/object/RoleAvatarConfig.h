#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "records/RoleRecord.h"
#include "Show/object/HVObjectDesc.h"

#include <map>
#include <set>

class XMLRow;

// Which model a role has: the kind and sub-kind of its description, both from 1 to 4. 5 for a role that there is not.
struct RoleModelKey
{
    uint32_t Kind = 5, SubKind = 5;

    auto operator<=>(const RoleModelKey&) const = default;
};
RoleModelKey MakeRoleModelKey(const RoleLook& role);

// A role that wears those parts.
HVObjectDesc BuildRoleDesc(const RoleLook& role, const AvatarParts& parts);

// From "BodyID" and "BodyLevel" to "ShieldID" and "ShieldLevel", which several tables have. Others keep their values.
void ReadAvatarParts(const XMLRow& row, AvatarParts& parts);

// How new roles look, as the game's tables say.
class RoleAvatarConfig final : public Singleton<RoleAvatarConfig>
{
public:
    RoleAvatarConfig();

    struct Avatar
    {
        HVObjectDesc Look;
        uint32_t EntryAction = 0; // when it is chosen
        uint32_t IdleAction = 0;  // from then on, again and again
    };
    // Null when there is none.
    const Avatar* FindAvatarMax(const RoleModelKey& key) const;
    // Whether that hair hides the head, so that no colour can be chosen for it.
    bool FindSpecialHead(uint32_t kind, uint8_t hairStyle) const { return SpecialHeads.contains({kind, hairStyle}); }

private:
    void LoadAvatarMax();
    void LoadSpecialHead();

    std::map<RoleModelKey, Avatar> Avatars;
    std::set<std::pair<uint32_t, uint8_t>> SpecialHeads;
};
