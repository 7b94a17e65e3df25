/*
 * Checks how a pet's data is read from three kinds of record, and how the pet behaves beside its
 * owner. The byte tests place or read values at fixed offsets, which are the contract with the
 * other side. The behaviour tests hand a shared PetData to a Pet and then change the hero, whom it
 * has to follow.
 */
#include "logic/object/Pet.h"
#include "tests/logic/object/ObjectsTest.h"

using PetTest = ObjectsTest;

TEST_F(PetTest, ListsAndStallsDescribeTheSamePet)
{
    struct Layout
    {
        Ref<PetData> (*Read)(ByteReader&);
        size_t Size, Name, Level, HP, MaxHP, MP, MaxMP, NextExp, Loyalty, Points, State, Skills;
    };
    // Both records hold the same pet in a different order: the listed one has MaxHP before MP, the
    // stalled one MP before MaxHP. Each value below is different, so swapped fields show up.
    constexpr Layout layouts[] = {
        {ReadListedPet, 356, 8, 53, 60, 64, 68, 72, 80, 55, 120, 122, 136},
        {ReadStalledPet, 404, 24, 69, 72, 80, 76, 84, 92, 113, 150, 101, 184},
    };
    for (const Layout& layout : layouts)
    {
        std::vector<std::byte> bytes(layout.Size);
        // The type of the value decides how many bytes are written: 7u fills four, uint8_t(12)
        // one. A plain number in place of the latter would run over its neighbours.
        const auto put = [&](size_t offset, auto value) { std::memcpy(&bytes[offset], &value, sizeof(value)); };
        put(0, 7u);
        put(layout.Name, u'狐');
        put(layout.Level, uint8_t(12));
        put(layout.HP, 1u);
        put(layout.MaxHP, 2u);
        put(layout.MP, 3u);
        put(layout.MaxMP, 4u);
        put(layout.NextExp, 70u);
        put(layout.Loyalty, uint8_t(99));
        put(layout.Points, uint16_t(5));
        put(layout.State, PetState::Locked);
        // A skill takes 20 bytes, so the eleventh begins 200 after the first. For the listed pet
        // that is 136 + 200 = 336, with the flag at 338 and the level at 348, and the record ends
        // at 356.
        put(layout.Skills + 10 * 20 + 2, true); // the last one
        put(layout.Skills + 10 * 20 + 12, uint8_t(3));

        ByteReader reader(bytes);
        const Ref<PetData> pet = layout.Read(reader);
        EXPECT_TRUE(reader.Ok());
        // Reading has to use up the whole record, or whatever follows it in a list would be read
        // from the wrong place.
        EXPECT_EQ(reader.Left(), 0u);
        EXPECT_EQ(pet->Id, 7u);
        EXPECT_EQ(pet->Name, u"狐");
        EXPECT_EQ(pet->Level, 12u);
        EXPECT_EQ((std::array{pet->HP, pet->MaxHP, pet->MP, pet->MaxMP}), (std::array{1u, 2u, 3u, 4u}));
        EXPECT_EQ(pet->NextExp, 70u);
        EXPECT_EQ(pet->Loyalty, 99);
        EXPECT_EQ(pet->PotentialPoints, 5);
        EXPECT_EQ(pet->State, PetState::Locked);
        EXPECT_TRUE(pet->Skills[10].IsFilled);
        EXPECT_EQ(pet->Skills[10].Level, 3);
    }
}

// Players show it to each other, also with games of others.
TEST_F(PetTest, ALinkDescribesTheSamePet)
{
    PetRecord fox;
    fox.Kind = 1;
    fox.Name = u"狐";
    fox.Level = 12;
    fox.HP = 60;
    fox.MaxHP = 70;
    fox.Loyalty = 99;
    fox.PotentialPoints = 5;
    fox.Skills[10].Level = 3;
    const std::vector<std::byte> bytes = WriteLinkedPet(fox);
    ASSERT_EQ(bytes.size(), 340u);
    // One byte is enough, as the values are small and their lowest byte comes first.
    const auto get = [&](size_t offset) { return int(bytes[offset]); };
    EXPECT_EQ((std::array{get(49), get(53), get(90), get(92), get(100), get(332)}), (std::array{12, 99, 5, 60, 70, 3}));
    ByteReader reader(bytes);
    // The way back covers the fields that are not looked up by offset, such as the kind and the
    // name.
    EXPECT_EQ(ReadLinkedPet(reader), fox);
}

TEST_F(PetTest, ThePlayersPetSharesItsRecordAndFollowsHim)
{
    const Ref<PetData> fox(new PetData);
    fox->Exp = 30;
    fox->NextExp = 70;
    auto& pet = *Objects.Obtain<Pet>(9);
    pet.Show(fox);
    // The pet keeps no copy of its own: the change must arrive in fox.
    pet.Change(ObjectProperty::HP, 5);
    EXPECT_EQ(fox->HP, 5u);
    // 30 gained and 70 still to go make 100.
    EXPECT_EQ(pet.Get(ObjectProperty::ExpSum), 100u);
    // Speed and mode change after the pet is shown, so taking them over once in Show would not do.
    Objects.GetMainPlayer().SetSpeed(0.2f);
    Objects.GetMainPlayer().Set(ObjectProperty::PKMode, 4);
    EXPECT_EQ(pet.GetSpeed(), 0.2f);
    EXPECT_EQ(pet.GetPKMode(), 4u);
}

TEST_F(PetTest, ItFollowsFromAfarAndIsNeverLost)
{
    Player& owner = Objects.GetMainPlayer();
    owner.SetSpeed(0.2f);
    auto& pet = *Objects.Obtain<Pet>(9);
    const Ref<PetData> fox(new PetData);
    fox->MaxHP = fox->HP = 1;
    pet.Show(fox);
    // The calls build on each other, since the pet remembers whether it is on its way: 4 is too
    // near to set out, 6 is far enough, at 2.5 it has arrived, and at 200 it is put beside the
    // owner instead of walking.
    const auto isOnTheWay = [&](float distance)
    {
        owner.SetPosition({distance, 0, 0});
        pet.SlowTick();
        return pet.IsOnTheWay();
    };
    EXPECT_FALSE(isOnTheWay(4));
    EXPECT_TRUE(isOnTheWay(6));
    EXPECT_FALSE(isOnTheWay(2.5f));
    EXPECT_FALSE(isOnTheWay(200));
    EXPECT_EQ(pet.GetGroundPosition(), owner.GetGroundPosition());
}
