/*
 * Copies an arrival record into the object in one pass: name, look and parts go into its members,
 * numbers through its setters. A maximum of 0 with 80 HP held becomes 80.
 */
#include "logic/world/object/ProxyPlayer.h"

void ProxyPlayer::Arrive(const PlayerArrival& arrival)
{
    using enum ObjectProperty;
    SetName(arrival.Name);
    RoleId = arrival.RoleId;
    Look = arrival.Look;
    Parts = arrival.Parts;
    Set(MaxHP, std::max(arrival.MaxHP, arrival.HP)); // or a missing maximum would make him a corpse
    Set(HP, arrival.HP);
    Set(MaxMP, arrival.MaxMP);
    Set(MP, arrival.MP);
    Set(ObjectProperty::Level, arrival.Level);
    Set(ObjectProperty::PKMode, arrival.PKMode);
    Set(ObjectProperty::PKValue, arrival.PKValue);
    SetSpeed(arrival.Speed);
    SetPosition(arrival.Place);
}
