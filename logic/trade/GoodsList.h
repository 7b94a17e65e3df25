#pragma once

#include "logic/thing/CurrencyManager.h"
#include "logic/thing/Thing.h"
#include "records/GoodsRecords.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

struct Goods
{
    uint32_t Index = 0; // in its tab, as the server counts
    Currency PaidWith = Currency::Money;
    uint32_t Price = 0; // of the sample, as it is shown
    std::shared_ptr<const Thing> Sample;
};

// The page numbers its currencies in that order. What the player cannot buy has no sample.
std::vector<Goods> MakeGoods(const GoodsPage& page, std::span<const Currency> currencies);

// Goods as the player has seen them when he chose them. By the time of his answer, something else may stand there, or
// cost more.
struct GoodsKey
{
    uint8_t Tab = 0;
    uint32_t Index = 0;
    uint32_t Thing = 0;
    uint32_t Price = 0;
    Currency PaidWith = Currency::Money;
    uint32_t Count = 1; // that he gets for the price

    bool operator==(const GoodsKey&) const = default;
};

// A part of the goods, as one record brings it. Without a sample, it is something that the player cannot buy: it is
// left out, and the others keep their numbers.
struct GoodsPart
{
    uint16_t Version = 0;
    uint8_t Tab = 0;
    std::vector<Goods> Entries;
    bool IsLast = false;
    std::optional<uint32_t> First{}; // its number in the tab; without it, the next one
    bool IsDamaged = false;          // not all of it could be read
};

// What a shop has, tab by tab, as the server tells it in several records. It is kept: the next time, the server only
// says whether it is still the same. The old one holds until a new one has come whole.
class GoodsList
{
public:
    // Somebody asks for it. False when it is on its way already; after ten seconds nobody waits for it any more.
    bool Await();
    // True when that was its end; a list without one never counts. What has come already is not added again.
    bool Add(GoodsPart part);

    // False also when something got lost on the way: then it has to be asked for again.
    bool IsWhole() const { return !Tabs.empty() && !LacksSome; }
    uint16_t GetVersion() const { return Version; }

    // In the order of their numbers.
    std::vector<uint8_t> GetTabs() const;
    std::span<const Goods> GetGoods(uint8_t tab) const;
    // Null when it has something else there by now.
    const Goods* Find(const GoodsKey& key) const;

private:
    struct Tab
    {
        uint32_t Count = 0; // with those that are left out
        std::vector<Goods> Known;
    };
    static void AddTo(Tab& tab, std::vector<Goods> entries);

    std::map<uint8_t, Tab> Tabs, Coming;
    uint16_t Version = 0, ComingVersion = 0;
    bool LacksSome = false, ComingLacksSome = false;
    uint64_t Asked = 0; // when; 0 while nothing is on its way
};
