#pragma once

#include "practice/server/Area.h"
#include "records/ThingUseRecords.h"

struct ItemBaseAttribute;

// What comes of it when the player uses an item of his bag.
class PracticeUses final : public PracticeArea
{
public:
    explicit PracticeUses(PracticeField& field);

private:
    void Use(const UseRequest& request);
    bool CanUse(const PracticeHero& hero, const ItemBaseAttribute& item) const;
};
