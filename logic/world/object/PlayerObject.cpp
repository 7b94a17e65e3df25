/*
 * Keeps a player's parts and attributes, and describes his model from them. The first three
 * attributes are also properties of the object: changes write both, and GetAttribute reads the
 * property.
 */
#include "logic/world/object/PlayerObject.h"

#include "logic/world/object/GameObjectPropertyManager.h"
#include "logic/world/object/PlayerNameHeight.h"
#include "Show/object/HVObject.h"
#include "Show/object/RoleAvatarConfig.h"

// In the order of the first three attributes, as the index is shared.
constexpr ObjectProperty Maxima[] = {ObjectProperty::MaxHP, ObjectProperty::MaxMP, ObjectProperty::MaxSP};

void PlayerObject::SetAppearance(const AvatarParts& parts)
{
    Parts = parts;
    // Without a model the parts are just kept, and DescribeModel uses them later.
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
    return index < Attributes.size() ? Attributes[index] : 0;
}

void PlayerObject::ChangeAttribute(size_t index, uint32_t value)
{
    if (index >= Attributes.size())
    {
        return;
    }
    // Copied first, since a listener may end the player during Change, and no member may be
    // touched after that.
    const uint32_t id = GetId();
    Attributes[index] = value;
    if (index < std::size(Maxima))
    {
        Change(Maxima[index], value);
    }
    GameObjectPropertyManager::Instance().Notify(id, ObjectProperty::Attributes);
}

void PlayerObject::ChangeAttributes(const PlayerAttributes& attributes)
{
    const uint32_t id = GetId();
    Attributes = attributes;
    for (size_t i = 0; i < std::size(Maxima); ++i)
    {
        // All values are in place before the first Notify below, so no listener there meets a
        // half-changed set.
        Set(Maxima[i], attributes[i]);
    }
    for (ObjectProperty property : {Maxima[0], Maxima[1], Maxima[2], ObjectProperty::Attributes})
    {
        GameObjectPropertyManager::Instance().Notify(id, property);
    }
}

std::optional<HVObjectDesc> PlayerObject::DescribeModel() const
{
    constexpr float bodyHeights[] = {0, 1.8f, 1.7f, 2.2f, 1.1f};
    constexpr uint32_t players = 1;
    HVObjectDesc look = BuildRoleDesc(Look, Parts);
    look.ObjectClass = players;
    look.NameHeight = PlayerNameHeight::Instance().GetHeight(look.Kind, look.SubKind);
    look.BodyHeight = look.Kind < std::size(bodyHeights) ? bodyHeights[look.Kind] : 0;
    return look;
}
