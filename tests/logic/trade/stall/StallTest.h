#pragma once

#include "logic/thing/CurrencyManager.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/world/map/MapManager.h"
#include "tests/logic/pet/OwnPets.h"
#include "tests/logic/thing/ThingsTest.h"

// Stalls, as records tell of them. One reads like "0:p3x25 4:sx100": three potions for 25 each, and a sword.
class StallTest : public ThingsTest, protected IStallEvent
{
protected:
    struct Entry
    {
        uint8_t Cell;
        uint16_t Count;
        uint32_t Slot, Price;
        uint64_t Id;
        uint8_t Kind = 0, Status = 20;
    };

    StallTest()
    {
        LoadTexts({"StallTip_4", "StallTip_5", "StallTip_102", "StallTip_104", "StallTip_105", "StallTip_140",
                   "StallTip_142", "StallTip_143", "PetSys_BirthFull", "Trade_PetBusy", "Stall_PetsOnly",
                   "Stall_PetsFirst", "Stall_NotAsTyped", "Stall_CellTaken", "SellCueInfo1", "BuyCueInfo"},
                  "<A name='PetSys_StallName' string='{%name}s stall'/>");
        Balances.SetUp();
        Maps.SetUp();
        Stalls.SetUp();
        Stalls.AddListener(this);
        Pets.Tell();
    }
    ~StallTest() override
    {
        Stalls.Release();
        StallManager::Destroy();
        Maps.Release();
        MapManager::Destroy();
        TimerManager::Instance().Clear();
    }

    static std::string Describe(const StallData& stall)
    {
        std::string text;
        for (int32_t cell = 0; cell < StallData::CellCount; ++cell)
        {
            if (const StallEntry* entry = stall.Get(cell))
            {
                text += Format("%s%d:%s%ux%u", text.empty() ? "" : " ", cell, WideToUtf8(entry->GetName()).c_str(),
                               entry->Count, entry->Price);
            }
        }
        return text;
    }

    static void WriteEntry(ByteWriter& fields, const Entry& entry)
    {
        fields.Write(entry.Kind);
        fields.Write(entry.Cell);
        fields.Write(entry.Count);
        fields.Write(entry.Status);
        fields.WriteZeros(3);
        fields.Write(entry.Slot);
        fields.Write(entry.Price);
        fields.Write(entry.Id);
    }
    static void TellOpened(const std::vector<Entry>& entries, uint8_t result = 1)
    {
        PracticeRecord record(23101);
        record.At(4).WriteText16(u"Pots", 40);
        record.At(84).Write(3.0f);
        record.At(88).Write(4.0f);
        record.At(92).Write(uint8_t(entries.size()));
        record.At(93).Write(result);
        ByteWriter& fields = record.At(96);
        std::ranges::for_each(entries, [&](const Entry& entry) { WriteEntry(fields, entry); });
        Send(record.Finish());
    }
    static void TellPut(const Entry& entry, uint8_t result = 20)
    {
        PracticeRecord record(23105);
        record.At(4).Write(result);
        WriteEntry(record.At(8), entry);
        Send(record.Finish());
    }
    static void TellPrice(uint16_t count, uint32_t price, uint64_t oldId, uint64_t id, uint8_t result = 60)
    {
        PracticeRecord record(23109);
        record.At(4).Write(result);
        record.At(6).Write(count);
        record.At(8).Write(price);
        record.At(16).Write(oldId);
        record.At(24).Write(id);
        Send(record.Finish());
    }
    static void TellClosed(uint8_t owner) { Tell(23103, {owner, 0, 0, 0, 10}); }
    static void TellPurchase(uint32_t owner, uint16_t count, uint64_t id, uint8_t result = 100)
    {
        PracticeRecord record(23113);
        record.At(4).Write(owner);
        record.At(8).Write(result);
        record.At(10).Write(count);
        record.At(16).Write(id);
        Send(record.Finish());
    }

    // The identifiers of what the server was asked for.
    std::vector<int> TakeAsked()
    {
        std::vector<int> asked;
        std::ranges::transform(TakeWishes(), std::back_inserter(asked), [](const Fields& wish) { return wish[0]; });
        return asked;
    }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    MapManager& Maps = Begin<MapManager>();
    OwnPets Pets;
    StallManager& Stalls = Begin<StallManager>();
    OwnStall& Own = Stalls.GetOwn();
    VisitedStall& Visited = Stalls.GetVisited();
};
