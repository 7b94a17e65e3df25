/*
 * Plays the server to the mall: lists of goods arrive in parts, and the fixture listens to what
 * the hero would then see. Opening asks for the list, or only for its version if a whole list is
 * kept, and the mall shows itself when the answer is complete. A list with a gap, a cut or a
 * change of version is shown as far as it goes but asked for again next time. Buying and trying on
 * compare a key, made from what he saw, with the goods as they are now.
 */
#include "logic/bag/BagManage.h"
#include "logic/trade/MallManager.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

namespace
{
constexpr uint32_t Most = CurrencyManager::MostMoney;
constexpr MallType Mall = MallType::Common, OtherMall = MallType::Welfare;

// The hero has asked the mall what it has.
class MallManagerTest : public ThingsTest, protected IMallEvent
{
protected:
    using Wishes = std::vector<std::vector<std::byte>>;

    // The numbers follow the order of the balances in SetBalances(). A 5, used in one test, is a
    // currency that the mall does not know.
    static constexpr uint8_t ForMoney = 1, ForBoundMoney = 2, ForCrystals = 3, ForBoundCrystals = 4;

    MallManagerTest()
    {
        std::string texts;
        // Each error reads as its bare number, so a test expects "20" for MallError_20.
        for (int error : {1, 2, 3, 4, 5, 6, 20, 21, 22, 23, 24})
        {
            texts += Format("<A name='MallError_%d' string='%d'/>", error, error);
        }
        LoadTexts({}, texts);
        Begin<BagManage>();
        Balances.SetUp();
        Malls.SetUp();
        // The listener is added before the mall opens, so that it misses nothing. Opening sends
        // the first request, which a test finds in its first TakeWishes().
        Malls.AddListener(this);
        Malls.Open(Mall);
    }
    ~MallManagerTest() override { MallManager::Destroy(); }

    struct Offer
    {
        uint32_t Thing, Price = 25;
        uint8_t PaidWith = ForMoney;
    };
    // One record of a list. First is the index of its first offer within the tab, so parts of a
    // tab have to join without a gap, and IsLast ends the whole list, not just the tab.
    struct Part
    {
        uint8_t Tab;
        uint16_t First;
        std::vector<Offer> Offers;
        bool IsLast = true;
        uint16_t Version = 1;
        size_t Lost = 0; // things at the end
        // The colons are needed, because the member has the same name as the constant.
        MallType Mall = ::Mall;
    };
    static std::vector<std::byte> Write(const Part& part)
    {
        MallGoods goods{.Mall = part.Mall,
                        .Tab = part.Tab,
                        .First = part.First,
                        .Version = part.Version,
                        .IsLast = part.IsLast,
                        .Page = {}};
        size_t lost = 0;
        for (size_t i = 0; i < part.Offers.size(); ++i)
        {
            const Offer& offer = part.Offers[i];
            const ThingRecord thing = offer.Thing < Sword ? MakeItem(offer.Thing) : MakePiece(offer.Thing);
            goods.Page.Add(offer.PaidWith, offer.Price, thing);
            // Adds up the bytes of the last things, which are then cut off the end of the record.
            // With two offers and one lost, 0 + 1 is below 2 and the first is kept, while 1 + 1 is
            // not and the second is cut.
            lost += i + part.Lost < part.Offers.size() ? 0 : WriteFields(thing).size();
        }
        std::vector<std::byte> bytes = WriteRecord(std::move(goods));
        bytes.resize(bytes.size() - lost);
        return bytes;
    }
    static void TellGoods(const Part& part) { Send(Write(part)); }
    static void TellVersion(uint16_t version, MallType mall = Mall) { TellGame(MallVersion{mall, version}); }
    static void SetBalances(const std::array<uint32_t, 4>& amounts)
    {
        // Cases give their four balances in this order.
        constexpr Currency currencies[] = {Currency::Money, Currency::BindMoney, Currency::Crystal,
                                           Currency::BindCrystal};
        for (size_t i = 0; i < amounts.size(); ++i)
        {
            SetBalance(currencies[i], amounts[i]);
        }
    }

