#pragma once

#include "core/message/NetMessage.h"
#include "practice/art/Random.h"
#include "practice/Figures.h"

#include <optional>

class PracticeField;

// The player as one of his roles.
struct PracticeHero
{
    explicit PracticeHero(uint8_t level);
    uint32_t GetNextExp() const { return 100u * Strength.Level; } // for the next level

    uint16_t Map = 1;
    glm::vec2 Place;
    PracticeStrength Strength;
    uint32_t Exp, ExpSum;
    std::map<uint16_t, uint8_t> Skills = {{101, 1}, {102, 1}, {103, 1}, {104, 1}, {105, 1}, {106, 1}}; // and levels
    uint32_t Deaths = 0;
};

// Fights in the field: what skills do to whom, how wolves hit back, who dies and comes again.
class PracticeFight
{
public:
    explicit PracticeFight(PracticeField& field) : Field(field) {}

    // The player has come to his map, or has taken some steps there.
    void OnPlayerCame();
    void OnPlayerWalked();

    // What the game asks and tells.
    void OnSkillWanted(const NetMessage& request);
    void OnChantBroken() { Chanted.reset(); }
    void OnRevivalWanted(const NetMessage& request);
    void OnStatusCancelled(const NetMessage& request);
    void OnLevelWanted(const NetMessage& request);
    void OnDropWanted();

    void GiveStatus(uint32_t object, uint16_t status, uint32_t seconds);
    void Hurt(uint32_t object, uint32_t loss);

private:
    struct Skill;
    struct Use
    {
        const Skill* How;
        uint8_t Level;
        uint32_t Caster, Target;
        glm::vec2 Aim;
    };
    struct Hit;
    struct Fighter
    {
        uint32_t Id;
        glm::vec2 Place;
        PracticeStrength& Strength;
        PracticeFigure* Figure; // null for the player
    };

    static const Skill* FindSkill(uint16_t id);
    uint8_t GetLevel(uint16_t skill);
    std::optional<Fighter> Find(uint32_t id);
    std::vector<Fighter> FindTargets(const Use& use);
    bool HasStatus(const PracticeStrength& strength, uint16_t status);

    void Chant(const Use& use);
    void StopChant();
    void TakeEffect(const Use& use);
    Hit Strike(const Use& use, const PracticeStrength& caster, Fighter& target);
    void Land(const Use& use, const Hit& hit);
    void PoisonLater(uint32_t id, uint64_t end);
    void EndStatus(uint32_t id, uint16_t status);

    void Die(const Fighter& dead, uint32_t killer);
    void ReviveLater(uint32_t id, uint32_t milliseconds);
    void Revive(const Fighter& dead, const glm::vec2& place);
    void Reward(const PracticeMonster& prey);
    void DropThing(const PracticeMonster& prey);

    void Anger(PracticeMonster& wolf, uint32_t enemy);
    void HuntLater(const PracticeMonster& wolf, uint32_t milliseconds);
    void Hunt(PracticeMonster& wolf);
    void RecoverLater();

    void Tell(PracticeRecord record);
    void TellNumber(uint16_t identifier, uint32_t object, uint32_t value);
    void TellStatus(uint32_t object, uint16_t status, uint32_t seconds);
    void TellSkills();
    void TellStatuses();
    template <typename Action>
    void Later(uint32_t milliseconds, Action action);

    PracticeField& Field;
    PracticeRandom Chance{1};
    std::optional<Use> Chanted; // while the player chants
    uint32_t Chants = 0;
    glm::vec2 ChantPlace;
    uint32_t Drops = 0;
};
