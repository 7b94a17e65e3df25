#pragma once

#include "practice/server/Area.h"
#include "records/TalkRecords.h"

#include <glm/vec2.hpp>

struct Villager;

// Talks of the player with the villagers, and what they do for him then.
class PracticeTalks final : public PracticeArea
{
public:
    explicit PracticeTalks(PracticeField& field);

private:
    void Talk(const TalkRequest& request);
    void Answer(const MenuRequest& request);
    const Villager* FindSpoken(uint32_t npc);
    // They answer why not; 0 when it is done.
    uint32_t Do(uint32_t option, const MenuRequest& request);
    uint32_t Heal();
    uint32_t LeadToCave();
    uint32_t CallDragon();
    uint32_t Ferry(uint16_t map, const glm::vec2& place);
    uint32_t Swap(const MenuRequest& request);
};
