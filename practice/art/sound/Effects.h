#pragma once

#include "practice/art/sound/Sound.h"

#include <span>

struct Effect
{
    const char* Name;
    Samples (*Make)();
    float Loudness; // LUFS; the music has -20
    bool Loop = false;
};

// In the order of their numbers.
std::span<const Effect> GetEffects();
