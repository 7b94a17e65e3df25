#pragma once

#include "records/Places.h"
#include "records/ThingRecord.h"
#include "records/WriteRecord.h"

#include <vector>

// The name of a stall has up to 39 units. Some records end with it.
struct StallName : As::LastName
{
    explicit StallName(std::u16string& name) : LastName(name, 40) {}
    void Read(ByteReader& bytes) const
    {
        LastName::Read(bytes);
        Value.resize(std::min(Value.size(), Units - 1));
    }
};

// Whether the server has done what was asked for. Each deed has a number of its own for that; with any other, nothing
// else of the record counts, and it may end there.
struct StallDeed
{
    void Read(ByteReader& bytes) const { IsDone = bytes.Read<uint8_t>() == Done; }
    void Write(ByteWriter& bytes) const { bytes.Write(IsDone ? Done : uint8_t()); }

    bool& IsDone;
    uint8_t Done;
};

enum class StallKind : uint8_t
{
    Thing,
    Pet
};

// What the player would like to sell.
struct StallOffer
{
    void Pass(auto& fields)
    {
        fields(As::Between(Kind, 0, 1), As::Between(Cell, 0, 24), Count);
        Kind == StallKind::Thing ? fields(As::Slot(Slot)) : fields(As::Pet(Slot));
        fields(As::Money(Price));
    }

    StallKind Kind{};
    uint8_t Cell = 0;   // of a thing
    uint16_t Count = 0; // the same
    uint32_t Slot = 0;  // of the normal bag; the id of a pet
    uint32_t Price = 0; // of one
};

// One thing or pet of the player's own stall, as the server has it.
struct OwnStallEntry
{
    void Pass(auto& fields)
    {
        fields(Kind, Cell, Count, StallDeed{IsForSale, 20}, Unused{3}, Slot, Price, Id);
        IsForSale = IsForSale && Kind <= StallKind::Pet;
    }

    StallKind Kind{};
    uint8_t Cell = 0;
    uint16_t Count = 0;
    bool IsForSale = true;
    uint32_t Slot = 0, Price = 0;
    uint64_t Id = 0;
};

struct OpenStallRequest
{
    static constexpr uint16_t Identifier = 23100;
    void Pass(auto& fields) { fields(StallName(Name), As::Count<uint8_t>(Offers), Unused{3}, Offers); }

    std::u16string Name{};
    std::vector<StallOffer> Offers{};
};

struct StallOpened
{
    static constexpr uint16_t Identifier = 23101;
    static constexpr uint8_t Done = 1, NoPlace = 4, NotNow = 5;
    void Pass(auto& fields)
    {
        fields(StallName(Name), Place.x, Place.y, As::Count<uint8_t>(Entries), Result, Unused{2});
        if (Result == Done)
        {
            fields.Require(IsOnMap(Place.x, Place.y));
            fields(Entries);
        }
    }

    std::u16string Name{};
    glm::vec2 Place{0};
    uint8_t Result = Done;
    std::vector<OwnStallEntry> Entries{};
};

struct CloseStallRequest
{
    static constexpr uint16_t Identifier = 23102;
    void Pass(auto& fields) { fields(Unused{4}); }
};

// Also that of somebody else.
struct StallClosed
{
    static constexpr uint16_t Identifier = 23103;
    void Pass(auto& fields) { fields(Owner, StallDeed{IsDone, 10}); }

    uint32_t Owner = 0;
    bool IsDone = true;
};

struct PutIntoStallRequest
{
    static constexpr uint16_t Identifier = 23104;
    void Pass(auto& fields)
    {
        fields(Offer);
        fields.Require(Offer.Kind == StallKind::Thing); // pets come as it opens
    }

    StallOffer Offer;
};

struct StallThingPut
{
    static constexpr uint16_t Identifier = 23105;
    void Pass(auto& fields)
    {
        fields(StallDeed{IsDone, 20});
        if (IsDone)
        {
            fields(Unused{3}, Entry);
            IsDone = Entry.IsForSale;
        }
    }

    bool IsDone = false;
    OwnStallEntry Entry;
};

struct TakeFromStallRequest
{
    static constexpr uint16_t Identifier = 23106;
    void Pass(auto& fields) { fields(Unused{4}, Id); }

    uint64_t Id = 0;
};

