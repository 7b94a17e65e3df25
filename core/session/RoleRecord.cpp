/*
 * Turns the role list record into RoleRecords, as many as its count byte says.
 */
#include "core/session/RoleRecord.h"

namespace
{
// The count and its padding take 2 bytes and four roles 456, which leaves 4 for the header. With a
// count of 5 the reader runs out and the whole list is refused.
constexpr size_t RoleListSize = 462;

RoleRecord ReadRole(ByteReader& reader)
{
    RoleRecord role;
    role.Name = reader.ReadText16(32);
    role.Level = reader.Read<uint8_t>();
    role.Sex = reader.Read<uint8_t>();
    role.Race = reader.Read<uint8_t>();
    role.Job = reader.Read<uint8_t>();
    reader.ReadInto<uint16_t>(role.Parts);
    role.Portrait = reader.Read<uint8_t>();
    reader.Skip(1);
    return role;
}
}

std::optional<std::vector<RoleRecord>> ReadRoleList(const NetMessage& message)
{
    ByteReader reader(message.GetReader(0).ReadBytes(RoleListSize), NetMessage::HeaderSize);
    auto count = reader.Read<uint8_t>();
    reader.Skip(1);
    std::vector<RoleRecord> roles;
    for (size_t i = 0; i < count && reader.Ok(); ++i)
    {
        roles.push_back(ReadRole(reader));
    }
    return CheckWhole(message, reader) ? std::optional(std::move(roles)) : std::nullopt;
}
