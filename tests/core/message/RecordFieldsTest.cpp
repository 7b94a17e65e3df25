/*
 * Turns rows of text into records, lets the game's structs read them, and compares the numbers
 * they hold with those of the row. Fields makes the bytes and the expected values from the same
 * text, Check puts a header before the bytes, and a small function per record lists the struct's
 * fields in the row's order. Pets are described once in pieces and put together for each of their
 * layouts: in lists, at stalls, and as shown to other players.
 */
#include "core/message/NetMessage.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "logic/pet/PetRecords.h"
#include "logic/trade/TradeRecords.h"
#include "logic/world/object/Pet.h"
#include "logic/world/object/PropertyRecords.h"

#include <gtest/gtest.h>
#include <sstream>

// Whether each field of a record arrives where the game looks for it. A row of the tests below has a record's number,
// its bytes after the header, each field with a value of its own, and the same fields of the struct that reads them.
//
// Bytes are hexadecimal, with a blank after each field. 41:40 is a text with one letter in a field of 40 bytes, and -3
// stands for three bytes that nobody reads.
namespace
{
using Numbers = std::vector<uint64_t>;

// Reads one row. Bytes gets everything that it describes, and Values one number per field without
// the unread parts, so the two differ in length.
struct Fields
{
    explicit Fields(const std::string& text)
    {
        std::istringstream fields(text);
        for (std::string field; fields >> field;)
        {
            if (field[0] == '-')
            {
                // Filled with FF and not with zeros, so a struct that reads one of these bytes by
                // mistake gets a number that the row does not have.
                Bytes.resize(Bytes.size() + std::stoul(field.substr(1)), std::byte(0xFF));
                continue;
            }
            const size_t colon = field.find(':');
            uint64_t value = 0;
            // Without a colon, find gives npos and the whole field is taken as pairs of digits.
            for (size_t i = 0; i < std::min(colon, field.size()); i += 2)
            {
                Bytes.push_back(std::byte(std::stoul(field.substr(i, 2), nullptr, 16)));
                // The first byte is the lowest. Since i counts digits of 4 bits, the second byte
                // moves by 2 * 4 = 8. The field 0000803e becomes 0x3e800000, the bits of the float
                // 0.25. More than 16 digits would not fit.
                value |= uint64_t(Bytes.back()) << (i * 4);
            }
            // The letter is there already, so 41:40 adds 39 zeros. A field without a colon adds
            // none.
            Bytes.resize(Bytes.size() + (colon < field.size() ? std::stoul(field.substr(colon + 1)) - 1 : 0));
            Values.push_back(value);
        }
    }

    std::vector<std::byte> Bytes;
    Numbers Values;
};

// A float counts as its bits, and a text as its letters.
template <typename Field>
void Add(Numbers& numbers, const Field& field)
{
    // Goes into each part, so arrays, texts and the result of another List all become one flat row
    // of numbers. A text gives only its letters and not the zeros behind them.
    if constexpr (std::ranges::range<Field>)
    {
        std::ranges::for_each(field, [&](const auto& part) { Add(numbers, part); });
    }
    else if constexpr (std::is_same_v<Field, AvatarPartLook>)
    {
        numbers.insert(numbers.end(), {field.Id, field.Level});
    }
    else if constexpr (std::is_same_v<Field, float>)
    {
        numbers.push_back(std::bit_cast<uint32_t>(field));
    }
    else
    {
        // Takes flags and enumerations as well as integers. A negative number would be widened to
        // 64 bits and would not match its bytes in the row.
        numbers.push_back(uint64_t(field));
    }
}

template <typename... Fields>
Numbers List(const Fields&... fields)
{
    // The fold over the comma goes from left to right, which keeps the numbers in the order of the
    // arguments.
    Numbers numbers;
    (Add(numbers, fields), ...);
    return numbers;
}

// Kind cannot be deduced from a lambda, so each row names it. As list is a plain function pointer,
// the lambdas may not capture anything.
template <typename Kind>
void Check(uint16_t identifier, const std::string& text, Numbers (*list)(const Kind&))
{
    const Fields fields(text);
    ByteWriter record;
    // The size counts the header, too; the identifier follows it.
    record.Write(uint16_t(NetMessage::HeaderSize + fields.Bytes.size()));
    record.Write(identifier);
    record.WriteBytes(fields.Bytes);
    const NetMessage message(record.GetData());
    const Kind* read = message.As<Kind>();
    // A record that its struct refuses gives an empty list, which fails against the row's values.
    EXPECT_EQ(read ? list(*read) : Numbers(), fields.Values) << identifier;
}

// What several records have.
const std::string Look = "3100 3200 3300 3400 3500 3600 3700 3800 3900 3a00 3b00 "
                         "3c00 3d00 3e00 3f00 4000 4100 4200 4300 4400 4500 4600 ";
// Numbered from 1 to 24 hexadecimal, 36 values, of which 0a to 0d are two bytes wide. As no number
// comes twice, two fields that are exchanged show up.
const std::string Attributes = "01000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 09000000 "
                               "0a00 0b00 0c00 0d00 0e000000 0f000000 10000000 11000000 12000000 13000000 14000000 "
                               "15000000 16000000 17000000 18000000 19000000 1a000000 1b000000 1c000000 1d000000 "
                               "1e000000 1f000000 20000000 21000000 22000000 23000000 24000000 ";
const std::string PetNature = "02 03 04 05 06 07 ";
// Nineteen values of two bytes: three combat values, five attributes, five extra ones, five of
// skills, and the potential points.
const std::string PetValues = "1200 1300 1400 1500 1600 1700 1800 1900 1a00 1b00 1c00 1d00 1e00 1f00 2000 2100 2200 "
                              "2300 2400 ";
// Each skill has 20 bytes. A flag can only be 0 or 1, so each of the three skills sets another one
// (locked, filled, on demand), and flags read from the wrong place are noticed.
const std::string PetSkills = "01 -1 00 00 31000000 32000000 33000000 -4 00 -1 01 00 34000000 35000000 36000000 -4 "
                              "00 -1 00 01 37000000 38000000 39000000 -4 -160 ";
// 352 bytes; with the four of the identifier in front, a pet takes 356.
const std::string ListedPet = "01000000 41:40 " + PetNature +
                              "08 09 0a000000 0b000000 0c000000 0d000000 0e000000 0f000000 10000000 " + PetValues +
                              "25 26 -12 " + PetSkills;

Numbers ListSkill(const PetSkill& skill)
{
    return List(skill.IsLocked, skill.IsFilled, skill.IsOnlyOnDemand, skill.Group, skill.Id, skill.Level);
}

// Follows the order of ListedPet, by which its numbers are compared. The pet's identifier is left
// to the callers, since not every record has one in front.
Numbers ListPet(const PetRecord& pet)
{
    return List(pet.Kind, pet.Name, pet.Type, pet.Quality, pet.AttackType, pet.CarryLevel, pet.Sex, pet.Level,
                pet.Energy, pet.Loyalty, pet.ExtraStatus, pet.HP, pet.MaxHP, pet.MP, pet.MaxMP, pet.Exp, pet.NextExp,
                pet.CombatValues, pet.Attributes, pet.ExtraAttributes, pet.SkillAttributes, pet.PotentialPoints,
                pet.State, pet.Activity, ListSkill(pet.Skills[0]), ListSkill(pet.Skills[1]), ListSkill(pet.Skills[2]));
}
}

