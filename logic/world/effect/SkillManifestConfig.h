#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/effect/SkillHit.h"
#include "logic/world/effect/SkillSeries.h"

#include <glm/vec3.hpp>
#include <map>
#include <memory>
#include <span>

class SkillManifestSeries;

// The caster of a skill, its target and its place.
struct SkillScene
{
    uint32_t Caster;
    uint32_t Target; // the first one; NoObject for none
    glm::vec3 Aim;   // on the ground, whatever its height
};

// How skills are played: the caster's action, effects and sounds, hits and numbers, each at its time.
class SkillManifestConfig final : public GameManager, public Singleton<SkillManifestConfig>
{
public:
    SkillManifestConfig();
    ~SkillManifestConfig();

    void SetUp() override;
    void Step() override;
    void Release() override;

    // Nothing happens for a series that the tables do not have. When too many play already, only the hits are shown,
    // and at once.
    void Play(uint32_t series, const SkillScene& scene, std::span<const SkillHit> hits);

    size_t GetPlayingCount() const { return Playing.size(); }

private:
    std::map<uint32_t, SkillSeries> Table;
    SkillStep Critical; // the effect of critical hits
    std::vector<std::unique_ptr<SkillManifestSeries>> Playing;
};
