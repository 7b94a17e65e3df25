#pragma once

#include "logic/world/object/GameObjectType.h"

// The numbers of an object that windows follow.
enum class ObjectProperty
{
    HP,
    MaxHP,
    MP,
    MaxMP,
    Exp,
    NextExp, // at which the level ends
    ExpSum,  // the most that there can be
    Level,
    Gauge,
    MaxGauge,
    Energy,
    MaxEnergy,
    MaxSP,
    SP,
    PKValue,
    PKMode,
    PKFlag,

    // Only told of, and read in other ways: the speed, and several attributes at once. As numbers they are 0.
    Speed,
    Attributes
};
constexpr size_t ObjectPropertyCount = size_t(ObjectProperty::Attributes) + 1;

// Whether objects of that type have the property. The others are 0 for them, and stay so.
bool HasProperty(GameObjectType type, ObjectProperty property);
