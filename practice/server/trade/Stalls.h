/*
 * Declares a practice area that serves two stalls: the player's own, which requests open, fill,
 * reprice, rename and close, and Mei's, which he can look at and buy from. Both live in this one
 * object, as two separate lists beside a flag and counters. A request to close and the player's
 * fall end in the same Close.
 */
#pragma once

#include "logic/trade/stall/StallConfig.h"
#include "logic/trade/stall/StallData.h"
#include "practice/server/Area.h"
#include "records/StallRecords.h"
#include "records/ThingRecord.h"

#include <vector>

// Stalls of players. Mei has one, and whoever opens one himself soon has buyers.
class PracticeStalls final : public PracticeArea
{
public:
    explicit PracticeStalls(PracticeField& field);

    void OnPlayerCame() override; // to his map
    void OnPlayerFell() override { Close(); }

private:
    void Close(); // that of the player
    // What the player sells.
    struct Entry : OwnStallEntry
    {
        ThingGuid Guid{};
    };
    // What Mei sells.
    struct Goods
    {
        ThingRecord Thing;
        uint32_t Price;
        uint64_t Id;
    };

    // What the request holds does not matter: there is one stall of the player, so Close needs no
    // key.
    void OnClosed(const CloseStallRequest&) { Close(); }
    void Open(const OpenStallRequest& request);
    void Put(const PutIntoStallRequest& request);
    void TakeOut(const TakeFromStallRequest& request);
    void ChangePrice(const StallPriceRequest& request);
    void Rename(const RenameStallRequest& request);
    Entry* Add(const StallOffer& offer);
    bool CanSell(const Entry& entry);
    Entry* Find(uint64_t id);
    const ThingRecord* FindThing(const Entry& entry);
    bool IsThere(const Entry& entry);
    void SellLater();
    void SellOne();

    void Show(const VisitStallRequest& request);
    void Buy(const BuyFromStallRequest& request);

    StallConfig Config;
    std::vector<Goods> OfMei;
    // A pointer to an entry may dangle once this vector grows or loses an element, so do not keep
    // one across such a change.
    std::vector<Entry> OfPlayer;
    bool IsOpen = false;
    uint32_t Openings = 0;
    uint64_t LastId = 0;
};
