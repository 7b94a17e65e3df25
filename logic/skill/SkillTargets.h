#pragma once

#include "logic/skill/SkillConfig.h"
#include "logic/skill/SkillManifestConfig.h"
#include "logic/skill/SkillRecords.h"

class GameObject;

// Whom and where skills meet.

// Whether the player may use it on the target, or without one.
bool IsMeantFor(const SkillConfig& skill, const GameObject* target);
// Only skills for the fallen reach the dead.
bool IsTooLateFor(const SkillConfig& skill, const GameObject& target);

// Where an object is for skills.
glm::vec2 GetSkillPlace(const GameObject& object);

// Who uses it, on whom and where.
SkillScene GetScene(const SkillCast& cast, const SkillConfig& skill, const GameObject& caster);
