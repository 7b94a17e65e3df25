#pragma once

#include "practice/server/Area.h"
#include "records/ArtifactRecords.h"

#include <map>

// The player's artifact: two of its holes are open. Lin has a soul beside her.
class PracticeSouls final : public PracticeArea
{
public:
    explicit PracticeSouls(PracticeField& field);

    void OnPlayerCame() override; // to his map
    // At which level he has it from a soul; 0 for not at all.
    uint8_t GetSkillLevel(uint16_t skill);
    // His companion is seen to help.
    void OnSkillUsed(uint16_t skill);

private:
    ArtifactHoles& GetHoles();

    void Inlay(const InlaySoulRequest& request);
    void Remove(const RemoveSoulRequest& request);
    void Raise(const RaiseHoleRequest& request);
    void TellHole(uint16_t hole);
    void TellCompanion(uint32_t player, const ArtifactHole& main);
    void TellGains();
    // The prices of souls, and of levels of holes.
    static uint32_t GetPrice(uint32_t soul, const char* column);

    std::map<uint32_t, ArtifactHoles> Holes; // by role
};
