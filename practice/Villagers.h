#pragma once

#include "core/message/NetMessage.h"

#include <glm/vec2.hpp>
#include <span>
#include <string>

class PracticeField;

// Somebody of the village or the shore, and what he does for players.
struct Villager
{
    uint32_t Npc;
    const char* Name;      // in the tables
    uint32_t Services;     // bits of NPCService
    uint32_t Function = 0; // his menu; 0 for none
};
std::span<const Villager> GetVillagers();
uint32_t FindVillager(const std::string& name); // 0 for nobody

// Talks of the player with them.
class PracticeTalks
{
public:
    explicit PracticeTalks(PracticeField& field) : Field(field) {}

    // What the game asks.
    static constexpr uint16_t Requests[] = {23200, 23202};
    void OnRequest(const NetMessage& request);

private:
    void Talk(const Villager& villager);
    void Answer(const Villager& villager, const NetMessage& request);
    // They answer why not; 0 when it is done.
    uint32_t Do(uint32_t option, const NetMessage& request);
    uint32_t Heal();
    uint32_t LeadToCave();
    uint32_t CallDragon();
    uint32_t Ferry(uint16_t map, const glm::vec2& place);
    uint32_t Swap(const NetMessage& request);

    PracticeField& Field;
};
