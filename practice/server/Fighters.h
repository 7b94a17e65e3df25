#pragma once

#include "core/message/NetMessage.h"
#include "logic/world/object/ReviveConfig.h"
#include "practice/server/Figures.h"
#include "practice/server/Quests.h"
#include "practice/server/Things.h"

#include <optional>

class PracticeField;

// The player as one of his roles.
struct PracticeHero
{
    explicit PracticeHero(const RoleRecord& role);
    static PracticeStrength GetBareStrength(uint8_t level);
    uint32_t GetNextExp() const { return 100u * Strength.Level; } // for the next level
    uint32_t GetMostExp() const { return 5 * GetNextExp(); }      // what he gains above it is lost

    const RoleLook Look;
    AvatarParts Body, Parts; // without what he wears, and with it
    PracticeBelongings Belongings;
    std::map<uint32_t, PracticeQuest> Quests; // that he has to do with

    uint16_t Map = 1;
    bool HasArrived = true; // his game shows that map
    glm::vec2 Place;
    PracticeStrength Strength;
    uint32_t Exp;
    std::map<uint16_t, uint8_t> Skills;               // and levels
    uint32_t Chant = 0;                               // its number
    std::array<uint32_t, ReviveModeCount> Revivals{}; // by how he chose
};

// Somebody who takes part in fights, as he is now.
struct PracticeFighter
{
    uint32_t Id;
    glm::vec2 Place;
    PracticeStrength& Strength;
    PracticeFigure* Figure; // null for the player
};

// How all are who fight in the field: their health and statuses, who dies and comes again, and what the player gains.
class PracticeFighters
{
public:
    static constexpr uint32_t Nobody = UINT32_MAX;

    explicit PracticeFighters(PracticeField& field);

    void OnPlayerCame(); // to his map

    // What the game asks and tells.
    void OnRevivalWanted(const NetMessage& request);
    void OnStatusCancelled(const NetMessage& request);
    void OnRiseWanted();

    std::optional<PracticeFighter> Find(uint32_t id);
    bool HasStatus(const PracticeStrength& strength, uint16_t status);
    void GiveStatus(uint32_t object, uint16_t status, uint32_t seconds);
    void Hurt(uint32_t object, uint32_t loss);
    void Die(const PracticeFighter& dead, uint32_t killer);
    void StopChant();                     // of the player
    void GainExperience(uint32_t amount); // as far as he can hold it

    // Nothing while the player is on no map.
    void Tell(PracticeRecord record);
    void TellNumber(uint16_t identifier, uint32_t object, uint32_t value);
    void TellHealth(uint32_t object, const PracticeStrength& strength);

private:
    void TellSkills();
    void TellStatuses();
    void TellStatus(uint32_t object, uint16_t status, uint32_t seconds);
    void EndStatus(uint32_t id, uint16_t status);
    void PoisonLater(uint32_t id, uint64_t end);

    bool PayRevival(ReviveMode mode);
    void Revive(const PracticeFighter& dead, const glm::vec2& place);
    void RecoverLater();

    void Blame(const PracticePerson& victim);
    void Rise();

    PracticeField& Field;
    const ReviveConfig RevivalPrices;
};