    // What he sees then, with the numbers that the server knows it by.
    void OnMallOpened(MallType mall, bool isOpen) override
    {
        // A closed mall has no tabs to go through, so "closed" stands alone, and what opens next
        // follows it directly, as in "closed1: 0p;".
        Seen += isOpen ? "" : "closed";
        for (uint8_t tab : isOpen ? Malls.GetGoods(mall).GetTabs() : std::vector<uint8_t>())
        {
            Seen += Format("%u:", tab);
            for (const Goods& goods : Malls.GetGoods(mall).GetGoods(tab))
            {
                Seen += Format(" %u", goods.Index) + WideToUtf8(goods.Sample->GetName());
            }
            Seen += ";";
        }
    }
    std::string TakeSeen() { return std::exchange(Seen, {}); }
    Wishes TakeWishes() { return Server.TakeSent(); }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    MallManager& Malls = Begin<MallManager>();
    std::string Seen;
    const std::vector<std::byte> WishForList = WriteRecord(MallGoodsRequest{Mall}),
                                 WishForVersion = WriteRecord(MallVersionRequest{Mall});
};
}

TEST_F(MallManagerTest, AListIsAskedForOnceAndKept)
{
    // The constructor has asked already, so this second opening must not send another request.
    Malls.Open(Mall);
    EXPECT_EQ(TakeWishes(), Wishes{WishForList}) << "it is on its way";
    // Nothing is shown before the last part, and a part that comes twice adds its goods once.
    TellGoods({1, 0, {{Potion}, {Sword}}, false});
    TellGoods({1, 0, {{Potion}, {Sword}}, false}); // twice
    TellGoods({1, 2, {{Fang}}, false});
    EXPECT_EQ(TakeSeen(), "");
    TellGoods({2, 0, {{Helmet}}});
    EXPECT_EQ(TakeSeen(), "1: 0p 1s 2f;2: 0h;");
    TellGoods({2, 1, {{Helmet}}});
    EXPECT_EQ(TakeSeen(), "") << "nobody has asked for it";

    Malls.Open(Mall);
    EXPECT_EQ(TakeWishes(), Wishes{WishForVersion});
    // The version is 65'537 here, whose lower half is 1, the version of the list that is kept. So
    // the list counts as current and is shown without asking for it.
    Tell(MallVersion::Identifier, {int(Mall), 0, 0, 0, 1, 0, 1, 0}); // lists have only the lower half of its number
    EXPECT_EQ(TakeSeen(), "closed1: 0p 1s 2f;2: 0h;");
    TellVersion(1);
    EXPECT_EQ(TakeSeen(), "") << "it would turn back his page";

    // Two notices of a newer version lead to one request. The new list replaces the old one as a
    // whole, so tab 2 is gone.
    TellVersion(2); // while he looks
    TellVersion(2);
    EXPECT_EQ(TakeWishes(), Wishes{WishForList});
    TellGoods({1, 0, {{Ring}}, true, 2});
    EXPECT_EQ(TakeSeen(), "1: 0r;");

    Malls.Open(Mall);
    TakeSeen();
    // He asked for the version only, but a list that comes instead is taken as the answer.
    TellGoods({1, 0, {{Sword}}, false, 3}); // in place of the version
    TellGoods({1, 1, {{Fang}}, true, 3});
    EXPECT_EQ(TakeSeen(), "1: 0s 1f;");
}

TEST_F(MallManagerTest, WhatIsDamagedOrLostIsAskedForAgain)
{
    // Only the potion is left in each: the sword has lost its bytes, the fang would leave a gap at
    // index 1, and the last part belongs to version 2.
    const std::vector<Part> lists[] = {
        {{1, 0, {{Potion}, {Sword}}, true, 1, 1}},        // a thing is cut off
        {{1, 0, {{Potion}}, false}, {1, 2, {{Fang}}}},    // a record has not come
        {{1, 0, {{Potion}}, false}, {1, 1, {}, true, 2}}, // it has changed meanwhile
    };
    for (const std::vector<Part>& list : lists)
    {
        std::ranges::for_each(list, TellGoods);
        EXPECT_EQ(TakeSeen(), "1: 0p;");
        TakeWishes();
        // A whole list would lead to a request for its version; the request for the list shows
        // that this one was not kept. It also makes the next round's parts expected.
        Malls.Open(Mall);
        EXPECT_EQ(TakeWishes(), Wishes{WishForList});
        TakeSeen();
    }
}

