/*
 * Plays a shop visit against NPCSellManager: the fixture picks Han's talk entry in its
 * constructor, so a list is already asked for when a test begins. The tests speak for the server
 * by sending records and for the player by calling the shop. They then compare the requests that
 * went out (TakeWishes), the texts shown to the player (TakeTold) and what the shop announced to
 * its listener (TakeSeen). Taking empties what is taken, so a check sees just what has happened
 * since the last one. Time moves only when a test advances the clock, on which lost requests and
 * double clicks depend.
 */
#include "logic/bag/BagManage.h"
#include "logic/thing/CurrencyManager.h"
#include "logic/trade/NPCSellManager.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

namespace
{
constexpr uint32_t Most = CurrencyManager::MostMoney;

// The hero is with Han, who is a merchant, and has asked him what he sells.
class NPCSellManagerTest : public ThingsTest, protected INPCSellEvent
{
protected:
    using Wishes = std::vector<std::vector<std::byte>>;

    // Goods with this id are left out of the list that is shown, but they still use up a number.
    static constexpr uint32_t Unknown = 9;
    static constexpr uint8_t ForMoney = 1, ForBoundMoney = 2, ForCrystals = 10; // as the server numbers them

    // Balances and Shop are begun by their member initialisers, before this body runs. The
    // listener is added before Ask, so that nothing the shop announces is missed.
    NPCSellManagerTest()
    {
        Begin<BagManage>();
        Begin<NPCTalkManager>();
        Balances.SetUp();
        Shop.SetUp();
        Shop.AddListener(this);
        BringNPC(Han);
        Ask();
    }
    // Runs while the fixture, which is a listener of the shop, still exists as a whole.
    ~NPCSellManagerTest() override { NPCSellManager::Destroy(); }

    // What the shop sends for this depends on what it holds: a request for the whole list at
    // first, one for the version once a complete list is kept.
    void Ask() { static_cast<INPCTalkInjector&>(Shop).OnTalkEntrySelected(Han, 1); }

    struct Offer
    {
        uint32_t Thing, Price = 25;
        uint8_t PaidWith = ForMoney;
    };
    // Sends one page of a tab; isLast ends the whole list and not just the tab. With withoutThing
    // the record claims more goods than it holds: one offer and 2 give a count of 3.
    static void TellGoods(uint8_t tab, const std::vector<Offer>& offers, bool isLast = true, uint16_t version = 1,
                          size_t withoutThing = 0)
    {
        ShopGoods goods{.Npc = Han, .Tab = tab, .Version = version, .IsLast = isLast, .Page = {}};
        for (const Offer& offer : offers)
        {
            goods.Page.Add(offer.PaidWith, offer.Price, Make(offer.Thing));
        }
        std::vector<std::byte> bytes = WriteRecord(std::move(goods));
        // The place of the count in the written record. It is overwritten afterwards, because the
        // page itself holds nothing but real offers.
        constexpr size_t countPlace = 9;
        bytes[countPlace] = std::byte(offers.size() + withoutThing);
        Send(bytes);
    }
    static ThingRecord Make(uint32_t id) { return id < Sword ? MakeItem(id) : MakePiece(id); }
    static void TellVersion(uint16_t version) { TellGame(ShopVersion{Han, version}); }

    Wishes TakeWishes() { return Server.TakeSent(); }

    // All that he sells, with the numbers that the server knows it by.
    void OnShopOpened(bool isOpen) override
    {
        // "closed" with no tab behind it means that the shop held no goods to show at that moment.
        Seen += isOpen ? "" : "closed";
        for (uint8_t tab : Shop.GetGoods().GetTabs())
        {
            Seen += Format("%u:", tab);
            for (const Goods& goods : Shop.GetGoods().GetGoods(tab))
            {
                Seen += Format(" %u", goods.Index) + WideToUtf8(goods.Sample->GetName());
            }
            Seen += ";";
        }
    }
    void OnBuyBackChanged() override {}
    std::string TakeSeen() { return std::exchange(Seen, {}); }

