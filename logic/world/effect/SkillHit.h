#pragma once

#include "records/SkillRecords.h"

// A hit as it is shown: with what the tables say of its skill.
struct SkillHit
{
    using Kind = HitKind;

    uint32_t Target;
    Kind What;
    int32_t Value;          // lost; below 0 it is gained
    uint8_t DamageType = 0; // as FightInfo.xml counts
    bool Dies = false;      // of it
    bool IsPlainAttack = false;
    bool IsHelpful = false;
};
