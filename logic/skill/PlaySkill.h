#pragma once

#include "logic/skill/SkillConfig.h"
#include "logic/skill/SkillRecords.h"

class GameObject;

// What is seen of the skills that somebody uses, and the cool-downs that the player has from his own.

// The caster turns to his aim, and chants.
void BeginSkill(const SkillTable& skills, const SkillCast& cast);
// It takes effect. The caster; null when he does not live, or when the skill is unknown: then only his chant ends.
GameObject* PlaySkill(const SkillTable& skills, const SkillCast& cast);
// Hits that no skill shows: their numbers, and who falls.
void ShowHits(const SkillTable& skills, const HitReport& report);
