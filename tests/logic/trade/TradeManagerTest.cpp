#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/map/MapManager.h"
#include "tests/logic/pet/OwnPets.h"
#include "tests/logic/thing/ThingsTest.h"

#include <random>

using enum TradeSide;

namespace
{
constexpr int Accepted = 1, Refused = 2;

// The hero has five potions, a sword, a helmet that is bound to him, and four pets. Lin stands beside him.
class TradeManagerTest : public ThingsTest, protected ITradeEvent
{
protected:
    using Wishes = std::vector<Fields>;
    static constexpr ThingPlace Potions{Bag, 0}, SwordPlace{Bag, 1}, HelmetPlace{Bag, 2};

    TradeManagerTest()
    {
        std::string texts;
        for (const char* key : {"TradeFailed",
                                "TradeOfferChanged",
                                "TradeCancle",
                                "TraderCancle",
                                "TradeSuccess",
                                "Trade_You_Lost",
                                "Trade_You_Get",
                                "TradeBagNotEnoughFailed",
                                "TradeTarBagNotEnoughFailed",
                                "TradeMoneyCorrected",
                                "PetSys_BirthFull",
                                "Trade_PetBusy",
                                "Trade_PetUpLimit",
                                "TradeMoneyRefused",
                                "eNPCSellError_8",
                                "TradeThingisBind",
                                "TraderDistanceFar",
                                "TraderRefuseRequest",
                                "TraderUnderTrading",
                                "TradeErrorObj",
                                "TraderNotMyself"})
        {
            texts += Format("<A name='%s' string='%s '/>", key, key);
        }
        texts += "<A name='TradeSendRequest' string='ask {%TraderName} '/>"
                 "<A name='TradeTaxTip' string='tax {%Gold} {%Silver} {%Copper} '/>";
        LoadTexts({}, texts);

        Objects.AddListener(&Begin<MapManager>()); // which tells who leaves
        Begin<BagManage>();
        Balances.SetUp();
        Trade.SetUp();
        Trade.AddListener(this);
        auto helmet = std::get<EquipmentRecord>(MakePiece(Helmet));
        helmet.IsBound = true;
        Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), helmet});
        SetBalance(Currency::Money, 100'000);
        Pets.Tell();
        BringPlayer(Lin);
        TakeWishes();
    }
    ~TradeManagerTest() override
    {
        TradeManager::Destroy();
        MapManager::Destroy();
    }

    static void TellOffer(const ThingRecord& thing, uint8_t slot = 0)
    {
        PracticeRecord record(24105);
        record.At(4).Write(slot);
        WriteThingRecord(record.At(5), thing);
        Send(record.Finish());
    }
    static void TellOtherPet(std::u16string name, uint32_t slot = 0, size_t size = 364)
    {
        PracticeRecord record(24114);
        record.At(4).Write(slot);
        PracticePets::WriteListed(record.At(8), OwnPets::Make(99, std::move(name)));
        Send(record.Finish().first(size));
    }
    // Accepted or not, as the server answers a wish with that pet.
    static void TellOwnPet(uint16_t wish, int slot, int pet, bool isDone = true)
    {
        Tell(wish, {isDone, 0, 0, 0, slot, 0, 0, 0, pet, 0, 0, 0});
    }
    static void TellMoney(int silver) { Tell(24108, {silver * 100 % 256, silver * 100 / 256, 0, 0}); }
    static void TellReply(int answer) { Tell(24102, {Self, 0, 0, 0, Lin, 0, 0, 0, answer}); }
    static void TellWish(int asker) { Tell(24100, {asker, 0, 0, 0, Self, 0, 0, 0, 0}); }
    static void TellLock(int who) { Tell(24109, {who, 0}); }

    void Open()
    {
        Trade.RequestTrade(u"Lin");
        TellReply(Accepted);
        ASSERT_TRUE(Trade.IsOpen());
    }
    // Five potions and a fox for a sword, five silver and a wolf.
    void LockBoth()
    {
        Open();
        TellOffer(MakePiece(Sword));
        TellMoney(5);
        Trade.Put(Potions, 0);
        Tell(24103, {1, 0, 0, Accepted});
        TellOtherPet(u"Wolf");
        Trade.PutPet(OwnPets::Fox);
        TellOwnPet(24112, 0, OwnPets::Fox);
        Trade.Lock(0); // which the server need not confirm
        TellLock(1);
        Clock::Advance(1000);
        ASSERT_TRUE(Trade.CanConfirm());
        TakeWishes();
        TakeTold();
    }
    void Wait(uint32_t milliseconds)
    {
        Clock::Advance(milliseconds);
        TimerManager::Instance().Update();
    }

    void OnTradeWanted(const PlayerObject* asker) override { IsAsked = asker; }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    OwnPets Pets;
    TradeManager& Trade = Begin<TradeManager>();
    bool IsAsked = false;
    const Fields Cancelled{24101, 0, 0}, Confirmed{24110, 0, 0}, Locked{24109, 0, 0};
};
}

