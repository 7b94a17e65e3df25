#pragma once

#include "Lib_Base/Inc/PoolBase.h"
#include "logic/thing/ThingAttributes.h"
#include "logic/thing/ThingLockState.h"
#include "records/ThingRecord.h"

#include <memory>

class Equipment;
class Item;

// Something that the player can carry, in a slot of a container or shown from elsewhere. Nobody keeps a pointer to one
// across a call: its place finds it again, and its number says whether it is still the same.
class Thing
{
public:
    // Null for an empty slot, and for what the tables do not have or allow.
    static std::unique_ptr<Thing> Create(const ThingRecord& record);

    Thing(const Thing&) = delete;
    Thing& operator=(const Thing&) = delete;
    virtual ~Thing() = default;

    uint64_t GetNumber() const { return Number; }

    // Null when it is the other kind.
    virtual const Item* AsItem() const { return nullptr; }
    virtual const Equipment* AsEquipment() const { return nullptr; }

    // The same for all things of its id.
    virtual const ThingAttribute& GetAttributes() const = 0;
    uint32_t GetId() const { return GetAttributes().Id; }
    const std::u16string& GetName() const { return GetAttributes().Name; }

    // Of this one alone.
    virtual ThingRecord GetRecord() const = 0;
    virtual const ThingHead& GetHead() const = 0;
    virtual uint16_t GetCount() const { return 1; }
    virtual uint16_t GetMaxStack() const { return 1; }
    virtual uint8_t GetQuality() const { return GetAttributes().Quality; }

    // It is something else now, as the server says: another count, a stronger sword. It stays locked. False, and it
    // stays as it is, for another kind of thing.
    virtual bool Renew(const ThingRecord& record) = 0;

    ThingLockState GetLockState() const { return Lock; }
    bool IsLocked() const { return Lock != ThingLockState::Free; }

protected:
    Thing() = default;

private:
    friend class ThingContainers; // tells those who show it

    static inline uint64_t Numbers = 0;
    const uint64_t Number = ++Numbers;
    ThingLockState Lock = ThingLockState::Free;
    uint64_t LockTime = 0; // at which that changed
};

class Item final : public Thing, public PoolBase<Item, 200>
{
public:
    Item(const ItemBaseAttribute& attributes, const ItemRecord& record) : Attributes(&attributes), Record(record) {}

    const Item* AsItem() const override { return this; }
    const ItemBaseAttribute& GetAttributes() const override { return *Attributes; }
    ThingRecord GetRecord() const override { return Record; }
    const ItemRecord& GetHead() const override { return Record; }
    uint16_t GetCount() const override { return Record.Count; }
    uint16_t GetMaxStack() const override { return std::max<uint16_t>(Attributes->Overlap, 1); }
    bool Renew(const ThingRecord& record) override;

    ItemType GetItemType() const { return Attributes->Type; }
    bool IsUsable() const { return Attributes->UseMode; }
    uint32_t GetSpecialValue() const { return Record.SpecialFlag; }

private:
    const ItemBaseAttribute* Attributes;
    ItemRecord Record;
};

// Whether both are of one stack, but for its size.
bool IsSameItemStack(const Thing& first, const Thing& second);

// Slots for gems count from 0; what there is not is 0, null or false.
class Equipment final : public Thing, public PoolBase<Equipment, 200>
{
public:
    Equipment(const EquipBaseAttribute& attributes, const EquipmentRecord& record)
        : Attributes(&attributes), Record(record)
    {
    }
    // Whether its gems exist and fit it.
    static bool IsPossible(const EquipBaseAttribute& attributes, const EquipmentRecord& record);

    const Equipment* AsEquipment() const override { return this; }
    const EquipBaseAttribute& GetAttributes() const override { return *Attributes; }
    ThingRecord GetRecord() const override { return Record; }
    const EquipmentRecord& GetHead() const override { return Record; }
    uint8_t GetQuality() const override { return Record.Quality; }
    bool Renew(const ThingRecord& record) override;

    uint16_t GetEquipType() const { return Attributes->EquipType; }
    // Necklaces, rings, shields and charms do not wear off.
    bool HasDurability() const { return GetEquipType() >= 1 && GetEquipType() <= 8; }
    bool IsAppraised() const { return Record.AppraisalScores == 0; }
    uint8_t GetConso() const { return Record.Conso; }
    uint8_t GetMaxConso() const { return Record.MaxConso; }

    // What it gives as strong as it is now, and what appraisal has found in it.
    AttributeBlock GetCurrentLevelAttributes() const;
    AttributeBlock GetAppraisalAddition() const;
    uint16_t GetStarCount() const; // 0 for none

    uint8_t GetSlotNum() const { return Record.SlotNum; }
    uint8_t GetSlotColour(size_t slot) const { return slot < GetSlotNum() ? Record.Slots[slot].Colour : 0; }
    bool HasBijou(size_t slot) const { return GetBijouAttribId(slot) != 0; }
    uint16_t GetBijouAttribId(size_t slot) const { return slot < GetSlotNum() ? Record.Slots[slot].BijouAttribId : 0; }
    uint8_t GetBijouColour(size_t slot) const { return HasBijou(slot) ? Record.Slots[slot].BijouColour : 0; }
    uint16_t GetBijouAttributeValue(size_t slot) const
    {
        return HasBijou(slot) ? Record.Slots[slot].AttributeValue : 0;
    }
    const AppendAttribute* GetBijouAttribute(size_t slot) const;
    bool IsBijouColourMatched(size_t slot) const;
    bool HasFullBijouSet() const; // which wakes the soul in the last slot

private:
    const EquipBaseAttribute* Attributes;
    EquipmentRecord Record;
};
