/*
 * Sets up balances, maps, stalls and pets as one fixture and lets tests play the server's part.
 * The Tell functions send stall records to the game, and Describe turns the resulting stall into
 * one short line for comparison. Own and Visited are the two stalls that StallManager holds, and
 * the fixture listens to its events.
 */
#pragma once

#include "logic/thing/CurrencyManager.h"
#include "logic/trade/stall/StallManager.h"
#include "logic/world/map/MapManager.h"
#include "records/StallRecords.h"
#include "tests/logic/pet/OwnPets.h"
#include "tests/logic/thing/ThingsTest.h"
#include "tests/records/TellGame.h"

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
        uint8_t Kind = 0;
        bool IsForSale = true;

        explicit operator OwnStallEntry() const { return {StallKind(Kind), Cell, Count, IsForSale, Slot, Price, Id}; }
    };

    StallTest()
    {
        // Notices then read as their own identifiers, so that a test can compare what is told with
        // a plain "StallTip_102".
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
        // The managers go in the reverse order of their set-up, stalls before maps. Timers left
        // over would reach into the next test, so they are cleared last.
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
            // Empty cells are left out, but the others keep their number. A count of one is
            // written too: a sword for 100 in cell 4 reads "4:s1x100".
            if (const StallEntry* entry = stall.Get(cell))
            {
                text += Format("%s%d:%s%ux%u", text.empty() ? "" : " ", cell, WideToUtf8(entry->GetName()).c_str(),
                               entry->Count, entry->Price);
            }
        }
        return text;
    }

    static void TellOpened(const std::vector<Entry>& entries, uint8_t result = StallOpened::Done)
    {
        TellGame(StallOpened{
            .Name = u"Pots", .Place = {3, 4}, .Result = result, .Entries = {entries.begin(), entries.end()}});
    }
    static void TellPut(const Entry& entry) { TellGame(StallThingPut{true, OwnStallEntry(entry)}); }
    static void TellPrice(uint16_t count, uint32_t price, uint64_t oldId, uint64_t id)
    {
        TellGame(StallPriceChanged{true, count, price, oldId, id});
    }
    static void TellClosed(uint32_t owner) { TellGame(StallClosed{owner}); }
    static void TellPurchase(uint32_t owner, uint16_t count, uint64_t id, uint8_t result = StallPurchase::Done)
    {
        TellGame(StallPurchase{owner, result, count, id});
    }

    // The identifiers of what the server was asked for.
    std::vector<int> TakeAsked()
    {
        std::vector<int> asked;
        // The first field of a wish is its identifier.
        std::ranges::transform(TakeWishes(), std::back_inserter(asked), [](const Fields& wish) { return wish[0]; });
        return asked;
    }

    CurrencyManager& Balances = Begin<CurrencyManager>();
    MapManager& Maps = Begin<MapManager>();
    OwnPets Pets;
    // Own and Visited refer into this manager, so it has to be declared before them, and neither
    // may be used once the destructor has destroyed it.
    StallManager& Stalls = Begin<StallManager>();
    OwnStall& Own = Stalls.GetOwn();
    VisitedStall& Visited = Stalls.GetVisited();
};
