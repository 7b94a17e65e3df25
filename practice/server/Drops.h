#pragma once

#include "practice/land/Random.h"
#include "practice/server/Area.h"
#include "practice/server/Figures.h"
#include "practice/server/things/ThingTable.h"
#include "records/DropRecords.h"

// What wolves leave behind: it lies there for a while, and the player may pick it up.
class PracticeDrops final : public PracticeArea
{
public:
    explicit PracticeDrops(PracticeField& field);

    void OnKilled(const PracticeMonster& prey) override;
    bool IsKnown(const RequestId& id) override;

private:
    static constexpr uint32_t FirstId = 7001, Ids = 900;

    struct Drop
    {
        ThingRecord Thing;
        uint16_t Map;
        glm::vec2 Place;
    };

    // How many of them lie there.
    size_t CountNear(const PracticeMonster& prey, uint32_t thing) const;
    std::vector<ThingRecord> Draw(const PracticeMonster& prey);
    void PickUp(const PickRequest& request);
    void Remove(uint32_t id);

    PracticeRandom Chance{2};
    uint32_t Count = 0;            // that there ever were
    std::map<uint32_t, Drop> Left; // by id
};
