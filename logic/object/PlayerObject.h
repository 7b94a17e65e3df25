#pragma once

#include "core/message/RoleRecord.h"
#include "logic/object/GameObject.h"

// The numbers behind a player's strength, as records have them. The first three are maxima, which windows follow, too.
struct PlayerAttributes
{
    static constexpr size_t Count = 36;
    explicit PlayerAttributes(ByteReader& reader);

    std::array<uint32_t, Count> Values; // some are the bits of a float
};

// A player: the one who plays, or another one.
class PlayerObject : public GameObject
{
public:
    using GameObject::GameObject;

    // For good, while the object's own id is another one on each map and line.
    uint32_t GetRoleId() const { return RoleId; }
    const RoleLook& GetLook() const { return Look; }

    // What he wears.
    const AvatarParts& GetParts() const { return Parts; }
    void SetAppearance(const AvatarParts& parts);

    // An index from 0 to 35. Others are 0, and stay so. The first three are the maxima of HP, MP and SP.
    uint32_t GetAttribute(size_t index) const;
    void SetAttribute(size_t index, uint32_t value);
    void SetAttributes(const PlayerAttributes& attributes);

    // Written by those who know his team and guild, and the rules of fights between players. Empty for none.
    std::u16string TeamName, GuildName;
    std::u16string PKTitle;
    uint32_t NameColor = 0xFFFFFFFF; // with alpha

protected:
    std::optional<HVObjectDesc> DescribeModel() const override;

    uint32_t RoleId = 0;
    RoleLook Look;
    AvatarParts Parts;

private:
    std::array<uint32_t, PlayerAttributes::Count> Attributes{};
};
