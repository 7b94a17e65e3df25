/*
 * Describes the player's ten mount places, first all at once, then one by one as they change, and
 * carries his wishes about a place with their answers. Wishes and answers name a place by its
 * index, and so does a change.
 */
#pragma once

#include "records/Fields.h"

// A place for a mount.
struct MountGrid
{
    void Pass(auto& fields) { fields(Mount, Level, IsOpen); }

    uint16_t Mount = 0; // 0 for none
    uint8_t Level = 0;
    bool IsOpen = false;
};
// Part of the layout: a MountGridList passes this many entries, whatever they hold.
constexpr size_t MountGridCount = 10;
using MountGrids = std::array<MountGrid, MountGridCount>;

struct MountGridList
{
    static constexpr uint16_t Identifier = 28000;
    void Pass(auto& fields) { fields(Grids); }

    MountGrids Grids{};
};

struct MountGridChange
{
    static constexpr uint16_t Identifier = 28001;
    void Pass(auto& fields) { fields(Index, Unused{1}, Grid); }

    uint8_t Index = 0;
    MountGrid Grid{};
};

// The answer to a wish. The numbers are those of the texts "Mount_Prompt_1" …
using MountResult = uint8_t;

template <uint16_t Number>
struct MountAnswer
{
    // The number is all that tells the aliases below apart; their layout is the same.
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Grid, Given); }

    uint8_t Grid = 0;
    MountResult Given = 0;
};
using MountStrengthened = MountAnswer<28003>;
using MountEquipped = MountAnswer<28005>;
using MountFreed = MountAnswer<28007>;

// Other texts about mounts.
template <uint16_t Number>
struct MountPrompt
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Given); }

    MountResult Given = 0;
};
using RidingPrompt = MountPrompt<28009>;
using StablePrompt = MountPrompt<28010>;

template <uint16_t Number>
struct MountRequest
{
    static constexpr uint16_t Identifier = Number;
    // With ten places the bounds are 0 and 9, so they follow MountGridCount.
    void Pass(auto& fields) { fields(As::Between(Grid, 0, MountGridCount - 1), Unused{1}); }

    uint8_t Grid = 0;
};
using StrengthenMountRequest = MountRequest<28002>;
using EquipMountRequest = MountRequest<28004>;
using AbandonMountRequest = MountRequest<28006>;
