/*
 * Plays trades between the hero and Lin against TradeManager, with the tests speaking for the
 * server and for Lin. A trade runs from a request and its reply through offers to a lock on both
 * sides, a second to look, the confirmation and the completion. The Tell functions send what the
 * server says, and TakeWishes returns the requests that the hero's actions have caused. What he
 * offers is held, shown by a star behind it, from his wish until it is refused, taken back or the
 * trade is over. Most tests check that an odd order of these steps neither gives away more than
 * was agreed nor leaves something held.
 */
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/TradeManager.h"
#include "logic/world/map/MapManager.h"
#include "tests/logic/pet/OwnPets.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

#include <random>

using enum TradeSide;

namespace
{
using enum TradeReply::Answer;

// The hero has five potions, a sword, a helmet that is bound to him, and four pets. Lin stands beside him.
class TradeManagerTest : public ThingsTest, protected ITradeEvent
{
protected:
    using Wishes = std::vector<std::vector<std::byte>>;
    // These follow the order in which the constructor fills the bag.
    static constexpr ThingPlace Potions{Bag, 0}, SwordPlace{Bag, 1}, HelmetPlace{Bag, 2};

    TradeManagerTest()
    {
        // Every text is its own key and a space, so the tests can read from TakeTold which
        // messages came and in which order.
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
        // Drops what the preparations have sent, so that a test begins with no wishes.
        TakeWishes();
    }
    ~TradeManagerTest() override
    {
        TradeManager::Destroy();
        MapManager::Destroy();
    }

    static void TellOffer(const ThingRecord& thing, uint8_t slot = 0) { TellGame(TradeThingNotice{slot, thing}); }
    // The name is what tells one pet from another here. With lost the record is cut short by that
    // many bytes at its end.
    static void TellOtherPet(std::u16string name, uint32_t slot = 0, size_t lost = 0)
    {
        const std::vector<std::byte> bytes =
            WriteRecord(TradePetNotice{slot, PracticePets::Describe(OwnPets::Make(99, std::move(name)))});
        Send(std::span(bytes).first(bytes.size() - lost));
    }
    // Accepted or not, as the server answers his wishes.
    static TradeResult GetResult(bool isDone) { return isDone ? TradeResult::Done : TradeResult::Refused; }
    // Answers a Put. A refusal has to name the same place and slot as the wish did.
    static void TellOwnThing(const ThingPlace& place, uint8_t slot = 0, bool isDone = true)
    {
        TellGame(TradeThingAnswer{place, slot, GetResult(isDone)});
    }
    static void TellTakenBack(bool isDone = true) { TellGame(TradeRemovalAnswer{0, GetResult(isDone)}); }
    static void TellOwnMoney(uint32_t amount, bool isDone = true)
    {
        TellGame(TradeMoneyAnswer{amount, GetResult(isDone)});
    }
    // For PetOffered and PetTakenBack, whose fields have the same order.
    template <typename Answer>
    static void TellOwnPet(uint32_t slot, uint32_t pet, bool isDone = true)
    {
        TellGame(Answer{isDone, slot, pet});
    }
    // One silver is 100 of the unit in the record: 5 become 500.
    static void TellMoney(uint32_t silver) { TellGame(TradeMoneyNotice{silver * 100}); }
    static void TellReply(TradeReply::Answer answer) { TellGame(TradeReply{Self, Lin, answer}); }
    static void TellWish(uint32_t asker) { TellGame(TradeInvitation{.Asker = asker, .Asked = Self}); }
    // True stands for Lin's lock, false for the hero's own.
    static void TellLock(bool isOther) { TellGame(TradeLocked{isOther}); }

