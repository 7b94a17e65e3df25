/*
 * Reads the server's notices about pets from their bytes into the records. The order of the reads
 * and the widths of the skips are the layout of the message, so neither may change alone. Notices
 * about a single pet first run the PetNotice constructor, which skips four bytes and reads the id,
 * and their own fields follow from there.
 */
#include "logic/pet/PetRecords.h"

#include "records/ReadList.h"
#include "records/ReadName.h"

PetListNotice::PetListNotice(ByteReader& reader)
{
    reader.Skip(5);
    const auto count = reader.Read<uint8_t>();
    reader.Skip(2);
    // The count is one byte, so a list has 255 pets at most.
    Pets = ReadList(reader, count, ReadListedPet);
}

CatchAnswer::CatchAnswer(ByteReader& reader)
{
    reader.Skip(4);
    IsCaught = reader.Read<uint8_t>() == 1;
}

PetGained::PetGained(ByteReader& reader)
{
    constexpr uint8_t hatched = 11;
    reader.Skip(4);
    const auto result = reader.Read<uint8_t>();
    reader.Skip(3);
    // With another result no pet is read, and Pet stays null.
    if (result == hatched)
    {
        Pet = ReadListedPet(reader);
    }
}

PetRefined::PetRefined(ByteReader& reader) : PetNotice(reader)
{
    constexpr uint8_t done = 31;
    reader.ReadAll(Soul);
    IsDone = reader.Read<uint8_t>() == done;
}

PetValue::PetValue(ByteReader& reader) : PetNotice(reader)
{
    reader.ReadAll(What);
    // The kind takes one byte, and the three skipped ones fill it up to four before the value.
    reader.Skip(3);
    reader.ReadAll(Value);
}

PetMaxima::PetMaxima(ByteReader& reader) : PetNotice(reader)
{
    reader.ReadAll(MaxHP, MaxMP);
    reader.ReadInto(std::span<uint16_t>(CombatValues));
}

PetLevelUp::PetLevelUp(ByteReader& reader) : PetNotice(reader)
{
    // The level is one byte in the message but 32 bits in the record, so it is read on its own and
    // not with ReadAll below.
    Level = reader.Read<uint8_t>();
    reader.Skip(3);
    reader.ReadAll(Exp, NextExp, MaxHP, HP, MaxMP, MP);
    reader.ReadInto(std::span<uint16_t>(Attributes));
    reader.ReadInto(std::span<uint16_t>(CombatValues));
    reader.ReadAll(PotentialPoints);
}

PetPointsAssigned::PetPointsAssigned(ByteReader& reader) : PetNotice(reader)
{
    // The free points come before the attributes here, but last in PetLevelUp.
    reader.ReadAll(PotentialPoints);
    reader.ReadInto(std::span<uint16_t>(Attributes));
}

PetExtraAttribute::PetExtraAttribute(ByteReader& reader) : PetNotice(reader)
{
    reader.ReadAll(ExtraStatus, Index);
    // One byte of index and this one make two, which puts the value on an even offset.
    reader.Skip(1);
    reader.ReadAll(Value);
}

PetRenamed::PetRenamed(ByteReader& reader) : PetNotice(reader)
{
    Name = ReadName(reader, PetRecord::NameUnits);
}

PetSkillChange::PetSkillChange(ByteReader& reader) : PetNotice(reader)
{
    reader.ReadAll(Index);
    Skill = ReadPetSkill(reader);
    reader.ReadInto(std::span<uint16_t>(Attributes));
    reader.ReadInto(std::span<uint16_t>(SkillAttributes));
}

PetSkillLocked::PetSkillLocked(ByteReader& reader) : PetNotice(reader)
{
    reader.ReadAll(Index);
}

PetActivityBegun::PetActivityBegun(ByteReader& reader) : PetNotice(reader)
{
    reader.ReadAll(Kind);
    reader.Skip(7);
    reader.ReadAll(Seconds, Item);
}

PetActivityEnded::PetActivityEnded(ByteReader& reader) : PetNotice(reader)
{
    reader.Skip(8);
    reader.ReadAll(Award);
    IsComplete = reader.Read<uint8_t>() != 0;
}
