#include "practice/server/trade/Malls.h"

#include "logic/trade/CurrencyConversionMgr.h"
#include "practice/server/Field.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>

namespace
{
constexpr uint16_t Version = 1;

// As records number them, from 1 on.
constexpr std::array Currencies{Currency::Money, Currency::BindMoney, Currency::Crystal, Currency::BindCrystal};

struct MallGoods
{
    uint32_t Thing, Price;
    Currency PaidWith = Currency::Money;
};
using enum Currency;
constexpr MallGoods Supplies[] = {{8001, 45},
                                  {8002, 55},
                                  {8003, 10, BindMoney},
                                  {8100, 180},
                                  {8101, 3, Crystal},
                                  {8110, 140, BindMoney},
                                  {8111, 240, BindMoney},
                                  {8112, 75},
                                  {8113, 75},
                                  {8114, 10, Crystal},
                                  {8115, 90},
                                  {8120, 90},
                                  {8121, 55},
                                  {8130, 8, Crystal},
                                  {8131, 8, Crystal},
                                  {8102, 95, BindMoney},
                                  {8140, 20, Crystal}};
constexpr MallGoods Clothes[] = {{20010, 1'20}, {20011, 1'20},        {20030, 90, BindMoney},
                                 {20002, 6'50}, {20003, 80, Crystal}, {20022, 15'00}};
constexpr MallGoods Gifts[] = {{9201, 5, BindCrystal},   {9301, 5, BindCrystal}, {9401, 5, BindCrystal},
                               {9202, 25, Crystal},      {9302, 25, Crystal},    {9402, 25, Crystal},
                               {20040, 12, BindCrystal}, {20041, 60, Crystal},   {8001, 1, BindCrystal}};

struct MallTab
{
    uint8_t Mall, Number;
    std::span<const MallGoods> Goods;
};
constexpr MallTab Tabs[] = {{1, 1, Supplies}, {1, 2, Clothes}, {2, 3, Gifts}};
}

PracticeMalls::PracticeMalls(PracticeField& field) : PracticeArea(field)
{
    On(21590, &PracticeMalls::Convert);
    On(25300, &PracticeMalls::OnVersionWanted);
    On(25301, &PracticeMalls::TellGoods);
    On(25303, &PracticeMalls::Buy);
}

void PracticeMalls::OnVersionWanted(const NetMessage& request)
{
    TellVersion(request.GetReader().Read<uint8_t>());
}

void PracticeMalls::TellVersion(uint8_t mall)
{
    PracticeRecord record(25300);
    record.At(4).Write(mall);
    record.At(8).Write(uint32_t(Version));
    Field.Tell(std::move(record));
}

// Ten with each record.
void PracticeMalls::TellGoods(const NetMessage& request)
{
    const auto mall = request.GetReader().Read<uint8_t>();
    constexpr size_t most = 10;
    const auto last = std::ranges::find(std::rbegin(Tabs), std::rend(Tabs), mall, &MallTab::Mall);
    for (const MallTab& tab : Tabs)
    {
        for (size_t first = 0; tab.Mall == mall && first < tab.Goods.size(); first += most)
        {
            const std::span<const MallGoods> goods = tab.Goods.subspan(first, std::min(most, tab.Goods.size() - first));
            PracticeRecord record(25302);
            record.At(4).Write(mall);
            record.At(5).Write(tab.Number);
            record.At(6).Write(uint8_t(goods.size()));
            record.At(7).Write(uint16_t(first));
            record.At(9).Write(Version);
            record.At(11).Write(&tab == &*last && first + goods.size() == tab.Goods.size());
            for (size_t i = 0; i < goods.size(); ++i)
            {
                const auto currency = std::ranges::find(Currencies, goods[i].PaidWith) - Currencies.begin() + 1;
                record.At(12 + i).Write(uint8_t(currency));
            }
            std::ranges::for_each(goods,
                                  [&fields = record.At(22)](const MallGoods& each) { fields.Write(each.Price); });
            std::ranges::for_each(goods,
                                  [&, &fields = record.At(62)](const MallGoods& each) {
                                      WriteThingRecord(fields, Field.Get<PracticeThings>().GetTable().Make(each.Thing));
                                  });
            Field.Tell(std::move(record));
        }
    }
}

void PracticeMalls::Buy(const NetMessage& request)
{
    ByteReader reader = request.GetReader();
    const auto mall = reader.Read<uint8_t>();
    reader.Skip(1);
    const auto version = reader.Read<uint16_t>();
    const auto number = reader.Read<uint8_t>();
    reader.Skip(1);
    const auto index = reader.Read<uint16_t>(), count = reader.Read<uint16_t>();
    if (version != Version)
    {
        return TellVersion(mall); // so that he sees what there is now
    }
    const auto tab =
        std::ranges::find_if(Tabs, [=](const MallTab& each) { return each.Mall == mall && each.Number == number; });
    if (tab == std::end(Tabs) || index >= tab->Goods.size() || count == 0)
    {
        return;
    }
    const MallGoods& goods = tab->Goods[index];
    if (Field.Get<PracticePurse>().Buy(goods.Thing, count, goods.Price, goods.PaidWith))
    {
        Field.Get<PracticePurse>().TellSale(25304, goods.Thing, count);
    }
}

void PracticeMalls::Convert(const NetMessage& request)
{
    const auto crystals = request.GetReader(8).Read<uint32_t>();
    static const uint32_t value = CurrencyConversionMgr::ReadRate(ReadPracticeTable("Currency/CurrencyChangeRate.xml"));
    const uint64_t money = uint64_t(value) * crystals;
    const bool isDone = money != 0 && Field.Get<PracticePurse>().CanEarn(Currency::Money, money) &&
                        Field.Get<PracticePurse>().Pay(Currency::Crystal, crystals);
    if (isDone)
    {
        Field.Get<PracticePurse>().Earn(Currency::Money, uint32_t(money));
    }
    PracticeRecord record(21590);
    record.At(4).Write(isDone);
    record.At(8).Write(crystals);
    Field.Tell(std::move(record));
}