// Whatever the other one or the server does after the lock: he gets what he has seen, or keeps what he has.
TEST_F(TradeManagerTest, NothingChangesAfterTheLock)
{
    const struct
    {
        const char* What;
        std::function<void()> Do;
        const char* Told;
    } cases[] = {
        {"another thing", [] { TellOffer(MakePiece(Ring)); }, "TradeFailed "},
        {"one that nobody knows", [] { TellOffer(MakeItem(7)); }, "TradeFailed "},
        {"half a thing",
         [] {
             Tell(24105, {0, 2, 33});
         },
         "TradeFailed "},
        {"one more", [] { TellOffer(MakeItem(Fang), 4); }, "TradeFailed "},
        {"nothing", [] { Tell(24106, {0}); }, "TradeFailed "},
        {"less money", [] { TellMoney(4); }, "TradeFailed "},
        {"another pet", [] { TellOtherPet(u"Mole"); }, "TradeFailed "},
        {"half a pet", [] { TellOtherPet(u"Wolf", 0, 363); }, "TradeFailed "},
        {"one more pet", [] { TellOtherPet(u"Wolf", 2); }, "TradeFailed "},
        {"no pet",
         [] {
             Tell(24115, {0, 0, 0, 0});
         },
         "TradeFailed "},
        {"he gives his hare, too", [] { TellOwnPet(24112, 1, OwnPets::Hare); }, "TradeFailed "},
        {"he takes his fox back", [] { TellOwnPet(24113, 0, OwnPets::Fox); }, "TradeFailed "},
        {"he gives more of them", [] { TellThing(21508, Potions, MakeItem(Potion, 6)); }, "TradeFailed "},
        {"he gives his sword, too",
         [] {
             Tell(24103, {1, 1, 1, Accepted});
         },
         "TradeFailed "},
        {"he takes his potions back",
         [] {
             Tell(24104, {0, Accepted});
         },
         "TradeFailed "},
        {"he pays",
         [] {
             Tell(24107, {100, 0, 0, 0, Accepted});
         },
         "TradeFailed "},
    };
    for (const auto& each : cases)
    {
        for (const bool hasConfirmed : {false, true})
        {
            SCOPED_TRACE(Format("%s, %s", each.What, hasConfirmed ? "confirmed" : "locked"));
            Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), {}});
            LockBoth();
            if (hasConfirmed)
            {
                Trade.Confirm();
                Tell(24110, {0, 0});
                EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
            }
            each.Do();
            Trade.Confirm();
            EXPECT_EQ(TakeWishes(), Wishes{Cancelled});
            EXPECT_FALSE(Trade.IsOpen());
            Tell(24101, {0, 0});
            EXPECT_EQ(TakeTold(), each.Told);
            EXPECT_EQ(Show().find('*'), std::string::npos);
        }
    }
    LockBoth();
    Tell(24110, {0, 0}); // he has not
    EXPECT_EQ(TakeWishes(), Wishes{Cancelled});
    Tell(24101, {0, 0});

    // His potions leave the bag, and his fox leaves him: in the trade, and not before.
    for (const auto& leave : {+[] { Tell(21501, {0, 1, 0}); }, +[] { OwnPets::Release(OwnPets::Fox); }})
    {
        LockBoth();
        leave();
        EXPECT_EQ(TakeWishes(), Wishes{Cancelled});
        Tell(24101, {0, 0});
        Fill(Bag, {MakeItem(Potion, 5)});
        Pets.Tell();
    }
    LockBoth();
    Trade.Confirm();
    OwnPets::Release(OwnPets::Fox);
    Tell(21501, {0, 1, 0});
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
    Tell(24111, {});
    EXPECT_EQ(TakeTold(), "Trade_You_Lost p*5Trade_You_Get s*1TradeSuccess ");
}

