/*
 * Lays out the messages of the auction: offering a lot, dealing with one by its key, news of the
 * player's own lots, and searching. A sale or a wish about a lot gets its answer under the same
 * number, while changes to own lots come as notices of their own. A search sets the conditions, a
 * total says how much was found, and page requests then name only a page.
 */
#pragma once

#include "records/ThingPlace.h"
#include "records/ThingRecord.h"

#include <vector>

using AuctionLotKey = std::array<uint32_t, 4>;

// Starts at 1, so a zeroed byte is none of these.
enum class AuctionLotStatus : uint8_t
{
    OnSale = 1,
    Stopped = 2, // its seller does not want to sell it after all
    Expired = 3,
    Sold = 4
};

// What lots are sorted by.
enum class AuctionColumn : uint8_t
{
    None = 0,
    Thing = 1,
    Level = 2,
    Price = 3,
    Time = 4,
    Seller = 5
};

struct AuctionSaleRequest
{
    static constexpr uint16_t Identifier = 22400;
    void Pass(auto& fields)
    {
        // The price is for the whole lot: five things at 200 each are offered with Count 5 and
        // Price 1000. A count of 0 does not pass.
        fields(Unused{1}, Place, As::Between(Count, 1, UINT8_MAX), As::OneOf(Duration, {1, 2}), Unused{3},
               As::Money(Price), As::Npc(Npc));
        // Has to follow the fields: when a request is read, Place gets its value only there.
        fields.Require(IsBag(Place.Container));
    }

    ThingPlace Place{};
    uint8_t Count = 0, Duration = 0;
    uint32_t Price = 0; // of all together
    uint32_t Npc = 0;
};

// About a lot: to buy it, to take it down, to have it back, or its money.
template <uint16_t Number, size_t Before>
struct AuctionLotRequest
{
    static constexpr uint16_t Identifier = Number;
    // Before is the gap ahead of Npc, the one thing in which these layouts differ: 8 to buy or
    // stop, 4 to retrieve or collect.
    void Pass(auto& fields) { fields(Unused{Before}, As::Npc(Npc), Key); }

    uint32_t Npc = 0;
    AuctionLotKey Key{};
};
using AuctionBuyRequest = AuctionLotRequest<22401, 8>;
using AuctionStopRequest = AuctionLotRequest<22402, 8>;
using RetrieveLotRequest = AuctionLotRequest<22403, 4>;
using CollectMoneyRequest = AuctionLotRequest<22404, 4>;

// Carries no key, so it does not tell by itself which lot is meant, unlike AuctionAnswer.
template <uint16_t Number>
struct AuctionResult
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(IsDone); }

    bool IsDone = false;
};
using LotOffered = AuctionResult<22400>;
using LotRetrieved = AuctionResult<22403>;
using MoneyCollected = AuctionResult<22404>;

template <uint16_t Number>
struct AuctionAnswer
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(IsDone, Unused{3}, Error, Unused{4}, Key); }

    bool IsDone = false;
    uint32_t Error = 0;
    AuctionLotKey Key{};
};
using LotBought = AuctionAnswer<22401>;
using LotStopped = AuctionAnswer<22402>;

// A lot of the player is there, or has changed.
template <uint16_t Number>
struct OwnLotNotice
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields)
    {
        // Link takes all that is left of the message, so it must stay the last field. A change
        // sends the same full set as a new lot; the key tells which one it is about.
        fields(Key, Status, Unused{7}, As::Name(Seller), Unused{68}, Price, Seconds, As::Rest(Link));
    }

    AuctionLotKey Key{};
    AuctionLotStatus Status = AuctionLotStatus::OnSale;
    std::u16string Seller{};
    uint32_t Price = 0;
    uint32_t Seconds = 0; // until it expires
    std::string Link{};   // the thing, as texts have it
};
using OwnLotAdded = OwnLotNotice<22405>;
using OwnLotChanged = OwnLotNotice<22407>;

struct OwnLotRemoved
{
    static constexpr uint16_t Identifier = 22406;
    void Pass(auto& fields) { fields(Key); }

    AuctionLotKey Key{};
};

struct AuctionSearchRequest
{
    static constexpr uint16_t Identifier = 22408;
    void Pass(auto& fields)
    {
        // 0 is let through as a thing although it names none. The bound of Order is the last
        // AuctionColumn, so a further column needs a higher one.
        fields(Kind, SubKind, As::Between(LowestLevel, 0, 100), As::Between(HighestLevel, 0, 100),
               As::Between(Grade, 0, 7), Unused{3}, As::Thing(Thing, {0}), As::Between(Order, 0, 5),
               As::OneOf(Direction, {1, 2}), Unused{2}, As::Npc(Npc));
    }

    uint8_t Kind = 0, SubKind = 0; // 0 for any, as below
    uint8_t LowestLevel = 0, HighestLevel = 0, Grade = 0;
    uint32_t Thing = 0;
    AuctionColumn Order{};
    uint8_t Direction = 1; // or 2
    uint32_t Npc = 0;
};

struct AuctionPageRequest
{
    static constexpr uint16_t Identifier = 22409;
    // Pages count from 1. The conditions are not repeated here, so a page means something only
    // after a search.
    void Pass(auto& fields) { fields(As::Between(Page, 1, 10'000), As::Npc(Npc)); }

    uint32_t Page = 0; // from 1 on
    uint32_t Npc = 0;
};

// How many lots a search has found.
struct AuctionTotal
{
    // With pages of seven, a total of 15 makes three pages, the last with a single lot.
    static constexpr uint16_t Identifier = 22410;
    void Pass(auto& fields) { fields(Total); }

    uint32_t Total = 0;
};

// A page of them.
struct AuctionPage
{
    static constexpr uint16_t Identifier = 22411;
    static constexpr size_t Size = 7;

    // Those of the last lots may be missing.
    struct OfferedThing
    {
        // Once the bytes have run out, the remaining lots get an empty record, which also clears
        // what they held before.
        void Read(ByteReader& bytes) const { Value = bytes.Left() != 0 ? ReadThingRecord(bytes) : ThingRecord(); }
        // Writes nothing for an empty thing and leaves no mark of it. Lots must therefore be
        // filled from the front: with three of seven filled, three things are written and read
        // back in place, but after a gap the next thing would be read into the wrong lot.
        void Write(ByteWriter& bytes) const { GetHead(Value) ? WriteThingRecord(bytes, Value) : void(); }

        // Being a reference, it lets a temporary with a const Read fill the lot itself.
        ThingRecord& Value;
    };
    struct Lot
    {
        AuctionLotKey Key{};
        uint32_t Price = 0, Seconds = 0;
        std::u16string Seller;
        ThingRecord Thing;
    };
    void Pass(auto& fields)
    {
        // Goes column by column, not lot by lot: seven keys, then seven prices, then seven times.
        fields(Unused{4}, First, As::Column(Lots, &Lot::Key), As::Column(Lots, &Lot::Price),
               As::Column(Lots, &Lot::Seconds));
        for (Lot& lot : Lots)
        {
            fields(As::Name(lot.Seller));
        }
        // Needs a loop of its own after the names: only at the very end of the message can missing
        // things be told by the lack of bytes.
        for (Lot& lot : Lots)
        {
            fields(OfferedThing{lot.Thing});
        }
    }

    uint32_t First = 0; // the number of its first lot
    std::array<Lot, Size> Lots;
};
