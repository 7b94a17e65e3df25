#pragma once

#include "logic/world/effect/SkillHit.h"
#include "practice/art/Random.h"
#include "practice/server/Fighters.h"
#include "practice/server/Skills.h"

// Fights in the field: what skills do to whom, and how wolves hit back.
class PracticeFight
{
public:
    explicit PracticeFight(PracticeField& field);

    const PracticeSkills& GetSkills() const { return Skills; }

    void OnPlayerWalked();
    // A pet does it, at once.
    void UseFor(uint32_t caster, uint16_t skill, uint8_t level, uint32_t target);

    // What the game asks and tells.
    void OnSkillWanted(const NetMessage& request);
    void OnChantBroken();
    void OnLevelWanted(const NetMessage& request);

private:
    struct Use
    {
        PracticeSkill How;
        uint8_t Level;
        uint32_t Caster, Target;
        glm::vec2 Aim;
    };

    bool CanLearn(const PracticeHero& hero, const PracticeSkill& lesson, uint8_t level) const;
    std::vector<PracticeFighter> FindTargets(const Use& use);
    void Chant(const Use& use);
    void TakeEffect(const Use& use);
    void TellEffect(const Use& use, std::span<const SkillHit> hits);
    void Pay(const PracticeFighter& caster, const PracticeSkill& skill);
    SkillHit Strike(const PracticeSkill& skill, const PracticeStrength& attacker, PracticeFighter& target);
    void Land(const Use& use, const SkillHit& hit);

    void Anger(PracticeMonster& wolf, uint32_t enemy);
    void HuntLater(const PracticeMonster& wolf, uint32_t milliseconds);
    void Hunt(PracticeMonster& wolf);

    PracticeField& Field;
    PracticeFighters& Fighters;
    const PracticeSkills Skills;
    PracticeRandom Chance{1};
    uint32_t Chants = 0; // that have begun
    glm::vec2 ChantPlace;
};
