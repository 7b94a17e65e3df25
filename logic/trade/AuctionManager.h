#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/service/WorkService.h"
#include "logic/trade/AuctionStore.h"

struct AuctionSearch
{
    std::u16string Name; // all of it; empty for any, and then the kind counts
    uint8_t Kind = 0, SubKind = 0;
    uint8_t Grade = 0; // 0 for any
    uint8_t LowestLevel = 0, HighestLevel = 0;
    AuctionColumn Order = AuctionColumn::None;
    uint8_t Direction = 1; // or 2
};

// A sale as the window shows it when the player confirms it.
struct AuctionSale
{
    uint64_t Thing = 0; // its number
    uint32_t Count = 0; // of the stack
    uint8_t Duration = 1;
    uint64_t Price = 0; // of all together
};

// NPCs hold auctions. He puts what he wants to sell into the slot of their window, and finds there what others sell.
class AuctionManager final : public WorkService, public IMapEvent, public Singleton<AuctionManager>
{
public:
    static constexpr int32_t House = 0, SaleSlot = 0;
    // Of a stack, at once.
    static uint32_t GetMostForSale(const Thing& thing) { return std::min<uint32_t>(thing.GetCount(), UINT8_MAX); }

    AuctionManager();

    void SetUp() override;

    const AuctionStore& GetStore() const { return Store; }

    const char* Check(const Thing& thing, int32_t slot) const override;
    void Remove(int32_t slot) override; // not while it is being sold
    // Of what lies in the slot. It does not depend on the count.
    uint64_t GetTax(uint8_t duration) const;

    // The player reads why not.
    void Sell(const AuctionSale& sale);
    void Buy(const AuctionLot& lot); // as he has seen it
    void StopSale(const AuctionLotKey& key);
    void Retrieve(const AuctionLotKey& key);
    void CollectMoney(const AuctionLotKey& key);
    void Search(const AuctionSearch& search);
    void RequestPage(uint32_t page);

private:
    void Begin(int32_t entry, uint32_t npc) override;
    const char* GetLockedText() const override { return "Auction_ThingLock"; }
    void OnLineChanged(uint8_t line) override;

    void OnSold(const LotOffered& answer);
    void OnBought(const LotBought& answer);
    void OnStopped(const LotStopped& answer);
    void OnRetrieved(const LotRetrieved& answer);
    void OnCollected(const MoneyCollected& answer);
    void OnLotAdded(const OwnLotAdded& notice);
    void OnLotRemoved(const OwnLotRemoved& notice);
    void OnLotUpdated(const OwnLotChanged& notice);
    void OnTotal(const AuctionTotal& notice);
    void OnPage(const AuctionPage& notice);

    // Null when it can be done; else the key of what the player reads.
    const char* Check(const AuctionSale& sale) const;
    const char* Check(const AuctionLot& lot) const;
    bool IsSelling() const { return Sold != 0 && IsWaiting(); }
    bool HasFreeSlot() const;
    void NoteOddity(const char* oddity);

    AuctionStore Store;
    uint64_t Sold = 0;                 // the number of the thing whose sale waits for an answer
    uint64_t SearchTime = 0;           // of the last one
    bool IsSearching = false;          // its results have yet to come
    std::vector<std::string> Oddities; // in what the server has said, for scripts
};
