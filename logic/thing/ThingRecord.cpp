/*
 * Reads things from the bytes of records and writes them back. A byte for the kind comes first,
 * and the fields follow without names or lengths, so each Read and its Write must keep the same
 * order and the same widths. The kind is the index within the ThingRecord variant, which makes the
 * order of its alternatives part of the format. IsSameStack stands apart and compares two items by
 * what makes them alike.
 */
#include "logic/thing/ThingRecord.h"

#include <tuple>

namespace
{
constexpr size_t NameLength = 17; // with the zero that ends it

void Read(ByteReader& reader, ThingHead& head)
{
    head.Id = reader.Read<uint32_t>();
    head.IsBound = reader.Read<bool>();
    head.ExpiredTime = reader.Read<uint64_t>();
    // The four words are taken as they lie in memory, without a count before them.
    reader.ReadInto(std::span<uint32_t>(head.Guid));
}

void Write(ByteWriter& writer, const ThingHead& head)
{
    writer.Write(head.Id);
    writer.Write(head.IsBound);
    writer.Write(head.ExpiredTime);
    writer.WriteBytes(std::as_bytes(std::span(head.Guid)));
}

ItemRecord ReadItem(ByteReader& reader)
{
    ItemRecord item;
    Read(reader, item);
    item.Count = reader.Read<uint16_t>();
    item.ServerFlag = reader.Read<uint32_t>();
    item.SpecialFlag = reader.Read<uint32_t>();
    return item;
}

void Write(ByteWriter& writer, const ItemRecord& item)
{
    // Without the cast this overload would call itself without end.
    Write(writer, static_cast<const ThingHead&>(item));
    writer.Write(item.Count);
    writer.Write(item.ServerFlag);
    writer.Write(item.SpecialFlag);
}

// Of each slot in turn, as records have one field of all slots after the other.
template <typename Field>
void ReadSlots(ByteReader& reader, EquipmentRecord& piece, Field EquipmentSlot::*field)
{
    for (EquipmentSlot& slot : piece.Slots)
    {
        // The width comes from the type of the member, so another type in EquipmentSlot changes
        // the format of the record.
        slot.*field = reader.Read<Field>();
    }
}

template <typename Field>
void WriteSlots(ByteWriter& writer, const EquipmentRecord& piece, Field EquipmentSlot::*field)
{
    for (const EquipmentSlot& slot : piece.Slots)
    {
        writer.Write(slot.*field);
    }
}

EquipmentRecord ReadEquipment(ByteReader& reader)
{
    EquipmentRecord piece;
    Read(reader, piece);
    piece.MaxConso = reader.Read<uint8_t>();
    piece.Conso = reader.Read<uint8_t>();
    piece.Quality = reader.Read<uint8_t>();
    piece.SlotNum = reader.Read<uint8_t>();
    // The colours stand before the name, the other three fields of the slots only after Energy.
    // Moving one of them shifts all that follows.
    ReadSlots(reader, piece, &EquipmentSlot::Colour);
    piece.Name = reader.ReadText16(NameLength);
    piece.MaxDurable = reader.Read<uint8_t>();
    piece.CurrentDurable = reader.Read<uint8_t>();
    reader.ReadInto(std::span<uint8_t>(piece.AppraisalAttriType));
    piece.StarPoint = reader.Read<uint16_t>();
    piece.AppraisalScores = reader.Read<uint16_t>();
    piece.Fraction = reader.Read<uint16_t>();
    piece.Energy = reader.Read<uint16_t>();
    ReadSlots(reader, piece, &EquipmentSlot::BijouColour);
    ReadSlots(reader, piece, &EquipmentSlot::BijouAttribId);
    ReadSlots(reader, piece, &EquipmentSlot::AttributeValue);
    return piece;
}

void Write(ByteWriter& writer, const EquipmentRecord& piece)
{
    Write(writer, static_cast<const ThingHead&>(piece));
    writer.Write(piece.MaxConso);
    writer.Write(piece.Conso);
    writer.Write(piece.Quality);
    writer.Write(piece.SlotNum);
    WriteSlots(writer, piece, &EquipmentSlot::Colour);
    writer.WriteText16(piece.Name, NameLength);
    writer.Write(piece.MaxDurable);
    writer.Write(piece.CurrentDurable);
    // Has a fixed length and no count, so the size of the array is part of the format.
    writer.WriteBytes(std::as_bytes(std::span(piece.AppraisalAttriType)));
    writer.Write(piece.StarPoint);
    writer.Write(piece.AppraisalScores);
    writer.Write(piece.Fraction);
    writer.Write(piece.Energy);
    WriteSlots(writer, piece, &EquipmentSlot::BijouColour);
    WriteSlots(writer, piece, &EquipmentSlot::BijouAttribId);
    WriteSlots(writer, piece, &EquipmentSlot::AttributeValue);
}

// Nothing follows the kind of an empty slot, but std::visit needs an overload for each
// alternative.
void Write(ByteWriter&, std::monostate) {}
}

// Count and Guid are left out on purpose of the comparison: 5 and 20 of the same item match, while
// a bound one and a free one do not.
bool IsSameStack(const ItemRecord& first, const ItemRecord& second)
{
    const auto getKind = [](const ItemRecord& item)
    { return std::tuple(item.Id, item.IsBound, item.ExpiredTime, item.ServerFlag, item.SpecialFlag); };
    return getKind(first) == getKind(second);
}

ThingRecord ReadThingRecord(ByteReader& reader)
{
    switch (reader.Read<uint8_t>())
    {
    case 0: return {};
    case 1: return ReadItem(reader);
    case 2: return ReadEquipment(reader);
    // The length of an unknown kind is unknown too, so nothing behind it could be found.
    default: reader.Reject(); return {};
    }
}

void WriteThingRecord(ByteWriter& writer, const ThingRecord& thing)
{
    // Gives 0, 1 or 2, the same numbers that ReadThingRecord tells apart.
    writer.Write(uint8_t(thing.index()));
    std::visit([&](const auto& each) { Write(writer, each); }, thing);
}