TEST_F(TradeManagerTest, AnswersThatComeTwiceChangeNothing)
{
    LockBoth();
    TellOffer(MakePiece(Sword));
    TellOtherPet(u"Wolf");
    TellMoney(5);
    Tell(24103, {1, 0, 0, Accepted});
    Tell(24103, {1, 0, 0, Refused});
    TellOwnPet(24112, 0, OwnPets::Fox);
    TellOwnPet(24112, 0, OwnPets::Fox, false);
    Tell(24107, {0, 0, 0, 0, Accepted});
    TellLock(0);
    TellLock(1);
    TellReply(Accepted);
    EXPECT_EQ(Trade.GetLog().size(), 7u);
    Trade.Confirm();
    Trade.Confirm();
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
    Tell(24111, {});
    EXPECT_EQ(TakeTold(), "Trade_You_Lost p*5Trade_You_Get s*1TradeSuccess ");
    Tell(24111, {});
    Tell(24101, {1, 0});
    Tell(24116, {102});
    EXPECT_EQ(TakeTold() + Show(), "p5 s h");
}

// One who has locked first can still be shown another sword. He reads of it, and cannot confirm it by a click that he
// meant for what was there before.
TEST_F(TradeManagerTest, HeHasTimeToLookAtAChange)
{
    Open();
    TellOffer(MakePiece(Sword));
    Clock::Advance(5000);
    Trade.Lock(0);
    TellLock(0);
    TakeWishes();
    TakeTold();
    TellOffer(MakePiece(Helmet));
    TellLock(1);
    Trade.Confirm();
    EXPECT_EQ(TakeTold(), "TradeOfferChanged ");
    EXPECT_EQ(TakeWishes(), Wishes{});
    Clock::Advance(1000);
    Trade.Confirm();
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
}

