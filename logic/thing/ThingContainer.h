#pragma once

#include "logic/thing/Thing.h"

#include <vector>

// Numbered slots for things. The player has opened some of them, from the first on; what lies in the others is not seen
// until he has.
class ThingContainer
{
public:
    ThingContainer(ContainerType type, int32_t maxSlots) : Type(type), Slots(size_t(maxSlots)) {}

    int32_t GetMaxSlots() const { return int32_t(Slots.size()); }
    int32_t GetSlotCount() const { return SlotCount; }
    int32_t GetFreeSlotCount() const;

    const Thing* GetThing(int32_t slot) const { return IsSlot(slot) ? Slots[size_t(slot)].get() : nullptr; }
    bool IsSlotEmpty(int32_t slot) const { return IsSlot(slot) && !GetThing(slot); }
    // Calls `call` with the place of each thing and the thing, slot by slot.
    template <typename Call>
    void ForEachThing(Call call) const
    {
        for (int32_t slot = 0; slot < GetSlotCount(); ++slot)
        {
            if (const Thing* thing = GetThing(slot))
            {
                call(ThingPlace{Type, slot}, *thing);
            }
        }
    }
    // Whether things of that kind lie in it.
    bool Takes(const Thing& thing) const;

    // These know all slots: the server goes on with what lies in those that are not open yet.
    Thing* FindThing(int32_t slot) { return Exists(slot) ? Slots[size_t(slot)].get() : nullptr; }
    // False, and the thing stays with the caller, for one that it does not take and a slot that is not empty.
    bool PutThing(int32_t slot, std::unique_ptr<Thing>& thing);
    std::unique_ptr<Thing> RemoveThing(int32_t slot); // null without one
    // Both need a thing in the first slot; what lies in the second one changes places with it.
    bool SwapThings(int32_t from, int32_t to);
    // False for more than there can be.
    bool SetSlotCount(int32_t count);

private:
    bool IsSlot(int32_t slot) const { return slot >= 0 && slot < SlotCount; }
    bool Exists(int32_t slot) const { return slot >= 0 && slot < GetMaxSlots(); }

    ContainerType Type;
    int32_t SlotCount = 0; // that are open
    std::vector<std::unique_ptr<Thing>> Slots;
};
