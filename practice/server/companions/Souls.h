#pragma once

#include "logic/artifact/ArtifactManager.h"

class NetMessage;
class PracticeField;

// The player's artifact: two of its holes are open. Lin has a soul beside her.
class PracticeSouls
{
public:
    explicit PracticeSouls(PracticeField& field) : Field(field) {}

    void OnPlayerCame(); // to his map
    // At which level he has it from a soul; 0 for not at all.
    uint8_t GetSkillLevel(uint16_t skill);
    // His companion is seen to help.
    void OnSkillUsed(uint16_t skill);

    // What the game asks.
    static constexpr uint16_t Requests[] = {28602, 28603, 28604};
    void OnRequest(const NetMessage& request);

private:
    ArtifactHoles& GetHoles();

    void Inlay(const NetMessage& request, uint16_t hole);
    void Remove(const NetMessage& request, uint16_t hole);
    void Raise(const NetMessage& request, uint16_t hole);
    void TellHole(uint16_t hole);
    void TellCompanion(uint32_t player, const ArtifactHole& main);
    void TellGains();
    // What souls, and levels of holes, cost.
    static uint32_t GetPrice(uint32_t soul, const char* column);

    PracticeField& Field;
    std::map<uint32_t, ArtifactHoles> Holes; // by role
};
