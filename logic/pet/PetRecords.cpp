#include "logic/pet/PetRecords.h"

#include "core/message/ReadName.h"

namespace
{
template <typename... Numbers>
void Read(ByteReader& reader, Numbers&... numbers)
{
    ((numbers = reader.Read<Numbers>()), ...);
}

template <size_t Size>
void Read(ByteReader& reader, std::array<uint16_t, Size>& numbers)
{
    reader.ReadInto(std::span<uint16_t>(numbers));
}
}

PetListNotice::PetListNotice(ByteReader& reader)
{
    reader.Skip(5);
    const auto count = reader.Read<uint8_t>();
    reader.Skip(2);
    for (uint8_t i = 0; i < count && reader.Ok(); ++i)
    {
        Pets.push_back(ReadListedPet(reader));
    }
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
    if (result == hatched)
    {
        Pet = ReadListedPet(reader);
    }
}

PetRefined::PetRefined(ByteReader& reader) : PetNotice(reader)
{
    constexpr uint8_t done = 31;
    Read(reader, Soul);
    IsDone = reader.Read<uint8_t>() == done;
}

PetValue::PetValue(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, What);
    reader.Skip(3);
    Read(reader, Value);
}

PetMaxima::PetMaxima(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, MaxHP, MaxMP);
    Read(reader, CombatValues);
}

PetLevelUp::PetLevelUp(ByteReader& reader) : PetNotice(reader)
{
    Level = reader.Read<uint8_t>();
    reader.Skip(3);
    Read(reader, Exp, NextExp, MaxHP, HP, MaxMP, MP);
    Read(reader, Attributes);
    Read(reader, CombatValues);
    Read(reader, PotentialPoints);
}

PetPointsAssigned::PetPointsAssigned(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, PotentialPoints);
    Read(reader, Attributes);
}

PetExtraAttribute::PetExtraAttribute(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, ExtraStatus, Index);
    reader.Skip(1);
    Read(reader, Value);
}

PetRenamed::PetRenamed(ByteReader& reader) : PetNotice(reader)
{
    Name = ReadName(reader, PetRecord::NameUnits);
}

PetSkillChange::PetSkillChange(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, Index);
    Skill = ReadPetSkill(reader);
    Read(reader, Attributes);
    Read(reader, SkillAttributes);
}

PetSkillLocked::PetSkillLocked(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, Index);
}

PetActivityBegun::PetActivityBegun(ByteReader& reader) : PetNotice(reader)
{
    Read(reader, Kind);
    reader.Skip(7);
    Read(reader, Seconds, Item);
}

PetActivityEnded::PetActivityEnded(ByteReader& reader) : PetNotice(reader)
{
    reader.Skip(8);
    Read(reader, Award);
    IsComplete = reader.Read<uint8_t>() != 0;
}
