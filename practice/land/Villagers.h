#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <span>
#include <string>

// Somebody of the village or the shore. All that the game and the server know of him stands in Villagers.cpp, in a row
// of his own; practice/art/people has his figure.
struct Villager
{
    static constexpr uint32_t FirstNpc = 2000; // types count from there
    uint32_t GetType() const { return Npc - FirstNpc; }

    uint32_t Npc;
    const char* Name; // in the tables
    uint16_t Map;
    glm::vec2 Place;
    float Height;

    const char *OwnName, *Sign; // over his head
    const char* Call;           // to whoever comes near
    const char* Greeting;       // for whoever speaks to him
    const char* Purpose;        // on the large map

    uint32_t Services;     // bits of NPCService
    uint32_t Function = 0; // his menu; 0 for none

    const char* SameAs = nullptr; // the Name in his other row, for who is at home in two places
    const char* GetCalling() const { return SameAs ? SameAs : Name; }
};
std::span<const Villager> GetVillagers();
uint32_t FindVillager(const std::string& name); // 0 for nobody
