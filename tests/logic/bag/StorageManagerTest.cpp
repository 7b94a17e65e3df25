#include "logic/bag/BagManage.h"
#include "logic/bag/StorageManager.h"
#include "logic/talk/NPCTalkManager.h"
#include "tests/logic/thing/ThingsTest.h"

#include <functional>

using enum ThingResult;

namespace
{
// The hero is with Han, who keeps his things and 200 coins, and has 300 on him.
class StorageManagerTest : public ThingsTest
{
protected:
    static constexpr auto Stored = ContainerType::NormalStorage, Rewards = ContainerType::RewardStorage;

    StorageManagerTest()
    {
        Begin<BagManage>();
        Begin<NPCTalkManager>();
        Balances.SetUp();
        Storage.SetUp();
        Tell(21513, {int(Currency::Money), 0, 0, 0, 44, 1, 0, 0});
        Tell(21513, {int(Currency::StoredMoney), 0, 0, 0, 200, 0, 0, 0});
        BringNPC(Han);
        Open();
    }
    ~StorageManagerTest() override { StorageManager::Destroy(); }

    void Open() { static_cast<INPCTalkInjector&>(Storage).OnTalkEntrySelected(Han, 0); }
    static void FillAll()
    {
        Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), {}});
        Fill(Stored, {MakeItem(Potion, 9), MakeItem(Potion, 2), {}});
        Fill(Rewards, {MakeItem(Fang), {}});
    }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    StorageManager& Storage = Begin<StorageManager>();
};
}

TEST_F(StorageManagerTest, EachWishNamesTheKeeperAndNeedsHim)
{
    const auto transfer = [&](const ThingPlace& from, const ThingPlace& to)
    { return Storage.RequestTransfer(from, to) == Sent; };
    const std::pair<std::function<bool()>, Fields> wishes[] = {
        {[&] {
             return transfer({Bag, 1}, {Stored, -1});
         },
         {21514, 0, 4, 2, 1, 1, 0, 0, 0, Han, 0, 0, 0}},
        {[&] {
             return transfer({Bag, 0}, {Stored, 1});
         },
         {21514, 0, 4, 1, 1, 0, 0, 0, 0, Han, 0, 0, 0}},
        {[&] {
             return transfer({Rewards, 0}, {Bag, 2});
         },
         {21514, 0, 5, 0, 1, 2, 0, 0, 0, Han, 0, 0, 0}},
        {[&] { return Storage.DepositMoney(300); }, {21515, 1, 0, 0, 0, Han, 0, 0, 0, 44, 1, 0, 0}},
        {[&] { return Storage.DrawMoney(200); }, {21515, 0, 0, 0, 0, Han, 0, 0, 0, 200, 0, 0, 0}},
        {[&] {
             return Things.RequestMove({Stored, 0}, {Stored, 2}) == Sent;
         },
         {21502, 0, 4, 0, 2, Han, 0, 0, 0}},
        {[&] {
             return Things.RequestMove({Stored, 0}, {Stored, 1}) == Sent;
         },
         {21506, 0, 4, 0, 1, 0, 0, 0, 0, Han, 0, 0, 0}},
        {[&] {
             return Things.RequestSplit({Stored, 0}, {Stored, 2}, 3) == Sent;
         },
         {21504, 4, 0, 2, 3, Han, 0, 0, 0}},
        {[&] {
             return Things.RequestDestroy({Stored, 0}) == Sent;
         },
         {21501, 0, 4, 0, 0, Han, 0, 0, 0}},
        {[&] { return Things.RequestTidy(Stored) == Sent; }, {21516, 0, 4, 0, 0, Han, 0, 0, 0}},
    };
    for (const auto& [ask, wish] : wishes)
    {
        SCOPED_TRACE(wish[0]);
        FillAll();
        EXPECT_TRUE(ask());
        EXPECT_EQ(TakeWishes(), std::vector<Fields>{wish});
        FillAll();
        Storage.Close();
        EXPECT_FALSE(ask());
        EXPECT_TRUE(TakeWishes().empty());
        Open();
    }
    TakeAway(Han);
    EXPECT_FALSE(Storage.IsOpen() || Storage.DrawMoney(1));
}

