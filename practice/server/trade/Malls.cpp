/*
 * Sells the goods of fixed tables in two malls and turns crystals into money. A client learns the
 * version and the pages of goods first, then buys by mall, tab and index, and each purchase is
 * checked against the same tables and paid through PracticePurse. Nothing is kept between requests
 * except the conversion rate, which is read once.
 */
#include "practice/server/trade/Malls.h"

#include "logic/trade/CurrencyConversionMgr.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
// Buyers name goods by their index in a tab, so whoever reorders or changes the tables has to
// raise this. Otherwise a client that still holds the old list would get something else than it
// shows.
constexpr uint16_t Version = 1;

// As records number them, from 1 on.
constexpr std::array Currencies{Currency::Money, Currency::BindMoney, Currency::Crystal, Currency::BindCrystal};

struct PracticeGoods
{
    uint32_t Thing, Price;
    Currency PaidWith = Currency::Money;
};
using enum Currency;
constexpr PracticeGoods Supplies[] = {{8001, 55},
                                      {8002, 65},
                                      {8003, 12, BindMoney},
                                      {8100, 220},
                                      {8101, 3, Crystal},
                                      {8110, 170, BindMoney},
                                      {8111, 280, BindMoney},
                                      {8112, 90},
                                      {8113, 90},
                                      {8114, 10, Crystal},
                                      {8115, 110},
                                      {8120, 110},
                                      {8121, 70},
                                      {8130, 8, Crystal},
                                      {8131, 8, Crystal},
                                      {8102, 120, BindMoney},
                                      {8140, 5, Crystal}};
// The separators only make the prices easier to read: 1'20 is 120 and 15'00 is 1500.
constexpr PracticeGoods Clothes[] = {{20010, 1'20}, {20011, 1'20},        {20030, 90, BindMoney},
                                     {20002, 7'50}, {20003, 80, Crystal}, {20022, 15'00}};
constexpr PracticeGoods Gifts[] = {{9201, 5, BindCrystal},   {9301, 5, BindCrystal}, {9401, 5, BindCrystal},
                                   {9202, 25, Crystal},      {9302, 25, Crystal},    {9402, 25, Crystal},
                                   {20040, 12, BindCrystal}, {20041, 12, Crystal},   {8001, 1, BindCrystal}};

struct MallTab
{
    MallType Mall;
    uint8_t Number;
    std::span<const PracticeGoods> Goods;
};
constexpr MallTab Tabs[] = {
    {MallType::Common, 1, Supplies}, {MallType::Common, 2, Clothes}, {MallType::Welfare, 3, Gifts}};
}

PracticeMalls::PracticeMalls(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeMalls::Convert);
    On(&PracticeMalls::OnVersionWanted);
    On(&PracticeMalls::TellGoods);
    On(&PracticeMalls::Buy);
}

void PracticeMalls::TellVersion(MallType mall)
{
    Field.Tell(MallVersion{mall, Version});
}

void PracticeMalls::TellGoods(const MallGoodsRequest& request)
{
    // Searched from the back to find the mall's final tab, whose final page alone gets IsLast. For
    // MallType::Common that is tab 2. A mall without tabs gives rend, but then no page is built
    // below and last is not dereferenced.
    const auto last = std::ranges::find(std::rbegin(Tabs), std::rend(Tabs), request.Mall, &MallTab::Mall);
    for (const MallTab& tab : Tabs)
    {
        for (size_t first = 0; tab.Mall == request.Mall && first < tab.Goods.size(); first += GoodsPage::Most)
        {
            // The last page takes the rest: if Most were 10, the 17 supplies would go out as 10
            // and 7, with First at 0 and 10.
            const size_t count = std::min(GoodsPage::Most, tab.Goods.size() - first);
            MallGoods goods{.Mall = tab.Mall,
                            .Tab = tab.Number,
                            .First = uint16_t(first),
                            .Version = Version,
                            .IsLast = &tab == &*last && first + count == tab.Goods.size(),
                            .Page = {}};
            for (const PracticeGoods& each : tab.Goods.subspan(first, count))
            {
                // The position counted from 1, so Crystal, third in Currencies, becomes 3.
                const auto currency = std::ranges::find(Currencies, each.PaidWith) - Currencies.begin() + 1;
                goods.Page.Add(uint8_t(currency), each.Price, Field.Get<PracticeThings>().GetTable().Make(each.Thing));
            }
            Field.Tell(std::move(goods));
        }
    }
}

void PracticeMalls::Buy(const MallBuyRequest& request)
{
    if (request.Version != Version)
    {
        return TellVersion(request.Mall); // so that he sees what there is now
    }
    const auto tab = std::ranges::find_if(Tabs, [&](const MallTab& each)
                                          { return each.Mall == request.Mall && each.Number == request.Tab; });
    if (tab == std::end(Tabs) || request.Index >= tab->Goods.size() || request.Count == 0)
    {
        return;
    }
    const PracticeGoods& goods = tab->Goods[request.Index];
    if (Field.Get<PracticePurse>().Buy(goods.Thing, request.Count, goods.Price, goods.PaidWith))
    {
        Field.Tell(MallPurchase{goods.Thing, request.Count});
    }
}

void PracticeMalls::Convert(const ConversionRequest& request)
{
    const uint32_t crystals = request.Crystals;
    static const uint32_t value = CurrencyConversionMgr::ReadRate(ReadPracticeTable("Currency/CurrencyChangeRate.xml"));
    // Widened before multiplying, so that CanEarn sees the true sum. At a rate of 100, 50,000,000
    // crystals give 5,000,000,000, which 32 bits cannot hold.
    const uint64_t money = uint64_t(value) * crystals;
    // Pay stands last because it takes the crystals; by then it is settled that the money is not
    // zero and can be received. Zero crystals are refused by the first test.
    const bool isDone = money != 0 && Field.Get<PracticePurse>().CanEarn(Currency::Money, money) &&
                        Field.Get<PracticePurse>().Pay(Currency::Crystal, crystals);
    if (isDone)
    {
        Field.Get<PracticePurse>().Earn(Currency::Money, uint32_t(money));
    }
    Field.Tell(ConversionAnswer{isDone, crystals});
}