    std::string ShowBuyBack() const
    {
        std::string text;
        for (const auto& thing : Shop.GetBuyBackList())
        {
            // A null entry is a thing that the client does not know. It keeps its place, since the
            // server counts it in its indices.
            text += thing ? WideToUtf8(thing->GetName()) + Format("%u ", thing->GetCount()) : "- ";
        }
        return text;
    }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    NPCSellManager& Shop = Begin<NPCSellManager>();
    std::string Seen;
    const std::vector<std::byte> WishForList = WriteRecord(ShopGoodsRequest{Han}),
                                 WishForVersion = WriteRecord(ShopVersionRequest{Han});
};
}

TEST_F(NPCSellManagerTest, GoodsKeepTheServersNumbers)
{
    // These use up the numbers 0 to 3, though just 0 and 3 are shown: 1 is unknown, and 2 has a
    // price in crystals.
    TellGoods(1, {{Potion}, {Unknown}, {Fang, 25, ForCrystals}, {Sword}}, false);
    // Fang gets 4, and the two without an entry use up 5 and 6, so the next page goes on at 7.
    TellGoods(1, {{Fang}}, false, 1, 2);
    TellGoods(1, {{Potion}}, false);
    EXPECT_EQ(TakeSeen(), "") << "it is not whole yet";
    TellGoods(2, {{Helmet}});
    EXPECT_EQ(TakeSeen(), "1: 0p 3s 4f 7p;2: 0h;");
    TellGoods(2, {{Helmet}});
    EXPECT_EQ(TakeSeen(), "") << "nobody has asked for it";

    Ask(); // for his version, and he says all of it
    TakeSeen();
    // The new list replaces the old one as a whole: the numbers start at 0 again, and tab 2 with
    // its helmet is gone.
    TellGoods(1, {{Sword}}, false);
    TellGoods(1, {{Ring}});
    EXPECT_EQ(TakeSeen(), "1: 0s 1r;");
}

// He would buy something else than he sees.
TEST_F(NPCSellManagerTest, ADamagedRecordMovesNoNumbers)
{
    TellGoods(1, std::vector<Offer>(10, Offer{Unknown}), false, 1, 2); // twelve, of which a record has no prices
    // The twelve before it have the numbers 0 to 11. Were they not counted, the potion would be 0,
    // and buying it would ask for the first of them.
    TellGoods(1, {{Potion}});
    EXPECT_EQ(TakeSeen(), "1: 12p;");
    TakeWishes();
    Ask();
    EXPECT_EQ(TakeWishes(), Wishes{WishForList}) << "all of it is asked for anew";
}