    Wishes TakeWishes() { return Server.TakeSent(); }
    void Open()
    {
        Trade.RequestTrade(u"Lin");
        TellReply(Accepted);
        // A failed ASSERT leaves this function alone and not the test that called it.
        ASSERT_TRUE(Trade.IsOpen());
    }
    // Five potions and a fox for a sword, five silver and a wolf.
    void LockBoth()
    {
        Open();
        TellOffer(MakePiece(Sword));
        TellMoney(5);
        Trade.Put(Potions, 0);
        TellOwnThing(Potions, 0);
        TellOtherPet(u"Wolf");
        Trade.PutPet(OwnPets::Fox);
        TellOwnPet<PetOffered>(0, OwnPets::Fox);
        // No money is offered, so there is no answer to wait for and the lock goes out at once.
        Trade.Lock(0); // which the server need not confirm
        TellLock(1);
        // He can confirm a second after the last change at the earliest.
        Clock::Advance(1000);
        ASSERT_TRUE(Trade.CanConfirm());
        TakeWishes();
        TakeTold();
    }
    // Also runs the timers, which Clock::Advance alone does not. It is needed where something must
    // happen by itself, such as giving up on a silent server.
    void Wait(uint32_t milliseconds)
    {
        Clock::Advance(milliseconds);
        TimerManager::Instance().Update();
    }

    // Null means that nobody asks any more, which makes IsAsked false.
    void OnTradeWanted(const PlayerObject* asker) override { IsAsked = asker; }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    OwnPets Pets;
    TradeManager& Trade = Begin<TradeManager>();
    bool IsAsked = false;
    const std::vector<std::byte> Cancelled = WriteRecord(CancelTradeRequest()),
                                 Confirmed = WriteRecord(ConfirmTradeRequest()),
                                 Locked = WriteRecord(LockTradeRequest());
};
}

// Whatever the other one or the server does after the lock: he gets what he has seen, or keeps what he has.
TEST_F(TradeManagerTest, NothingChangesAfterTheLock)
{
    // Every case departs in one point from what LockBoth has agreed on, be it on Lin's side or on
    // his own, and must end the trade.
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
             Tell(TradeThingNotice::Identifier, {0, 2, 33});
         },
         "TradeFailed "},
        {"one more", [] { TellOffer(MakeItem(Fang), 4); }, "TradeFailed "},
        {"nothing", [] { TellGame(TradeThingRemoval{0}); }, "TradeFailed "},
        {"less money", [] { TellMoney(4); }, "TradeFailed "},
        {"another pet", [] { TellOtherPet(u"Mole"); }, "TradeFailed "},
        {"half a pet", [] { TellOtherPet(u"Wolf", 0, 8); }, "TradeFailed "},
        {"one more pet", [] { TellOtherPet(u"Wolf", 2); }, "TradeFailed "},
        {"no pet", [] { TellGame(TradePetRemoval{0}); }, "TradeFailed "},
        {"he gives his hare, too", [] { TellOwnPet<PetOffered>(1, OwnPets::Hare); }, "TradeFailed "},
        {"he takes his fox back", [] { TellOwnPet<PetTakenBack>(0, OwnPets::Fox); }, "TradeFailed "},
        {"he gives more of them",
         [] {
             TellGame(ThingRenewed{Potions, MakeItem(Potion, 6)});
         },
         "TradeFailed "},
        {"he gives his sword, too", [] { TellOwnThing(SwordPlace, 1); }, "TradeFailed "},
        {"he takes his potions back", [] { TellTakenBack(); }, "TradeFailed "},
        {"he pays", [] { TellOwnMoney(100); }, "TradeFailed "},
    };
    for (const auto& each : cases)
    {
        // Once with the lock alone and once after his confirmation, when the trade could be
        // carried out at any moment.
        for (const bool hasConfirmed : {false, true})
        {
            SCOPED_TRACE(Format("%s, %s", each.What, hasConfirmed ? "confirmed" : "locked"));
            Fill(Bag, {MakeItem(Potion, 5), MakePiece(Sword), {}});
            LockBoth();
            if (hasConfirmed)
            {
                Trade.Confirm();
                TellGame(TradeConfirmed());
                EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
            }
            each.Do();
            // The trade is over for him already, so this must send nothing: one cancellation is
            // the only wish.
            Trade.Confirm();
            EXPECT_EQ(TakeWishes(), Wishes{Cancelled});
            EXPECT_FALSE(Trade.IsOpen());
            // After a cancellation the things stay held until the server has answered. This answer
            // frees them, and the check for a star below relies on it.
            TellGame(TradeCancelled());
            EXPECT_EQ(TakeTold(), each.Told);
            EXPECT_EQ(Show().find('*'), std::string::npos);
        }
    }
    // A confirmation from the server that he never asked for must not pass for his consent.
    LockBoth();
    TellGame(TradeConfirmed()); // he has not
    EXPECT_EQ(TakeWishes(), Wishes{Cancelled});
    TellGame(TradeCancelled());

    // His potions leave the bag, and his fox leaves him: in the trade, and not before.
    for (const auto& leave :
         {+[] { TellGame(ThingRemoved{.Place = Potions}); }, +[] { OwnPets::Release(OwnPets::Fox); }})
    {
        // Without his confirmation this cannot be the trade being carried out, so what he offered
        // is gone by other means and the trade is cancelled.
        LockBoth();
        leave();
        EXPECT_EQ(TakeWishes(), Wishes{Cancelled});
        TellGame(TradeCancelled());
        // Gives back what this round has taken away, potions or fox, for the next LockBoth.
        Fill(Bag, {MakeItem(Potion, 5)});
        Pets.Tell();
    }
    LockBoth();
    Trade.Confirm();
    // After his confirmation the same losses are the trade itself and cancel nothing. The potions
    // are still named at the end, although they have left the bag by then.
    OwnPets::Release(OwnPets::Fox);
    TellGame(ThingRemoved{.Place = Potions});
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
    TellGame(TradeCompletion());
    EXPECT_EQ(TakeTold(), "Trade_You_Lost p*5Trade_You_Get s*1TradeSuccess ");
}

