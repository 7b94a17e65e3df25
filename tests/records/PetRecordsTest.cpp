/*
 * Pins the byte layout of the records and requests about pets. Three types for a pet hold the same
 * values in different orders, so the strings are put together from shared parts, and MakePet fills
 * the fields that the three types have in common. The numbers rise in the order of ListedPet,
 * which makes the other two layouts readable as rearrangements of it. MakeListed adds what a
 * listed pet has beyond that, and several checks take its attributes from there to match the
 * shared parts.
 */
#include "records/PetRecords.h"
#include "tests/records/RecordBytes.h"

namespace
{
// What the layouts of a pet have in common, each part with the names of its fields.
const std::string Nature = "41:40 02 03 04 05 06 07 "; // name … level
// These strings are built at start-up in the order of their definitions, so a part must stand
// above the strings that are joined from it. Moved below Values, Combat would still be empty when
// Values reads it.
const std::string Combat = "1100 1200 1300 ", Attributes = "1400 1500 1600 1700 1800 ";
const std::string Values = Combat + Attributes + "1900 1a00 1b00 1c00 1d00 " + // extra attributes
                           "1e00 1f00 2000 2100 2200 2300 ";                   // those of skills, and potential
// One skill takes 20 bytes: 1 + 1 + 1 + 1 + 4 + 2 + 2 + 1 + 3 + 4. The three 01 are the flags of
// Bite, followed by its group, number and level.
const std::string Skill = "01 -1 01 01 31000000 3200 -2 33 -3 -4 ";
// With 20 bytes for a skill, this is one empty place, the filled one and nine more empty ones (180
// / 20), so eleven places in total. The filled one is second because MakePet sets Skills[1]; an
// empty place is written as zeros.
const std::string Skills = "00:20 " + Skill + "00:180 ";
const std::string Listed = "01000000 71000000 " + Nature +
                           "08 09 0a000000 0b000000 0c000000 0d000000 0e000000 0f000000 10000000 " + Values +
                           "02 03 -8 24000000 " + Skills;

constexpr PetSkill Bite = {
    .IsLocked = true, .IsFilled = true, .IsOnlyOnDemand = true, .Group = 0x31, .Id = 0x32, .Level = 0x33};

// Works for any type that has these field names, whatever their order in the bytes. Id is left to
// the callers, as the layout of LinkedPet has no such number.
template <typename Layout>
Layout MakePet()
{
    Layout pet;
    pet.Kind = 0x71;
    pet.Name = u"A";
    pet.Type = 2;
    pet.Quality = 3;
    pet.AttackType = 4;
    pet.CarryLevel = 5;
    pet.Sex = 6;
    pet.Level = 7;
    pet.Energy = 8;
    pet.Loyalty = 9;
    pet.ExtraStatus = 0x0A;
    pet.HP = 0x0B;
    pet.MaxHP = 0x0C;
    pet.MP = 0x0D;
    pet.MaxMP = 0x0E;
    pet.Exp = 0x0F;
    pet.NextExp = 0x10;
    pet.CombatValues = {0x11, 0x12, 0x13};
    pet.Attributes = {0x14, 0x15, 0x16, 0x17, 0x18};
    pet.ExtraAttributes = {0x19, 0x1A, 0x1B, 0x1C, 0x1D};
    pet.SkillAttributes = {0x1E, 0x1F, 0x20, 0x21, 0x22};
    pet.PotentialPoints = 0x23;
    pet.State = PetState::Busy;
    pet.Activity = PetActivityKind::Quest;
    // The second place rather than the first, so that a mistake in the size of a skill moves these
    // bytes and shows.
    pet.Skills[1] = Bite;
    return pet;
}

ListedPet MakeListed()
{
    auto pet = MakePet<ListedPet>();
    pet.Id = 1;
    pet.ActivityItem = 0x24;
    return pet;
}

// A pet alone, as it lies in things that are no records.
template <typename Layout>
struct Alone
{
    // These two members give Alone the form of a record, with the pet as the one field passed on.
    // The number 0 merely fills the place of an identifier and is not part of the expected bytes.
    static constexpr uint16_t Identifier = 0;
    void Pass(auto& fields) { fields(Pet); }

    Layout Pet;
};
}

