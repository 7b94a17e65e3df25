/*
 * Keeps a player's attributes and describes his model. The three maxima are read from object
 * properties, the other attributes from an array, and GetAttribute() and SetAttribute() hide the
 * difference behind one index. Look and parts become a model description when one is wanted.
 */
#include "logic/object/PlayerObject.h"

#include "logic/object/PlayerNameHeight.h"
#include "Show/object/RoleAvatarConfig.h"

// The position here is the attribute index, so 0 is MaxHP, and the order must stay.
constexpr ObjectProperty Maxima[] = {ObjectProperty::MaxHP, ObjectProperty::MaxMP, ObjectProperty::MaxSP};

PlayerAttributes::PlayerAttributes(ByteReader& reader)
{
    constexpr size_t firstShort = 9, lastShort = 12;
    for (size_t i = 0; i < Count; ++i)
    {
        const bool isShort = i >= firstShort && i <= lastShort;
        // Four of the values take two bytes and are widened with their sign: FFFF is -1 and is
        // kept as FFFFFFFF.
        Values[i] = isShort ? uint32_t(int32_t(reader.Read<int16_t>())) : reader.Read<uint32_t>();
    }
}

void PlayerObject::SetAppearance(const AvatarParts& parts)
{
    Parts = parts;
    if (GetModel())
    {
        ShowModel();
    }
}

uint32_t PlayerObject::GetAttribute(size_t index) const
{
    if (index < std::size(Maxima))
    {
        return Get(Maxima[index]);
    }
    return index < PlayerAttributes::Count ? Attributes[index] : 0;
}

void PlayerObject::SetAttribute(size_t index, uint32_t value)
{
    if (index < std::size(Maxima))
    {
        Change(Maxima[index], value);
    }
    else if (index < PlayerAttributes::Count)
    {
        Attributes[index] = value;
    }
}

void PlayerObject::SetAttributes(const PlayerAttributes& attributes)
{
    Attributes = attributes.Values;
    for (size_t i = 0; i < std::size(Maxima); ++i)
    {
        Set(Maxima[i], Attributes[i]);
    }
}

std::optional<HVObjectDesc> PlayerObject::DescribeModel() const
{
    constexpr float bodyHeights[] = {0, 1.8f, 1.7f, 2.2f, 1.1f};
    constexpr uint32_t players = 1;
    HVObjectDesc look = BuildRoleDesc(Look, Parts);
    look.ObjectClass = players;
    look.NameHeight = PlayerNameHeight::Instance().GetHeight(look.Kind, look.SubKind);
    // Kinds 1 to 4 have a height; kind 0 and those from 5 on get 0.
    look.BodyHeight = look.Kind < std::size(bodyHeights) ? bodyHeights[look.Kind] : 0;
    return look;
}