TEST_F(TradeManagerTest, AnswersThatComeTwiceChangeNothing)
{
    LockBoth();
    // Each of these repeats what is already agreed, so the comparison after the lock finds no
    // difference.
    TellOffer(MakePiece(Sword));
    TellOtherPet(u"Wolf");
    TellMoney(5);
    TellOwnThing(Potions, 0);
    // A refusal that comes after the acceptance must not take the potions out of the offer.
    TellOwnThing(Potions, 0, false);
    TellOwnPet<PetOffered>(0, OwnPets::Fox);
    TellOwnPet<PetOffered>(0, OwnPets::Fox, false);
    TellOwnMoney(0);
    TellLock(0);
    TellLock(1);
    TellReply(Accepted);
    EXPECT_EQ(Trade.GetLog().size(), 7u);
    Trade.Confirm();
    Trade.Confirm();
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
    TellGame(TradeCompletion());
    EXPECT_EQ(TakeTold(), "Trade_You_Lost p*5Trade_You_Get s*1TradeSuccess ");
    // The trade is over, so further endings of any kind tell him nothing.
    TellGame(TradeCompletion());
    TellGame(TradeCancelled{true});
    TellGame(TradeFailure{102});
    EXPECT_EQ(TakeTold() + Show(), "p5 s h");
}

