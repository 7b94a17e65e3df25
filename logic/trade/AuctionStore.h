#pragma once

#include "logic/thing/Thing.h"
#include "records/AuctionRecords.h"

#include <array>
#include <span>
#include <string>
#include <vector>

struct AuctionLot
{
    AuctionLotKey Key{};
    std::shared_ptr<const Thing> Offered; // null for what the tables do not have
    uint32_t Price = 0;                   // of all of it
    uint32_t Seconds = 0;                 // until it expires
    std::u16string Seller;
    AuctionLotStatus Status = AuctionLotStatus::OnSale;
};
// Whether somebody who has looked at the first means the second: the same thing, for the same price.
bool IsSameOffer(const AuctionLot& first, const AuctionLot& second);

// The player's own lots, and the page that he reads of what a search has found. A lot is known by its key.
class AuctionStore
{
public:
    static constexpr size_t PageSize = AuctionPage::Size;
    static constexpr size_t MostOwnLots = 50; // many more than anybody may have

    // False when it is there already, or when there are too many.
    bool AddOwnLot(AuctionLot lot);
    // These are false when it is not there.
    bool UpdateOwnLot(AuctionLot lot);
    bool RemoveOwnLot(const AuctionLotKey& key);
    bool SetOwnLotStatus(const AuctionLotKey& key, AuctionLotStatus status);
    size_t GetOwnLotCount() const { return OwnLots.size(); }
    // The largest first; as they have come without a column.
    std::vector<AuctionLot> GetOwnLots(AuctionColumn order = AuctionColumn::None) const;

    // So many are found, and the first page follows, or waits until it is asked for.
    void BeginResults(uint32_t total);
    // Pages count from 1. Before the first one has come, another one is left over from an earlier search.
    void SetPage(uint32_t page, std::vector<AuctionLot> lots);
    void RemoveResult(const AuctionLotKey& key);
    const AuctionLot* FindResult(const AuctionLotKey& key) const; // on this page; null without it
    std::span<const AuctionLot> GetResults() const { return Results; }
    uint32_t GetPage() const { return Page; } // 0 before the first has come
    uint32_t GetPageCount() const { return Total / uint32_t(PageSize) + 1; }
    bool HasNextPage() const { return Total != 0 && Page < GetPageCount(); }

private:
    std::vector<AuctionLot> OwnLots, Results;
    uint32_t Total = 0, Page = 0;
};
