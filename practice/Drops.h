#pragma once

#include "core/message/NetMessage.h"
#include "practice/art/Random.h"
#include "practice/Figures.h"
#include "practice/ThingTable.h"

class PracticeField;

// What wolves leave behind: it lies there for a while, and the player may pick it up.
class PracticeDrops
{
public:
    explicit PracticeDrops(PracticeField& field) : Field(field) {}

    void Leave(const PracticeMonster& prey);
    void OnPickWanted(const NetMessage& request);

private:
    struct Drop
    {
        ThingRecord Thing;
        uint16_t Map;
        glm::vec2 Place;
    };

    std::vector<ThingRecord> Draw(const PracticeMonster& prey);
    void Remove(uint32_t id);

    PracticeField& Field;
    PracticeRandom Chance{2};
    uint32_t Count = 0;            // that there ever were
    std::map<uint32_t, Drop> Left; // by id
};
