#pragma once

#include "records/Fields.h"

#include <variant>

// One for each piece or stack that there ever was.
using ThingGuid = std::array<uint32_t, 4>;

// What records tell of a thing. What all of its kind have in common stands in the tables, under its id.
struct ThingHead
{
    void Pass(auto& fields) { fields(Id, IsBound, ExpiredTime, Guid); }
    bool operator==(const ThingHead&) const = default;

    uint32_t Id = 0;
    bool IsBound = false; // to the player
    uint64_t ExpiredTime = 0;
    ThingGuid Guid{};
};

// Things that are used, and lie in stacks.
struct ItemRecord : ThingHead
{
    void Pass(auto& fields)
    {
        ThingHead::Pass(fields);
        fields(Count, ServerFlag, SpecialFlag);
    }
    bool operator==(const ItemRecord&) const = default;

    uint16_t Count = 1;
    uint32_t ServerFlag = 0;
    uint32_t SpecialFlag = 0; // the energy in a box, the strength of a gem …
};

// Whether both are of one stack, but for its size.
bool IsSameStack(const ItemRecord& first, const ItemRecord& second);

// A gem and the hole for it in a piece of equipment.
struct EquipmentSlot
{
    uint8_t Colour = 0; // of gems that fit best; 0 and 1 for none
    uint8_t BijouColour = 0;
    uint16_t BijouAttribId = 0; // an append attribute; 0 without a gem
    uint16_t AttributeValue = 0;

    bool operator==(const EquipmentSlot&) const = default;
};

// Things that are worn.
struct EquipmentRecord : ThingHead
{
    static constexpr size_t MostSlots = 5;
    static constexpr uint8_t MostConso = 15;
    void Pass(auto& fields)
    {
        ThingHead::Pass(fields);
        fields(MaxConso, Conso, Quality, SlotNum, As::Column(Slots, &EquipmentSlot::Colour), As::Text(Name, 17),
               MaxDurable, CurrentDurable, AppraisalAttriType, StarPoint, AppraisalScores, Fraction, Energy,
               As::Column(Slots, &EquipmentSlot::BijouColour), As::Column(Slots, &EquipmentSlot::BijouAttribId),
               As::Column(Slots, &EquipmentSlot::AttributeValue));
    }
    bool operator==(const EquipmentRecord&) const = default;

    uint8_t MaxConso = MostConso;
    uint8_t Conso = 0; // how often it was made stronger
    uint8_t Quality = 0;
    uint8_t SlotNum = 0;
    std::array<EquipmentSlot, MostSlots> Slots{};
    std::u16string Name{}; // its own; empty for none
    uint8_t MaxDurable = 0, CurrentDurable = 0;
    std::array<uint8_t, 6> AppraisalAttriType{}; // kinds of attributes; 0 for none
    uint16_t StarPoint = 0;
    uint16_t AppraisalScores = 0; // until it is appraised
    uint16_t Fraction = 0;
    uint16_t Energy = 0;
};

// An empty slot, an item or a piece of equipment: the byte before it says which. A record with another one counts as
// damaged, as nobody knows where the next thing begins; Thing::Create refuses what no thing can be.
struct ThingRecord : std::variant<std::monostate, ItemRecord, EquipmentRecord>
{
    using variant::variant;
    void Pass(auto& fields)
    {
        auto kind = uint8_t(index());
        fields(kind);
        fields.Require(kind < std::variant_size_v<variant>);
        if (kind == 1)
        {
            fields(Get<ItemRecord>());
        }
        else if (kind == 2)
        {
            fields(Get<EquipmentRecord>());
        }
    }

    // In bytes, as it is written.
    size_t GetSize() const
    {
        constexpr size_t sizes[] = {1, 40, 114};
        return sizes[index()];
    }

private:
    template <typename Kind>
    Kind& Get()
    {
        return std::holds_alternative<Kind>(*this) ? std::get<Kind>(*this) : emplace<Kind>();
    }
};

// Null for an empty slot.
template <typename Record>
auto* GetHead(Record& thing)
{
    using Head = std::conditional_t<std::is_const_v<Record>, const ThingHead, ThingHead>;
    Head* item = std::get_if<ItemRecord>(&thing);
    return item ? item : std::get_if<EquipmentRecord>(&thing);
}

// One by itself, as it stands in links.
ThingRecord ReadThingRecord(ByteReader& reader);
void WriteThingRecord(ByteWriter& writer, const ThingRecord& thing);
