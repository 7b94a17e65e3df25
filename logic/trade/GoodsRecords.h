#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "logic/trade/GoodsList.h"

// What records about goods have in common.

struct GoodsEntry
{
    Currency PaidWith = Currency::Money;
    uint32_t Price = 0;
    ThingRecord Thing{}; // nothing for what the player cannot buy
};

// A part of what somebody sells.
struct GoodsRecord
{
    uint8_t Tab = 0;
    uint16_t Version = 0;
    bool IsLast = false;
    bool IsDamaged = false; // some of the entries are nothing then; the others keep their numbers
    std::vector<GoodsEntry> Entries;

protected:
    // The record numbers the currencies in that order, from 1 on. Between them and the prices it may have other fields.
    void ReadEntries(ByteReader& reader, uint8_t count, std::span<const Currency> currencies, size_t gap = 0);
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