TEST_F(MallManagerTest, AListThatIsCutIsNeverKept)
{
    const std::vector<std::byte> whole = Write({1, 0, {{Potion}, {Sword}}});
    for (size_t size = NetMessage::HeaderSize; size < whole.size(); ++size)
    {
        // A record that was dropped leaves the request of the round before without an answer.
        // Moving the clock on keeps this round from depending on it.
        Clock::Advance(10'000);
        Malls.Open(Mall);
        TakeSeen();
        Send(std::span(whole).first(size));
        const std::string seen = TakeSeen();
        // The sword is the last thing in the record, so no cut length may show it.
        EXPECT_TRUE(seen.empty() || seen == "1:;" || seen == "1: 0p;") << size << seen;
        EXPECT_FALSE(Malls.GetGoods(Mall).IsWhole()) << size;
    }
}

TEST_F(MallManagerTest, OnlyTheMallThatHeWantsOpens)
{
    // Only the mall asked for last may open, so the list and version of the first one change
    // nothing.
    Malls.Open(OtherMall);
    TellGoods({1, 0, {{Potion}}});
    TellVersion(1);
    EXPECT_EQ(TakeSeen(), "") << "he has gone on";
    TellGoods({.Tab = 3, .First = 0, .Offers = {{Ring}}, .Mall = OtherMall});
    EXPECT_EQ(TakeSeen(), "3: 0r;");
    // This mall is not the open one, so closing it tells nobody. After the other is closed, late
    // records for it or for malls that do not exist stay without effect, which leaves a single
    // "closed".
    Malls.Close(Mall);
    EXPECT_EQ(TakeSeen(), "");
    Malls.Close(OtherMall);
    TellVersion(1, OtherMall);
    for (int mall : {0, 3, 255})
    {
        TellGoods({.Tab = 1, .First = 0, .Offers = {{Potion}}, .Mall = MallType(mall)});
        TellVersion(1, MallType(mall));
    }
    EXPECT_EQ(TakeSeen(), "closed");
}

TEST_F(MallManagerTest, BuyingSendsWhatWasMeantOrSaysWhyNot)
{
    TellGoods({1,
               0,
               {{Potion, 25},
                {Sword, 30, ForBoundMoney},
                {Fang, 3, ForCrystals},
                {Ring, 4, ForBoundCrystals},
                {Helmet, 1, 5},
                {Fang, 70'000}},
               true,
               7});
    // Drops the request for the list, so the cases see only purchases.
    TakeWishes();
    const auto wish = [](uint16_t index, uint16_t count) {
        return Wishes{WriteRecord(MallBuyRequest{Mall, 7, 1, index, count})};
    };
    // Each key repeats what the list said about its goods. The currency is money and the number
    // for one price is one unless given.
    constexpr GoodsKey potion{1, 0, Potion, 25}, sword{1, 1, Sword, 30, Currency::BindMoney},
        fang{1, 2, Fang, 3, Currency::Crystal}, ring{1, 3, Ring, 4, Currency::BindCrystal}, gold{1, 5, Fang, 70'000};
    // Money makes up for missing bound money: 10 and 20 pay for the sword at 30, while 9 and 20 do
    // not. Bound crystals are not replaced by anything else. The fangs for 70'000 would not fit in
    // the bag either, but the lack of money is told first. A count of 0 or above 16 bits is
    // dropped without a text.
    const struct
    {
        GoodsKey Key;
        uint32_t Count;
        std::array<uint32_t, 4> Balances;
        Wishes Sent;
        const char* Told = "";
    } cases[] = {
        {potion, 5, {125, 0, 0, 0}, wish(0, 5)},
        {potion, 5, {124, Most, Most, Most}, {}, "1"},
        {sword, 1, {10, 20, 0, 0}, wish(1, 1)},
        {sword, 1, {9, 20, Most, Most}, {}, "2"},
        {fang, 2, {0, 0, 6, 0}, wish(2, 2)},
        {fang, 2, {Most, Most, 5, Most}, {}, "3"},
        {ring, 1, {0, 0, 0, 4}, wish(3, 1)},
        {ring, 1, {Most, Most, Most, 3}, {}, "4"},
        {fang, 151, {0, 0, Most, 0}, {}, "5"},                                   // three stacks and one
        {gold, 61'357, {Most, 0, 0, 0}, {}, "1"},                                // 22704 more than 32 bits hold
        {potion, 0, {Most, 0, 0, 0}, {}},                                        //
        {potion, 65'536 + 1, {Most, 0, 0, 0}, {}},                               // which the record would make 1
        {{1, 0, Potion, 20}, 1, {Most, 0, 0, 0}, {}, "20"},                      // he has seen another price
        {{1, 0, Potion, 25, Currency::Money, 10}, 1, {Most, 0, 0, 0}, {}, "20"}, // and ten for it
        {{1, 0, Fang, 25}, 1, {Most, 0, 0, 0}, {}, "20"},
        {{1, 1, Sword, 30}, 1, {Most, 0, 0, 0}, {}, "20"},
        {{1, 4, Helmet, 1}, 1, {Most, 0, 0, 0}, {}, "20"}, // nobody knows that money
        {{2, 0, Potion, 25}, 1, {Most, 0, 0, 0}, {}, "20"},
    };
    // Three empty slots hold 150 fangs at 50 each, so 151 are one too many.
    Fill(Bag, {{}, {}, {}});
    for (const auto& [key, count, balances, sent, told] : cases)
    {
        SCOPED_TRACE(Format("%u of %u for %u each", count, key.Thing, key.Price));
        SetBalances(balances);
        Malls.Buy(Mall, key, count);
        EXPECT_EQ(TakeWishes(), sent);
        EXPECT_EQ(TakeTold(), told);
    }
}

TEST_F(MallManagerTest, WhatFitsHimCanBeTriedOn)
{
    TellGoods({1, 0, {{Potion}, {FineSword}}});
    constexpr GoodsKey sword{1, 1, FineSword, 25};
    const struct
    {
        std::optional<GoodsKey> Key;
        RoleLook Look;
        // Each row with the FineSword puts one more thing right, which shows the order of the
        // checks: class first, then race, then sex. The potion fails before them, as it cannot be
        // worn.
        const char* Told;
    } cases[] = {{{}, {.Sex = 1, .Race = 2, .Job = 1}, "20"},
                 {GoodsKey{1, 1, Sword, 25}, {.Sex = 1, .Race = 2, .Job = 1}, "20"},
                 {GoodsKey{1, 0, Potion, 25}, {.Sex = 1, .Race = 2, .Job = 1}, "21"},
                 {sword, {.Sex = 2, .Race = 1, .Job = 2}, "22"},
                 {sword, {.Sex = 2, .Race = 1, .Job = 1}, "23"},
                 {sword, {.Sex = 2, .Race = 2, .Job = 1}, "24"},
                 {sword, {.Sex = 1, .Race = 2, .Job = 1}, ""}};
    for (const auto& [key, look, told] : cases)
    {
        // The sword asks for level 5, but at level 1 he may still try it on.
        Hero.SetRole({.Name = u"Hero", .Level = 1, .Look = look});
        const Equipment* piece = Malls.FindPieceToTry(Mall, key);
        EXPECT_EQ(TakeTold(), told);
        // A piece comes back exactly when nothing was told.
        EXPECT_EQ(piece != nullptr, std::string_view(told).empty());
    }
}
