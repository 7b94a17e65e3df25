#include "logic/world/object/ProxyPlayer.h"

#include "records/ReadName.h"
#include "records/ReadPlace.h"

PlayerArrival::PlayerArrival(ByteReader& reader)
{
    reader.Skip(4);
    Name = ReadName(reader, 32);
    Id = reader.Read<uint32_t>();
    RoleId = reader.Read<uint32_t>();
    reader.Skip(4);
    HP = reader.Read<uint32_t>();
    MaxHP = reader.Read<uint32_t>();
    MP = reader.Read<uint32_t>();
    MaxMP = reader.Read<uint32_t>();
    Position = ReadPlace(reader);
    Speed = ReadSpeed(reader);
    reader.Skip(8);
    Look.Sex = reader.Read<uint8_t>();
    Level = reader.Read<uint8_t>();
    reader.Skip(1);
    Look.Job = reader.Read<uint8_t>();
    Look.Race = reader.Read<uint8_t>();
    Look.Face = reader.Read<uint8_t>();
    reader.Skip(2);
    PKMode = reader.Read<uint8_t>();
    reader.Skip(1);
    PKValue = reader.Read<uint16_t>();
    reader.ReadInto(std::span(Parts));
}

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
    SetPosition(arrival.Position);
}
