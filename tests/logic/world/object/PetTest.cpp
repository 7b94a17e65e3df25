/*
 * Checks the main player's pet, which keeps its numbers in a record shared with others and takes
 * its speed and PK mode from its owner. It sets out only when he is far enough away, stops when he
 * is near, and is put beside him when the distance is too great.
 */
#include "logic/world/object/Pet.h"
#include "tests/logic/world/object/ObjectsTest.h"

using PetTest = ObjectsTest;

TEST_F(PetTest, ThePlayersPetSharesItsRecordAndFollowsHim)
{
    const Ref<PetData> fox(new PetData);
    fox->Exp = 30;
    fox->NextExp = 70;
    auto& pet = *Objects.Obtain<Pet>(9);
    pet.Show(fox);
    // Written through to fox, which the test holds as well.
    pet.Change(ObjectProperty::HP, 5);
    EXPECT_EQ(fox->HP, 5u);
    // The sum is that of Exp and NextExp, 30 + 70.
    EXPECT_EQ(pet.Get(ObjectProperty::ExpSum), 100u);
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
    const auto isOnTheWay = [&](float distance)
    {
        owner.SetPosition({distance, 0, 0});
        pet.SlowTick();
        return pet.IsOnTheWay();
    };
    // Only slow ticks run here and no steps, so the pet decides about its way without walking it.
    EXPECT_FALSE(isOnTheWay(4));
    EXPECT_TRUE(isOnTheWay(6));
    EXPECT_FALSE(isOnTheWay(2.5f));
    // Too far to walk: it is not on its way but already stands where he does.
    EXPECT_FALSE(isOnTheWay(200));
    EXPECT_EQ(pet.GetGroundPosition(), owner.GetGroundPosition());
}
