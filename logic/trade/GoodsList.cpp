/*
 * Gathers the goods of a shop from several records and gives them out by tab or by key. Await
 * opens a request, Add collects its parts in Coming, and the last part puts them in the place of
 * Tabs, so readers see the old list until then. Goods are numbered within their tab, counting
 * those that the player cannot buy.
 */
#include "logic/trade/GoodsList.h"

#include "core/message/LongestAnswer.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "platform/Clock.h"

#include <algorithm>
#include <numeric>

// Far more than anybody sells, and their numbers fit the records.
static constexpr size_t MostGoods = 10'000;

std::vector<Goods> MakeGoods(const GoodsPage& page, std::span<const Currency> currencies)
{
    // Lost entries stay at the end without a sample: 8 read and 2 lost make 10, and the next part
    // goes on at the right number.
    std::vector<Goods> goods(page.Things.size() + page.Lost);
    for (size_t i = 0; i < page.Things.size(); ++i)
    {
        // Currencies count from 1; a 0 wraps to a huge index and fails the check below.
        const size_t currency = page.Currencies[i] - 1u;
        if (currency < currencies.size())
        {
            goods[i] = {
                .PaidWith = currencies[currency], .Price = page.Prices[i], .Sample = Thing::Create(page.Things[i])};
        }
    }
    return goods;
}

bool GoodsList::Await()
{
    const uint64_t now = Clock::Milliseconds();
    const bool isNew = Asked == 0 || now - Asked >= LongestAnswer;
    if (isNew)
    {
        Asked = now;
        // Parts of a request that ran out of time must not mix with the new ones.
        Coming.clear();
    }
    return isNew;
}

bool GoodsList::Add(GoodsPart part)
{
    if (Asked == 0)
    {
        return false; // nobody has asked, and everything would stand there twice
    }
    const size_t coming = std::accumulate(Coming.begin(), Coming.end(), part.Entries.size(),
                                          [](size_t sum, const auto& each) { return sum + each.second.Count; });
    if (coming > MostGoods)
    {
        return false;
    }
    if (Coming.empty())
    {
        // The first part sets the version that the others have to match.
        ComingVersion = part.Version;
        ComingLacksSome = false;
    }
    Tab& tab = Coming[part.Tab];
    const uint32_t first = part.First.value_or(tab.Count);
    // With 20 entries so far, a part that starts at 30 leaves a gap and marks the list, while one
    // that starts at 10 has come before and is just passed over.
    ComingLacksSome |= part.IsDamaged || first > tab.Count || part.Version != ComingVersion;
    if (first == tab.Count)
    {
        AddTo(tab, std::move(part.Entries));
    }
    if (part.IsLast)
    {
        Tabs = std::exchange(Coming, {});
        Version = ComingVersion;
        LacksSome = ComingLacksSome;
        // From here on Add refuses parts until Await is called again.
        Asked = 0;
    }
    return part.IsLast;
}

void GoodsList::AddTo(Tab& tab, std::vector<Goods> entries)
{
    for (Goods& each : entries)
    {
        // Entries without a sample use up a number too, so Known can have gaps and Find has to
        // search by Index.
        each.Index = tab.Count++;
        if (each.Sample)
        {
            tab.Known.push_back(std::move(each));
        }
    }
}

std::vector<uint8_t> GoodsList::GetTabs() const
{
    std::vector<uint8_t> tabs;
    for (const auto& [tab, goods] : Tabs)
    {
        tabs.push_back(tab);
    }
    return tabs;
}

std::span<const Goods> GoodsList::GetGoods(uint8_t tab) const
{
    const Tab* found = FindMapValue(Tabs, tab);
    return found ? std::span(found->Known) : std::span<const Goods>();
}

const Goods* GoodsList::Find(const GoodsKey& key) const
{
    const std::span<const Goods> goods = GetGoods(key.Tab);
    const auto found = std::ranges::find(goods, key.Index, &Goods::Index);
    const bool isSame = found != goods.end() && found->Sample->GetId() == key.Thing && found->Price == key.Price &&
                        found->PaidWith == key.PaidWith && found->Sample->GetCount() == key.Count;
    return isSame ? &*found : nullptr;
}
