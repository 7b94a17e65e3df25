/*
 * Builds pets from the bytes of two records that hold much the same things in a different order.
 * ReadListedPet() and ReadStalledPet() share the readers for nature, values and skills, and differ
 * in what lies between. There are no offsets: the reader moves on with every read and skip, so a
 * line left out or moved shifts whatever follows.
 */
#include "logic/object/PetRecord.h"

#include "core/message/ReadName.h"

namespace
{
// Each field's type decides how many bytes it takes, and the fold runs from left to right, so the
// arguments stand in record order.
template <typename... Fields>
void Read(ByteReader& reader, Fields&... fields)
{
    ((fields = reader.Read<Fields>()), ...);
}

void ReadNature(ByteReader& reader, PetRecord& pet)
{
    Read(reader, pet.Type, pet.Quality, pet.AttackType, pet.CarryLevel, pet.Sex);
    // One byte in the record, whatever the member's type; Read() would take the member's width.
    pet.Level = reader.Read<uint8_t>();
}

void ReadValues(ByteReader& reader, PetRecord& pet)
{
    reader.ReadInto(std::span<uint16_t>(pet.CombatValues));
    reader.ReadInto(std::span<uint16_t>(pet.Attributes));
    reader.ReadInto(std::span<uint16_t>(pet.ExtraAttributes));
    reader.ReadInto(std::span<uint16_t>(pet.SkillAttributes));
    Read(reader, pet.PotentialPoints);
}

void ReadSkills(ByteReader& reader, PetRecord& pet)
{
    std::ranges::generate(pet.Skills, [&] { return ReadPetSkill(reader); });
}
}

PetSkill ReadPetSkill(ByteReader& reader)
{
    PetSkill skill;
    Read(reader, skill.IsLocked);
    reader.Skip(1);
    Read(reader, skill.IsFilled, skill.IsOnlyOnDemand, skill.Group, skill.Id);
    reader.Skip(2);
    Read(reader, skill.Level);
    reader.Skip(7);
    return skill;
}

Ref<PetData> ReadListedPet(ByteReader& reader)
{
    Ref<PetData> pet(new PetData);
    Read(reader, pet->Id, pet->Kind);
    pet->Name = ReadName(reader, PetRecord::NameUnits);
    ReadNature(reader, *pet);
    Read(reader, pet->Energy, pet->Loyalty, pet->ExtraStatus);
    Read(reader, pet->HP, pet->MaxHP, pet->MP, pet->MaxMP, pet->Exp, pet->NextExp);
    ReadValues(reader, *pet);
    Read(reader, pet->State, pet->Activity);
    reader.Skip(4);
    Read(reader, pet->ActivityValue, pet->ActivityItem);
    ReadSkills(reader, *pet);
    return pet;
}

Ref<PetData> ReadStalledPet(ByteReader& reader)
{
    Ref<PetData> pet(new PetData);
    Read(reader, pet->Id, pet->Kind);
    reader.Skip(16);
    pet->Name = ReadName(reader, PetRecord::NameUnits);
    ReadNature(reader, *pet);
    reader.Skip(2);
    // Here MP comes before MaxHP, while a listed pet has HP, MaxHP, MP, MaxMP.
    Read(reader, pet->HP, pet->MP, pet->MaxHP, pet->MaxMP, pet->Exp, pet->NextExp, pet->ExtraStatus);
    reader.Skip(1);
    Read(reader, pet->State);
    reader.Skip(1);
    Read(reader, pet->Activity, pet->ActivityValue);
    reader.Skip(4);
    Read(reader, pet->Energy, pet->Loyalty);
    ReadValues(reader, *pet);
    reader.Skip(28);
    Read(reader, pet->ActivityItem);
    ReadSkills(reader, *pet);
    return pet;
}
