#pragma once

#include "practice/server/Area.h"

#include <glm/vec2.hpp>

struct Villager;

// Talks of the player with the villagers, and what they do for him then.
class PracticeTalks final : public PracticeArea
{
public:
    explicit PracticeTalks(PracticeField& field);

private:
    void Talk(const NetMessage& request);
    void Answer(const NetMessage& request);
    const Villager* FindSpoken(uint32_t npc);
    // They answer why not; 0 when it is done.
    uint32_t Do(uint32_t option, const NetMessage& request);
    uint32_t Heal();
    uint32_t LeadToCave();
    uint32_t CallDragon();
    uint32_t Ferry(uint16_t map, const glm::vec2& place);
    uint32_t Swap(const NetMessage& request);
};
