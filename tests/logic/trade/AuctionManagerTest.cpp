/*
 * Plays the server to the auction house: the tests send pages, totals, own lots and answers as
 * records, then compare the requests that go out and the texts that are told. Selling goes through
 * a sale slot, which locks its thing until it is taken out, sold or the house closes. Buying
 * starts from a lot copied off the page and is refused if that lot has changed since. A search
 * leaves the old page in place until its total has come, and page 1 has to follow first. Steps
 * within a test build on each other, so their order matters.
 */
#include "core/message/LongestAnswer.h"
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/thing/ThingLink.h"
#include "logic/trade/AuctionManager.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

namespace
{
// Stands for plenty of money wherever money must not be the reason for a refusal, and for a price
// at the very limit in one purchase.
constexpr uint32_t Most = CurrencyManager::MostMoney;

// The hero is with Han, who holds auctions.
class AuctionManagerTest : public ThingsTest
{
protected:
    using Wishes = std::vector<std::vector<std::byte>>;
    struct Offer
    {
        uint32_t Key; // its first number
        ThingRecord Thing;
        uint32_t Price;
        std::u16string Seller = u"Lin";
    };

    // Han is brought before the house opens with him. The bag has an empty third slot, so that a
    // purchase has room; the test of a full bag has to take that room away.
    AuctionManagerTest()
    {
        LoadTexts({"Auction_NoSellThing", "Auction_NoMoneyForTax", "Auction_OverSell", "Auction_NoPrice",
                   "Auction_ThingBind", "Auction_ThingLock", "Auction_ThingNoSale", "Auction_TransactionBusy",
                   "Auction_BuyStateStop", "Auction_BuyStateWorkOff", "Auction_BuySelf", "Auction_NotEnoughMoney",
                   "Auction_BagFull", "Auction_BuySuc", "Auction_NoItemSearched", "Auction_MuchOperator"});
        Begin<BagManage>();
        Begin<NPCTalkManager>();
        Balances.SetUp();
        House.SetUp();
        BringNPC(Han);
        House.Open(AuctionManager::House, Han);
        Fill(Bag, {MakeItem(Potion, 12), MakePiece(Sword), {}});
        SetBalance(Currency::Money, Most);
    }
    // Runs before the destructor of ThingsTest, so the house goes before the containers and tables
    // that it works on.
    ~AuctionManagerTest() override { AuctionManager::Destroy(); }

    static std::vector<std::byte> MakePage(uint32_t page, const std::vector<Offer>& offers)
    {
        // Pages count from 1 and lots from 0, so page 1 starts at lot 0 and page 2 at lot
        // AuctionPage::Size. Page 0 would wrap around. Lots has a fixed size, so there must not be
        // more offers than it holds; places without an offer stay empty.
        AuctionPage told{.First = uint32_t(AuctionPage::Size) * (page - 1), .Lots = {}};
        std::ranges::transform(offers, told.Lots.begin(),
                               [](const Offer& offer) {
                                   return AuctionPage::Lot{{offer.Key}, offer.Price, 0, offer.Seller, offer.Thing};
                               });
        return WriteRecord(std::move(told));
    }
    static void TellPage(uint32_t page, const std::vector<Offer>& offers) { Send(MakePage(page, offers)); }
    static void TellTotal(uint32_t total) { TellGame(AuctionTotal{total}); }
    template <typename Notice = OwnLotAdded>
    static std::vector<std::byte> MakeOwn(uint32_t key, const ThingRecord& thing,
                                          AuctionLotStatus status = AuctionLotStatus::OnSale)
    {
        // An own lot carries its thing as link text, where a page carries the record itself. The
        // result is dereferenced at once, so the thing has to be one that can be written as a
        // link.
        return WriteRecord(
            Notice{.Key = {key}, .Status = status, .Seller = {}, .Price = Most, .Link = *ThingToLinkText({&thing, 1})});
    }
    // Hides the one in ThingsTest, which splits records into numbers. Here they are compared whole
    // with what WriteRecord() makes.
    Wishes TakeWishes() { return Server.TakeSent(); }

