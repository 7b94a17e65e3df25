#pragma once

#include "logic/world/object/ReviveConfig.h"
#include "practice/server/Area.h"
#include "practice/server/Figures.h"
#include "practice/server/Quests.h"
#include "practice/server/things/Things.h"
#include "records/PropertyRecords.h"
#include "records/SkillRecords.h"
#include "records/StatusRecords.h"

#include <optional>

// Somebody who takes part in fights, as he is now.
struct PracticeFighter
{
    uint32_t Id;
    glm::vec2 Place;
    PracticeStrength& Strength;
    PracticeFigure* Figure; // null for the player
};

// How all are who fight in the field: their health and statuses, who dies and comes again, and what the player gains.
class PracticeFighters final : public PracticeArea
{
public:
    static constexpr uint32_t Nobody = UINT32_MAX;

    explicit PracticeFighters(PracticeField& field);

    void OnPlayerCame() override; // to his map

    static glm::vec2 GetSafePlace(uint16_t map); // where the fallen can get up for nothing
    std::optional<PracticeFighter> Find(uint32_t id);
    bool HasStatus(const PracticeStrength& strength, uint16_t status);
    void GiveStatus(uint32_t object, uint16_t status, uint32_t seconds);
    void Hurt(uint32_t object, uint32_t loss);
    void Die(const PracticeFighter& dead, uint32_t killer);
    void StopChant();                     // of the player
    void GainExperience(uint32_t amount); // as far as he can hold it

    void TellHealth(uint32_t object, const PracticeStrength& strength);
    void TellHP(const PracticeFighter& fighter); // after a loss

private:
    void OnRevivalWanted(const RevivalRequest& request);
    void OnRiseWanted(const LevelUpRequest& request);
    void CancelStatus(const CancelStatusRequest& request);

    void TellSkills();
    void TellStatuses();
    void TellStatus(uint32_t object, uint16_t status, uint32_t seconds);
    void EndStatus(uint32_t id, uint16_t status);
    void PoisonLater(uint32_t id, uint64_t end);

    bool PayRevival(ReviveMode mode);
    void Revive(const PracticeFighter& dead, const glm::vec2& place);
    void RecoverLater();

    void Rise();

    const ReviveConfig RevivalPrices;
};
