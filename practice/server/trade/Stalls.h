#pragma once

#include "core/message/NetMessage.h"
#include "logic/thing/ThingRecord.h"
#include "logic/trade/stall/StallConfig.h"
#include "logic/trade/stall/StallData.h"
#include "logic/trade/stall/StallRecords.h"

#include <vector>

class PracticeField;

// Stalls of players. Mei has one, and whoever opens one himself soon has buyers.
class PracticeStalls
{
public:
    explicit PracticeStalls(PracticeField& field);

    void OnPlayerCame(); // to his map
    void Close();        // that of the player

    // What the game asks.
    static constexpr uint16_t Requests[] = {23100, 23102, 23104, 23106, 23108, 23110, 23112, 23115};
    void OnRequest(const NetMessage& request);

private:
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

    void Open(ByteReader& request);
    void Put(ByteReader& request);
    void TakeOut(ByteReader& request);
    void ChangePrice(ByteReader& request);
    void Rename(ByteReader& request);
    Entry* Add(ByteReader& request);
    bool CanSell(const Entry& entry);
    Entry* Find(uint64_t id);
    const ThingRecord* FindThing(const Entry& entry);
    bool IsThere(const Entry& entry);
    void SellLater();
    void SellOne();

    void Show(uint32_t owner);
    void Buy(ByteReader& request);
    void TellPurchase(uint32_t owner, uint8_t result, uint16_t count, uint64_t id);

    PracticeField& Field;
    StallConfig Config;
    std::vector<Goods> OfMei;
    std::vector<Entry> OfPlayer;
    bool IsOpen = false;
    uint32_t Openings = 0;
    uint64_t LastId = 0;
};
