#pragma once

#include "practice/server/Area.h"
#include "records/TalkRecords.h"

struct Villager;

// Talks of the player with the villagers, and what they do for him then.
class PracticeTalks final : public PracticeArea
{
public:
    explicit PracticeTalks(PracticeField& field);

    void OnPlayerWalked() override;

private:
    void Talk(const TalkRequest& request);
    void Answer(const MenuRequest& request);
    const Villager* FindSpoken(uint32_t npc);
    // They answer why not; 0 when it is done.
    uint32_t Do(uint32_t option, const MenuRequest& request);
    uint32_t Heal();
    uint32_t LeadToCave();
    uint32_t CallDragon();
    uint32_t LeadToWatch();
    uint32_t Ferry();
    uint32_t Swap(const MenuRequest& request);

    bool IsBoarding = false; // he has just stepped to a boat
};
