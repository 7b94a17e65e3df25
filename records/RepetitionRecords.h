#pragma once

#include "records/Fields.h"

// An instance: a place that the server has made for the player's team alone.

// The player has to leave it, as he has left his team.
struct RepetitionExclusion
{
    static constexpr uint16_t Identifier = 25600;
    void Pass(auto& fields) { fields(Seconds); }

    uint32_t Seconds = 0;
};

// All have to.
struct RepetitionClosing
{
    static constexpr uint16_t Identifier = 25601;
    void Pass(auto& fields) { fields(Unused{4}, Seconds); }

    uint32_t Seconds = 0;
};

struct RepetitionResult
{
    static constexpr uint16_t Identifier = 25602;
    void Pass(auto& fields) { fields(Unused{2}, IsComplete); }

    bool IsComplete = false;
};

// How it stands with the instance, and for how long.
struct RepetitionSync
{
    static constexpr uint16_t Identifier = 25604;
    enum class State : uint8_t
    {
        Over = 0,
        Runs = 2,
        Waits = 3 // to begin anew
    };
    void Pass(auto& fields) { fields(Unused{7}, Now, Seconds); }

    State Now{};
    uint32_t Seconds = 0;
};

struct RepetitionPrompt
{
    static constexpr uint16_t Identifier = 25605;
    void Pass(auto& fields) { fields(Unused{6}, Code); }

    uint8_t Code = 0; // of a text
};

struct RepetitionProgress
{
    static constexpr uint16_t Identifier = 25610;
    void Pass(auto& fields) { fields(Unused{8}, Count, Total); }

    uint32_t Count = 0, Total = 0;
};

// The leader of a team would like it to begin.
struct RepetitionRequest
{
    static constexpr uint16_t Identifier = 25606;
    void Pass(auto& fields)
    {
        uint16_t kind = 200;
        fields(As::OwnRole(Leader), As::Team(Team), As::OneOf(kind, {200}), Unused{14});
    }

    uint32_t Leader = 0, Team = 0;
};
