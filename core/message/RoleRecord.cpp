/*
 * Reads the list of roles in the order of its bytes: ReadRole() takes the fields of one role, and
 * ReadList() is given it for the whole list.
 */
#include "core/message/RoleRecord.h"

#include "core/message/ReadList.h"

#include <algorithm>

static RoleRecord ReadRole(ByteReader& reader)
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

RoleList::RoleList(ByteReader& reader)
{
    constexpr uint8_t most = 4;
    reader.Skip(4);
    // A count of 9 becomes 4, and 0 stays 0.
    const uint8_t count = std::min(reader.Read<uint8_t>(), most);
    reader.Skip(1);
    Roles = ReadList(reader, count, ReadRole);
}
