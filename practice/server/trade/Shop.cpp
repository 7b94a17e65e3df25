/*
 * Shows and sells the goods of three fixed tabs, the same for whichever merchant is asked, and
 * buys things from the player. What he sells goes into the Sold list of his belongings, from which
 * BuyBack returns it for the price he got. That list and the client's buy-back container have to
 * agree, since BuyBack is asked for by index; OnPlayerCame therefore sends the whole list, and
 * later changes are told one by one.
 */
#include "practice/server/trade/Shop.h"

#include "practice/server/Field.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"
#include "records/ContainerRecords.h"

#include <algorithm>

namespace
{
// Goes out with the goods and comes back with each purchase, where another number is ignored.
// Indexes into the tabs mean the same thing only as long as the tables do not change under one
// version.
constexpr uint16_t Version = 1;
constexpr size_t MostBuyBacks = 6;

// The smith has whatever the other people need for their work.
struct PracticeGoods
{
    uint32_t Thing, Price;
    bool IsForBoundMoney = false;
};
constexpr PracticeGoods Supplies[] = {{8001, 50, true},  {8002, 60, true}, {8003, 10, true}, {20002, 700},
                                      {20007, 700},      {20008, 700},     {20009, 700},     {20010, 110},
                                      {20011, 110},      {20030, 80},      {8100, 200},      {8104, 20},
                                      {8102, 100, true}, {20020, 800},     {20023, 800},     {20021, 800}};
constexpr PracticeGoods Tools[] = {{8101, 150}, {8110, 150}, {8111, 250},       {8112, 80},  {8113, 80},  {8114, 400},
                                   {8115, 100}, {9201, 500}, {9301, 500},       {9401, 500}, {8120, 100}, {8121, 60},
                                   {8130, 300}, {8131, 300}, {8140, 400, true}, {8150, 100}, {8151, 300}};
constexpr PracticeGoods ForCompanions[] = {{8200, 400}, {8201, 80},  {8202, 60},  {8203, 20},  {8204, 20},  {8205, 25},
                                           {8206, 40},  {8207, 30},  {8208, 30},  {8209, 150}, {8210, 200}, {8211, 100},
                                           {8212, 35},  {8220, 900}, {8221, 600}, {8222, 90},  {8223, 90},  {8224, 120},
                                           {8230, 250}, {8240, 60},  {8241, 200}};
constexpr std::span<const PracticeGoods> Tabs[] = {Supplies, Tools, ForCompanions};
}

void PracticeShop::OnPlayerCame()
{
    const std::deque<ThingRecord>& sold = Field.GetPlayer().Belongings.Sold;
    Field.Tell(ContainerContent{.Container = ContainerType::BuyBack, .Things = {sold.begin(), sold.end()}});
}

PracticeShop::PracticeShop(PracticeField& field) : PracticeArea(field)
{
    On(&PracticeShop::TellGoods);
    On(&PracticeShop::TellVersion);
    On(&PracticeShop::Buy);
    On(&PracticeShop::Sell);
    On(&PracticeShop::BuyBack);
}

void PracticeShop::TellVersion(const ShopVersionRequest& request)
{
    Field.Tell(ShopVersion{request.Npc, Version});
}

void PracticeShop::TellGoods(const ShopGoodsRequest& request)
{
    for (size_t tab = 0; tab < std::size(Tabs); ++tab)
    {
        for (size_t first = 0; first < Tabs[tab].size(); first += GoodsPage::Most)
        {
            const size_t count = std::min(GoodsPage::Most, Tabs[tab].size() - first);
            // Tabs are numbered from 1 for the client, and Buy takes the 1 off again. Only the
            // final page of the final tab carries IsLast.
            ShopGoods goods{.Npc = request.Npc,
                            .Tab = uint8_t(tab + 1),
                            .Version = Version,
                            .IsLast = tab + 1 == std::size(Tabs) && first + count == Tabs[tab].size(),
                            .Page = {}};
            for (const PracticeGoods& each : Tabs[tab].subspan(first, count))
            {
                // The currency is sent as a number: 1 for money, 1 + true = 2 for bound money.
                goods.Page.Add(uint8_t(1 + each.IsForBoundMoney), each.Price,
                               Field.Get<PracticeThings>().GetTable().Make(each.Thing));
            }
            Field.Tell(std::move(goods));
        }
    }
}

void PracticeShop::Buy(const ShopBuyRequest& request)
{
    // Tab 0 wraps around to a huge unsigned number, so the range check below refuses it along with
    // tabs beyond the third.
    const size_t tab = request.Tab - 1u;
    if (request.Version != Version || tab >= std::size(Tabs) || request.Index >= Tabs[tab].size() || request.Count == 0)
    {
        return;
    }
    const PracticeGoods& goods = Tabs[tab][request.Index];
    const Currency currency = goods.IsForBoundMoney ? Currency::BindMoney : Currency::Money;
    if (Field.Get<PracticePurse>().Buy(goods.Thing, request.Count, goods.Price, currency))
    {
        Field.Tell(ShopPurchase{goods.Thing, request.Count});
    }
}

void PracticeShop::Sell(const ShopSellRequest& request)
{
    const ThingPlace& place = request.Place;
    ThingRecord* slot = Field.GetPlayer().Belongings.FindInBag(place);
    const ThingAttribute* kind = Field.Get<PracticeThings>().GetTable().Find(slot);
    if (kind && kind->Sale)
    {
        // Copied before Change empties the slot, because the price, the buy-back list and the
        // notices still need the thing.
        const ThingRecord thing = *slot;
        Field.Get<PracticeThings>().Change(place, {});
        // Paid for the whole stack: ten pieces at 5 each bring 50. BuyBack works out its price by
        // the same formula, so the two have to be changed together.
        Field.Get<PracticePurse>().Earn(Currency::Money, kind->SaleCurrencyNum * GetCount(thing));
        std::deque<ThingRecord>& sold = Field.GetPlayer().Belongings.Sold;
        sold.push_back(thing);
        // The seventh sale pushes out the oldest thing, which can then no longer be bought back.
        if (sold.size() > MostBuyBacks)
        {
            sold.pop_front();
        }
        Field.Tell(ThingAdded{{ContainerType::BuyBack, 0}, thing});
        Field.Tell(ShopSale{GetHead(thing)->Id, uint16_t(GetCount(thing))});
    }
    // Sent for a refused sale too, so each request gets an answer.
    Field.Tell(ShopSellAnswer{place});
}

void PracticeShop::BuyBack(const BuyBackRequest& request)
{
    const uint8_t index = request.Index;
    std::deque<ThingRecord>& sold = Field.GetPlayer().Belongings.Sold;
    if (index >= sold.size())
    {
        return;
    }
    const ThingRecord thing = sold[index];
    const uint32_t price = Field.Get<PracticeThings>().GetTable().Find(&thing)->SaleCurrencyNum * GetCount(thing);
    // Room is checked before Pay, so that nobody pays for a thing that does not fit. If either
    // fails, the thing stays in the list.
    if (!Field.Get<PracticeThings>().HasRoomFor(thing) || !Field.Get<PracticePurse>().Pay(Currency::Money, price))
    {
        return;
    }
    Field.Get<PracticeThings>().Give(thing);
    // The things behind it move down by one, so the index in the next request has to count without
    // it.
    sold.erase(sold.begin() + ptrdiff_t(index));
    Field.Tell(ThingRemoved{.Place = {ContainerType::BuyBack, index}});
}
