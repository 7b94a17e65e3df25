#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "logic/trade/GoodsList.h"

// What records about goods have in common.

struct GoodsEntry
{
    Currency PaidWith;
    uint32_t Price;
    ThingRecord Thing;
};

inline std::vector<Goods> MakeGoods(const std::vector<GoodsEntry>& entries)
{
    std::vector<Goods> goods;
    goods.reserve(entries.size());
    for (const GoodsEntry& entry : entries)
    {
        goods.push_back({.PaidWith = entry.PaidWith, .Price = entry.Price, .Sample = Thing::Create(entry.Thing)});
    }
    return goods;
}

// So many have been bought, or sold.
template <uint16_t Number>
struct SaleNotice
{
    static constexpr uint16_t Identifier = Number;
    explicit SaleNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Thing = reader.Read<uint32_t>();
        Count = reader.Read<uint16_t>();
    }
    uint32_t Thing;
    uint16_t Count;
};
