#pragma once

#include "core/message/NetMessage.h"
#include "practice/art/Random.h"
#include "practice/server/Figures.h"
#include "practice/server/ThingTable.h"

class PracticeField;

// What wolves leave behind: it lies there for a while, and the player may pick it up.
class PracticeDrops
{
public:
    explicit PracticeDrops(PracticeField& field) : Field(field) {}

    void Leave(const PracticeMonster& prey);
    // It may be gone by now.
    bool HasLeft(uint32_t id) const { return id >= FirstId && id - FirstId < std::min(Count, Ids); }
    void OnPickWanted(const NetMessage& request);

private:
    static constexpr uint32_t FirstId = 7001, Ids = 900;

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