    // "2/3 7s 8p": the page, and the lots on it.
    std::string ShowPage() const
    {
        // The page is 0 from the arrival of a total until its first page has come.
        std::string text = Format("%u/%u", House.GetStore().GetPage(), House.GetStore().GetPageCount());
        for (const AuctionLot& lot : House.GetStore().GetResults())
        {
            // A result on the page has a thing to show, because lots without a known one are left
            // out. Own lots differ, see ShowOwn().
            text += Format(" %u", lot.Key[0]) + WideToUtf8(lot.Offered->GetName());
        }
        return text;
    }
    std::string ShowOwn(AuctionColumn order = AuctionColumn::None) const
    {
        std::string text;
        for (const AuctionLot& lot : House.GetStore().GetOwnLots(order))
        {
            // Key, name and status follow each other: "1s4 " is lot 1, a sword, with status 4. A
            // lot whose thing is in no table has no Offered and reads "?".
            text += Format("%u", lot.Key[0]) + (lot.Offered ? WideToUtf8(lot.Offered->GetName()) : "?") +
                    Format("%u ", int(lot.Status));
        }
        return text;
    }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    AuctionManager& House = Begin<AuctionManager>();
};
}

// The tax in these cases is the 30 of the potion's row times the duration: 60 for duration 2, 30
// for duration 1. Neither the count nor the price changes it, as 5 potions for 4'000'000'000 and
// 12 for 1 show, and with 59 the sale for duration 2 is refused.
TEST_F(AuctionManagerTest, HeSellsWhatHeSeesOrReadsWhyNot)
{
    House.Put({Bag, 0}, AuctionManager::SaleSlot);
    // A sale names its thing by this number and not by its slot, so the sword's number is refused
    // while the potions lie in the sale slot.
    const uint64_t potions = FindThing({Bag, 0})->GetNumber(), sword = FindThing({Bag, 1})->GetNumber();
    const struct
    {
        AuctionSale Sale;
        uint32_t Money;
        const char* Told = "";
    } cases[] = {
        {{potions, 5, 2, 4'000'000'000}, 60},
        {{potions, 12, 1, 1}, 30},
        {{potions, 5, 2, 100}, 59, "Auction_NoMoneyForTax"},
        {{sword, 1, 1, 100}, Most, "Auction_NoSellThing"}, // that lay there before
        {{potions, 13, 1, 100}, Most, "Auction_NoSellThing"},
        {{potions, 0, 1, 100}, Most, "Auction_NoSellThing"},
        {{potions, 5, 1, 0}, Most, "Auction_NoPrice"},
        {{potions, 5, 1, 4'294'967'296 + 100}, Most, "Auction_NoPrice"}, // which the record would make 100
    };
    for (const auto& [sale, money, told] : cases)
    {
        SCOPED_TRACE(Format("%u for %u", sale.Count, sale.Price));
        SetBalance(Currency::Money, money);
        House.Sell(sale);
        const std::vector<std::byte> wish =
            WriteRecord(AuctionSaleRequest{{Bag, 0}, uint8_t(sale.Count), sale.Duration, uint32_t(sale.Price), Han});
        // A refusal has a text and sends nothing; a sale that goes out is silent.
        EXPECT_EQ(TakeWishes(), *told ? Wishes() : Wishes{wish});
        EXPECT_EQ(TakeTold(), told);
        // The server says no, which makes the house ready for the next case but leaves the potions
        // in the sale slot and locked.
        TellGame(LotOffered{false});
        EXPECT_TRUE(FindThing({Bag, 0})->IsLocked());
    }
    // Ten own lots are the limit. The last case left plenty of money and no open sale, so nothing
    // else can stop the first sale, which went through before.
    for (uint32_t key = 0; key < 10; ++key)
    {
        Send(MakeOwn(key, MakePiece(Sword)));
    }
    House.Sell(cases[0].Sale);
    EXPECT_EQ(TakeTold(), "Auction_OverSell");
}

TEST_F(AuctionManagerTest, WhatIsBeingSoldStaysUntilTheAnswer)
{
    // Starts a sale and then tries to take the potions out and put the sword in. Both are refused
    // while the answer is open, the text comes once, and the lock stays on the potions.
    const auto sell = [this]
    {
        Fill(Bag, {MakeItem(Potion, 12), MakePiece(Sword), {}});
        House.Put({Bag, 0}, AuctionManager::SaleSlot);
        House.Sell({FindThing({Bag, 0})->GetNumber(), 5, 1, 100});
        House.Remove(AuctionManager::SaleSlot);
        House.Put({Bag, 1}, AuctionManager::SaleSlot);
        EXPECT_EQ(TakeTold(), "Auction_TransactionBusy");
        EXPECT_EQ(Show(), "p12* s -");
    };
    sell();
    // The bag changes by a record of its own, from 12 to 7 after 5 are sold; the answer only takes
    // the lock away.
    TellGame(ThingRenewed{{Bag, 0}, MakeItem(Potion, 7)});
    TellGame(LotOffered{true});
    EXPECT_EQ(Show(), "p7 s -");

    sell();
    // Without an answer for this long, the sale is given up and the slot takes another thing, so
    // the potions lose their lock to the sword.
    Clock::Advance(LongestAnswer);
    TimerManager::Instance().Update();
    House.Put({Bag, 1}, AuctionManager::SaleSlot);
    EXPECT_EQ(Show(), "p12 s* -");
    TellGame(LotOffered{true}); // late, and about the potions
    EXPECT_EQ(Show(), "p12 s* -");

    // The sword has to leave the slot before the next sale. Closing then frees the potions
    // although their answer has not come.
    House.Remove(AuctionManager::SaleSlot);
    sell();
    House.Close();
    EXPECT_EQ(Show(), "p12 s -");
}

TEST_F(AuctionManagerTest, SomeThingsAreNotForSale)
{
    // MakeItem() gives a record that may hold any kind of thing, so the item is taken out before
    // it can be bound.
    ItemRecord bound = std::get<ItemRecord>(MakeItem(Potion));
    bound.IsBound = true;
    Fill(Bag, {bound, MakePiece(Helmet), MakePiece(Sword)});
    Fill(QuestBag, {MakeItem(Token)});
    // It has a name so that the lock lasts to the end of the test; a temporary would be gone
    // before the loop.
    const ThingLock other({Bag, 2}, ThingLockState::Quest);
    const std::pair<ThingPlace, const char*> cases[] = {{{Bag, 0}, "Auction_ThingBind"},
                                                        {{Bag, 1}, "Auction_ThingNoSale"},
                                                        {{Bag, 2}, "Auction_ThingLock"},
                                                        {{QuestBag, 0}, "Auction_ThingNoSale"}};
    for (const auto& [place, told] : cases)
    {
        EXPECT_FALSE(House.Put(place, AuctionManager::SaleSlot));
        EXPECT_EQ(TakeTold(), told);
    }
}

// A purchase looks for the lot by its key, so another row does no harm. Price, thing and count
// must still be what he saw: 101 in place of 100, or one potion in place of ten for the same
// price, stops it.
TEST_F(AuctionManagerTest, HeBuysWhatHeHasSeenOrReadsWhyNot)
{
    const std::vector<Offer> seen = {
        {1, MakePiece(Sword), 100}, {2, MakeItem(Potion, 10), Most}, {3, MakePiece(Sword), 1, u"Hero"}};
    const struct
    {
        size_t Chosen;
        std::vector<Offer> Now; // on the page, by the time of his click
        uint32_t Money;
        const char* Told = "";
    } cases[] = {
        {0, seen, 100},
        {1, seen, Most},
        {0, {seen[1], seen[0]}, Most}, // in another row
        {0, seen, 99, "Auction_NotEnoughMoney"},
        {2, seen, Most, "Auction_BuySelf"},
        {0, {{1, MakePiece(Sword), 101}}, Most, "Auction_BuyStateStop"},
        {1, {{2, MakeItem(Potion, 1), Most}}, Most, "Auction_BuyStateStop"},
        {0, {{4, MakePiece(Sword), 100}}, Most, "Auction_BuyStateStop"},
    };
    TellTotal(3);
    for (const auto& [chosen, now, money, told] : cases)
    {
        SCOPED_TRACE(Format("%u of %u, with %u", chosen, now.size(), money));
        TellPage(1, seen);
        // A copy, because the next page replaces the results.
        const AuctionLot lot = House.GetStore().GetResults()[chosen];
        TellPage(1, now);
        SetBalance(Currency::Money, money);
        House.Buy(lot);
        const std::vector<std::byte> wish = WriteRecord(AuctionBuyRequest{Han, lot.Key});
        EXPECT_EQ(TakeWishes(), *told ? Wishes() : Wishes{wish});
        EXPECT_EQ(TakeTold(), told);
        // Each click gets its answer before the next one. A text told here would show up in the
        // next case.
        TellGame(LotBought());
    }
    TellPage(1, seen);
    const AuctionLot lot = House.GetStore().GetResults()[0];
    House.Buy(lot);
    // A refusal by the server is told, and the lot stays on the page.
    TellGame(LotBought{false, 202, {1}});
    EXPECT_EQ(TakeTold() + ShowPage(), "Auction_BuyStateWorkOff1/1 1s 2p 3s");
    House.Buy(lot);
    // The second answer has no purchase to belong to, so the text comes once and lot 1 is removed
    // once.
    TellGame(LotBought{true, 0, {1}});
    TellGame(LotBought{true, 0, {1}});
    EXPECT_EQ(TakeTold() + ShowPage(), "Auction_BuySuc1/1 2p 3s");
    TellPage(1, seen);
    // One slot with a sword in it leaves no room. The page was told again, since lot 1 had gone
    // from it.
    Fill(Bag, {MakePiece(Sword)});
    House.Buy(lot);
    EXPECT_EQ(TakeTold(), "Auction_BagFull");
}

TEST_F(AuctionManagerTest, ThePageIsOneOfTheLastSearch)
{
    // Three kinds of lots are left out of a page: one without a thing, one whose id is in no
    // table, and one whose key is there already.
    const Offer sword{1, MakePiece(Sword), 5}, potion{2, MakeItem(Potion), 5}, ring{3, MakePiece(Ring), 5},
        nothing{4, {}, 5}, unknown{5, MakePiece(9), 5};
    const auto search = [this] { House.Search({u"", 1}); };
    // The expected page count is the total divided by seven, plus one: 0 gives 1, 7 gives 2 and
    // 4'294'967'295 gives 613'566'757. Rounding up by adding to the total first would overflow in
    // that last case.
    const std::pair<std::function<void()>, const char*> steps[] = {
        {search, "0/1"},
        {[] { TellTotal(7); }, "0/2"},
        {[&] { TellPage(2, {ring}); }, "0/2"}, // of a search before
        {[&] {
             TellPage(1, {sword, potion, sword, nothing, unknown});
         },
         "1/2 1s 2p"},
        {[&] {
             TellPage(2, {potion, ring});
         },
         "2/2 2p 3r"}, // somebody has bought the sword
        {[] { Clock::Advance(1000); }, "2/2 2p 3r"},
        {search, "2/2 2p 3r"},
        {[&] { TellPage(1, {sword}); }, "2/2 2p 3r"}, // the answer to a click before
        {[] { TellTotal(UINT32_MAX); }, "0/613566757"},
        {[&] { TellPage(1, {ring}); }, "1/613566757 3r"},
        {[] { TellTotal(0); }, "0/1"},
    };
    for (const auto& [act, expected] : steps)
    {
        act();
        EXPECT_EQ(ShowPage(), expected);
    }
    EXPECT_EQ(TakeTold(), "Auction_NoItemSearched");
}

// A name is turned into the id of its thing, and the other fields of the request keep their
// defaults, whatever else was chosen. Without a name the choices are sent and the id is 0. "P"
// finds nothing, as case matters.
TEST_F(AuctionManagerTest, ANameSearchesForItsThingAlone)
{
    const struct
    {
        AuctionSearch Search;
        Wishes Sent;
        const char* Told = "";
    } cases[] = {
        {{u"", 1, 2, 3, 4, 255, AuctionColumn::Price, 2},
         {WriteRecord(AuctionSearchRequest{1, 2, 4, 255, 3, 0, AuctionColumn::Price, 2, Han})}},
        {{u"p", 1, 2}, {WriteRecord(AuctionSearchRequest{.Thing = Potion, .Npc = Han})}},
        {{u"P"}, {}, "Auction_NoItemSearched"},
    };
    for (const auto& [search, sent, told] : cases)
    {
        House.Search(search);
        EXPECT_EQ(TakeWishes(), sent);
        EXPECT_EQ(TakeTold(), told);
        // Searches need 1000 ms between them, also after one that found no such name. The refused
        // one at 999 does not start the wait again, or the next case would fail at 1000.
        Clock::Advance(999);
        House.Search(search);
        EXPECT_EQ(TakeTold(), "Auction_MuchOperator");
        Clock::Advance(1);
    }
}

TEST_F(AuctionManagerTest, OwnLotsAreThereOnce)
{
    const auto tell = [](uint32_t key, uint32_t thing) { Send(MakeOwn(key, MakePiece(thing))); };
    tell(1, Sword);
    tell(2, Ring);
    // The key is known, so this is ignored and lot 1 stays a sword. A change to lot 3, which was
    // never added, is ignored too.
    tell(1, Ring);
    Send(MakeOwn<OwnLotChanged>(3, MakePiece(Ring)));
    tell(4, 9); // whatever it is, there may be money for it
    EXPECT_EQ(ShowOwn(), "1s1 2r1 4?1 ");
    Send(MakeOwn<OwnLotChanged>(1, MakePiece(Sword), AuctionLotStatus::Sold));
    TellGame(LotStopped{true, 0, {2}});
    TellGame(OwnLotRemoved{{4}});
    // By thing the ring comes before the sword although its id is larger.
    EXPECT_EQ(ShowOwn() + ShowOwn(AuctionColumn::Thing), "1s4 2r2 2r2 1s4 ");
    // However many the server tells, the store stops at its limit.
    for (uint32_t key = 0; key < 10'000; ++key)
    {
        tell(key, Sword);
    }
    EXPECT_EQ(House.GetStore().GetOwnLotCount(), AuctionStore::MostOwnLots);
    static_cast<IMapEvent&>(House).OnLineChanged(2); // which tells them anew
    EXPECT_EQ(ShowOwn(), "");
}

TEST_F(AuctionManagerTest, NoRecordThatIsCutDoesHarm)
{
    TellTotal(2);
    for (const std::vector<std::byte>& whole :
         {MakePage(1, {{1, MakePiece(Sword), 5}, {2, MakeItem(Potion), 5}}), MakeOwn(1, MakePiece(Sword))})
    {
        // Every length from the bare header to one byte short. A page may be dropped, empty or
        // hold its first lot, but the second lot never appears, as its end is missing.
        for (size_t size = NetMessage::HeaderSize; size < whole.size(); ++size)
        {
            Send(std::span(whole).first(size));
            EXPECT_TRUE(ShowPage() == "0/1" || ShowPage() == "1/1" || ShowPage() == "1/1 1s") << size;
        }
    }
}
