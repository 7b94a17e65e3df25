#pragma once

#include "records/Fields.h"

#include <vector>

// What the player has yet to learn, and from which step on.
struct GuideList
{
    static constexpr uint16_t Identifier = 27500;
    struct Entry
    {
        void Pass(auto& fields) { fields(Chain, Step, Unused{3}); }

        uint32_t Chain = 0;
        uint8_t Step = 0;
    };
    void Pass(auto& fields) { fields(As::Count<uint32_t>(Chains, 200), Chains); }

    std::vector<Entry> Chains{};
};

// How far he has come.
struct GuideStepRequest
{
    static constexpr uint16_t Identifier = 27501;
    void Pass(auto& fields) { fields(Chain, As::Between(Step, 0, 50)); }

    uint32_t Chain = 0, Step = 0;
};
