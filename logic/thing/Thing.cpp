/*
 * Builds things from records and works out what they give. A thing holds a copy of its record and
 * a pointer to the table entry of its id, so the tables of ThingAttributeManager must outlive it
 * and keep their entries in place. Create and Renew use the same FindAttributes check, chosen by
 * the type of the record, so nothing can be renewed into what could not have been created.
 */
#include "logic/thing/Thing.h"

#include "logic/thing/EquipmentAppraisalConfig.h"
#include "logic/thing/ThingAttributeManager.h"

#include <algorithm>
#include <cmath>

namespace
{
const ThingAttributeManager& Tables()
{
    return ThingAttributeManager::Instance();
}

// Both answer null for what there cannot be.
const ItemBaseAttribute* FindAttributes(const ItemRecord& item)
{
    return item.Count != 0 ? Tables().FindItemAttribute(item.Id) : nullptr;
}

const EquipBaseAttribute* FindAttributes(const EquipmentRecord& piece)
{
    const EquipBaseAttribute* attributes = Tables().FindEquipAttribute(piece.Id);
    return attributes && Equipment::IsPossible(*attributes, piece) ? attributes : nullptr;
}

template <typename Kind, typename Record>
std::unique_ptr<Thing> Make(const Record& record)
{
    const auto* attributes = FindAttributes(record);
    return attributes ? std::make_unique<Kind>(*attributes, record) : nullptr;
}

template <typename Attribute, typename Record>
bool Take(const ThingRecord& newer, const Attribute*& attributes, Record& record)
{
    const Record* taken = std::get_if<Record>(&newer);
    const Attribute* found = taken ? FindAttributes(*taken) : nullptr;
    // Both are written only after the check, so a record of the other kind, or one that fails,
    // leaves the thing as it was.
    if (found)
    {
        attributes = found;
        record = *taken;
    }
    return found != nullptr;
}
}

std::unique_ptr<Thing> Thing::Create(const ThingRecord& record)
{
    if (const auto* item = std::get_if<ItemRecord>(&record))
    {
        return Make<Item>(*item);
    }
    const auto* piece = std::get_if<EquipmentRecord>(&record);
    return piece ? Make<Equipment>(*piece) : nullptr;
}

bool Item::Renew(const ThingRecord& record)
{
    return Take(record, Attributes, Record);
}

bool IsSameItemStack(const Thing& first, const Thing& second)
{
    const Item *one = first.AsItem(), *other = second.AsItem();
    return one && other && IsSameStack(one->GetHead(), other->GetHead());
}

bool Equipment::IsPossible(const EquipBaseAttribute& attributes, const EquipmentRecord& record)
{
    // An empty slot fits. A gem fits if the table has it and its Matching list names this type of
    // equipment.
    const auto fits = [&](const EquipmentSlot& slot)
    {
        const AppendAttribute* gem = slot.BijouAttribId ? Tables().FindAppendAttribute(slot.BijouAttribId) : nullptr;
        return slot.BijouAttribId == 0 || (gem && std::ranges::count(gem->Matching, attributes.EquipType) != 0);
    };
    // The count is compared first, because an iterator past the end of Slots would be undefined
    // behaviour.
    return record.SlotNum <= record.Slots.size() &&
           std::all_of(record.Slots.begin(), record.Slots.begin() + record.SlotNum, fits);
}

bool Equipment::Renew(const ThingRecord& record)
{
    return Take(record, Attributes, Record);
}

AttributeBlock Equipment::GetCurrentLevelAttributes() const
{
    AttributeBlock block;
    for (const EquipBaseAttribute::Strength& strength : Attributes->Strengths)
    {
        // Conso is the index, so 0 takes the first value; one beyond the list gives 0.
        block.Set(strength.Kind, GetConso() < strength.Values.size() ? strength.Values[GetConso()] : 0);
    }
    return block;
}

AttributeBlock Equipment::GetAppraisalAddition() const
{
    AttributeBlock block;
    for (uint8_t number : Record.AppraisalAttriType)
    {
        const auto kind = AttributeKind(number);
        const double value =
            Record.StarPoint * EquipmentAppraisalConfig::Instance().GetAttributeAddition(Attributes->PlayLv, kind);
        // 12 points at 0.3 each make 3.6, which is kept for a fraction and cut to 3 for other
        // kinds.
        block.Set(kind, IsFraction(kind) ? value : std::trunc(value));
    }
    return block;
}

uint16_t Equipment::GetStarCount() const
{
    // Without a first appraised attribute the points bring no stars, however many there are.
    return Record.AppraisalAttriType[0] != 0 ? EquipmentAppraisalConfig::Instance().GetStarNum(Record.StarPoint) : 0;
}

const AppendAttribute* Equipment::GetBijouAttribute(size_t slot) const
{
    return HasBijou(slot) ? Tables().FindAppendAttribute(GetBijouAttribId(slot)) : nullptr;
}

bool Equipment::IsBijouColourMatched(size_t slot) const
{
    // Colours 0 and 1 do not match even when both sides are equal; 0 is also the answer for a slot
    // that does not exist.
    return HasBijou(slot) && GetSlotColour(slot) > 1 && GetSlotColour(slot) == GetBijouColour(slot);
}

bool Equipment::HasFullBijouSet() const
{
    // There must be exactly four slots, with the first three filled; whether the fourth is filled
    // makes no difference.
    return GetSlotNum() == 4 && HasBijou(0) && HasBijou(1) && HasBijou(2);
}
