/*
 * Reads alliances, and the applications and invitations to them, from the server's bytes. The
 * order and width of the reads and skips are the layout itself: a change to one shifts all that
 * follows.
 */
#include "logic/guild/UnionRecords.h"

// The notice and the time are not among these bytes and keep their defaults.
Union::Union(ByteReader& reader)
{
    Id = reader.Read<uint32_t>();
    Name = ReadName(reader, Consortia::NameUnits);
    reader.Skip(1);
    Leader = reader.Read<uint32_t>();
}

UnionApplication::UnionApplication(ByteReader& reader)
{
    reader.Skip(4);
    Applicant = reader.Read<uint32_t>();
    Guild = reader.Read<uint32_t>();
    Union = reader.Read<uint32_t>();
    reader.Skip(4);
    Given = reader.Read<ConsortiaResult>();
}

UnionApplicationAnswer::UnionApplicationAnswer(ByteReader& reader)
{
    reader.Skip(8);
    Applicant = reader.Read<uint32_t>();
    Guild = reader.Read<uint32_t>();
    reader.Skip(4);
    Given = reader.Read<ConsortiaResult>();
}

UnionInvitation::UnionInvitation(ByteReader& reader)
{
    reader.Skip(4);
    Inviter = reader.Read<uint32_t>();
    // Guild thus begins 72 bytes after the start: 4 skipped, 4 for Inviter and 64 here.
    reader.Skip(64);
    Guild = reader.Read<uint32_t>();
    Union = reader.Read<uint32_t>();
    reader.Skip(4);
    Given = reader.Read<ConsortiaResult>();
}

UnionInvitationAnswer::UnionInvitationAnswer(ByteReader& reader)
{
    reader.Skip(12);
    Guild = reader.Read<uint32_t>();
    reader.Skip(4);
    Given = reader.Read<ConsortiaResult>();
}
