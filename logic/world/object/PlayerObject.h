#pragma once

#include "logic/world/object/GameObject.h"
#include "records/PropertyRecords.h"
#include "records/RoleRecord.h"

// A player: the one who plays, or another one.
class PlayerObject : public GameObject
{
public:
    using GameObject::GameObject;

    // For good, while the object's own id is another one on each map and line.
    uint32_t GetRoleId() const { return RoleId; }
    const RoleLook& GetLook() const { return Look; }

    // His clothes and weapons.
    const AvatarParts& GetParts() const { return Parts; }
    void SetAppearance(const AvatarParts& parts);

    // 0 for an index that there is not.
    uint32_t GetAttribute(size_t index) const;
    // The listeners of GameObjectPropertyManager hear of these, and may end the player then.
    void ChangeAttribute(size_t index, uint32_t value);
    void ChangeAttributes(const PlayerAttributes& attributes);

    // Written by those who know his team and guild, now and then: hundreds may be here. Empty for none.
    std::u16string TeamName, GuildName;
    static constexpr int32_t GroupNamesPause = 250; // milliseconds

protected:
    std::optional<HVObjectDesc> DescribeModel() const override;

    uint32_t RoleId = 0;
    RoleLook Look;
    AvatarParts Parts;

private:
    PlayerAttributes Attributes{};
};
