#pragma once

#include "records/Fields.h"

// Where and how the player gets up again.
enum class ReviveMode : uint8_t
{
    SafePlace,
    Here,
    HereStronger
};
constexpr size_t ReviveModeCount = 3;

// Somebody has died.
struct DeathNotice
{
    static constexpr uint16_t Identifier = 20602;
    void Pass(auto& fields) { fields(Object, HasKiller, Killer, CountHere, CountHereStronger); }

    uint32_t Object = 0;
    uint32_t HasKiller = 0; // 0 for no
    uint32_t Killer = 0;
    uint32_t CountHere = 0, CountHereStronger = 0; // of the player's revivals
};

// One of these counts is another one now.
struct RevivalCount
{
    static constexpr uint16_t Identifier = 16007;
    void Pass(auto& fields)
    {
        fields(Mode, Unused{3}, Count);
        fields.Require(Mode == ReviveMode::Here || Mode == ReviveMode::HereStronger);
    }

    ReviveMode Mode{};
    uint32_t Count = 0;
};

struct RevivalRequest
{
    static constexpr uint16_t Identifier = 20603;
    void Pass(auto& fields) { fields(As::OwnObject(Player), As::Between(Mode, 0, ReviveModeCount - 1), Unused{3}); }

    uint32_t Player = 0;
    ReviveMode Mode{};
};

// The player gets up where he lies.
struct OwnRevival
{
    static constexpr uint16_t Identifier = 20607;
    void Pass(auto&) {}
};

// Somebody gets up; the player does so at that place.
struct Revival
{
    static constexpr uint16_t Identifier = 20608;
    void Pass(auto& fields) { fields(Object, As::Ground{Place}); }

    uint32_t Object = 0;
    glm::vec2 Place{};
};

// Somebody has won energy from a foe who falls.
struct EnergyGain
{
    static constexpr uint16_t Identifier = 22004;
    void Pass(auto& fields) { fields(Unused{4}, Foe, Energy, Winner); }

    uint32_t Foe = 0;
    uint32_t Energy = 0; // that the player has now
    uint32_t Winner = 0;
};
