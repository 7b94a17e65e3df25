/*
 * Checks the bag as a whole: how much there is of each thing, how much more fits, and what happens
 * when a thing is used. The fixture listens to the bag, notes each amount it is told and can take
 * a use for itself. Contents come in as server records, and requests are read back from the server
 * that notes them.
 */
#include "logic/bag/BagManage.h"
#include "logic/bag/EquipManage.h"
#include "logic/bag/UseItemManager.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

namespace
{
class BagManageTest : public ThingsTest, protected IBagEvent
{
protected:
    BagManageTest()
    {
        Bags.SetUp();
        Bags.AddListener(this);
    }

    // Notes the amount as the bag gives it during the call, so a message sent before the count is
    // up to date would show.
    void OnAmountChanged(uint32_t thing) override { Changed.emplace_back(thing, Bags.CountThings(thing, true)); }
    bool OnUseWanted(const ThingPlace&) override { return TakesUse; }

    using Amounts = std::vector<std::pair<uint32_t, uint32_t>>;
    // Empties the list as well, so each check sees only what came after the one before.
    Amounts TakeChanged() { return std::exchange(Changed, {}); }

    BagManage& Bags = Begin<BagManage>();
    Amounts Changed;
    bool TakesUse = false;
};
}

TEST_F(BagManageTest, EachAmountIsToldOnceAndOnlyWhenItChanges)
{
    Fill(Bag, {MakeItem(Potion, 5), MakeItem(Potion, 7), MakeItem(Fang), {}});
    EXPECT_EQ(TakeChanged(), (Amounts{{Potion, 12}, {Fang, 1}}));
    // Everything lies elsewhere now, but only the potions have a new sum, 12 + 1. The fang is
    // still one and is not told.
    Fill(Bag, {MakeItem(Fang), MakeItem(Potion, 12), MakeItem(Potion), {}});
    EXPECT_EQ(TakeChanged(), (Amounts{{Potion, 13}}));
    Things.RequestMove({Bag, 0}, {Bag, 3});
    TellGame(ThingMoved{false, Way(0, 3)});
    TellGame(ThingAdded{{Worn, 0}, MakePiece(Sword)});
    // Neither a move within the bag nor a sword that is worn changes an amount in the bag.
    EXPECT_EQ(TakeChanged(), Amounts());
    // Cuts the bag to its first two slots. The fang has moved to slot 3 and is lost, and of the
    // potions the 12 in slot 1 remain.
    TellGame(ContainerCapacity{Bag, 2});
    EXPECT_EQ(TakeChanged(), (Amounts{{Potion, 12}, {Fang, 0}}));
}

TEST_F(BagManageTest, RoomIsInEmptySlotsAndStacks)
{
    Fill(Bag, {MakeItem(Potion, 5), MakeItem(Potion, 20), MakeItem(Fang), {}, {}});
    const Thing &potion = *FindThing({Bag, 0}), &fang = *FindThing({Bag, 2});
    // A stack holds 20 potions: 15 more join the first, the second is full, and two empty slots
    // take 40.
    EXPECT_TRUE(Bags.HasRoomFor(potion, 15 + 40));
    EXPECT_FALSE(Bags.HasRoomFor(potion, 15 + 41));
    EXPECT_TRUE(Bags.HasRoomFor(fang, 49 + 100));
    Things.SetThingState({Bag, 0}, ThingLockState::Forge); // nothing joins it now
    // Without the locked stack only the two empty slots are left, room for 40.
    EXPECT_FALSE(Bags.HasRoomFor(potion, 41));
    EXPECT_EQ(Bags.CountThings(Potion), 20u);
    EXPECT_EQ(Bags.CountThings(Potion, true), 25u);
    EXPECT_FALSE(Bags.HasRoomFor(*Thing::Create(MakeItem(Token)), 1)); // the other bag has no slots
    EXPECT_TRUE(Bags.HasRoomFor(*Thing::Create(MakePiece(Sword)), 2));
    EXPECT_FALSE(Bags.HasRoomFor(*Thing::Create(MakePiece(Sword)), 3));
}

TEST_F(BagManageTest, AThingIsUsedOrPutOnUnlessSomebodyTakesIt)
{
    Begin<UseItemManager>().SetUp();
    Begin<EquipManage>().SetUp();
    Fill(Bag, {MakePiece(Sword), MakePiece(FineSword, 1), {}});
    Fill(QuestBag, {MakeItem(Clue)});
    TakesUse = true;
    // Sent also when a listener takes the use, though nothing goes to the server.
    EXPECT_EQ(Bags.RequestUse({Bag, 0}), ThingResult::Sent);
    EXPECT_EQ(Server.TakeSent(), Write());
    TakesUse = false;
    EXPECT_EQ(Bags.RequestUse({Bag, 0}), ThingResult::Sent);
    EXPECT_EQ(Server.TakeSent(), Write(EquipRequest{{Bag, 0}, 0, EquipAction::PutOn}));
    EXPECT_EQ(Bags.RequestUse({Bag, 1}), ThingResult::Sent);
    // The use still counts as sent. That the piece cannot be put on yet is told as a message.
    EXPECT_EQ(TakeTold(), "EM_CanNotEquipOfAppraisal");
    EXPECT_EQ(Bags.UseThingById(Clue), ThingResult::Sent);
    EXPECT_EQ(Server.TakeSent(), Write(UseRequest{{QuestBag, 0}}));
    // The first use has no answer yet, so the thing is held: by its place it is refused, and by
    // its id it is not found.
    EXPECT_EQ(Bags.UseThing({QuestBag, 0}), ThingResult::UseRefused);
    EXPECT_EQ(Bags.UseThingById(Clue), ThingResult::NoSuchThing);
    EXPECT_EQ(Bags.UseThing({Bag, 2}), ThingResult::Impossible);
    EXPECT_EQ(Bags.UseThing({Worn, 0}), ThingResult::Impossible);
}