TEST_F(StorageManagerTest, WhatTheServerWouldRefuseIsNotAskedFor)
{
    Fill(Bag, {MakeItem(Potion, 5), {}});
    Fill(QuestBag, {{}});
    Fill(Stored, {MakeItem(Token), {}});
    Fill(Rewards, {MakeItem(Fang), {}});
    const auto transfer = [&](const ThingPlace& from, const ThingPlace& to)
    { return Storage.RequestTransfer(from, to); };
    EXPECT_EQ(transfer({Bag, 1}, {Stored, 0}), Impossible) << "nothing would bring something back";
    EXPECT_EQ(transfer({Bag, 0}, {Stored, 2}), Impossible);
    EXPECT_EQ(transfer({Bag, 0}, {QuestBag, 0}), Impossible);
    EXPECT_EQ(transfer({Bag, 0}, {Rewards, 1}), Impossible);
    EXPECT_EQ(transfer({Rewards, 0}, {Bag, 0}), Impossible);
    EXPECT_EQ(transfer({Rewards, 0}, {Stored, 1}), Impossible);
    EXPECT_EQ(transfer({Stored, 0}, {Bag, 1}), WrongBag);
    {
        const ThingLock lock({Bag, 0}, ThingLockState::Forge);
        EXPECT_EQ(transfer({Bag, 0}, {Stored, 1}), Locked);
    }
    EXPECT_FALSE(Storage.DepositMoney(301));
    EXPECT_FALSE(Storage.DrawMoney(201));
    Tell(21513, {int(Currency::StoredMoney), 0, 0, 0, 0, 0x28, 0x6b, 0xee}); // as much as can be
    EXPECT_FALSE(Storage.DepositMoney(1));
    EXPECT_TRUE(TakeWishes().empty());
    EXPECT_EQ(Show(Bag) + ", " + Show(Stored) + ", " + Show(Rewards), "p5 -, t1 -, f1 -");
}

// A refusal frees what was held for it, and the place that was kept free.
TEST_F(StorageManagerTest, AWishHoldsItsThingsUntilItsAnswer)
{
    Fill(Bag, {MakeItem(Potion, 5), MakeItem(Fang)});
    Fill(Stored, {MakePiece(Sword), {}});
    EXPECT_EQ(Storage.RequestTransfer({Bag, 0}, {Stored, -1}), Sent);
    EXPECT_EQ(Show(Bag), "p5* f1");
    EXPECT_EQ(Storage.RequestTransfer({Bag, 1}, {Stored, -1}), Impossible);
    Storage.Close();
    Tell(21514, {1, 4, 1, 1, 0});
    EXPECT_EQ(Show(Bag), "p5 f1");
    Open();
    EXPECT_EQ(Storage.RequestTransfer({Bag, 1}, {Stored, -1}), Sent);
    Tell(21514, {0, 4, 1, 1, 1});
    Tell(21501, {0, 1, 1});
    TellThing(21500, {Stored, 1}, MakeItem(Fang));
    EXPECT_EQ(Show(Bag) + ", " + Show(Stored), "p5 -, s f1");
}

// The server puts potions where others lie already, all of them or as many as have room.
TEST_F(StorageManagerTest, AStackThatIsJoinedLeavesItsSlotFree)
{
    const struct
    {
        int Left;
        std::string After;
    } cases[] = {{0, "- f1"}, {2, "p2 f1"}};
    for (const auto& [left, after] : cases)
    {
        Fill(Bag, {MakeItem(Potion, 5), MakeItem(Fang)});
        Fill(Stored, {MakeItem(Potion, 9), {}});
        EXPECT_EQ(Storage.RequestTransfer({Bag, 0}, {Stored, -1}), Sent);
        Tell(21514, {0, 4, 1, 1, 0});
        TellThing(21508, {Stored, 0}, MakeItem(Potion, uint16_t(14 - left)));
        left == 0 ? Tell(21501, {0, 1, 0}) : TellThing(21508, {Bag, 0}, MakeItem(Potion, uint16_t(left)));
        EXPECT_EQ(Show(Bag), after);
        EXPECT_EQ(Storage.RequestTransfer({Bag, 1}, {Stored, -1}), Sent) << "into the slot that he has asked for";
    }
}
