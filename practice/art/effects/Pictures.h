#pragma once

#include "practice/formats/Image.h"

#include <glm/vec2.hpp>
#include <span>
#include <string_view>

// What effects are made of. Light stands on black and is added to what lies behind it; everything else covers that.
struct EffectPicture
{
    const char* Name;
    uint32_t Frames; // along each side of the sheet
    uint32_t Size;   // of each of them, in texels
    // `place` runs from -1 to 1, to the right and down; `time` from 0 to 1 over the frames.
    glm::vec4 (*Paint)(const glm::vec2& place, float time);
    bool IsLight = false;
};

// One source for each kind.
std::span<const EffectPicture> GetLights();
std::span<const EffectPicture> GetFlames();
std::span<const EffectPicture> GetCharms();
std::span<const EffectPicture> GetSigns();

// Throws for a name that no picture has.
const EffectPicture& FindPicture(std::string_view name);
PracticeImage Paint(const EffectPicture& picture);