// One who has locked first can still be shown another sword. He reads of it, and cannot confirm it by a click that he
// meant for what was there before.
TEST_F(TradeManagerTest, HeHasTimeToLookAtAChange)
{
    Open();
    TellOffer(MakePiece(Sword));
    // Long enough to have looked at the sword. The time must start anew with the helmet, or the
    // click below would count.
    Clock::Advance(5000);
    Trade.Lock(0);
    TellLock(0);
    TakeWishes();
    TakeTold();
    // Lin has not locked yet, so she may still change her offer. He is told of it, and the trade
    // goes on.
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
    // Each case starts from the same offers: potions and fox accepted, sword and hare still
    // without an answer. All four must be free in the end.
    const struct
    {
        const char* How;
        std::function<void()> End;
        const char* Told;
    } cases[] = {
        {"the other one leaves it", [] { TellGame(TradeCancelled{true}); }, "TraderCancle "},
        {"his bag is full", [] { TellGame(TradeFailure{102}); }, "TradeBagNotEnoughFailed "},
        {"the other bag is full", [] { TellGame(TradeFailure{202}); }, "TradeTarBagNotEnoughFailed "},
        {"something else", [] { TellGame(TradeFailure{150}); }, "TradeFailed "},
        {"he knows why", [] { TellGame(TradeFailure{100}); }, ""},
        {"he leaves it, and the server is silent",
         [this]
         {
             Trade.Cancel();
             EXPECT_EQ(Show(), "p5* s* h") << "the trade may have been carried out just before";
             // Without an answer the things are freed after ten seconds.
             Wait(10'000);
         },
         ""},
        {"the server does not say whether he offers the sword",
         [this]
         {
             // The sword was never answered. After ten seconds the trade is given up from his
             // side, and he reads that it failed.
             Wait(10'000);
             TellGame(TradeCancelled());
         },
         "TradeFailed "},
        {"the other one vanishes",
         [this]
         {
             TakeAway(Lin);
             EXPECT_FALSE(Trade.IsOpen());
             TellGame(TradeCancelled());
         },
         "TradeCancle "},
        {"the other one dies",
         [this]
         {
             Tell(16002, {Lin, 0, 0, 0, 0, 0, 0, 0});
             EXPECT_FALSE(Trade.IsOpen());
             TellGame(TradeCancelled());
         },
         "TradeCancle "},
        {"he dies",
         [this]
         {
             Tell(16002, {Self, 0, 0, 0, 0, 0, 0, 0});
             EXPECT_FALSE(Trade.IsOpen());
             TellGame(TradeCancelled());
         },
         "TradeCancle "},
    };
    for (const auto& each : cases)
    {
        SCOPED_TRACE(each.How);
        // The cases in which somebody dies or vanishes leave the hero without life or Lin away, so
        // both are set right for each round.
        Hero.Set(ObjectProperty::HP, 100);
        BringPlayer(Lin);
        Open();
        Trade.Put(Potions, 0);
        TellOwnThing(Potions, 0);
        // Held from the wish on, because the server may have accepted it already.
        Trade.Put(SwordPlace, 1); // without an answer
        Trade.PutPet(OwnPets::Fox);
        TellOwnPet<PetOffered>(0, OwnPets::Fox);
        Trade.PutPet(OwnPets::Hare);
        EXPECT_EQ(Show(), "p5* s* h");
        EXPECT_EQ(Pets.Show(), "Fox* Hare* Owl Cat");
        TakeTold();
        each.End();
        EXPECT_EQ(TakeTold(), each.Told);
        EXPECT_FALSE(Trade.IsOpen());
        EXPECT_EQ(Show(), "p5 s h");
        EXPECT_EQ(Pets.Show(), "Fox Hare Owl Cat");
        // The answer about the sword comes after the end and must not hold it again.
        TellOwnThing(SwordPlace, 1);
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
    // An empty place in the bag, and a slot behind the last one: neither is sent to the server.
    Trade.Put({Bag, 9}, 0);
    Trade.Put(Potions, 5);
    EXPECT_EQ(TakeWishes(), Wishes{});

    Trade.Put(Potions, 0);
    // While the first wish is open, the same potions cannot go into a second slot, and slot 0
    // cannot take the sword.
    Trade.Put(Potions, 1);
    Trade.Put(SwordPlace, 0);
    EXPECT_EQ(TakeWishes(), Wishes{WriteRecord(OfferThingRequest{Potions, 0})});
    EXPECT_FALSE(Trade.CanLock()) << "nobody knows yet what he offers";
    // The refusal frees both the potions and the slot, so the sword can go there next.
    TellOwnThing(Potions, 0, false);
    EXPECT_EQ(Show(), "p5 s h");
    EXPECT_EQ(Trade.GetThing(Own, 0), nullptr);

    Trade.Put(SwordPlace, 0);
    TellOwnThing(SwordPlace, 0);
    EXPECT_EQ(Trade.GetThing(Own, 0)->GetId(), Sword);
    TakeWishes();
    Trade.Remove(0);
    Trade.Remove(0);
    EXPECT_EQ(TakeWishes(), Wishes{WriteRecord(TakeThingBackRequest{0})});
    // The server keeps the sword in the trade, so it stays held and he can try again.
    TellTakenBack(false);
    EXPECT_EQ(Show(), "p5 s* h");
    Trade.Remove(0);
    TellTakenBack();
    EXPECT_EQ(Show(), "p5 s h");
    EXPECT_EQ(Trade.FindFreeSlot(), 0);
}

TEST_F(TradeManagerTest, HisPetsAreHeldWhileHeOffersThem)
{
    Open();
    TakeWishes();
    TakeTold();
    {
        // Holds the fox for a stall until the end of this block. After that the same PutPet
        // succeeds.
        const PetLock inStall(OwnPets::Fox, PetSysManager::InStall);
        Trade.PutPet(OwnPets::Fox);
        EXPECT_EQ(TakeTold(), "Trade_PetBusy ");
    }
    Trade.PutPet(OwnPets::Fox);
    Trade.PutPet(OwnPets::Fox); // a double click
    EXPECT_EQ(TakeTold(), "");
    EXPECT_EQ(TakeWishes(), Wishes{WriteRecord(OfferPetRequest{0, OwnPets::Fox})});
    EXPECT_FALSE(Trade.CanLock()) << "nobody knows yet what he offers";
    TellOwnPet<PetOffered>(0, OwnPets::Fox, false);
    EXPECT_EQ(Pets.Show(), "Fox Hare Owl Cat");

    // As many as there are slots, so the fox has no place left afterwards.
    const uint32_t offered[] = {OwnPets::Hare, OwnPets::Owl, OwnPets::Cat};
    for (uint32_t slot = 0; slot < TradeManager::PetSlotCount; ++slot)
    {
        Trade.PutPet(offered[slot]);
        TellOwnPet<PetOffered>(slot, offered[slot]);
    }
    Trade.PutPet(OwnPets::Fox);
    EXPECT_EQ(TakeTold(), "Trade_PetUpLimit ");
    // The list of pets is replaced by a new one, and the three must still be held in it.
    Pets.Tell(); // anew
    EXPECT_EQ(Pets.Show(), "Fox Hare* Owl* Cat*");
    TakeWishes();
    Trade.RemovePet(1);
    Trade.RemovePet(1);
    EXPECT_EQ(TakeWishes(), Wishes{WriteRecord(TakePetBackRequest{1, OwnPets::Owl})});
    TellOwnPet<PetTakenBack>(1, OwnPets::Owl);
    // A pet that leaves him also leaves the offer: slot 2 is empty afterwards.
    OwnPets::Release(OwnPets::Cat);
    EXPECT_EQ(Pets.Show(), "Fox Hare* Owl");
    EXPECT_TRUE(Trade.GetPet(Own, 0) && !Trade.GetPet(Own, 1) && !Trade.GetPet(Own, 2));

    // Two stay with him, and he can have five.
    for (uint32_t slot = 0; slot < 3; ++slot)
    {
        TellOtherPet(u"Wolf", slot);
    }
    // Brings the cat back. Its slot was emptied, so of the four pets just the hare is still on
    // offer.
    Pets.Tell();
    Trade.Lock(0);
    TellLock(0);
    TellLock(1);
    Clock::Advance(1000);
    TakeTold();
    TakeWishes();
    // Fox, owl and cat would stay and three wolves come, which makes six. Without the cat it is
    // five, and that is allowed.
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
    // One more than he has: nothing is sent and nothing is locked.
    EXPECT_FALSE(Trade.Lock(100'001));
    EXPECT_EQ(TakeTold(), "TradeMoneyCorrected ");
    const std::vector<std::byte> wish = WriteRecord(OfferMoneyRequest{100'000});
    // Offers the money first; the lock itself goes out when the server has accepted the amount.
    // The second call comes during that wait and does not change the amount to 50.
    EXPECT_TRUE(Trade.Lock(100'000));
    EXPECT_TRUE(Trade.Lock(50));
    EXPECT_EQ(TakeWishes(), Wishes{wish});
    // The refusal drops the waiting lock as well, so he has to ask for it again.
    TellOwnMoney(100'000, false);
    EXPECT_EQ(TakeTold(), "TradeMoneyRefused ");
    EXPECT_TRUE(Trade.Lock(100'000));
    TellOwnMoney(100'000);
    EXPECT_EQ(TakeWishes(), (Wishes{wish, Locked}));
    TellLock(0);
    EXPECT_EQ(Trade.GetMoney(Own), 100'000u);
    // After his own lock he cannot add anything.
    Trade.Put(Potions, 0);
    EXPECT_EQ(TakeWishes(), Wishes{});

    // What he could not carry would be lost.
    TellGame(TradeMoneyNotice{4'000'000'000});
    TellLock(1);
    Clock::Advance(1000);
    TakeTold();
    // He pays 100'000 first, so 1 is left, and with the 4'000'000'000 that is one too many. With
    // exactly 100'000 nothing is left, and the sum fits.
    SetBalance(Currency::Money, 100'001);
    Trade.Confirm();
    EXPECT_EQ(TakeTold(), "eNPCSellError_8 ");
    SetBalance(Currency::Money, 100'000);
    Trade.Confirm();
    EXPECT_EQ(TakeWishes(), Wishes{Confirmed});
    TellGame(TradeCompletion());
    // The tax is 50 silver, or 5'000: a twentieth of the 100'000 that he pays.
    EXPECT_EQ(TakeTold(), "tax 0 50 0 TradeSuccess ");
}

TEST_F(TradeManagerTest, NobodyTradesWithHimUnlessHeWantsTo)
{
    // He has asked nobody, so the acceptance is answered with a cancellation and opens nothing.
    TellReply(Accepted);
    EXPECT_FALSE(Trade.IsOpen());
    EXPECT_EQ(TakeWishes(), Wishes{Cancelled});

    const std::vector<std::byte> wish = WriteRecord(TradeRequest{Self, Lin});
    Trade.RequestTrade(u"Lin");
    Trade.RequestTrade(u"Lin");
    EXPECT_EQ(TakeWishes(), Wishes{wish});
    EXPECT_EQ(TakeTold(), "ask Lin ");
    // The answer ends his request, which lets him ask again at once.
    TellGame(TradeInvitation{Self, Lin, TradeInvitation::Result::Busy});
    EXPECT_EQ(TakeTold(), "TraderUnderTrading ");
    Trade.RequestTrade(u"Lin");
    TellReply(Refused);
    EXPECT_EQ(TakeTold(), "ask Lin TraderRefuseRequest ");
    // Himself, a name that nobody has, and an NPC: each gets a text and no request.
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
    // She was near enough when he asked but is not when she accepts. The distance counts at both
    // moments.
    Objects.FindObject(Lin)->SetPosition({9, 0, 0});
    TellReply(Accepted);
    EXPECT_FALSE(Trade.IsOpen());
    EXPECT_EQ(TakeWishes(), (Wishes{wish, Cancelled}));
}

TEST_F(TradeManagerTest, OneAtATimeAsksHim)
{
    constexpr uint32_t other = 9;
    BringPlayer(other, 700);
    const auto refusal = [](uint32_t asker) { return WriteRecord(TradeReply{asker, Self, Refused}); };
    TellWish(Lin);
    // The same question again is not refused, since it is still before him.
    TellWish(Lin);
    EXPECT_TRUE(IsAsked);
    TellWish(other);
    TellWish(77); // who is not here
    EXPECT_EQ(TakeWishes(), (Wishes{refusal(other), refusal(77)}));
    // Her leaving takes the question back. She gets one refusal, and the Accept that comes too
    // late agrees to nothing.
    TakeAway(Lin);
    EXPECT_FALSE(IsAsked);
    Trade.Accept();
    EXPECT_EQ(TakeWishes(), Wishes{refusal(Lin)});

    BringPlayer(Lin);
    // Either record ends the question, and unlike her leaving it calls for no refusal.
    for (const uint16_t end : {TradeCancelled::Identifier, TradeFailure::Identifier})
    {
        TellWish(Lin);
        Tell(end, {1, 0});
        EXPECT_FALSE(IsAsked);
        EXPECT_EQ(TakeWishes(), Wishes{}) << "she does not ask any more";
    }

    TellWish(Lin);
    Trade.Accept();
    // A second click must not send a second reply.
    Trade.Accept();
    EXPECT_EQ(TakeWishes(), Wishes{WriteRecord(TradeReply{Lin, Self, Accepted})});
    TellGame(TradeReply{Lin, Self, Accepted});
    EXPECT_TRUE(Trade.IsOpen());
    // Who asks during a trade is refused without the hero being bothered.
    TellWish(other);
    EXPECT_EQ(TakeWishes(), Wishes{refusal(other)});
    TellGame(TradeCancelled{true});

    // Both have asked at once, and Lin is the first to agree.
    TakeAway(other); // who has the same name
    Trade.RequestTrade(u"Lin");
    TellWish(Lin);
    EXPECT_TRUE(IsAsked);
    TakeWishes();
    // Her yes to his request opens the trade, and her own question goes away without an answer.
    TellReply(Accepted);
    EXPECT_TRUE(Trade.IsOpen() && !IsAsked);
    EXPECT_EQ(TakeWishes(), Wishes{}) << "a refusal would end it for her";
    TellGame(TradeCancelled{true});

    Trade.SetRefuseAll(true);
    TellWish(Lin);
    EXPECT_FALSE(IsAsked);
    EXPECT_EQ(TakeWishes(), Wishes{refusal(Lin)});
}

// Records of any content and length, and a player who does anything.
TEST_F(TradeManagerTest, WhateverHappensEverythingIsFreeInTheEnd)
{
    // The seed is that of the test run, so a failing run can be repeated with it.
    std::mt19937 random(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    const auto any = [&](int count) { return int(random() % uint32_t(count)); };
    // Some values are wrong on purpose: place 3 lies behind the three filled ones, slot 5 behind
    // the last slot, and 120'000 may be more than he has.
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
            // Five of six steps are deeds of the player; the rest are records from the server.
            if (any(6) != 0)
            {
                deeds[any(int(std::size(deeds)))]();
                opened += Trade.IsOpen();
                continue;
            }
            // The answer to an offered thing is listed twice and so comes twice as often as each
            // of the others.
            constexpr uint16_t answers[] = {
                TradeThingAnswer::Identifier, TradeThingAnswer::Identifier,  TradeRemovalAnswer::Identifier,
                TradeThingNotice::Identifier, TradeThingRemoval::Identifier, TradeMoneyAnswer::Identifier,
                TradeMoneyNotice::Identifier, TradeInvitation::Identifier,   TradeReply::Identifier,
                TradeConfirmed::Identifier,   TradeFailure::Identifier};
            Fields bytes(size_t(any(16)));
            // Three of four bytes are below 4, where slots, flags and places lie. With bytes from
            // the full range, few records would fit the state of the trade.
            std::ranges::generate(bytes, [&] { return any(4) == 0 ? any(256) : any(4); });
            Tell(answers[any(int(std::size(answers)))], bytes);
        }
        const Wishes wishes = TakeWishes();
        confirmed += int(std::ranges::count(wishes, Confirmed));
        // Whatever state the round has ended in, these close it: an open question, an open trade,
        // and the wait for the server's last word.
        Trade.Refuse();
        Trade.Cancel();
        TellGame(TradeCancelled());
        ASSERT_EQ(Show(), "p5 s r") << "round " << round;
        ASSERT_FALSE(Trade.IsOpen());
    }
    // Guards against a run that passes because nothing happened: of 18'000 steps, over 1000 must
    // leave a trade open, and one confirmation at least must go out.
    EXPECT_GT(opened, 1000);
    EXPECT_GT(confirmed, 0);
}
