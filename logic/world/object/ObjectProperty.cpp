/*
 * Answers which type of object has which property, from one bit mask for each type.
 */
#include "logic/world/object/ObjectProperty.h"

#include <initializer_list>

namespace
{
using enum ObjectProperty;

constexpr uint32_t Mask(std::initializer_list<ObjectProperty> properties)
{
    uint32_t mask = 0;
    for (ObjectProperty property : properties)
    {
        mask |= 1u << uint32_t(property);
    }
    return mask;
}

// Sets every bit below Speed, so a new property that is a number has to stand before Speed in the
// enum.
constexpr uint32_t All = (1u << uint32_t(Speed)) - 1;
constexpr uint32_t OfInhabitants = Mask({HP, MaxHP, Level});
constexpr uint32_t OfPets = Mask({HP, MaxHP, MP, MaxMP, Exp, NextExp, ExpSum, Level, PKValue, PKMode, PKFlag});

// Indexed by GameObjectType, so the rows must keep its order.
constexpr uint32_t Kept[GameObjectTypeCount] = {
    All,
    Mask({HP, MaxHP, MP, MaxMP, Level, Gauge, MaxGauge, PKValue, PKMode, PKFlag}),
    OfInhabitants, // monsters
    OfInhabitants, // bosses
    OfInhabitants, // NPCs
    Mask({HP, MaxHP}),
    0,
    OfPets,
    OfPets,
};
}

bool HasProperty(GameObjectType type, ObjectProperty property)
{
    // For a DropObject the mask is 3: shifted by 1 for MaxHP it leaves 1, by 2 for MP it leaves 0.
    return Kept[size_t(type)] >> uint32_t(property) & 1;
}
