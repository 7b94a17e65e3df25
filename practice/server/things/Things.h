#pragma once

#include "practice/server/Area.h"
#include "practice/server/things/Belongings.h"
#include "practice/server/things/ThingTable.h"

// The things of the player. His game hears whatever becomes of them.
class PracticeThings final : public PracticeArea
{
public:
    using PracticeArea::PracticeArea;

    const PracticeThingTable& GetTable() const { return Table; }
    // From another thread only while the server pauses.
    const PracticeBelongings& GetBelongings();

    void OnRemembered(uint64_t asleep) override;
    void OnRoleBegun(PracticeHero& hero) override;
    void OnPlayerCame() override;
    bool IsKnown(const RequestId& id) override;

    // For rewards, shops and all others who change what the player has, from any thread. What cannot be done as a whole
    // is not done, and the answer is false.
    bool HasRoomFor(const ThingRecord& thing);
    bool Give(const ThingRecord& thing) { return Give(std::vector{thing}); }
    bool Give(const std::vector<ThingRecord>& things);
    uint32_t Count(uint32_t thing); // in its bag
    bool Take(uint32_t thing, uint32_t count = 1);
    void TakeOut(const ThingPlace& place, uint32_t count); // of what lies there
    // From now on that lies there, or nothing. The slot must be open.
    void Change(const ThingPlace& place, const ThingRecord& thing);
    void Put(const ThingPlace& place, const ThingRecord& thing); // the same, but nobody looks at what he wears
    void Join(ItemRecord& from, ItemRecord& to) const;           // as much as fits the second stack
    void Tidy(ContainerType type);
    bool HasClosedSlots(ContainerType type, uint32_t count);
    void Enlarge(ContainerType type, uint32_t count);

private:
    bool Add(std::vector<ThingRecord>& slots, ThingRecord thing) const;
    void PutAll(ContainerType type, const std::vector<ThingRecord>& things);

    void TellCapacity(ContainerType type);
    void TellSlots(ContainerType type);

    const PracticeThingTable Table;
};
