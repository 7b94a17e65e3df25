#pragma once

#include "records/ThingPlace.h"

#include <vector>

// Requests for work on the player's things, and whether it was done. What it has changed comes before the answer.
template <uint16_t Number>
struct WorkAnswer
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(IsDone); }

    bool IsDone = false;
};

// Equipment is made stronger.
struct StrengthenRequest
{
    static constexpr uint16_t Identifier = 22000;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Piece), Unused{5}); }

    ThingPlace Piece{};
};
using StrengthenAnswer = WorkAnswer<22000>;

// A piece gets something that another thing is used up for.
template <uint16_t Number>
struct ImproveRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Piece), As::InBag(Material), Unused{3}, As::Npc(Npc)); }

    ThingPlace Piece{}, Material{};
    uint32_t Npc = 0;
};
using RaiseLimitRequest = ImproveRequest<22001>; // up to which it can be made stronger
using RaiseLimitAnswer = WorkAnswer<22001>;
using RenewSoulRequest = ImproveRequest<22103>; // its hidden strength
using RenewSoulAnswer = WorkAnswer<22103>;

// Energy of fights goes from boxes to the player, or back.
template <uint16_t Number, uint32_t Most>
struct EnergyRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields)
    {
        fields(Unused{1}, As::InBag(Boxes), Unused{1}, As::Between(Count, 1, Most), As::Npc(Npc));
    }

    ThingPlace Boxes{};
    uint32_t Count = 1;
    uint32_t Npc = 0;
};
using ImportEnergyRequest = EnergyRequest<22002, 60'000>;
using ImportEnergyAnswer = WorkAnswer<22002>;
using ExportEnergyRequest = EnergyRequest<22003, 1>;
using ExportEnergyAnswer = WorkAnswer<22003>;

// The stacks that the work may take from, all in one container, and who does it.
template <size_t Gap = 0>
struct WorkMaterials
{
    void Pass(auto& fields)
    {
        ContainerType container = Stacks.empty() ? ContainerType::None : Stacks.front().Container;
        auto count = uint8_t(Stacks.size());
        fields(As::Between(container, 1, 2), As::Between(count, 1, 100), As::Npc(Npc), Unused{Gap});
        Stacks.resize(count);
        for (ThingPlace& stack : Stacks)
        {
            stack.PassSlot(fields, container);
        }
    }

    std::vector<ThingPlace> Stacks{};
    uint32_t Npc = 0;
};

// A gem comes into a hole of a piece.
struct SetGemRequest
{
    static constexpr uint16_t Identifier = 22100;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Piece), As::Between(Hole, 0, 2), As::InBag(Gem), Settings); }

    ThingPlace Piece{};
    uint8_t Hole = 0;
    ThingPlace Gem{};
    WorkMaterials<> Settings;
};
using SetGemAnswer = WorkAnswer<22100>;

struct RemoveGemRequest
{
    static constexpr uint16_t Identifier = 22101;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Piece), As::Between(Hole, 0, 3), Tongs); }

    ThingPlace Piece{};
    uint8_t Hole = 0;
    WorkMaterials<> Tongs;
};
using RemoveGemAnswer = WorkAnswer<22101>;

// A new hole, or the soul's.
struct DrillRequest
{
    static constexpr uint16_t Identifier = 22102;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Piece), Drills); }

    ThingPlace Piece{};
    WorkMaterials<> Drills;
};

struct DrillAnswer
{
    static constexpr uint16_t Identifier = 22102;
    enum class Result : uint8_t
    {
        Done = 1,
        Failed = 2
    };
    void Pass(auto& fields) { fields(Given, Piece); }

    Result Given{};
    ThingPlace Piece{};
};

// A gem gives something else.
struct ExtendGemRequest
{
    static constexpr uint16_t Identifier = 22104;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Thing), Hole, Material); }

    ThingPlace Thing{}; // the gem, or the piece with it
    uint8_t Hole = 0;
    WorkMaterials<4> Material;
};

struct ExtendGemAnswer
{
    static constexpr uint16_t Identifier = 22104;
    enum class Result : uint8_t
    {
        Failed = 0,
        Done = 1,
        NewValue = 2
    };
    void Pass(auto& fields)
    {
        fields(Given);
        if (Given == Result::NewValue)
        {
            fields(Unused{9}, Value);
        }
    }

    Result Given{};
    uint32_t Value = 0; // the new one
};

// Five gems become one.
struct BlendRequest
{
    static constexpr uint16_t Identifier = 22105;
    void Pass(auto& fields)
    {
        fields(Unused{1}, As::InBag(Formula), HasFlux, As::PlaceIn{Flux, {{0, 2}}});
        for (ThingPlace& gem : Gems)
        {
            fields(As::Between(gem.Container, 1, 2));
        }
        for (ThingPlace& gem : Gems)
        {
            gem.PassSlot(fields, gem.Container);
        }
        fields(As::Npc(Npc));
    }

