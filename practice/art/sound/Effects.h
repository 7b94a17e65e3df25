#pragma once

#include "practice/art/sound/Sound.h"

#include <span>

struct Effect
{
    const char* Name;
    Samples (*Make)(uint32_t way);
    float Loudness;    // LUFS; the music has -24
    uint32_t Ways = 1; // to sound, each a file of its own
};

// In the order of their numbers.
std::span<const Effect> GetEffects();
