#pragma once

#include "records/Fields.h"

#include <vector>

// A present of the server for new players. They get several, one after the other.
struct RookieGiftState
{
    static constexpr uint16_t Identifier = 22270;
    void Pass(auto& fields) { fields(IsWaiting, Unused{3}, Number, Seconds); }

    bool IsWaiting = false;
    uint32_t Number = 0;
    uint32_t Seconds = 0; // until the player can have it
};

struct RookieGiftRequest
{
    static constexpr uint16_t Identifier = 22271;
    void Pass(auto& fields) { fields(Unused{2}); }
};

struct RookieGiftAnswer
{
    static constexpr uint16_t Identifier = 22271;
    void Pass(auto& fields) { fields(IsGiven); }

    bool IsGiven = false;
};

// Time in which the player's fights count twice.
struct DoubleExpState
{
    static constexpr uint16_t Identifier = 22320;
    void Pass(auto& fields) { fields(IsOn, Unused{3}, UserSeconds, SystemSeconds); }

    bool IsOn = false;
    int32_t UserSeconds = 0, SystemSeconds = 0; // that are left
};

template <uint16_t Number>
struct DoubleExpRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{2}); }
};
using BeginDoubleExpRequest = DoubleExpRequest<22321>;
using StopDoubleExpRequest = DoubleExpRequest<22322>;

struct DoubleExpUsedUp
{
    static constexpr uint16_t Identifier = 22323;
    void Pass(auto&) {}
};

// How often has the player taken part in these?
struct ActivityRequest
{
    static constexpr uint16_t Identifier = 28800;
    static constexpr size_t Most = 250;
    void Pass(auto& fields) { fields(As::Count<uint32_t>(Activities, Most), Activities); }

    std::vector<uint32_t> Activities{};
};

struct ActivityCounts
{
    static constexpr uint16_t Identifier = 28801;
    struct Entry
    {
        void Pass(auto& fields) { fields(Activity, Count, Unused{2}); }

        uint32_t Activity = 0;
        uint16_t Count = 0;
    };
    void Pass(auto& fields) { fields(As::Count<uint32_t>(Counts), Counts); }

    std::vector<Entry> Counts{};
};

// With the treasure map in that slot of the bag.
struct DigRequest
{
    static constexpr uint16_t Identifier = 29000;
    void Pass(auto& fields) { fields(As::Slot(Slot)); }

    uint32_t Slot = 0;
};

struct DigAnswer
{
    static constexpr uint16_t Identifier = 29001;
    void Pass(auto& fields) { fields(Result); }

    uint8_t Result = 0;
};

// How long the player has played today, as the server counts it.
enum class PlayStage : uint32_t
{
    Unknown,
    Fresh,
    Tired,    // half of what work brings, and nothing is found
    Overtired // nothing at all
};

struct PlayTimeNotice
{
    static constexpr uint16_t Identifier = 29501;
    void Pass(auto& fields) { fields(Stage); }

    PlayStage Stage{};
};
