#pragma once

#include "logic/thing/ThingRecord.h"
#include "logic/trade/stall/StallConfig.h"
#include "logic/trade/stall/StallData.h"
#include "logic/trade/stall/StallRecords.h"
#include "practice/server/Area.h"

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
    // What the player sells: a thing of his bag, or a pet.
    struct Entry
    {
        StallKind Kind;
        uint8_t Cell;
        uint16_t Count;
        uint32_t Slot, Price;
        uint64_t Id = 0;
        ThingGuid Guid{};
    };
    // What Mei sells.
    struct Goods
    {
        ThingRecord Thing;
        uint32_t Price;
        uint64_t Id;
    };

    void OnClosed(const NetMessage&) { Close(); }
    void Open(const NetMessage& request);
    void Put(const NetMessage& request);
    void TakeOut(const NetMessage& request);
    void ChangePrice(const NetMessage& request);
    void Rename(const NetMessage& request);
    Entry* Add(ByteReader& request);
    bool CanSell(const Entry& entry);
    Entry* Find(uint64_t id);
    const ThingRecord* FindThing(const Entry& entry);
    bool IsThere(const Entry& entry);
    void SellLater();
    void SellOne();

    void Show(const NetMessage& request);
    void Buy(const NetMessage& request);
    void TellPurchase(uint32_t owner, uint8_t result, uint16_t count, uint64_t id);

    StallConfig Config;
    std::vector<Goods> OfMei;
    std::vector<Entry> OfPlayer;
    bool IsOpen = false;
    uint32_t Openings = 0;
    uint64_t LastId = 0;
};
