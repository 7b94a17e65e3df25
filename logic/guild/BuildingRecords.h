#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "logic/guild/ConsortiaConfig.h"
#include "logic/guild/ConsortiaNoticeRegister.h"

#include <vector>

BuildingId ReadBuildingId(ByteReader& reader);

// What a shrine or its keeper adds, one number for each kind of shrine.
using ShrineValues = std::array<uint32_t, ShrineValueCount>;

// Where a guild builds; there are two such sites.
struct ConstructionSlot
{
    BuildingId Building; // of no kind while nothing is built there
    bool IsOpen = false;
    uint32_t ReadyTime = 0; // of the server, in seconds
};
constexpr size_t ConstructionSlotCount = 2;

struct ConstructionNotice
{
    static constexpr uint16_t Identifier = 24609;
    explicit ConstructionNotice(ByteReader& reader);
    uint32_t Guild;
    std::array<ConstructionSlot, ConstructionSlotCount> Slots; // those that are closed here stay as they were
    std::vector<BuildingId> Waiting;                           // orders, and places for more
};

// On which levels buildings are now.
struct BuildingLevels
{
    static constexpr uint16_t Identifier = 24610;
    enum class Reason : uint8_t
    {
        Built = 4,
        Upgraded = 5
    };
    struct Entry
    {
        BuildingId Building;
        uint8_t Level;
    };
    explicit BuildingLevels(ByteReader& reader);
    Reason Why;
    std::vector<Entry> Entries;
};

// What of them has changed, by its index.
using ShrineChanges = std::vector<std::pair<uint8_t, uint32_t>>;
ShrineChanges ReadShrineChanges(ByteReader& reader);
void Apply(const ShrineChanges& changes, ShrineValues& values);

// Who keeps a shrine, and what he adds to it: all of that, or only changes.
template <uint16_t Number>
struct ShrineNotice
{
    static constexpr uint16_t Identifier = Number;
    static constexpr bool IsWhole = Number == 24611;
    explicit ShrineNotice(ByteReader& reader)
    {
        reader.Skip(8);
        Shrine = ReadBuildingId(reader);
        Owner = reader.Read<uint32_t>();
        Changes = ReadShrineChanges(reader);
    }
    BuildingId Shrine;
    uint32_t Owner;
    ShrineChanges Changes;
};

struct ShrineOwnerChange
{
    static constexpr uint16_t Identifier = 24616;
    explicit ShrineOwnerChange(ByteReader& reader);
    BuildingId Shrine;
    uint32_t Owner;
    ConsortiaResult Given;
};

// Somebody who could keep one, and what he would add.
struct ShrineCandidate
{
    static constexpr uint16_t Identifier = 24628;
    explicit ShrineCandidate(ByteReader& reader);
    uint32_t Role;
    ShrineChanges Changes;
};

// What becomes of a wish. The thing in that slot of the bag, if it takes one, is free again.
template <uint16_t Number, size_t SlotPlace, size_t ResultPlace>
struct BuildingAnswer
{
    static constexpr uint16_t Identifier = Number;
    static constexpr int16_t NoSlot = -1;
    explicit BuildingAnswer(ByteReader& reader)
    {
        if constexpr (SlotPlace != 0)
        {
            reader.Seek(SlotPlace);
            Slot = reader.Read<int16_t>();
        }
        reader.Seek(ResultPlace);
        Given = reader.Read<ConsortiaResult>();
    }
    int16_t Slot = NoSlot;
    ConsortiaResult Given;
};
using UpgradeAnswer = BuildingAnswer<24629, 14, 16>;
using BuildAnswer = BuildingAnswer<24630, 14, 16>;
using HurryAnswer = BuildingAnswer<24631, 14, 17>;
using PlaceAnswer = BuildingAnswer<24633, 22, 25>;
using StepDownAnswer = BuildingAnswer<24634, 0, 14>;

struct CancelAnswer
{
    static constexpr uint16_t Identifier = 24632;
    explicit CancelAnswer(ByteReader& reader);
    BuildingId Building;
    ConsortiaResult Given;
};
