#pragma once

#include "logic/skill/SkillConfig.h"
#include "records/SkillRecords.h"

class GameObject;

// Shows the skills that somebody uses, and begins the cool-downs that the player has from his own.

// The caster turns to his aim, and chants.
void BeginSkill(const SkillTable& skills, const SkillCast& cast);
// It takes effect. The caster; null when he does not live, or when the skill is unknown: then only his chant ends.
GameObject* PlaySkill(const SkillTable& skills, const SkillCast& cast);
// Hits that no skill shows: their numbers, and who falls.
void ShowHits(const SkillTable& skills, const HitReport& report);
