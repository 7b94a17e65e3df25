#pragma once

#include "records/ThingPlace.h"
#include "records/ThingRecord.h"

#include <vector>

// What the server tells of the player's things. What answers a wish has its number, and begins with how it went:
// anything but 0 is a refusal.

// A thing comes into an empty slot, or one that lies there is something else now.
template <uint16_t Number>
struct ThingNotice
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Place, Thing); }

    ThingPlace Place{};
    ThingRecord Thing{};
};
using ThingAdded = ThingNotice<21500>;
using ThingRenewed = ThingNotice<21508>;

// Only its time is another one.
struct ThingTimeRenewed
{
    static constexpr uint16_t Identifier = 21517;
    void Pass(auto& fields) { fields(Place, Unused{2}, ExpiredTime); }

    ThingPlace Place{};
    uint64_t ExpiredTime = 0;
};

// It is gone: thrown away, used up, sold …
struct ThingRemoved
{
    static constexpr uint16_t Identifier = 21501;
    void Pass(auto& fields) { fields(IsRefused, Place); }

    bool IsRefused = false;
    ThingPlace Place{};
};

// From one slot of a container to another one.
struct ThingWay
{
    void Pass(auto& fields)
    {
        fields(As::InBagOrStorage(From));
        To.PassSlot(fields, From.Container);
    }
    bool operator==(const ThingWay&) const = default;

    ThingPlace From{}, To{};
};

template <uint16_t Number>
struct ThingsMoved
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(IsRefused, Way); }

    bool IsRefused = false;
    ThingWay Way;
};
using ThingMoved = ThingsMoved<21502>;
using ThingsExchanged = ThingsMoved<21503>;

struct ThingsMerged
{
    static constexpr uint16_t Identifier = 21506;
    void Pass(auto& fields) { fields(IsRefused, Way, FromCount, ToCount); }

    bool IsRefused = false;
    ThingWay Way;
    uint16_t FromCount = 0, ToCount = 0; // that there are now
};

struct ThingSplit
{
    static constexpr uint16_t Identifier = 21505;
    void Pass(auto& fields) { fields(IsRefused, Way, Count, Unused{3}, Guid); }

    bool IsRefused = false;
    ThingWay Way;
    uint8_t Count = 0; // in the new stack
    ThingGuid Guid{};
};

struct ContainerTidied
{
    static constexpr uint16_t Identifier = 21516;
    void Pass(auto& fields) { fields(IsRefused, Container); }

    bool IsRefused = false; // else its content follows
    ContainerType Container{};
};

struct ContainerCapacity
{
    static constexpr uint16_t Identifier = 21507;
    void Pass(auto& fields) { fields(Container, Slots); }

    ContainerType Container{};
    uint8_t Slots = 0; // that are open
};

// What lies in slots that follow each other. All of it is damaged when one thing is.
struct ContainerContent
{
    static constexpr uint16_t Identifier = 21509;
    void Pass(auto& fields)
    {
        auto count = uint8_t(Things.size());
        fields(Container, IsPart, count, First);
        Things.resize(count);
        for (ThingRecord& thing : Things)
        {
            fields(thing);
        }
    }

    ContainerType Container{};
    bool IsPart = false; // the other slots stay as they are; else they are empty
    uint16_t First = 0;
    std::vector<ThingRecord> Things{};
};

// The answer to a wish that a thing goes from a storage to a bag, or back.
struct ThingTransferred
{
    static constexpr uint16_t Identifier = 21514;
    void Pass(auto& fields) { fields(IsRefused, Stored, Carried); }

    bool IsRefused = false; // else the things follow
    ThingPlace Stored{}, Carried{};
};

// Wishes of the player. Beside what lies in a storage stands the NPC who keeps it, and 0 beside a bag.
struct DestroyRequest
{
    static constexpr uint16_t Identifier = 21501;
    void Pass(auto& fields) { fields(Unused{1}, As::InBagOrStorage(Place), Unused{1}, As::Npc(Keeper, {0})); }

    ThingPlace Place{};
    uint32_t Keeper = 0;
};

template <uint16_t Number, size_t Gap = 0>
struct ThingWayRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{1}, Way, Unused{Gap}, As::Npc(Keeper, {0})); }

    ThingWay Way;
    uint32_t Keeper = 0;
};
using MoveRequest = ThingWayRequest<21502>;
using ExchangeRequest = ThingWayRequest<21503>;
using MergeRequest = ThingWayRequest<21506, 4>;

struct SplitRequest
{
    static constexpr uint16_t Identifier = 21504;
    void Pass(auto& fields) { fields(Way, As::Between(Count, 1, 255), As::Npc(Keeper, {0})); }

    ThingWay Way;
    uint8_t Count = 0; // for the new stack
    uint32_t Keeper = 0;
};

struct TidyRequest
{
    static constexpr uint16_t Identifier = 21516;
    void Pass(auto& fields)
    {
        fields(Unused{1}, As::OneOf(Container, {{1, 2}, {4, 5}}), Unused{2}, As::Npc(Keeper, {0}));
    }

    ContainerType Container{};
    uint32_t Keeper = 0;
};

// Both places change their content.
struct TransferRequest
{
    static constexpr uint16_t Identifier = 21514;
    void Pass(auto& fields)
    {
        fields(Unused{1}, As::InStorage(Stored), As::InBag(Carried), Unused{3}, As::Npc(Keeper));
    }

    ThingPlace Stored{}, Carried{};
    uint32_t Keeper = 0;
};