TEST_F(NPCSellManagerTest, AListWithoutEndNeverCounts)
{
    // Ten goods in each of 1000 pages: the shop gives the list up on the way, and even a proper
    // last page does not open it then.
    const std::vector<Offer> ten(10, Offer{Potion});
    for (int i = 0; i < 1000; ++i)
    {
        TellGoods(1, ten, false);
    }
    TellGoods(1, {{Potion}});
    EXPECT_EQ(TakeSeen(), "");
    Clock::Advance(10'000);
    Ask();
    TellGoods(1, {{Potion}});
    EXPECT_EQ(TakeSeen(), "1: 0p;");
}

TEST_F(NPCSellManagerTest, AListIsAskedForOnceAndKept)
{
    // The constructor has asked already, so this second click must not send another request.
    Ask();
    EXPECT_EQ(TakeWishes(), Wishes{WishForList}) << "it is on its way";
    TellGoods(1, {{Potion}}, false);
    Clock::Advance(10'000);
    Ask();
    EXPECT_EQ(TakeWishes(), Wishes{WishForList}) << "the rest does not come any more";
    // It gets number 0 and not 1, so the half list from before the wait has been dropped.
    TellGoods(1, {{Potion}});
    EXPECT_EQ(TakeSeen(), "1: 0p;");

    Ask();
    EXPECT_EQ(TakeWishes(), Wishes{WishForVersion});
    // The version is still that of the kept list, so the shop opens from it without asking for the
    // goods. "closed" comes from the Ask before.
    TellVersion(1);
    EXPECT_EQ(TakeSeen(), "closed1: 0p;");
    TellVersion(1);
    EXPECT_EQ(TakeSeen(), "") << "he reads it already";

    Ask();
    TellVersion(2);
    // The first answer has already led to a request for the new list; the same answer again must
    // not lead to a second.
    TellVersion(2);
    EXPECT_EQ(TakeWishes(), (Wishes{WishForVersion, WishForList}));
    TellGoods(1, {{Sword}}, false, 2);
    EXPECT_EQ(TakeSeen(), "closed");
    TellGoods(1, {{Fang}}, true, 2);
    EXPECT_EQ(TakeSeen(), "1: 0s 1f;");

    Ask();
    TakeAway(Han);
    TakeSeen();
    TellVersion(2);
    EXPECT_EQ(TakeSeen(), "") << "he has gone";
}

TEST_F(NPCSellManagerTest, BuyingSendsWhatWasMeantOrSaysWhyNot)
{
    TellGoods(1, {{Potion, 25}, {Sword, 1, ForBoundMoney}, {Fang, 1}, {Ring, 0}}, true, 7);
    TakeWishes();
    // The id and the price of a key are not sent. They serve to compare what the player saw with
    // the list before anything is asked for.
    const auto wish = [](uint16_t index, uint16_t count) {
        return Wishes{WriteRecord(ShopBuyRequest{Han, 7, 1, index, count})};
    };
    constexpr GoodsKey potion{1, 0, Potion, 25}, sword{1, 1, Sword, 1, Currency::BindMoney}, fang{1, 2, Fang, 1},
        ring{1, 3, Ring, 0};
    // Five potions at 25 cost 125, so 124 is too little, and bound money does not help. Three
    // swords at 1 in bound money may be paid from both: 2 bound and 1 unbound suffice, 1 and 1 do
    // not. With both balances at their limit the sum must still count as enough. The last five
    // keys differ from the goods in one part each: tab, number, id, price and currency.
    const struct
    {
        GoodsKey Key;
        uint32_t Count, Money, BoundMoney;
        Wishes Sent;
        const char* Told = "";
    } cases[] = {
        {potion, 5, 125, 0, wish(0, 5)},
        {potion, 5, 124, Most, {}, "eNPCSellError_10"},
        {sword, 3, 1, 2, wish(1, 3)},
        {sword, 3, 1, 1, {}, "eNPCSellError_11"},
        {sword, 3, Most, Most, wish(1, 3)},
        {potion, 0, Most, 0, {}},
        {fang, 150, Most, 0, wish(2, 150)}, // three full stacks
        {fang, 151, Most, 0, {}, "eNPCSellError_5"},
        {fang, 65'536 + 1, Most, 0, {}}, // which the record would make 1
        {ring, 1, 0, 0, wish(3, 1)},
        {{2, 0, Potion, 25}, 1, Most, 0, {}, "eNPCSellError_3"},
        {{1, 4, Potion, 25}, 1, Most, 0, {}, "eNPCSellError_3"},
        {{1, 0, Fang, 25}, 1, Most, 0, {}, "eNPCSellError_3"},
        {{1, 0, Potion, 20}, 1, Most, 0, {}, "eNPCSellError_3"},
        {{1, 1, Sword, 1}, 1, Most, 0, {}, "eNPCSellError_3"}, // he has seen a price in other money
    };
    // Filled once for all cases, since buying sends a wish and puts nothing into the bag. Three
    // slots hold 150 fangs at 50 a stack.
    Fill(Bag, {{}, {}, {}});
    for (const auto& [key, count, money, boundMoney, sent, told] : cases)
    {
        SCOPED_TRACE(Format("%u of %u for %u each", count, key.Thing, key.Price));
        SetBalance(Currency::Money, money);
        SetBalance(Currency::BindMoney, boundMoney);
        Shop.Buy(key, count);
        EXPECT_EQ(TakeWishes(), sent);
        EXPECT_EQ(TakeTold(), told);
    }
    Shop.Close();
    Shop.Buy(potion, 1);
    EXPECT_TRUE(TakeWishes().empty());
}

TEST_F(NPCSellManagerTest, SellingHoldsTheThingOrSaysWhyNot)
{
    TellGoods(1, {{Potion}});
    TakeWishes();
    // The same two fangs, bound: they are paid for with bound money, so the other balance decides
    // whether there is room for the price.
    ItemRecord bound = std::get<ItemRecord>(MakeItem(Fang, 2));
    bound.IsBound = true;
    // The price must fit under the limit. Four potions bring 100, so a balance of Most - 100 takes
    // them and Most - 99 does not. A sword brings 40 in bound money, two fangs bring 20. A star in
    // After means that the thing is held.
    const struct
    {
        ThingRecord Thing;
        uint32_t Money, BoundMoney;
        const char *After, *Told = "";
    } cases[] = {
        {MakeItem(Potion, 4), Most - 100, Most, "p4*"}, {MakeItem(Potion, 4), Most - 99, 0, "p4", "eNPCSellError_8"},
        {MakePiece(Sword), Most, Most - 40, "s*"},      {MakePiece(Sword), 0, Most - 39, "s", "eNPCSellError_9"},
        {MakeItem(Fang, 2), Most - 20, Most, "f2*"},    {bound, Most, Most - 20, "f2*"},
        {bound, 0, Most, "f2", "eNPCSellError_9"},      {MakePiece(Helmet), 0, 0, "h", "eNPCSellError_6"},
        {MakePiece(Ring), 0, 0, "r", "eNPCSellError_6"}};
    for (const auto& [thing, money, boundMoney, after, told] : cases)
    {
        SCOPED_TRACE(after);
        SetBalance(Currency::Money, money);
        SetBalance(Currency::BindMoney, boundMoney);
        Fill(Bag, {{}, thing});
        Shop.Sell({Bag, 1});
        Shop.Sell({Bag, 1}); // it is on its way
        const bool isSold = Show().ends_with('*');
        const std::vector<std::byte> wish =
            WriteRecord(ShopSellRequest{Han, {Bag, 1}, FindThing({Bag, 1})->GetCount()});
        EXPECT_EQ(Show(), std::string("- ") + after);
        EXPECT_EQ(TakeWishes(), isSold ? Wishes{wish} : Wishes());
        // A refused sale leaves the thing free, so the second try gives its reason again.
        EXPECT_EQ(TakeTold(), isSold ? "" : std::string(told) + told);
        TellGame(ShopSellAnswer{{Bag, 1}}); // the server does not want it after all
        EXPECT_FALSE(FindThing({Bag, 1})->IsLocked());
    }
}

TEST_F(NPCSellManagerTest, HeReadsWhatHeHasGot)
{
    LoadTexts({}, "<A name='SellCueInfo1' string='{%num} {%name} {%Gold} {%Silver} {%Copper}'/>"
                  "<A name='SellCueInfo2' string='{%num} {%name} {%Gold} {%Silver} {%Copper} bound'/>");
    // Five potions at 25 make 125 copper, which is 1 silver and 25 copper.
    TellGame(ShopSale{Potion, 5});
    EXPECT_EQ(TakeTold(), "5 p 0 1 25");
    TellGame(ShopSale{Sword, 1});
    EXPECT_EQ(TakeTold(), "1 s 0 0 40 bound");
}

TEST_F(NPCSellManagerTest, TheRightOneOfSixComesBack)
{
    TellGoods(1, {{Potion}});
    Fill(Bag, {MakeItem(Fang), {}});
    SetBalance(Currency::Money, 1000);
    Send(MakeContent(ContainerType::BuyBack, {MakeItem(Potion), MakeItem(Unknown), MakeItem(Potion, 3)}));
    // With these there are seven, and the list holds six: the oldest, the single potion, falls
    // out. New ones go to the end, although the record names place 0.
    for (const ThingRecord& thing : {MakePiece(Sword), MakeItem(Potion, 5), MakeItem(Potion, 6), MakeItem(Potion, 7)})
    {
        TellGame(ThingAdded{{ContainerType::BuyBack, 0}, thing});
    }
    EXPECT_EQ(ShowBuyBack(), "- p3 s1 p5 p6 p7 ");
    // Seven at once are more than the list can have, so the record changes nothing.
    Send(MakeContent(ContainerType::BuyBack, std::vector(7, MakeItem(Potion))));
    EXPECT_EQ(ShowBuyBack(), "- p3 s1 p5 p6 p7 ");
    TakeWishes();

    const auto wish = [](uint8_t index) { return Wishes{WriteRecord(BuyBackRequest{Han, index})}; };
    Shop.BuyBack(3);
    Shop.BuyBack(3); // until the first has come, that may be another one
    EXPECT_EQ(TakeWishes(), wish(3));
    TellGame(ThingRemoved{.Place = {ContainerType::BuyBack, 3}});
    EXPECT_EQ(ShowBuyBack(), "- p3 s1 p6 p7 ");
    // Place 3 now holds the six potions, which the player did not mean. Clicks are ignored until
    // 500 ms have passed.
    Shop.BuyBack(3); // the second click of a double one
    EXPECT_EQ(TakeWishes(), Wishes());
    Clock::Advance(500);
    Shop.BuyBack(3);
    EXPECT_EQ(TakeWishes(), wish(3));
    Clock::Advance(10'000); // the server has refused, and says nothing
    Shop.BuyBack(4);
    EXPECT_EQ(TakeWishes(), wish(4));
    TellGame(ThingRemoved{.Place = {ContainerType::BuyBack, 4}});

    Fill(Bag, {MakeItem(Fang), MakeItem(Fang)});
    Shop.Sell({Bag, 0}); // which moves the others
    Shop.Sell({Bag, 1}); // and so does this
    TellGame(ShopSellAnswer{{Bag, 0}});
    Clock::Advance(500);
    // One sale is still without an answer and may yet shift the list, so nothing is asked for: the
    // two wishes are the two sales.
    Shop.BuyBack(1);
    EXPECT_EQ(TakeWishes().size(), 2u);
    TellGame(ShopSellAnswer{{Bag, 1}});
    Fill(Bag, {MakeItem(Fang), {}});

    Shop.BuyBack(0); // nobody knows what it is
    // Four are left, at the places 0 to 3.
    Shop.BuyBack(4);
    // Three potions cost 75 to get back, one more than he has.
    SetBalance(Currency::Money, 74);
    Shop.BuyBack(1);
    EXPECT_EQ(TakeTold(), "eNPCSellError_4");
    SetBalance(Currency::BindMoney, 1);
    Shop.BuyBack(1);
    EXPECT_EQ(TakeTold(), "eNPCSellError_4") << "it was paid with money";
    SetBalance(Currency::Money, 75);
    // The price is there now, but the only slot is taken.
    Fill(Bag, {MakeItem(Fang)});
    Shop.BuyBack(1);
    EXPECT_EQ(TakeTold(), "eNPCSellError_5");
    EXPECT_TRUE(TakeWishes().empty());
}

// However the server tells that it is.
TEST_F(NPCSellManagerTest, TheNextOneComesBackAsSoonAsTheListIsUpToDate)
{
    TellGoods(1, {{Potion}});
    SetBalance(Currency::Money, 1000);
    constexpr auto sold = ContainerType::BuyBack;
    const auto tellAll = [] { Send(MakeContent(sold, {MakeItem(Potion), MakeItem(Potion, 2)})); };
    const auto tellGone = [](ContainerType container) { TellGame(ThingRemoved{.Place = {container, 0}}); };
    // Each change ends the wait for the last request or sale, so the next BuyBack goes out after
    // 500 ms instead of after the long wait for a silent server.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"one has left it",
         [&]
         {
             Shop.BuyBack(0);
             tellGone(sold);
         }},
        {"all of it is told",
         [&]
         {
             Shop.BuyBack(0);
             tellAll();
         }},
        {"one has come into it",
         [&]
         {
             Shop.Sell({Bag, 0});
             tellGone(Bag);
             TellGame(ThingAdded{{sold, 0}, MakeItem(Fang)});
         }},
    };
    for (const auto& [name, change] : changes)
    {
        SCOPED_TRACE(name);
        Fill(Bag, {MakeItem(Fang), {}});
        tellAll();
        change();
        Clock::Advance(500); // or it is a double click
        TakeWishes();
        Shop.BuyBack(0);
        EXPECT_EQ(TakeWishes(), Wishes{WriteRecord(BuyBackRequest{Han, 0})});
        // Answers the request of this round, and the pause keeps the next round's click from
        // counting as a double one.
        tellAll();
        Clock::Advance(500);
    }
}
