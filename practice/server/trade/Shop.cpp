#include "practice/server/trade/Shop.h"

#include "logic/thing/ContainerRecords.h"
#include "practice/server/Field.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint16_t Version = 1;
constexpr size_t MostBuyBacks = 6;

// The smith has whatever the other people need for their work.
struct PracticeGoods
{
    uint32_t Thing, Price;
    bool IsForBoundMoney = false;
};
constexpr PracticeGoods Supplies[] = {{8001, 50, true}, {8002, 60, true}, {8003, 10, true},  {20002, 700}, {20010, 120},
                                      {20030, 90},      {8100, 200},      {8102, 100, true}, {8104, 20}};
constexpr PracticeGoods Tools[] = {{8101, 150}, {8110, 150}, {8111, 250},       {8112, 80},  {8113, 80},  {8114, 400},
                                   {8115, 100}, {9201, 500}, {9301, 500},       {9401, 500}, {8120, 100}, {8121, 60},
                                   {8130, 300}, {8131, 300}, {8140, 800, true}, {8150, 100}, {8151, 300}};
constexpr PracticeGoods ForCompanions[] = {{8200, 400}, {8201, 80},  {8202, 60},  {8203, 20},  {8204, 20},  {8205, 25},
                                           {8206, 40},  {8207, 30},  {8208, 30},  {8209, 150}, {8210, 200}, {8211, 100},
                                           {8212, 35},  {8220, 900}, {8221, 600}, {8222, 90},  {8223, 90},  {8224, 120},
                                           {8230, 250}, {8240, 60},  {8241, 200}};
constexpr std::span<const PracticeGoods> Tabs[] = {Supplies, Tools, ForCompanions};
}

void PracticeShop::OnPlayerCame()
{
    const std::deque<ThingRecord>& sold = Field.GetPlayer().Belongings.Sold;
    PracticeRecord record(21509);
    record.At(4).Write(ContainerType::BuyBack);
    record.At(6).Write(uint8_t(sold.size()));
    ByteWriter& things = record.At(9);
    std::ranges::for_each(sold, [&](const ThingRecord& thing) { WriteThingRecord(things, thing); });
    Field.Tell(std::move(record));
}

PracticeShop::PracticeShop(PracticeField& field) : PracticeArea(field)
{
    On(28500, &PracticeShop::TellGoods);
    On(28502, &PracticeShop::TellVersion);
    On(28504, &PracticeShop::Buy);
    On(28506, &PracticeShop::Sell);
    On(28508, &PracticeShop::BuyBack);
}

void PracticeShop::TellVersion(const NetMessage& request)
{
    PracticeRecord record(28503);
    record.At(4).Write(request.GetReader().Read<uint32_t>());
    record.At(8).Write(Version);
    Field.Tell(std::move(record));
}

// Ten with each record.
void PracticeShop::TellGoods(const NetMessage& request)
{
    const auto npc = request.GetReader().Read<uint32_t>();
    constexpr size_t most = 10;
    for (size_t tab = 0; tab < std::size(Tabs); ++tab)
    {
        for (size_t first = 0; first < Tabs[tab].size(); first += most)
        {
            const size_t count = std::min(most, Tabs[tab].size() - first);
            const std::span<const PracticeGoods> goods = Tabs[tab].subspan(first, count);
            PracticeRecord record(28501);
            record.At(4).Write(npc);
            record.At(8).Write(uint8_t(tab + 1));
            record.At(9).Write(uint8_t(count));
            record.At(12).Write(Version);
            record.At(14).Write(tab + 1 == std::size(Tabs) && first + count == Tabs[tab].size());
            std::ranges::for_each(goods, [&fields = record.At(15)](const PracticeGoods& each)
                                  { fields.Write(uint8_t(1 + each.IsForBoundMoney)); });
            std::ranges::for_each(goods,
                                  [&fields = record.At(45)](const PracticeGoods& each) { fields.Write(each.Price); });
            std::ranges::for_each(goods,
                                  [&, &fields = record.At(85)](const PracticeGoods& each) {
                                      WriteThingRecord(fields, Field.Get<PracticeThings>().GetTable().Make(each.Thing));
                                  });
            Field.Tell(std::move(record));
        }
    }
}

void PracticeShop::Buy(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    reader.Skip(4);
    const auto version = reader.Read<uint16_t>();
    const size_t tab = reader.Read<uint8_t>() - 1u;
    reader.Skip(1);
    const auto index = reader.Read<uint16_t>(), count = reader.Read<uint16_t>();
    if (version != Version || tab >= std::size(Tabs) || index >= Tabs[tab].size() || count == 0)
    {
        return;
    }
    const PracticeGoods& goods = Tabs[tab][index];
    const Currency currency = goods.IsForBoundMoney ? Currency::BindMoney : Currency::Money;
    if (Field.Get<PracticePurse>().Buy(goods.Thing, count, goods.Price, currency))
    {
        Field.Get<PracticePurse>().TellSale(28505, goods.Thing, count);
    }
}

void PracticeShop::Sell(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    reader.Skip(8);
    const ThingPlace place = ReadThingPlace(reader);
    ThingRecord* slot = Field.GetPlayer().Belongings.FindInBag(place);
    const ThingAttribute* kind = Field.Get<PracticeThings>().GetTable().Find(slot);
    if (kind && kind->Sale)
    {
        const ThingRecord thing = *slot;
        Field.Get<PracticeThings>().Change(place, {});
        Field.Get<PracticePurse>().Earn(Currency::Money, kind->SaleCurrencyNum * GetCount(thing));
        std::deque<ThingRecord>& sold = Field.GetPlayer().Belongings.Sold;
        sold.push_back(thing);
        if (sold.size() > MostBuyBacks)
        {
            sold.pop_front();
        }
        PracticeRecord added(21500);
        added.At(4).Write(ContainerType::BuyBack);
        WriteThingRecord(added.At(6), thing);
        Field.Tell(std::move(added));
        Field.Get<PracticePurse>().TellSale(28507, GetHead(thing)->Id, GetCount(thing));
    }
    PracticeRecord answer(28506);
    WritePlace(answer.At(12), place);
    answer.At(16);
    Field.Tell(std::move(answer));
}

void PracticeShop::BuyBack(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    reader.Skip(4);
    const size_t index = reader.Read<uint8_t>();
    std::deque<ThingRecord>& sold = Field.GetPlayer().Belongings.Sold;
    if (index >= sold.size())
    {
        return;
    }
    const ThingRecord thing = sold[index];
    const uint32_t price = Field.Get<PracticeThings>().GetTable().Find(&thing)->SaleCurrencyNum * GetCount(thing);
    if (!Field.Get<PracticeThings>().HasRoomFor(thing) || !Field.Get<PracticePurse>().Pay(Currency::Money, price))
    {
        return;
    }
    Field.Get<PracticeThings>().Give(thing);
    sold.erase(sold.begin() + ptrdiff_t(index));
    PracticeRecord removed(21501);
    removed.At(5).Write(ContainerType::BuyBack);
    removed.At(6).Write(uint8_t(index));
    Field.Tell(std::move(removed));
}
