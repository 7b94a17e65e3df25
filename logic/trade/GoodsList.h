#pragma once

#include "logic/thing/CurrencyManager.h"
#include "logic/thing/Thing.h"

#include <map>
#include <span>
#include <vector>

struct Goods
{
    uint32_t Index = 0; // in its tab, as the server counts
    Currency PaidWith = Currency::Money;
    uint32_t Price = 0; // of the sample, as it is shown
    std::shared_ptr<const Thing> Sample;
};

// What the player means to buy. By the time of his answer, something else may stand there, or cost more.
struct GoodsKey
{
    uint8_t Tab = 0;
    uint32_t Index = 0;
    uint32_t Thing = 0;
    uint32_t Price = 0;
    Currency PaidWith = Currency::Money;
};

// What a shop has, tab by tab, as the server tells it in several records. It is kept: the next time, the server only
// says whether it is still the same. The old one holds until a new one has come whole.
class GoodsList
{
public:
    // Somebody asks for it. False when it is on its way already; after ten seconds nobody waits for it any more.
    bool Await();
    // True when it is whole with that; one that never ends never is. Without a sample, it is something that the player
    // cannot buy: it is left out, and the others keep their numbers.
    bool Add(uint16_t version, uint8_t tab, std::vector<Goods> goods, bool isLast);

    bool IsWhole() const { return !Tabs.empty(); }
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
    std::map<uint8_t, Tab> Tabs, Coming;
    uint16_t Version = 0, ComingVersion = 0;
    uint64_t Asked = 0; // when; 0 while nothing is on its way
};
