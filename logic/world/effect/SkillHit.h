#pragma once

#include <cstdint>

// What a blow or spell has done to somebody.
struct SkillHit
{
    enum class Kind : uint8_t
    {
        Critical,
        Normal,
        Missed,
        Immune
    };

    uint32_t Target;
    Kind What;
    int32_t Value;          // lost; below 0 it is gained
    uint8_t DamageType = 0; // as FightInfo.xml counts
    bool Dies = false;      // of it
    bool IsPlainAttack = false;
    bool IsHelpful = false;
};
