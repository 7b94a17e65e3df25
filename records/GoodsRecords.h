#pragma once

#include "records/ThingPlace.h"
#include "records/ThingRecord.h"

#include <vector>

// Up to ten of the things that somebody sells.
struct GoodsPage
{
    static constexpr size_t Most = 10;

    // All after the first one that cannot be read are lost; the others keep their numbers, and the rest of the goods
    // is as good as ever.
    void PassThings(auto& fields, uint8_t count)
    {
        Things.resize(std::min<size_t>(count, Most));
        fields(Things);
        Lost = count - Things.size();
    }

    void Add(uint8_t currency, uint32_t price, ThingRecord thing)
    {
        Currencies.at(Things.size()) = currency;
        Prices.at(Things.size()) = price;
        Things.push_back(std::move(thing));
    }

    std::array<uint8_t, Most> Currencies{}; // from 1 on, in an order of the seller's
    std::array<uint32_t, Most> Prices{};
    std::vector<ThingRecord> Things{};
    size_t Lost = 0;
};

// So many have been bought, or sold.
template <uint16_t Number>
struct SaleNotice
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Thing, Count); }

    uint32_t Thing = 0;
    uint16_t Count = 0;
};
using ShopPurchase = SaleNotice<28505>;
using ShopSale = SaleNotice<28507>;
using MallPurchase = SaleNotice<25304>;

// What a merchant has: all of it, or only the number of the list that holds now.
template <uint16_t Number>
struct ShopRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(As::Npc(Npc)); }

    uint32_t Npc = 0;
};
using ShopGoodsRequest = ShopRequest<28500>;
using ShopVersionRequest = ShopRequest<28502>;

struct ShopGoods
{
    static constexpr uint16_t Identifier = 28501;
    void Pass(auto& fields)
    {
        auto count = uint8_t(Page.Things.size());
        fields(Npc, Tab, count, Unused{2}, Version, IsLast, Page.Currencies, Unused{20}, Page.Prices);
        Page.PassThings(fields, count);
    }

    uint32_t Npc = 0;
    uint8_t Tab = 0;
    uint16_t Version = 0;
    bool IsLast = false;
    GoodsPage Page;
};

struct ShopVersion
{
    static constexpr uint16_t Identifier = 28503;
    void Pass(auto& fields) { fields(Npc, Version); }

    uint32_t Npc = 0;
    uint16_t Version = 0;
};

struct ShopBuyRequest
{
    static constexpr uint16_t Identifier = 28504;
    void Pass(auto& fields) { fields(As::Npc(Npc), Version, Tab, Unused{1}, Index, As::Between(Count, 1, UINT16_MAX)); }

    uint32_t Npc = 0;
    uint16_t Version = 0;
    uint8_t Tab = 0;
    uint16_t Index = 0, Count = 0;
};

struct ShopSellRequest
{
    static constexpr uint16_t Identifier = 28506;
    void Pass(auto& fields)
    {
        fields(Unused{4}, As::Npc(Npc), Place, As::Between(Count, 1, UINT16_MAX));
        fields.Require(IsBag(Place.Container));
    }

    uint32_t Npc = 0;
    ThingPlace Place{};
    uint16_t Count = 0;
};

// That request has come to its end.
struct ShopSellAnswer
{
    static constexpr uint16_t Identifier = 28506;
    void Pass(auto& fields) { fields(Unused{8}, Place, Unused{2}); }

    ThingPlace Place{};
};

// One of the things that he has sold last.
struct BuyBackRequest
{
    static constexpr uint16_t Identifier = 28508;
    void Pass(auto& fields) { fields(As::Npc(Npc), As::Between(Index, 0, 5), Unused{3}); }

    uint32_t Npc = 0;
    uint8_t Index = 0;
};

enum class MallType : uint8_t
{
    None = 0,
    Common = 1, // mostly for money
    Welfare = 2 // for crystals
};

struct MallVersionRequest
{
    static constexpr uint16_t Identifier = 25300;
    void Pass(auto& fields) { fields(As::OneOf(Mall, {1, 2}), Unused{7}); }

    MallType Mall{};
};

struct MallVersion
{
    static constexpr uint16_t Identifier = 25300;
    void Pass(auto& fields) { fields(Mall, Unused{3}, Version, Unused{2}); }

    MallType Mall{};
    uint16_t Version = 0;
};

struct MallGoodsRequest
{
    static constexpr uint16_t Identifier = 25301;
    void Pass(auto& fields) { fields(As::OneOf(Mall, {1, 2}), Unused{1}); }

    MallType Mall{};
};

struct MallGoods
{
    static constexpr uint16_t Identifier = 25302;
    void Pass(auto& fields)
    {
        auto count = uint8_t(Page.Things.size());
        fields(Mall, Tab, count, First, Version, IsLast, Page.Currencies, Page.Prices);
        Page.PassThings(fields, count);
    }

    MallType Mall{};
    uint8_t Tab = 0;
    uint16_t First = 0; // the number of its first entry in the tab
    uint16_t Version = 0;
    bool IsLast = false;
    GoodsPage Page;
};

struct MallBuyRequest
{
    static constexpr uint16_t Identifier = 25303;
    void Pass(auto& fields)
    {
        fields(As::OneOf(Mall, {1, 2}), Unused{1}, Version, Tab, Unused{1}, Index, As::Between(Count, 1, UINT16_MAX));
    }

    MallType Mall{};
    uint16_t Version = 0;
    uint8_t Tab = 0;
    uint16_t Index = 0, Count = 0;
};

// Crystals become money.
struct ConversionRequest
{
    static constexpr uint16_t Identifier = 21590;
    void Pass(auto& fields) { fields(Unused{4}, Crystals); }

    uint32_t Crystals = 0;
};

struct ConversionAnswer
{
    static constexpr uint16_t Identifier = 21590;
    void Pass(auto& fields) { fields(IsDone, Unused{3}, Crystals); }

    bool IsDone = false;
    uint32_t Crystals = 0;
};
