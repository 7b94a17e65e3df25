#pragma once

#include "logic/skill/SkillConfig.h"
#include "records/RoleRecord.h"

// When the game shows what a skill does.
struct PracticeLanding
{
    uint32_t Time = 420;   // milliseconds after it began
    bool IsFlight = false; // from then on something flies to the target
};

// A skill at one level, as the game's own tables have it, and what the server adds.
struct PracticeSkill : SkillConfig
{
    uint32_t Power = 0;  // health that it takes at once, or gives when it helps
    uint16_t Status = 0; // that it gives
    PracticeLanding Landing;
};

class PracticeSkills
{
public:
    PracticeSkills();

    std::optional<PracticeSkill> Get(uint16_t skill, uint8_t level) const;
    // What a hero has learned by the time that he comes to that level, with the levels. What is new there, he has yet
    // to learn.
    std::map<uint16_t, uint8_t> GetFirst(const RoleLook& look, uint8_t level) const;

private:
    SkillTable Skills;
    std::map<uint32_t, PracticeLanding> Landings; // by the number of the series
};
