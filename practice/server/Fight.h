/*
 * Declares how skills are used in the field and how monsters answer. Requests for using, breaking
 * off and learning skills come in through private handlers, and pets come in through the public
 * UseFor. A Use carries one casting through Chant, FindTargets, TakeEffect, TellEffect and Land,
 * and the HitRecord that Strike returns is the form in which the last two take results. Health,
 * statuses and deaths stay with PracticeFighters, which is held by reference and must outlive this
 * object.
 */
#pragma once

#include "practice/land/Random.h"
#include "practice/server/Area.h"
#include "practice/server/Fighters.h"
#include "practice/server/Skills.h"

// Fights in the field: what skills do to whom, and how wolves hit back.
class PracticeFight final : public PracticeArea
{
public:
    explicit PracticeFight(PracticeField& field);

    void OnRemembered(uint64_t asleep) override;
    void OnRoleBegun(PracticeHero& hero) override;
    void OnPlayerCame() override;
    void OnPlayerWalked() override;
    bool IsKnown(const RequestId& id) override;
    // PracticeFighters asks this at each recovery, and gives back less health while it is true.
    bool IsPlayerHunted() const;
    // A pet does it, at once.
    void UseFor(uint32_t caster, uint16_t skill, uint8_t level, uint32_t target);

private:
    void UseSkill(const UseSkillRequest& request);
    void BreakChant(const BreakChantRequest& request);
    void LearnLevel(const LearnSkillRequest& request);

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
    void TellEffect(const Use& use, const std::vector<HitRecord>& hits);
    void Pay(const PracticeFighter& caster, const PracticeSkill& skill);
    HitRecord Strike(const PracticeSkill& skill, const PracticeStrength& attacker, PracticeFighter& target);
    void Land(const Use& use, const HitRecord& hit);

    bool IsSafe(const PracticeHero& hero);
    void WatchLater();
    void Watch();
    void Anger(PracticeMonster& wolf, uint32_t enemy);
    void HuntLater(const PracticeMonster& wolf, uint32_t milliseconds);
    void Hunt(PracticeMonster& wolf);

    PracticeFighters& Fighters;
    const PracticeSkills Skills;
    PracticeRandom Chance{1};
    uint32_t Chants = 0;   // that have begun
    uint64_t LastHunt = 0; // when somebody hunted him
    glm::vec2 ChantPlace;
};
