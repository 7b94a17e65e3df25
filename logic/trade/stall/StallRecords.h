#pragma once

#include "logic/thing/ThingRecord.h"
#include "records/ReadName.h"
#include "records/ReadPlace.h"

#include <vector>

// What the server tells of stalls. Each deed has a number of its own for "done"; with any other it has not happened,
// and nothing else of the record counts.

// Names have up to 39 units, and end with a zero or with the record.
constexpr size_t StallNameField = 40;
std::u16string ReadStallName(ByteReader& reader);

// One thing or pet of the player's own stall.
enum class StallKind : uint8_t
{
    Thing,
    Pet
};
struct OwnStallEntry
{
    bool IsForSale = false;
    StallKind Kind{};
    uint8_t Cell = 0; // of a thing
    uint16_t Count = 0;
    uint32_t Slot = 0; // of the normal bag; the id of a pet
    uint32_t Price = 0;
    uint64_t Id = 0;
};

struct StallOpened
{
    static constexpr uint16_t Identifier = 23101;
    explicit StallOpened(ByteReader& reader);
    static constexpr uint8_t Done = 1, NoPlace = 4, NotNow = 5;
    std::u16string Name;
    glm::vec2 Place{};
    uint8_t Result;
    std::vector<OwnStallEntry> Entries;
};

// Also that of somebody else.
struct StallClosed
{
    static constexpr uint16_t Identifier = 23103;
    explicit StallClosed(ByteReader& reader);
    uint32_t Owner;
    bool IsDone;
};

struct StallThingPut
{
    static constexpr uint16_t Identifier = 23105;
    explicit StallThingPut(ByteReader& reader);
    bool IsDone;
    OwnStallEntry Entry;
};

struct StallThingTaken
{
    static constexpr uint16_t Identifier = 23107;
    explicit StallThingTaken(ByteReader& reader);
    bool IsDone;
    uint64_t Id = 0;
};

struct StallPriceChanged
{
    static constexpr uint16_t Identifier = 23109;
    explicit StallPriceChanged(ByteReader& reader);
    bool IsDone;
    uint16_t Count = 0;
    uint32_t Price = 0;
    uint64_t OldId = 0, Id = 0;
};

// Also that of somebody else.
struct StallRenamed
{
    static constexpr uint16_t Identifier = 23111;
    explicit StallRenamed(ByteReader& reader);
    uint32_t Owner;
    bool IsDone;
    std::u16string Name;
};

// Somebody has bought in the player's stall, or the player in another one.
struct StallPurchase
{
    static constexpr uint16_t Identifier = 23113;
    explicit StallPurchase(ByteReader& reader);
    static constexpr uint8_t Done = 100, Gone = 102, NoRoom = 105;
    uint32_t Owner;
    uint8_t Result;
    uint16_t Count = 0;
    uint64_t Id = 0;
};

// Another player has one.
struct StallSeen
{
    static constexpr uint16_t Identifier = 23114;
    explicit StallSeen(ByteReader& reader);
    uint32_t Owner;
    std::u16string Name;
};

// One thing of a stall that the player looks at. He does not see its pets.
struct VisitedStallEntry
{
    static constexpr uint16_t Identifier = 23116;
    explicit VisitedStallEntry(ByteReader& reader);
    uint32_t Owner;
    uint8_t Cell;
    uint32_t Price;
    uint64_t Id;
    ThingRecord Thing;
};

// What that one has sold so far.
struct VisitedStallSales
{
    static constexpr uint16_t Identifier = 23121;
    explicit VisitedStallSales(ByteReader& reader);
    struct Sale
    {
        uint8_t Count;
        uint32_t Price;
        std::u16string Name;
    };
    std::vector<Sale> Sales;
};

// Comes before the purchase.
struct OwnStallSale
{
    static constexpr uint16_t Identifier = 23122;
    explicit OwnStallSale(ByteReader& reader);
    uint64_t Id;
};
