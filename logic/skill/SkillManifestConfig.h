#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/skill/SkillHit.h"

#include <glm/vec3.hpp>
#include <span>

// Who uses a skill, on whom and where.
struct SkillScene
{
    uint32_t Caster;
    uint32_t Target; // the first one; NoObject for none
    glm::vec3 Aim;
};

// How skills are played: the caster's action, effects and sounds, hits and numbers, each at its time.
class SkillManifestConfig final : public GameManager, public Singleton<SkillManifestConfig>
{
public:
    // Nothing happens for a series that the tables do not have.
    void Play(uint32_t /*series*/, const SkillScene& /*scene*/, std::span<const SkillHit> /*hits*/) {}
};
