#pragma once

#include "practice/server/Area.h"
#include "practice/server/things/Things.h"
#include "records/ThingUseRecords.h"

// What the player wears: it changes how he looks, and how strong he is.
class PracticeOutfit final : public PracticeArea
{
public:
    explicit PracticeOutfit(PracticeField& field);

    void OnRemembered(uint64_t asleep) override;
    void OnRoleBegun(PracticeHero& hero) override { Dress(hero); }
    void OnPlayerCame() override;

    void Dress(PracticeHero& hero); // with what he wears
    void OnChanged();

private:
    void Wear(const EquipRequest& request);
    bool CanWear(const PracticeHero& hero, const ThingRecord& thing, int32_t slot) const;
    void TellStrength();
    void TellLook();

    PracticeThings& Things;
};
