#pragma once

#include "records/Fields.h"

#include <compare>

// What things lie in.
enum class ContainerType : uint8_t
{
    None = 0,
    NormalBag = 1,
    QuestBag = 2,
    NormalStorage = 4,
    RewardStorage = 5,
    Worn = 6,   // what the player wears
    BuyBack = 7 // what a merchant keeps for him
};
constexpr bool IsBag(ContainerType type)
{
    return type == ContainerType::NormalBag || type == ContainerType::QuestBag;
}
constexpr bool IsStorage(ContainerType type)
{
    return type == ContainerType::NormalStorage || type == ContainerType::RewardStorage;
}

// A slot of a container. Another thing may lie there a moment later: whoever waits for something remembers the thing's
// number, too.
struct ThingPlace
{
    void Pass(auto& fields)
    {
        fields(Container);
        PassSlot(fields, Container);
    }
    // Only its slot: the record has named the container before.
    void PassSlot(auto& fields, ContainerType container)
    {
        auto slot = uint8_t(Slot);
        fields(As::SlotOf(container, slot));
        *this = {container, slot};
    }
    auto operator<=>(const ThingPlace&) const = default;

    ContainerType Container = ContainerType::None;
    int32_t Slot = -1;
};

namespace As
{
// A place in one of these containers, in a request.
struct PlaceIn
{
    void Pass(auto& fields)
    {
        fields(OneOf(Value.Container, Containers));
        Value.PassSlot(fields, Value.Container);
    }

    ThingPlace& Value;
    AllowedValues Containers;
};
inline PlaceIn InBag(ThingPlace& place)
{
    return {place, {{1, 2}}};
}
inline PlaceIn InStorage(ThingPlace& place)
{
    return {place, {{4, 5}}};
}
// Where the player puts things as he likes.
inline PlaceIn InBagOrStorage(ThingPlace& place)
{
    return {place, {{1, 2}, {4, 5}}};
}
}
