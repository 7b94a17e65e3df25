#pragma once

#include "logic/world/effect/SkillManifestConfig.h"
#include "logic/world/effect/SkillSeries.h"
#include "logic/world/object/ObjectRef.h"

// A series while it plays. Whoever takes part in it may leave at any time: what concerns him is left out then, and the
// rest goes on.
class SkillManifestSeries
{
public:
    // The tables outlive it.
    SkillManifestSeries(const SkillSeries& series, const SkillStep& critical, const SkillScene& scene,
                        std::span<const SkillHit> hits);

    // Every 20 ms, and once at its beginning: what is due begins, all in the same moment. False when nothing of it is
    // left and nothing can follow.
    bool Step();

private:
    struct Meeting
    {
        SkillHit Hit;
        ObjectRef Target;
    };
    struct Running
    {
        const SkillStep* Step;
        uint32_t Variant;
        uint64_t Start; // on the clock; 0 once it has begun
        Ref<DeportmentState> Action = {};
        uint32_t Effect = 0;
    };

    void BeginGroup();
    bool IsOver(const Running& running) const;
    void Begin(Running& running);
    Ref<DeportmentState> PlayAction(const SkillStep& step, uint32_t variant) const;
    uint32_t PlayEffect(const SkillStep& step, uint32_t variant) const;
    void ShowHits() const;
    void ShowNumbers() const;

    const SkillSeries& Series;
    const SkillStep& Critical;
    const glm::vec3 Aim;
    const uint64_t Chance; // chooses the variants, the same in all groups
    const ObjectRef Caster, Target;
    std::vector<Meeting> Hits;

    size_t NextGroup = 0;
    std::vector<Running> Steps;
};
