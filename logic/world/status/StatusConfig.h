#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "logic/world/effect/EffectManager.h"
#include "records/AvatarParts.h"

#include <map>

struct HVObjectDesc;

// A status at one of its levels.
struct StatusLevel
{
    // Restrictions, as bits of Kinds.
    static constexpr uint16_t Helpless = 1, Rooted = 16, Silenced = 32;

    void ChangeLook(HVObjectDesc& look) const;

    uint16_t Kinds = 0;
    std::u16string Note;         // what the player reads about it
    uint32_t Time = 0;           // seconds
    uint32_t Series = 0;         // how its numbers are played
    std::vector<Effect> Effects; // one after the other

    bool ChangesLook = false;
    AvatarParts Parts; // in place of his own, where there is one
    std::string Model; // in place of all of him, unless it is empty
    float NameHeight = 0;
};

struct StatusRecord
{
    // Those that are beyond its levels stand for the nearest one.
    const StatusLevel& GetLevel(uint8_t level) const;

    uint16_t Id = 0;
    std::u16string Name;
    bool IsHelpful = false;
    bool CanBeCancelled = false; // by the player
    static constexpr uint32_t MountReady = 1, Riding = 2;
    uint32_t SpecialFlag = 0; // one of these
    std::string IconFile;
    std::array<float, 2> IconSize{}; // from its corner
    std::vector<StatusLevel> Levels; // at least one
};

// All statuses that there are.
class StatusConfig final : public Singleton<StatusConfig>
{
public:
    StatusConfig();

    // Null for an unknown one; good as long as the game runs.
    const StatusRecord* FindStatus(uint16_t status) const;

private:
    std::map<uint16_t, StatusRecord> Statuses;
};
