#pragma once

#include "records/BuildingKinds.h"
#include "records/ConsortiaRecords.h"

// What a shrine or its keeper adds, one number for each kind of shrine.
constexpr size_t ShrineValueCount = 13;
using ShrineValues = std::array<uint32_t, ShrineValueCount>;

// Where a guild builds; there are two such sites.
struct ConstructionSlot
{
    void Pass(auto& fields) { fields(Building, Unused{2}, ReadyTime); }

    BuildingId Building{}; // of no kind while nothing is built there
    bool IsOpen = false;
    uint32_t ReadyTime = 0; // of the server, in seconds
};
constexpr size_t ConstructionSlotCount = 2;

struct ConstructionNotice
{
    static constexpr uint16_t Identifier = 24609;
    // There is room for eight sites, of which two are used.
    void Pass(auto& fields)
    {
        auto open = uint8_t(Slots[0].IsOpen | Slots[1].IsOpen << 1);
        fields(Guild, Reason, open, As::Count<uint8_t>(Waiting), Unused{1});
        Slots[0].IsOpen = open & 1;
        Slots[1].IsOpen = open & 2;
        fields(Slots[0].ReadyTime, Slots[1].ReadyTime, Unused{24}, Slots, Unused{48}, Waiting);
    }

    uint32_t Guild = 0;
    uint8_t Reason = 1;
    std::array<ConstructionSlot, ConstructionSlotCount> Slots{}; // those that are closed here stay as they were
    std::vector<ConstructionSlot> Waiting{};                     // orders, and places for more
};

// On which levels buildings are now.
struct BuildingLevels
{
    static constexpr uint16_t Identifier = 24610;
    enum class Reason : uint8_t
    {
        None,
        Built = 4,
        Upgraded = 5
    };
    struct Entry
    {
        void Pass(auto& fields) { fields(Building, Level); }

        BuildingId Building{};
        uint8_t Level = 0;
    };
    static constexpr size_t Most = 1000; // a server could build without end
    void Pass(auto& fields) { fields(Guild, As::Count<uint32_t>(Entries, Most), Why, Entries); }

    uint32_t Guild = 0;
    Reason Why{};
    std::vector<Entry> Entries{};
};

// What of them has changed, by its index.
struct ShrineChange
{
    void Pass(auto& fields) { fields(Index, Value); }

    uint8_t Index = 0;
    uint32_t Value = 0;
};
using ShrineChanges = std::vector<ShrineChange>;

// The members who keep the shrines, and what they add: all of them, or only changes.
template <uint16_t Number>
struct ShrineNotice
{
    static constexpr uint16_t Identifier = Number;
    static constexpr bool IsWhole = Number == 24611;
    void Pass(auto& fields) { fields(Guild, Shrine, Owner, As::Count<uint8_t>(Changes), Changes); }

    uint32_t Guild = 0;
    BuildingId Shrine{};
    uint32_t Owner = 0;
    ShrineChanges Changes{};
};

// Somebody who could keep one, and what he would add.
struct ShrineCandidate
{
    static constexpr uint16_t Identifier = 24628;
    void Pass(auto& fields) { fields(Unused{8}, Role, Unused{3}, As::Count<uint8_t>(Changes), Changes); }

    uint32_t Role = 0;
    ShrineChanges Changes{};
};

// The player asks who could keep a shrine, or what he would add himself by now.
template <uint16_t Number>
struct ShrineRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields)
    {
        fields(As::Guild(Guild), As::OwnRole(Role), As::Between(Shrine.Kind, 101, 255), Shrine.Index, Unused{2});
    }

    uint32_t Guild = 0, Role = 0;
    BuildingId Shrine{};
};
using ShrineCandidatesRequest = ShrineRequest<24635>;
using ShrineRenewalRequest = ShrineRequest<24636>;

// The rest are wishes of a member. The server says the same with its result; the thing in that slot of the bag, if it
// takes one, is free again then.

// Another member keeps the shrine.
struct ShrineOwnerChange
{
    static constexpr uint16_t Identifier = 24616;
    void Pass(auto& fields)
    {
        fields(As::Guild(Guild), As::OwnRole(By), As::Between(Shrine.Kind, 101, 255), Shrine.Index, Unused{2},
               As::OtherRole(Owner), As::OneOf(Given, {0}), Unused{3});
    }

    uint32_t Guild = 0, By = 0;
    BuildingId Shrine{};
    uint32_t Owner = 0;
    ConsortiaResult Given{};
};

// Its keeper does not want to be that any more.
struct ShrineStepDown
{
    static constexpr uint16_t Identifier = 24634;
    void Pass(auto& fields)
    {
        fields(As::Guild(Guild), As::OwnRole(Owner), As::Between(Shrine.Kind, 101, 255), Shrine.Index,
               As::OneOf(Given, {0}), Unused{1});
    }

    uint32_t Guild = 0, Owner = 0;
    BuildingId Shrine{};
    ConsortiaResult Given{};
};

template <uint16_t Number>
struct BuildingOrder
{
    static constexpr uint16_t Identifier = Number;
    static constexpr int16_t NoSlot = -1;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(By), As::Guild(Guild), Building.Kind, Building.Index, As::Slot(Slot, {uint64_t(NoSlot)}),
               As::OneOf(Given, {0}), Unused{3});
    }

    uint32_t By = 0, Guild = 0;
    BuildingId Building{}; // a new one has the index 0: the server numbers them
    int16_t Slot = NoSlot;
    ConsortiaResult Given{};
};
using UpgradeOrder = BuildingOrder<24629>;
using BuildOrder = BuildingOrder<24630>;

// Things shorten the work.
struct HurryOrder
{
    static constexpr uint16_t Identifier = 24631;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(By), As::Guild(Guild), As::Thing(Thing), As::Slot(Slot), As::Between(Count, 1, 255),
               As::OneOf(Given, {0}), Unused{6});
    }

    uint32_t By = 0, Guild = 0;
    uint16_t Thing = 0;
    int16_t Slot = 0;
    uint8_t Count = 1;
    ConsortiaResult Given{};
};

struct OrderCancellation
{
    static constexpr uint16_t Identifier = 24632;
    enum class Place : uint8_t
    {
        Site = 1,
        Line
    };
    void Pass(auto& fields)
    {
        fields(As::OwnRole(By), As::Guild(Guild), Building, As::Between(Where, 1, 2), As::OneOf(Given, {0}));
    }

    uint32_t By = 0, Guild = 0;
    BuildingId Building{};
    Place Where{};
    ConsortiaResult Given{};
};

// Things open another site.
struct SiteOrder
{
    static constexpr uint16_t Identifier = 24633;
    void Pass(auto& fields)
    {
        fields(As::OwnRole(By), As::Guild(Guild), As::Between(Site, 0, 1), Unused{7}, As::Thing(Thing), As::Slot(Slot),
               As::Between(Count, 1, 255), As::OneOf(Given, {0}), Unused{2});
    }

    uint32_t By = 0, Guild = 0;
    uint8_t Site = ConstructionSlotCount - 1;
    uint16_t Thing = 0;
    int16_t Slot = 0;
    uint8_t Count = 1;
    ConsortiaResult Given{};
};