TEST(RecordFields, OfPlayers)
{
    Check<AppearanceChange>(15009, "01000000 " + Look, [](auto& r) { return List(r.Id, r.Parts); });
    // The speed is a float, 0.25, and is compared by its bits.
    Check<SpeedChange>(16006, "01000000 0000803e", [](auto& r) { return List(r.Id, r.Speed); });
    Check<OwnAttributes>(20201, Attributes, [](auto& r) { return List(r.Attributes); });
    // Begins at 41 because the attributes behind use up the numbers from 1 to 24.
    Check<AttributesChange>(20202, "41000000 42000000 43000000 44000000 " + Attributes,
                            [](auto& r) { return List(r.Id, r.HP, r.MP, r.SP, r.Attributes); });
    Check<AttributeChange>(20203, "01000000 02 -3 03000000", [](auto& r) { return List(r.Id, r.Index, r.Value); });
    Check<ExperienceGain>(20606, "02000000 03000000 01", [](auto& r) { return List(r.Gain, r.Exp, r.IsOfOthers); });
}

TEST(RecordFields, OfPets)
{
    // Static, so that the lambdas can use them without a capture.
    static constexpr int hatched = 0x0b, refined = 0x1f;
    const std::string pet = "71000000 " + ListedPet;
    // The 01 is the count and is compared with the size of the list. If no pet was read, at throws
    // and the test fails instead of reading past the end.
    Check<PetListNotice>(26200, "-1 01 -2 " + pet,
                         [](auto& r) { return List(r.Pets.size(), r.Pets.at(0)->Id, ListPet(*r.Pets.at(0))); });
    Check<CatchAnswer>(26202, "01", [](auto& r) { return List(r.IsCaught); });
    // The struct's list has no field for the 0b, so the lambda gives the number itself to keep
    // both rows equally long.
    Check<PetGained>(26204, "0b -3 " + pet, [](auto& r) { return List(hatched, r.Pet->Id, ListPet(*r.Pet)); });
    Check<PetReleased>(26206, "01000000", [](auto& r) { return List(r.Pet); });
    Check<PetValue>(26207, "01000000 02 -3 03000000", [](auto& r) { return List(r.Pet, r.What, r.Value); });
    Check<PetMaxima>(26208, "01000000 02000000 03000000 0400 0500 0600",
                     [](auto& r) { return List(r.Pet, r.MaxHP, r.MaxMP, r.CombatValues); });
    // Here the maxima come before the values they limit: 05 is MaxHP and 06 is HP. In PetArrival
    // it is the other way round.
    Check<PetLevelUp>(26209,
                      "01000000 02 -3 03000000 04000000 05000000 06000000 07000000 08000000 "
                      "0900 0a00 0b00 0c00 0d00 0e00 0f00 1000 1100",
                      [](auto& r)
                      {
                          return List(r.Pet, r.Level, r.Exp, r.NextExp, r.MaxHP, r.HP, r.MaxMP, r.MP, r.Attributes,
                                      r.CombatValues, r.PotentialPoints);
                      });
    Check<PetPointsAssigned>(26211, "01000000 0200 0300 0400 0500 0600 0700",
                             [](auto& r) { return List(r.Pet, r.PotentialPoints, r.Attributes); });
    Check<PetExtraAttribute>(26213, "01000000 02000000 03 -1 0400",
                             [](auto& r) { return List(r.Pet, r.ExtraStatus, r.Index, r.Value); });
    Check<PetRenamed>(26215, "01000000 41:40", [](auto& r) { return List(r.Pet, r.Name); });
    Check<PetCalledOut>(26217, "01000000", [](auto& r) { return List(r.Pet); });
    Check<PetArrival>(
        26218, "01000000 02000000 03000000 41:40 04 -3 05000000 06000000 07000000 08000000 09000000 0a000000",
        [](auto& r)
        { return List(r.OwnerId, r.Id, r.Kind, r.Name, r.Level, r.HP, r.MaxHP, r.MP, r.MaxMP, r.Exp, r.NextExp); });
    Check<PetDismissed>(26220, "01000000", [](auto& r) { return List(r.Pet); });
    Check<PetActivityBegun>(26223, "01000000 02 -7 03000000 04000000 -4",
                            [](auto& r) { return List(r.Pet, r.Kind, r.Seconds, r.Item); });
    Check<PetActivityEnded>(26225, "02000000 -8 03000000 01",
                            [](auto& r) { return List(r.Pet, r.Award, r.IsComplete); });
    // The ten short values at the end are two groups of five, the attributes and what skills add
    // to them.
    Check<PetSkillChange>(26228,
                          "02000000 03000000 00 -1 01 00 04000000 05000000 06000000 -4 "
                          "0700 0800 0900 0a00 0b00 0c00 0d00 0e00 0f00 1000",
                          [](auto& r)
                          { return List(r.Pet, r.Index, ListSkill(r.Skill), r.Attributes, r.SkillAttributes); });
    Check<PetSkillLocked>(26230, "01000000 02000000", [](auto& r) { return List(r.Pet, r.Index); });
    // The last byte is read as a flag, so 1f can be compared only by way of what the flag means.
    Check<PetRefined>(26233, "02000000 03000000 1f",
                      [](auto& r) { return List(r.Pet, r.Soul, r.IsDone ? refined : 0); });

    // Two record numbers with the same layout; the number is part of the type.
    Check<TradePetAnswer<24112>>(24112, "01 -3 02000000 03000000",
                                 [](auto& r) { return List(r.IsDone, r.Slot, r.Pet); });
    Check<TradePetAnswer<24113>>(24113, "01 -3 02000000 03000000",
                                 [](auto& r) { return List(r.IsDone, r.Slot, r.Pet); });
    // The 71 is the slot here, and the pet follows without its identifier.
    Check<TradePetNotice>(24114, "71000000 -4 " + ListedPet, [](auto& r) { return List(r.Slot, ListPet(*r.Pet)); });
}

