/*
 * Reads the relation records field by field from their fixed layout. The order of the reads and
 * the width of each skip are the format itself, so a change to one shifts whatever follows. Names
 * and signatures take a set number of units, however short the words are.
 */
#include "logic/social/RelationRecords.h"

#include "records/ReadList.h"

// Entries of a list and a single addition are both read here, so a change to this layout affects
// the two records alike.
Relation::Relation(ByteReader& reader)
{
    Role = reader.Read<uint32_t>();
    Kind = reader.Read<RelationKind>();
    reader.Skip(1);
    Name = ReadName(reader, NameUnits);
    Level = reader.Read<uint8_t>();
    Look.Job = reader.Read<uint8_t>();
    Look.Race = reader.Read<uint8_t>();
    Look.Sex = reader.Read<uint8_t>();
    Look.Face = reader.Read<uint8_t>();
    State = reader.Read<RelationState>();
    Signature = ReadName(reader, SignatureUnits);
    Friendliness = reader.Read<uint32_t>();
    Line = reader.Read<uint8_t>();
    reader.Skip(1);
    Map = reader.Read<uint16_t>();
}

RelationList::RelationList(ByteReader& reader)
{
    reader.Skip(8);
    OwnState = reader.Read<RelationState>();
    reader.Skip(1);
    OwnSignature = ReadName(reader, Relation::SignatureUnits);
    // The count is a single byte, so one record describes at most 255 entries, over all lists
    // together.
    const auto count = reader.Read<uint8_t>();
    reader.Skip(1);
    Relations = ReadList<Relation>(reader, count);
}

RelationFriendliness::RelationFriendliness(ByteReader& reader)
{
    reader.Skip(8);
    Role = reader.Read<uint32_t>();
    Kind = reader.Read<RelationKind>();
    reader.Skip(3);
    New = reader.Read<uint32_t>();
}

RelationPlace::RelationPlace(ByteReader& reader)
{
    reader.Skip(8);
    Role = reader.Read<uint32_t>();
    Place.x = reader.Read<uint16_t>();
    Place.y = reader.Read<uint16_t>();
}

RelationRequest::RelationRequest(ByteReader& reader)
{
    reader.Skip(4);
    Asker = ReadName(reader, Relation::NameUnits);
    Asked = ReadName(reader, Relation::NameUnits);
    Kind = reader.Read<RelationKind>();
    reader.Skip(3);
    AskerRole = reader.Read<uint32_t>();
}

RelationAnswer::RelationAnswer(ByteReader& reader)
{
    // Passes over the asker's name along with the head: 4 + 32 * 2 = 68 bytes.
    reader.Skip(4 + Relation::NameUnits * sizeof(char16_t));
    Asked = ReadName(reader, Relation::NameUnits);
    Kind = reader.Read<RelationKind>();
    reader.Skip(7);
    Given = reader.Read<Result>();
}