TEST(PetRecords, HaveTheirBytes)
{
    ExpectBytes("-1 01 -2 " + Listed, PetListNotice{{MakeListed()}});
    ExpectBytes("01 -3", CatchAnswer());
    // Given is not set here, so 0b is its default, the value for a pet that was gained.
    ExpectBytes("0b -3 " + Listed, PetGained{.Pet = MakeListed()});
    // With Failed the content ends after four bytes: the pet is left out rather than written as
    // zeros. Whoever reads this record has to look at the first byte before expecting a pet.
    ExpectBytes("0c -3", PetGained{.Given = PetGained::Failed});
    ExpectBytes("01000000", PetReleased{1});
    ExpectBytes("01000000", PetCalledOut{1});
    ExpectBytes("01000000", PetDismissed{1});
    ExpectBytes("01000000 05 -3 02000000", PetValue{.Pet = 1, .What = PetValue::Kind::ExtraStatus, .Value = 2});
    ExpectBytes("01000000 02000000 03000000 0400 0500 0600",
                PetMaxima{.Pet = 1, .MaxHP = 2, .MaxMP = 3, .CombatValues = {4, 5, 6}});
    // The maxima come before the current values here (MaxHP 5, HP 6), and the attributes before
    // the combat values, both the reverse of a listed pet.
    ExpectBytes("01000000 02 -3 03000000 04000000 05000000 06000000 07000000 08000000 " + Attributes + Combat + "0900",
                PetLevelUp{.Pet = 1,
                           .Level = 2,
                           .Exp = 3,
                           .NextExp = 4,
                           .MaxHP = 5,
                           .HP = 6,
                           .MaxMP = 7,
                           .MP = 8,
                           .Attributes = MakeListed().Attributes,
                           .CombatValues = MakeListed().CombatValues,
                           .PotentialPoints = 9});
    ExpectBytes("01000000 0200 " + Attributes,
                PetPointsAssigned{.Pet = 1, .PotentialPoints = 2, .Attributes = MakeListed().Attributes});
    ExpectBytes("01000000 02000000 03 -1 0400", PetExtraAttribute{.Pet = 1, .ExtraStatus = 2, .Index = 3, .Value = 4});
    ExpectBytes("01000000 42:40", PetRenamed{.Pet = 1, .Name = u"B"});
    ExpectBytes("01000000 02000000 03000000 44:40 04 -3 05000000 06000000 07000000 08000000 09000000 0a000000",
                PetArrival{.Owner = 1,
                           .Id = 2,
                           .Kind = 3,
                           .Name = u"D",
                           .Level = 4,
                           .HP = 5,
                           .MaxHP = 6,
                           .MP = 7,
                           .MaxMP = 8,
                           .Exp = 9,
                           .NextExp = 10});
    ExpectBytes("01000000 03 -7 02000000 04000000 -4",
                PetActivityBegun{.Pet = 1, .Kind = PetActivityKind::Quest, .Seconds = 2, .Item = 4});
    ExpectBytes("01000000 -8 02000000 01 -3", PetActivityEnded{.Pet = 1, .Award = 2, .IsComplete = true});
    ExpectBytes("01000000 02000000 " + Skill + Attributes + "1e00 1f00 2000 2100 2200",
                PetSkillChange{.Pet = 1,
                               .Index = 2,
                               .Skill = Bite,
                               .Attributes = MakeListed().Attributes,
                               .SkillAttributes = MakeListed().SkillAttributes});
    ExpectBytes("01000000 02000000", PetSkillLocked{.Pet = 1, .Index = 2});
    // The initializer does not give 1f, so it is the record's own default for its last field.
    ExpectBytes("01000000 02000000 1f -3", PetRefined{.Pet = 1, .Soul = 2});
}

TEST(PetRequests, HaveTheirBytes)
{
    ExpectBytes("01 -3 02000000", CatchPetRequest{.Snare = 1, .Prey = 2});
    ExpectBytes("01 02", HatchPetRequest{.Egg = 1, .Nest = 2});
    ExpectBytes("01000000", ReleasePetRequest{1});
    ExpectBytes("01000000", CallPetOutRequest{1});
    ExpectBytes("01000000", DismissPetRequest{1});
    ExpectBytes("01000000", EndPetActivityRequest{1});
    ExpectBytes("01000000 0200 0300 0400 0500 0600 -2", AssignPetPointsRequest{.Pet = 1, .Points = {2, 3, 4, 5, 6}});
    ExpectBytes("01000000 42:40", RenamePetRequest{.Pet = 1, .Name = u"B"});
    ExpectBytes("01000000 03 -3 02000000 -4",
                BeginPetActivityRequest{.Pet = 1, .Kind = PetActivityKind::Quest, .Item = 2});
    ExpectBytes("01000000 3b000000", FeedPetRequest{.Pet = 1, .Food = 59});
    ExpectBytes("01000000 02000000 3b000000", TeachPetRequest{.Npc = 1, .Pet = 2, .Book = 59});
    ExpectBytes("01000000 02000000 3b000000 0a000000",
                LockPetSkillRequest{.Npc = 1, .Pet = 2, .Lock = 59, .Index = 10});
    // Place and Aim are two floats each, and the level 100 is the single byte 64 with one byte
    // after it.
    ExpectBytes(
        "01000000 02000000 0300 64 -1 0000803f 0000a03f 0000c03f 0000e03f",
        PetSkillRequest{.Pet = 1, .Target = 2, .Skill = 3, .Level = 100, .Place = {1, 1.25f}, .Aim = {1.5f, 1.75f}});
    ExpectBytes("01000000 02000000 0300 -2", RefinePetRequest{.Pet = 1, .Aid = 2, .AidCount = 3});
}

// As a stall has it, and as players show it to each other, also with games of others.
TEST(PetRecords, HaveThreeLayoutsForAPet)
{
    auto stalled = MakePet<StalledPet>();
    stalled.Id = 1;
    // Current values come first here, then the maxima: HP, MP, MaxHP, MaxMP are 0b, 0d, 0c, 0e,
    // where a listed pet has 0b to 0e in a row. ExtraStatus (0a) follows the experience, and state
    // and activity (02, 03) lie apart. Nature is 46 bytes long, and the two after it bring that to
    // 48.
    ExpectBytes("01000000 71000000 -16 " + Nature +
                    "-2 0b000000 0d000000 0c000000 0e000000 0f000000 10000000 0a000000 -1 02 -1 03 -8 08 09 " + Values +
                    "-32 " + Skills,
                Alone<StalledPet>{stalled});
    // A linked pet begins with its kind instead of an Id. State, activity, energy and loyalty
    // stand together before the values, and the health numbers come after them, in the same order
    // as in a stall. There are no gaps outside the skills.
    ExpectBytes("71000000 " + Nature + "02 03 08 09 " + Values +
                    "0b000000 0d000000 0c000000 0e000000 0f000000 10000000 0a000000 " + Skills,
                Alone<LinkedPet>{MakePet<LinkedPet>()});
}
