#include "core/message/RoleRecord.h"

namespace
{
constexpr size_t RoleListSize = 462;

RoleRecord ReadRole(ByteReader& reader)
{
    RoleRecord role;
    role.Name = reader.ReadText16(32);
    role.Level = reader.Read<uint8_t>();
    role.Look.Sex = reader.Read<uint8_t>();
    role.Look.Race = reader.Read<uint8_t>();
    role.Look.Job = reader.Read<uint8_t>();
    reader.ReadInto(std::span(role.Parts));
    role.Look.Face = reader.Read<uint8_t>();
    reader.Skip(1);
    return role;
}
}

RoleList::RoleList(ByteReader& reader)
{
    ByteReader list(reader.ReadBytes(RoleListSize), 4);
    auto count = list.Read<uint8_t>();
    list.Skip(1);
    for (size_t i = 0; i < count && list.Ok(); ++i)
    {
        Roles.push_back(ReadRole(list));
    }
    if (!list.Ok())
    {
        reader.Reject();
    }
}