struct StallThingTaken
{
    static constexpr uint16_t Identifier = 23107;
    void Pass(auto& fields)
    {
        fields(StallDeed{IsDone, 40}, Unused{3});
        if (IsDone)
        {
            fields(Id);
        }
    }

    bool IsDone = false;
    uint64_t Id = 0;
};

struct StallPriceRequest
{
    static constexpr uint16_t Identifier = 23108;
    void Pass(auto& fields) { fields(Count, Unused{2}, As::Money(Price), Unused{4}, Id); }

    uint16_t Count = 0;
    uint32_t Price = 0;
    uint64_t Id = 0;
};

// With another price it is another entry.
struct StallPriceChanged
{
    static constexpr uint16_t Identifier = 23109;
    void Pass(auto& fields)
    {
        fields(StallDeed{IsDone, 60}, Unused{1});
        if (IsDone)
        {
            fields(Count, Price, Unused{4}, OldId, Id);
        }
    }

    bool IsDone = false;
    uint16_t Count = 0;
    uint32_t Price = 0;
    uint64_t OldId = 0, Id = 0;
};

struct RenameStallRequest
{
    static constexpr uint16_t Identifier = 23110;
    void Pass(auto& fields) { fields(StallName(Name)); }

    std::u16string Name{};
};

// Also that of somebody else.
struct StallRenamed
{
    static constexpr uint16_t Identifier = 23111;
    void Pass(auto& fields)
    {
        fields(Owner, StallDeed{IsDone, 80}, Unused{1});
        if (IsDone)
        {
            fields(StallName(Name));
        }
    }

    uint32_t Owner = 0;
    bool IsDone = true;
    std::u16string Name{};
};

struct BuyFromStallRequest
{
    static constexpr uint16_t Identifier = 23112;
    void Pass(auto& fields) { fields(As::Object(Owner), Count, Unused{6}, Id); }

    uint32_t Owner = 0;
    uint16_t Count = 0;
    uint64_t Id = 0;
};

// Somebody has bought in the player's stall, or the player in another one.
struct StallPurchase
{
    static constexpr uint16_t Identifier = 23113;
    static constexpr uint8_t Done = 100, Gone = 102, NoRoom = 105;
    void Pass(auto& fields)
    {
        fields(Owner, Result, Unused{1});
        if (Result == Done)
        {
            fields(Count, Unused{4}, Id);
        }
    }

    uint32_t Owner = 0;
    uint8_t Result = Done;
    uint16_t Count = 0;
    uint64_t Id = 0;
};

// Another player has one.
struct StallSeen
{
    static constexpr uint16_t Identifier = 23114;
    void Pass(auto& fields) { fields(Owner, StallName(Name)); }

    uint32_t Owner = 0;
    std::u16string Name{};
};

struct VisitStallRequest
{
    static constexpr uint16_t Identifier = 23115;
    void Pass(auto& fields) { fields(As::Object(Owner), Unused{4}); }

    uint32_t Owner = 0;
};

// He sees it from now on.
struct StallShown
{
    static constexpr uint16_t Identifier = 23123;
    void Pass(auto& fields) { fields(Owner); }

    uint32_t Owner = 0;
};

// One thing of a stall that the player looks at. He does not see its pets.
struct VisitedStallEntry
{
    static constexpr uint16_t Identifier = 23116;
    static constexpr size_t ThingSize = 118; // every kind has room there
    void Pass(auto& fields)
    {
        fields(Owner, Cell, Unused{3}, Price, Id, Thing, Unused{ThingSize - WriteFields(Thing).size()});
    }

    uint32_t Owner = 0;
    uint8_t Cell = 0;
    uint32_t Price = 0;
    uint64_t Id = 0;
    ThingRecord Thing{};
};

// What that one has sold so far.
struct VisitedStallSales
{
    static constexpr uint16_t Identifier = 23121;
    struct Sale
    {
        void Pass(auto& fields) { fields(Unused{2}, Count, Unused{5}, Price, As::Name(Name)); }

        uint8_t Count = 0;
        uint32_t Price = 0;
        std::u16string Name;
    };
    void Pass(auto& fields) { fields(Unused{4}, As::Count<uint8_t>(Sales), Unused{3}, Sales); }

    std::vector<Sale> Sales{};
};

// Comes before the purchase.
struct OwnStallSale
{
    static constexpr uint16_t Identifier = 23122;
    void Pass(auto& fields) { fields(Unused{4}, Id, Unused{4}); }

    uint64_t Id = 0;
};
