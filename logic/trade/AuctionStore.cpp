/*
 * Holds two lists of auction lots: the player's own, and one page of what a search has found. Own
 * lots are added, replaced, marked or removed by key and read out as a sorted copy, while results
 * begin with BeginResults and are then exchanged page by page through SetPage. Neither list takes
 * the same key twice, so a lookup may stop at the first match.
 */
#include "logic/trade/AuctionStore.h"

#include <algorithm>

namespace
{
bool IsLarger(const AuctionLot& first, const AuctionLot& second, AuctionColumn column)
{
    // A lot without a thing counts as 0, so it sinks to the end when the largest come first.
    const auto get = [](const AuctionLot& lot, auto member)
    { return lot.Offered ? lot.Offered->GetAttributes().*member : 0; };
    switch (column)
    {
    case AuctionColumn::Thing: return get(first, &ThingAttribute::Id) > get(second, &ThingAttribute::Id);
    case AuctionColumn::Level: return get(first, &ThingAttribute::PlayLv) > get(second, &ThingAttribute::PlayLv);
    case AuctionColumn::Price: return first.Price > second.Price;
    case AuctionColumn::Time: return first.Seconds > second.Seconds;
    case AuctionColumn::Seller: return first.Seller > second.Seller;
    // Without a column no lot is larger than another, and the stable sort leaves them as they
    // came.
    default: return false;
    }
}
}

bool IsSameOffer(const AuctionLot& first, const AuctionLot& second)
{
    // Time left, seller and status do not count, so a lot that has merely grown older is still the
    // same offer.
    const auto getThing = [](const AuctionLot& lot) { return lot.Offered ? lot.Offered->GetRecord() : ThingRecord(); };
    return first.Key == second.Key && first.Price == second.Price && getThing(first) == getThing(second);
}

bool AuctionStore::AddOwnLot(AuctionLot lot)
{
    const bool isNew = OwnLots.size() < MostOwnLots && std::ranges::count(OwnLots, lot.Key, &AuctionLot::Key) == 0;
    if (isNew)
    {
        OwnLots.push_back(std::move(lot));
    }
    return isNew;
}

bool AuctionStore::UpdateOwnLot(AuctionLot lot)
{
    const auto found = std::ranges::find(OwnLots, lot.Key, &AuctionLot::Key);
    const bool isThere = found != OwnLots.end();
    if (isThere)
    {
        *found = std::move(lot);
    }
    return isThere;
}

bool AuctionStore::RemoveOwnLot(const AuctionLotKey& key)
{
    return std::erase_if(OwnLots, [&](const AuctionLot& lot) { return lot.Key == key; }) != 0;
}

bool AuctionStore::SetOwnLotStatus(const AuctionLotKey& key, AuctionLotStatus status)
{
    const auto found = std::ranges::find(OwnLots, key, &AuctionLot::Key);
    const bool isThere = found != OwnLots.end();
    if (isThere)
    {
        found->Status = status;
    }
    return isThere;
}

std::vector<AuctionLot> AuctionStore::GetOwnLots(AuctionColumn order) const
{
    std::vector<AuctionLot> lots = OwnLots;
    // Only the copy is sorted; OwnLots keeps the order of arrival.
    std::ranges::stable_sort(lots, [=](const AuctionLot& first, const AuctionLot& second)
                             { return IsLarger(first, second, order); });
    return lots;
}

void AuctionStore::BeginResults(uint32_t total)
{
    Results.clear();
    Total = total;
    // Page 0 makes SetPage turn away everything but page 1, such as page 3 of the search before.
    Page = 0;
}

void AuctionStore::SetPage(uint32_t page, std::vector<AuctionLot> lots)
{
    if (Page == 0 && page != 1)
    {
        return;
    }
    Page = page;
    Results.clear();
    for (AuctionLot& lot : lots)
    {
        // FindResult looks through the page as it is being filled, so the first of two lots with
        // one key stays.
        if (Results.size() < PageSize && !FindResult(lot.Key))
        {
            Results.push_back(std::move(lot));
        }
    }
}

void AuctionStore::RemoveResult(const AuctionLotKey& key)
{
    std::erase_if(Results, [&](const AuctionLot& lot) { return lot.Key == key; });
}

const AuctionLot* AuctionStore::FindResult(const AuctionLotKey& key) const
{
    const auto found = std::ranges::find(Results, key, &AuctionLot::Key);
    return found == Results.end() ? nullptr : &*found;
}
