/*
 * Turns the bytes of a pet into records, and a record back into bytes. The list, the stall and the
 * link carry much the same fields in different orders, so each has a reader of its own, built on
 * shared helpers for the runs that are alike. Every read goes on where the last one stopped, so
 * the order of the calls is the format itself, and one field too many or too few shifts all that
 * follow.
 */
#include "logic/world/object/PetRecord.h"

#include "records/ReadName.h"

namespace
{
void ReadNature(ByteReader& reader, PetRecord& pet)
{
    reader.ReadAll(pet.Type, pet.Quality, pet.AttackType, pet.CarryLevel, pet.Sex);
    // One byte in the data but four in the record, so it is read by its own type and not with the
    // others.
    pet.Level = reader.Read<uint8_t>();
}

void ReadValues(ByteReader& reader, PetRecord& pet)
{
    // 18 numbers of two bytes and then the points, 38 bytes in all.
    reader.ReadInto(std::span<uint16_t>(pet.CombatValues));
    reader.ReadInto(std::span<uint16_t>(pet.Attributes));
    reader.ReadInto(std::span<uint16_t>(pet.ExtraAttributes));
    reader.ReadInto(std::span<uint16_t>(pet.SkillAttributes));
    reader.ReadAll(pet.PotentialPoints);
}

void ReadSkills(ByteReader& reader, PetRecord& pet)
{
    // Each of the 11 places is in the data, filled or not, at 20 bytes each: 220 bytes.
    std::ranges::generate(pet.Skills, [&] { return ReadPetSkill(reader); });
}
}

PetSkill ReadPetSkill(ByteReader& reader)
{
    PetSkill skill;
    reader.ReadAll(skill.IsLocked);
    reader.Skip(1);
    reader.ReadAll(skill.IsFilled, skill.IsOnlyOnDemand, skill.Group, skill.Id);
    reader.Skip(2);
    reader.ReadAll(skill.Level);
    reader.Skip(7);
    return skill;
}

// Mirrors ReadPetSkill byte for byte, with zeros where that one skips; the two have to change
// together.
void WritePetSkill(ByteWriter& writer, const PetSkill& skill)
{
    writer.Write(skill.IsLocked);
    writer.WriteZeros(1);
    writer.Write(skill.IsFilled);
    writer.Write(skill.IsOnlyOnDemand);
    writer.Write(skill.Group);
    writer.Write(skill.Id);
    writer.WriteZeros(2);
    writer.Write(skill.Level);
    writer.WriteZeros(7);
}

Ref<PetData> ReadListedPet(ByteReader& reader)
{
    Ref<PetData> pet(new PetData);
    reader.ReadAll(pet->Id, pet->Kind);
    pet->Name = ReadName(reader, PetRecord::NameUnits);
    ReadNature(reader, *pet);
    reader.ReadAll(pet->Energy, pet->Loyalty, pet->ExtraStatus);
    // Each maximum follows its own value here, while the stall and the link have HP and MP first
    // and then both maxima. All are of one type, so the compiler would not notice a mix-up.
    reader.ReadAll(pet->HP, pet->MaxHP, pet->MP, pet->MaxMP, pet->Exp, pet->NextExp);
    ReadValues(reader, *pet);
    reader.ReadAll(pet->State, pet->Activity);
    reader.Skip(12);
    ReadSkills(reader, *pet);
    return pet;
}

Ref<PetData> ReadStalledPet(ByteReader& reader)
{
    Ref<PetData> pet(new PetData);
    reader.ReadAll(pet->Id, pet->Kind);
    reader.Skip(16);
    pet->Name = ReadName(reader, PetRecord::NameUnits);
    ReadNature(reader, *pet);
    reader.Skip(2);
    reader.ReadAll(pet->HP, pet->MP, pet->MaxHP, pet->MaxMP, pet->Exp, pet->NextExp, pet->ExtraStatus);
    reader.Skip(1);
    // State and activity lie apart here, with a skipped byte before each, so they can't be read in
    // one go as in the list.
    reader.ReadAll(pet->State);
    reader.Skip(1);
    reader.ReadAll(pet->Activity);
    reader.Skip(8);
    reader.ReadAll(pet->Energy, pet->Loyalty);
    ReadValues(reader, *pet);
    reader.Skip(32);
    ReadSkills(reader, *pet);
    return pet;
}

// Reads what WriteLinkedPet writes, in the same order. The id is not among it, so the result is a
// bare PetRecord and not a PetData.
PetRecord ReadLinkedPet(ByteReader& reader)
{
    PetRecord pet;
    reader.ReadAll(pet.Kind);
    pet.Name = ReadName(reader, PetRecord::NameUnits);
    ReadNature(reader, pet);
    reader.ReadAll(pet.State, pet.Activity, pet.Energy, pet.Loyalty);
    ReadValues(reader, pet);
    reader.ReadAll(pet.HP, pet.MP, pet.MaxHP, pet.MaxMP, pet.Exp, pet.NextExp, pet.ExtraStatus);
    ReadSkills(reader, pet);
    return pet;
}

std::vector<std::byte> WriteLinkedPet(const PetRecord& pet)
{
    ByteWriter writer;
    // The fold over the comma writes the fields from left to right, so the order of the arguments
    // is the order of the bytes.
    const auto write = [&writer](const auto&... fields) { (writer.Write(fields), ...); };
    // Writes the bare elements without a count, as the reader knows the sizes of the arrays.
    const auto writeAll = [&writer](const auto&... fields)
    { (std::ranges::for_each(fields, [&writer](uint16_t number) { writer.Write(number); }), ...); };
    write(pet.Kind);
    writer.WriteText16(pet.Name, PetRecord::NameUnits);
    // The level is cut to the one byte that ReadNature expects: 300 would arrive as 44.
    write(pet.Type, pet.Quality, pet.AttackType, pet.CarryLevel, pet.Sex, uint8_t(pet.Level));
    write(pet.State, pet.Activity, pet.Energy, pet.Loyalty);
    writeAll(pet.CombatValues, pet.Attributes, pet.ExtraAttributes, pet.SkillAttributes);
    write(pet.PotentialPoints);
    write(pet.HP, pet.MP, pet.MaxHP, pet.MaxMP, pet.Exp, pet.NextExp, pet.ExtraStatus);
    std::ranges::for_each(pet.Skills, [&writer](const PetSkill& skill) { WritePetSkill(writer, skill); });
    return writer.Take();
}
