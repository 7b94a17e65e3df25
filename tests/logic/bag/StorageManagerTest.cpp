/*
 * Checks which wishes about bag, storage, rewards and coins go out to the server, and which are
 * turned down without asking it. The fixture begins the managers, brings Han and opens the storage
 * through the talk callback. The tests lay things out with Fill, ask, and compare the records that
 * were sent with the expected bytes. A wish only holds things, which Show marks with a star; what
 * happens to them afterwards comes from answers that the tests play with TellGame.
 */
#include "logic/bag/BagManage.h"
#include "logic/bag/StorageManager.h"
#include "logic/talk/NPCTalkManager.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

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
        SetBalance(Currency::Money, 300);
        SetBalance(Currency::StoredMoney, 200);
        // He has to be there: once he is taken away, the storage counts as closed.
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
    // Transfers name the storage side first, whichever way the thing goes. A slot of -1 asks for a
    // free one: the sword goes to slot 2, since potions fill 0 and 1. Inside the storage, moving
    // the 9 potions onto the 2 in slot 1 becomes a merge, while the empty slot 2 leaves it a move.
    const std::pair<std::function<bool()>, std::vector<std::vector<std::byte>>> wishes[] = {
        {[&] {
             return transfer({Bag, 1}, {Stored, -1});
         },
         Write(TransferRequest{{Stored, 2}, {Bag, 1}, Han})},
        {[&] {
             return transfer({Bag, 0}, {Stored, 1});
         },
         Write(TransferRequest{{Stored, 1}, {Bag, 0}, Han})},
        {[&] {
             return transfer({Rewards, 0}, {Bag, 2});
         },
         Write(TransferRequest{{Rewards, 0}, {Bag, 2}, Han})},
        {[&] { return Storage.DepositMoney(300); }, Write(MoveMoneyRequest{true, Han, 300})},
        {[&] { return Storage.DrawMoney(200); }, Write(MoveMoneyRequest{false, Han, 200})},
        {[&] {
             return Things.RequestMove({Stored, 0}, {Stored, 2}) == Sent;
         },
         Write(MoveRequest{{{Stored, 0}, {Stored, 2}}, Han})},
        {[&] {
             return Things.RequestMove({Stored, 0}, {Stored, 1}) == Sent;
         },
         Write(MergeRequest{{{Stored, 0}, {Stored, 1}}, Han})},
        {[&] {
             return Things.RequestSplit({Stored, 0}, {Stored, 2}, 3) == Sent;
         },
         Write(SplitRequest{{{Stored, 0}, {Stored, 2}}, 3, Han})},
        {[&] {
             return Things.RequestDestroy({Stored, 0}) == Sent;
         },
         Write(DestroyRequest{{Stored, 0}, Han})},
        {[&] { return Things.RequestTidy(Stored) == Sent; }, Write(TidyRequest{Stored, Han})},
    };
    for (const auto& [ask, wish] : wishes)
    {
        SCOPED_TRACE(NetMessage(wish[0]).GetIdentifier());
        FillAll();
        EXPECT_TRUE(ask());
        EXPECT_EQ(Server.TakeSent(), wish);
        // No answer has come to the first wish, so the things are laid out anew; the refusal that
        // follows is then due to the closed storage.
        FillAll();
        Storage.Close();
        EXPECT_FALSE(ask());
        EXPECT_TRUE(Server.TakeSent().empty());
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
    // Rewards take nothing in and give nothing to the storage, even where a slot is free, as here.
    EXPECT_EQ(transfer({Bag, 0}, {Rewards, 1}), Impossible);
    EXPECT_EQ(transfer({Rewards, 0}, {Bag, 0}), Impossible);
    EXPECT_EQ(transfer({Rewards, 0}, {Stored, 1}), Impossible);
    // The slot is free and the storage open, so it is the thing itself that does not belong in
    // this bag.
    EXPECT_EQ(transfer({Stored, 0}, {Bag, 1}), WrongBag);
    {
        const ThingLock lock({Bag, 0}, ThingLockState::Forge);
        EXPECT_EQ(transfer({Bag, 0}, {Stored, 1}), Locked);
    }
    // One coin more than he carries, and then one more than Han keeps for him.
    EXPECT_FALSE(Storage.DepositMoney(301));
    EXPECT_FALSE(Storage.DrawMoney(201));
    // At the upper limit not even one coin can be added, though he has 300 to give.
    SetBalance(Currency::StoredMoney, CurrencyManager::MostMoney);
    EXPECT_FALSE(Storage.DepositMoney(1));
    EXPECT_TRUE(Server.TakeSent().empty());
    EXPECT_EQ(Show(Bag) + ", " + Show(Stored) + ", " + Show(Rewards), "p5 -, t1 -, f1 -");
}

// A refusal frees what was held for it, and the place that was kept free.
TEST_F(StorageManagerTest, AWishHoldsItsThingsUntilItsAnswer)
{
    Fill(Bag, {MakeItem(Potion, 5), MakeItem(Fang)});
    Fill(Stored, {MakePiece(Sword), {}});
    EXPECT_EQ(Storage.RequestTransfer({Bag, 0}, {Stored, -1}), Sent);
    EXPECT_EQ(Show(Bag), "p5* f1");
    // Slot 1 is empty but promised to the potions, and the sword has slot 0, so there is no place
    // for the fang.
    EXPECT_EQ(Storage.RequestTransfer({Bag, 1}, {Stored, -1}), Impossible);
    Storage.Close();
    // True stands for a refusal, which must free the potions although the storage has been closed
    // in the meantime.
    TellGame(ThingTransferred{true, {Stored, 1}, {Bag, 0}});
    EXPECT_EQ(Show(Bag), "p5 f1");
    Open();
    EXPECT_EQ(Storage.RequestTransfer({Bag, 1}, {Stored, -1}), Sent);
    TellGame(ThingTransferred{false, {Stored, 1}, {Bag, 1}});
    TellGame(ThingRemoved{false, {Bag, 1}});
    TellGame(ThingAdded{{Stored, 1}, MakeItem(Fang)});
    EXPECT_EQ(Show(Bag) + ", " + Show(Stored), "p5 -, s f1");
}

// The server puts potions where others lie already, all of them or as many as have room.
TEST_F(StorageManagerTest, AStackThatIsJoinedLeavesItsSlotFree)
{
    const struct
    {
        // How many of the 5 potions stay in the bag: with 2 left, the stack of 9 grows to 14 - 2 =
        // 12.
        int Left;
        std::string After;
    } cases[] = {{0, "- f1"}, {2, "p2 f1"}};
    for (const auto& [left, after] : cases)
    {
        Fill(Bag, {MakeItem(Potion, 5), MakeItem(Fang)});
        Fill(Stored, {MakeItem(Potion, 9), {}});
        EXPECT_EQ(Storage.RequestTransfer({Bag, 0}, {Stored, -1}), Sent);
        TellGame(ThingTransferred{false, {Stored, 1}, {Bag, 0}});
        TellGame(ThingRenewed{{Stored, 0}, MakeItem(Potion, uint16_t(14 - left))});
        left == 0 ? TellGame(ThingRemoved{false, {Bag, 0}})
                  : TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, uint16_t(left))});
        EXPECT_EQ(Show(Bag), after);
        EXPECT_EQ(Storage.RequestTransfer({Bag, 1}, {Stored, -1}), Sent) << "into the slot that he has asked for";
    }
}
