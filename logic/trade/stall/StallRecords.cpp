/*
 * Turns the bytes of the server's stall records into fields. Each constructor reads in the order
 * in which the bytes lie, and skips those it does not use, so no read or skip can be moved or
 * dropped without shifting all that follow. Where a record carries a result, details that come
 * after it are read only on success; otherwise they keep their defaults.
 */
#include "logic/trade/stall/StallRecords.h"

#include "records/ReadList.h"

#include <algorithm>

std::u16string ReadStallName(ByteReader& reader)
{
    // A record may end before the full field: with 20 bytes left, at most 10 units are asked for.
    std::u16string name = ReadName(reader, std::min(StallNameField, reader.Left() / sizeof(char16_t)));
    // A field without a closing zero could give 40 units; this cuts it to 39.
    name.resize(std::min(name.size(), StallNameField - 1));
    return name;
}

// An entry takes 24 bytes, 1+1+2+1+3+4+4+8, and is read to its end even when it is not for sale,
// so that the next one in a list starts at the right place.
static OwnStallEntry ReadEntry(ByteReader& reader)
{
    constexpr uint8_t forSale = 20;
    OwnStallEntry entry;
    entry.Kind = reader.Read<StallKind>();
    entry.Cell = reader.Read<uint8_t>();
    entry.Count = reader.Read<uint16_t>();
    // A kind beyond Pet is unknown, and such an entry does not count as for sale whatever its mark
    // says.
    entry.IsForSale = reader.Read<uint8_t>() == forSale && entry.Kind <= StallKind::Pet;
    reader.Skip(3);
    entry.Slot = reader.Read<uint32_t>();
    entry.Price = reader.Read<uint32_t>();
    entry.Id = reader.Read<uint64_t>();
    return entry;
}

StallOpened::StallOpened(ByteReader& reader)
{
    reader.Skip(4);
    Name = ReadStallName(reader);
    // Declarators are evaluated from left to right, so x is read before z.
    const auto x = reader.Read<float>(), z = reader.Read<float>();
    const auto count = reader.Read<uint8_t>();
    Result = reader.Read<uint8_t>();
    if (Result != Done)
    {
        return;
    }
    // Tested only after the result, since the place of a refused opening does not count.
    if (!IsOnMap(x, z))
    {
        reader.Reject();
    }
    Place = {x, z};
    reader.Skip(2);
    Entries = ReadList(reader, count, ReadEntry);
}

StallClosed::StallClosed(ByteReader& reader)
{
    constexpr uint8_t done = 10;
    reader.Skip(4);
    Owner = reader.Read<uint32_t>();
    IsDone = reader.Read<uint8_t>() == done;
}

StallThingPut::StallThingPut(ByteReader& reader)
{
    constexpr uint8_t done = 20;
    reader.Skip(4);
    IsDone = reader.Read<uint8_t>() == done;
    if (IsDone)
    {
        reader.Skip(3);
        Entry = ReadEntry(reader);
        // Success alone is not enough: an entry that is not for sale makes the whole deed count as
        // not done.
        IsDone = Entry.IsForSale;
    }
}

StallThingTaken::StallThingTaken(ByteReader& reader)
{
    constexpr uint8_t done = 40;
    reader.Skip(4);
    IsDone = reader.Read<uint8_t>() == done;
    if (IsDone)
    {
        reader.Skip(3);
        Id = reader.Read<uint64_t>();
    }
}

StallPriceChanged::StallPriceChanged(ByteReader& reader)
{
    constexpr uint8_t done = 60;
    reader.Skip(4);
    IsDone = reader.Read<uint8_t>() == done;
    if (IsDone)
    {
        reader.Skip(1);
        Count = reader.Read<uint16_t>();
        Price = reader.Read<uint32_t>();
        reader.Skip(4);
        // The old id comes first. Both have the same type, so a swap would compile and mix them
        // up.
        OldId = reader.Read<uint64_t>();
        Id = reader.Read<uint64_t>();
    }
}

StallRenamed::StallRenamed(ByteReader& reader)
{
    constexpr uint8_t done = 80;
    reader.Skip(4);
    Owner = reader.Read<uint32_t>();
    IsDone = reader.Read<uint8_t>() == done;
    if (IsDone)
    {
        reader.Skip(1);
        Name = ReadStallName(reader);
    }
}

StallPurchase::StallPurchase(ByteReader& reader)
{
    reader.Skip(4);
    Owner = reader.Read<uint32_t>();
    Result = reader.Read<uint8_t>();
    // Result is kept on failure too, so that Gone and NoRoom can still be told apart.
    if (Result == Done)
    {
        reader.Skip(1);
        Count = reader.Read<uint16_t>();
        reader.Skip(4);
        Id = reader.Read<uint64_t>();
    }
}

StallSeen::StallSeen(ByteReader& reader)
{
    reader.Skip(4);
    Owner = reader.Read<uint32_t>();
    Name = ReadStallName(reader);
}

VisitedStallEntry::VisitedStallEntry(ByteReader& reader)
{
    reader.Skip(4);
    Owner = reader.Read<uint32_t>();
    Cell = reader.Read<uint8_t>();
    reader.Skip(3);
    Price = reader.Read<uint32_t>();
    Id = reader.Read<uint64_t>();
    Thing = ReadThingRecord(reader);
}

static VisitedStallSales::Sale ReadSale(ByteReader& reader)
{
    constexpr size_t nameField = 32;
    VisitedStallSales::Sale sale;
    reader.Skip(2);
    sale.Count = reader.Read<uint8_t>();
    reader.Skip(5);
    sale.Price = reader.Read<uint32_t>();
    sale.Name = ReadName(reader, nameField);
    return sale;
}

VisitedStallSales::VisitedStallSales(ByteReader& reader)
{
    reader.Skip(8);
    const auto count = reader.Read<uint8_t>();
    reader.Skip(3);
    Sales = ReadList(reader, count, ReadSale);
}

OwnStallSale::OwnStallSale(ByteReader& reader)
{
    reader.Skip(8);
    // Only the id is taken from this record; it gives neither count nor price.
    Id = reader.Read<uint64_t>();
}