TEST_F(TradeManagerTest, HoweverItEndsNothingStaysHeld)
{
    const struct
    {
        const char* How;
        std::function<void()> End;
        const char* Told;
    } cases[] = {
        {"the other one leaves it",
         [] {
             Tell(24101, {1, 0});
         },
         "TraderCancle "},
        {"his bag is full", [] { Tell(24116, {102}); }, "TradeBagNotEnoughFailed "},
        {"the other bag is full", [] { Tell(24116, {202}); }, "TradeTarBagNotEnoughFailed "},
        {"something else", [] { Tell(24116, {150}); }, "TradeFailed "},
        {"he knows why", [] { Tell(24116, {100}); }, ""},
        {"he leaves it, and the server is silent",
         [this]
         {
             Trade.Cancel();
             EXPECT_EQ(Show(), "p5* s* h") << "the trade may have been carried out just before";
             Wait(10'000);
         },
         ""},
        {"the server does not say whether he offers the sword",
         [this]
         {
             Wait(10'000);
             Tell(24101, {0, 0});
         },
         "TradeFailed "},
        {"the other one vanishes",
         [this]
         {
             TakeAway(Lin);
             EXPECT_FALSE(Trade.IsOpen());
             Tell(24101, {0, 0});
         },
         "TradeCancle "},
        {"the other one dies",
         [this]
         {
             Tell(16002, {Lin, 0, 0, 0, 0, 0, 0, 0});
             EXPECT_FALSE(Trade.IsOpen());
             Tell(24101, {0, 0});
         },
         "TradeCancle "},
        {"he dies",
         [this]
         {
             Tell(16002, {Self, 0, 0, 0, 0, 0, 0, 0});
             EXPECT_FALSE(Trade.IsOpen());
             Tell(24101, {0, 0});
         },
         "TradeCancle "},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.How);
        Hero.Set(ObjectProperty::HP, 100);
        BringPlayer(Lin);
        Open();
        Trade.Put(Potions, 0);
        Tell(24103, {1, 0, 0, Accepted});
        Trade.Put(SwordPlace, 1); // without an answer
        Trade.PutPet(OwnPets::Fox);
        TellOwnPet(24112, 0, OwnPets::Fox);
        Trade.PutPet(OwnPets::Hare);
        EXPECT_EQ(Show(), "p5* s* h");
        EXPECT_EQ(Pets.Show(), "Fox* Hare* Owl Cat");
        TakeTold();
        each.End();
        EXPECT_EQ(TakeTold(), each.Told);
        EXPECT_FALSE(Trade.IsOpen());
        EXPECT_EQ(Show(), "p5 s h");
        EXPECT_EQ(Pets.Show(), "Fox Hare Owl Cat");
        Tell(24103, {1, 1, 1, Accepted});
        EXPECT_EQ(Show(), "p5 s h");
    }
}

TEST_F(TradeManagerTest, HeOffersWhatTheServerAccepts)
{
    Open();
    TakeWishes();
    TakeTold();
    Trade.Put(HelmetPlace, 0);
    EXPECT_EQ(TakeTold(), "TradeThingisBind ");
    Trade.Put({Bag, 9}, 0);
    Trade.Put(Potions, 5);
    EXPECT_EQ(TakeWishes(), Wishes{});

    Trade.Put(Potions, 0);
    Trade.Put(Potions, 1);
    Trade.Put(SwordPlace, 0);
    EXPECT_EQ(TakeWishes(), (Wishes{{24103, 1, 0, 0, 0}}));
    EXPECT_FALSE(Trade.CanLock()) << "nobody knows yet what he offers";
    Tell(24103, {1, 0, 0, Refused});
    EXPECT_EQ(Show(), "p5 s h");
    EXPECT_EQ(Trade.GetThing(Own, 0), nullptr);

    Trade.Put(SwordPlace, 0);
    Tell(24103, {1, 1, 0, Accepted});
    EXPECT_EQ(Trade.GetThing(Own, 0)->GetId(), Sword);
    TakeWishes();
    Trade.Remove(0);
    Trade.Remove(0);
    EXPECT_EQ(TakeWishes(), (Wishes{{24104, 0, 0}}));
    Tell(24104, {0, Refused});
    EXPECT_EQ(Show(), "p5 s* h");
    Trade.Remove(0);
    Tell(24104, {0, Accepted});
    EXPECT_EQ(Show(), "p5 s h");
    EXPECT_EQ(Trade.FindFreeSlot(), 0);
}

TEST_F(TradeManagerTest, HisPetsAreHeldWhileHeOffersThem)
{
    Open();
    TakeWishes();
    TakeTold();
    {
        const PetLock inStall(OwnPets::Fox, PetSysManager::InStall);
        Trade.PutPet(OwnPets::Fox);
        EXPECT_EQ(TakeTold(), "Trade_PetBusy ");
    }
    Trade.PutPet(OwnPets::Fox);
    Trade.PutPet(OwnPets::Fox); // a double click
    EXPECT_EQ(TakeTold(), "");
    EXPECT_EQ(TakeWishes(), (Wishes{{24112, 0, 0, 0, 0, 0, 0, 0, 0, OwnPets::Fox, 0, 0, 0}}));
    EXPECT_FALSE(Trade.CanLock()) << "nobody knows yet what he offers";
    TellOwnPet(24112, 0, OwnPets::Fox, false);
    EXPECT_EQ(Pets.Show(), "Fox Hare Owl Cat");

    const int offered[] = {OwnPets::Hare, OwnPets::Owl, OwnPets::Cat};
    for (int slot = 0; slot < TradeManager::PetSlotCount; ++slot)
    {
        Trade.PutPet(uint32_t(offered[slot]));
        TellOwnPet(24112, slot, offered[slot]);
    }
    Trade.PutPet(OwnPets::Fox);
    EXPECT_EQ(TakeTold(), "Trade_PetUpLimit ");
    Pets.Tell(); // anew
    EXPECT_EQ(Pets.Show(), "Fox Hare* Owl* Cat*");
    TakeWishes();
    Trade.RemovePet(1);
    Trade.RemovePet(1);
    EXPECT_EQ(TakeWishes(), (Wishes{{24113, 0, 0, 0, 0, 1, 0, 0, 0, OwnPets::Owl, 0, 0, 0}}));
    TellOwnPet(24113, 1, OwnPets::Owl);
    OwnPets::Release(OwnPets::Cat);
    EXPECT_EQ(Pets.Show(), "Fox Hare* Owl");
    EXPECT_TRUE(Trade.GetPet(Own, 0) && !Trade.GetPet(Own, 1) && !Trade.GetPet(Own, 2));

    // Two stay with him, and he can have five.
    for (uint32_t slot = 0; slot < 3; ++slot)
    {
        TellOtherPet(u"Wolf", slot);
    }
    Pets.Tell();
    Trade.Lock(0);
    TellLock(0);
    TellLock(1);
    Clock::Advance(1000);
    TakeTold();
    TakeWishes();
    Trade.Confirm();
    EXPECT_EQ(TakeTold(), "PetSys_BirthFull ");
    OwnPets::Release(OwnPets::Cat);
    Trade.Confirm();
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
}

TEST_F(TradeManagerTest, TheLockWaitsForHisMoney)
{
    Open();
    TakeWishes();
    TakeTold();
    EXPECT_FALSE(Trade.Lock(100'001));
    EXPECT_EQ(TakeTold(), "TradeMoneyCorrected ");
    const Fields wish{24107, 0xA0, 0x86, 1, 0, 0, 0, 0, 0};
    EXPECT_TRUE(Trade.Lock(100'000));
    EXPECT_TRUE(Trade.Lock(50));
    EXPECT_EQ(TakeWishes(), Wishes{wish});
    Tell(24107, {0xA0, 0x86, 1, 0, Refused});
    EXPECT_EQ(TakeTold(), "TradeMoneyRefused ");
    EXPECT_TRUE(Trade.Lock(100'000));
    Tell(24107, {0xA0, 0x86, 1, 0, Accepted});
    EXPECT_EQ(TakeWishes(), (Wishes{wish, Locked}));
    TellLock(0);
    EXPECT_EQ(Trade.GetMoney(Own), 100'000u);
    Trade.Put(Potions, 0);
    EXPECT_EQ(TakeWishes(), Wishes{});

    // What he could not carry would be lost.
    Tell(24108, {0, 0x28, 0x6B, 0xEE}); // 4'000'000'000
    TellLock(1);
    Clock::Advance(1000);
    TakeTold();
    SetBalance(Currency::Money, 100'001);
    Trade.Confirm();
    EXPECT_EQ(TakeTold(), "eNPCSellError_8 ");
    SetBalance(Currency::Money, 100'000);
    Trade.Confirm();
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
    Tell(24111, {});
    EXPECT_EQ(TakeTold(), "tax 0 50 0 TradeSuccess ");
}

TEST_F(TradeManagerTest, NobodyTradesWithHimUnlessHeWantsTo)
{
    TellReply(Accepted);
    EXPECT_FALSE(Trade.IsOpen());
    EXPECT_EQ(TakeWishes(), Wishes{Cancelled});

    const Fields wish{24100, Self, 0, 0, 0, Lin, 0, 0, 0, 0, 0, 0, 0};
    Trade.RequestTrade(u"Lin");
    Trade.RequestTrade(u"Lin");
    EXPECT_EQ(TakeWishes(), Wishes{wish});
    EXPECT_EQ(TakeTold(), "ask Lin ");
    Tell(24100, {Self, 0, 0, 0, Lin, 0, 0, 0, 2});
    EXPECT_EQ(TakeTold(), "TraderUnderTrading ");
    Trade.RequestTrade(u"Lin");
    TellReply(Refused);
    EXPECT_EQ(TakeTold(), "ask Lin TraderRefuseRequest ");
    Trade.RequestTrade(u"Hero");
    Trade.RequestTrade(u"Nobody");
    BringNPC(Han);
    Trade.RequestTrade(*Objects.FindObject(Han));
    EXPECT_EQ(TakeTold(), "TraderNotMyself TradeErrorObj TradeErrorObj ");
    TakeWishes();

    Objects.FindObject(Lin)->SetPosition({8.01f, 0, 0});
    Trade.RequestTrade(u"Lin");
    EXPECT_EQ(TakeTold(), "TraderDistanceFar ");
    Objects.FindObject(Lin)->SetPosition({8, 0, 0});
    Trade.RequestTrade(u"Lin");
    Objects.FindObject(Lin)->SetPosition({9, 0, 0});
    TellReply(Accepted);
    EXPECT_FALSE(Trade.IsOpen());
    EXPECT_EQ(TakeWishes(), (Wishes{wish, Cancelled}));
}

TEST_F(TradeManagerTest, OneAtATimeAsksHim)
{
    constexpr int other = 9;
    BringPlayer(other, 700);
    const auto refusal = [](int asker) { return Fields{24102, asker, 0, 0, 0, Self, 0, 0, 0, Refused, 0, 0, 0}; };
    TellWish(Lin);
    TellWish(Lin);
    EXPECT_TRUE(IsAsked);
    TellWish(other);
    TellWish(77); // who is not here
    EXPECT_EQ(TakeWishes(), (Wishes{refusal(other), refusal(77)}));
    TakeAway(Lin);
    EXPECT_FALSE(IsAsked);
    Trade.Accept();
    EXPECT_EQ(TakeWishes(), Wishes{refusal(Lin)});

    BringPlayer(Lin);
    for (const uint16_t end : {24101, 24116})
    {
        TellWish(Lin);
        Tell(end, {1, 0});
        EXPECT_FALSE(IsAsked);
        EXPECT_EQ(TakeWishes(), Wishes{}) << "she does not ask any more";
    }

    TellWish(Lin);
    Trade.Accept();
    Trade.Accept();
    EXPECT_EQ(TakeWishes(), (Wishes{{24102, Lin, 0, 0, 0, Self, 0, 0, 0, Accepted, 0, 0, 0}}));
    Tell(24102, {Lin, 0, 0, 0, Self, 0, 0, 0, Accepted});
    EXPECT_TRUE(Trade.IsOpen());
    TellWish(other);
    EXPECT_EQ(TakeWishes(), Wishes{refusal(other)});
    Tell(24101, {1, 0});

    // Both have asked at once, and Lin is the first to agree.
    TakeAway(other); // who has the same name
    Trade.RequestTrade(u"Lin");
    TellWish(Lin);
    EXPECT_TRUE(IsAsked);
    TakeWishes();
    TellReply(Accepted);
    EXPECT_TRUE(Trade.IsOpen() && !IsAsked);
    EXPECT_EQ(TakeWishes(), Wishes{}) << "a refusal would end it for her";
    Tell(24101, {1, 0});

    Trade.SetRefuseAll(true);
    TellWish(Lin);
    EXPECT_FALSE(IsAsked);
    EXPECT_EQ(TakeWishes(), Wishes{refusal(Lin)});
}

// Records of any content and length, and a player who does anything.
TEST_F(TradeManagerTest, WhateverHappensEverythingIsFreeInTheEnd)
{
    std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    const auto any = [&](int count) { return int(random() % uint32_t(count)); };
    const std::function<void()> deeds[] = {
        [&] { Trade.RequestTrade(u"Lin"); },
        [&] { TellReply(Accepted); },
        [&] { TellLock(any(2)); },
        [&] {
            Trade.Put({Bag, any(4)}, any(6));
        },
        [&] { Trade.Remove(any(6)); },
        [&] { Trade.Lock(uint64_t(any(3)) * 60'000); },
        [&] { Trade.Confirm(); },
        [&] { Wait(uint32_t(any(3000))); },
    };
    int opened = 0, confirmed = 0;
    for (int round = 0; round < 300; ++round)
    {
        Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), MakePiece(Ring)});
        TellReply(Accepted);
        for (int step = 0; step < 60; ++step)
        {
            if (any(6) != 0)
            {
                deeds[any(int(std::size(deeds)))]();
                opened += Trade.IsOpen();
                continue;
            }
            constexpr int answers[] = {24103, 24103, 24104, 24105, 24106, 24107, 24108, 24100, 24102, 24110, 24116};
            Fields bytes(size_t(any(16)));
            std::ranges::generate(bytes, [&] { return any(4) == 0 ? any(256) : any(4); });
            Tell(uint16_t(answers[any(int(std::size(answers)))]), bytes);
        }
        const Wishes wishes = TakeWishes();
        confirmed += int(std::ranges::count(wishes, Confirmed));
        Trade.Refuse();
        Trade.Cancel();
        Tell(24101, {0, 0});
        ASSERT_EQ(Show(), "p5 s r") << "round " << round;
        ASSERT_FALSE(Trade.IsOpen());
    }
    EXPECT_GT(opened, 1000);
    EXPECT_GT(confirmed, 0);
}