    ThingPlace Formula{};
    bool HasFlux = false;
    ThingPlace Flux{ContainerType::None, 0};
    std::array<ThingPlace, 5> Gems{};
    uint32_t Npc = 0;
};
using BlendAnswer = WorkAnswer<22105>;

// Unknown pieces, all in one container.
struct UnknownPieces
{
    static constexpr size_t Most = 60; // there is always room for so many
    void Pass(auto& fields)
    {
        ContainerType container = Places.empty() ? ContainerType::None : Places.front().Container;
        auto count = uint8_t(std::min(Places.size(), Most));
        fields(As::Between(container, 1, 2));
        Places.resize(Most, {container, 0});
        for (ThingPlace& place : Places)
        {
            place.PassSlot(fields, container);
        }
        fields(As::Between(count, 1, Most));
        Places.resize(std::min<size_t>(count, Most));
    }

    std::vector<ThingPlace> Places{};
};

struct AppraiseRequest
{
    static constexpr uint16_t Identifier = 22200;
    void Pass(auto& fields)
    {
        uint8_t always = 1;
        fields(Unused{1}, As::OneOf(always, {1}), Pieces, As::Npc(Npc));
    }

    UnknownPieces Pieces;
    uint32_t Npc = 0;
};

struct AppraisalAnswer
{
    static constexpr uint16_t Identifier = 22200;
    void Pass(auto& fields) { fields(IsDone, Unused{1}, Pieces, Unused{4}); }

    bool IsDone = false;
    UnknownPieces Pieces;
};

// A reel tells of one piece, which may be worn.
struct ReelRequest
{
    static constexpr uint16_t Identifier = 22201;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Reel), As::PlaceIn{Piece, {{1, 2}, 6}}, Unused{1}); }

    ThingPlace Reel{}, Piece{};
};

struct ReelAnswer
{
    static constexpr uint16_t Identifier = 22201;
    void Pass(auto& fields) { fields(IsDone, Reel, Piece, Unused{1}); }

    bool IsDone = false;
    ThingPlace Reel{}, Piece{}; // the reel may be gone
};

// Work on one thing of a bag, which the answer names again.
template <uint16_t Number>
struct ThingWorkRequest
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Thing), Unused{1}, As::Npc(Npc)); }

    ThingPlace Thing{};
    uint32_t Npc = 0;
};
template <uint16_t Number>
struct ThingWorkAnswer
{
    static constexpr uint16_t Identifier = Number;
    void Pass(auto& fields) { fields(IsDone, Thing, Unused{5}); }

    bool IsDone = false;
    ThingPlace Thing{};
};
using ReadMapRequest = ThingWorkRequest<22250>;
using ReadMapAnswer = ThingWorkAnswer<22250>;
using UseSackRequest = ThingWorkRequest<22302>; // for more places in the storage
using UseSackAnswer = ThingWorkAnswer<22302>;

// A piece may also be worn while it is mended.
struct MendRequest
{
    static constexpr uint16_t Identifier = 22220;
    void Pass(auto& fields) { fields(Unused{1}, As::PlaceIn{Piece, {{1, 3}, 6}}, Unused{1}, As::Npc(Npc)); }

    ThingPlace Piece{};
    uint32_t Npc = 0;
};
using MendAnswer = ThingWorkAnswer<22220>;

// All that the player wears.
struct MendAllRequest
{
    static constexpr uint16_t Identifier = 22221;
    void Pass(auto& fields) { fields(Unused{4}, As::Npc(Npc)); }

    uint32_t Npc = 0;
};
using MendAllAnswer = WorkAnswer<22221>;

// How many places the player has bought for a container.
struct EnlargeCount
{
    static constexpr uint16_t Identifier = 22300;
    void Pass(auto& fields) { fields(Container, Count); }

    ContainerType Container{};
    uint8_t Count = 0;
};

struct EnlargeRequest
{
    static constexpr uint16_t Identifier = 22301;
    void Pass(auto& fields)
    {
        fields(Unused{1}, As::OneOf(Container, {1, 4}), As::Between(Slots, 1, 80), Unused{1}, As::Npc(Npc, {0}));
    }

    ContainerType Container{};
    uint8_t Slots = 0;
    uint32_t Npc = 0; // 0 for the bag, which has a button for it
};

struct EnlargeAnswer
{
    static constexpr uint16_t Identifier = 22301;
    void Pass(auto& fields) { fields(IsDone, Container, Slots); }

    bool IsDone = false;
    ContainerType Container{};
    uint8_t Slots = 0;
};