// The same pet as a stall describes it, and as players show it to each other, also with games of others.
TEST(RecordFields, OfPetsElsewhere)
{
    // Lets one of the readers take a text and insists that it uses up the bytes exactly. The
    // unread parts must therefore have their right length as well.
    const auto read = [](auto readPet, const std::string& text)
    {
        const std::vector<std::byte> bytes = Fields(text).Bytes;
        ByteReader reader(bytes);
        auto pet = readPet(reader);
        EXPECT_TRUE(reader.Ok());
        EXPECT_EQ(reader.Left(), 0u);
        return pet;
    };
    const PetRecord pet = *read(ReadListedPet, "71000000 " + ListedPet);
    // Each number means the same field as in ListedPet, so the changed order shows where a stall
    // has it: 0d, the MP, comes before 0c, the MaxHP, and 0a, the extra status, after the
    // experience.
    EXPECT_EQ(*read(ReadStalledPet, "71000000 01000000 -16 41:40 " + PetNature +
                                        "-2 0b000000 0d000000 0c000000 0e000000 0f000000 10000000 0a000000 "
                                        "-1 25 -1 26 -8 08 09 " +
                                        PetValues + "-32 " + PetSkills),
              pet);
    // This layout has no identifier in front, and state and activity (25 26) come right behind the
    // nature.
    EXPECT_EQ(read(ReadLinkedPet, "01000000 41:40 " + PetNature + "25 26 08 09 " + PetValues +
                                      "0b000000 0d000000 0c000000 0e000000 0f000000 10000000 0a000000 " + PetSkills),
              pet);
    // What is written for other players must give the same pet when it is read back, so the writer
    // and the reader have to change together.
    const std::vector<std::byte> written = WriteLinkedPet(pet);
    ByteReader reader(written);
    EXPECT_EQ(ReadLinkedPet(reader), pet);
}
