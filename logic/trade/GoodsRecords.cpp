/*
 * Reads a block of goods in which currencies and prices always fill ten places each, however many
 * the count says, and the things follow one after another.
 */
#include "logic/trade/GoodsRecords.h"

#include <algorithm>
#include <array>

void GoodsRecord::ReadEntries(ByteReader& reader, uint8_t count, std::span<const Currency> currencies, size_t gap)
{
    constexpr size_t most = 10;
    std::array<uint8_t, most> kinds{};
    std::array<uint32_t, most> prices{};
    reader.ReadInto(std::span<uint8_t>(kinds));
    reader.Skip(gap);
    reader.ReadInto(std::span<uint32_t>(prices));
    ByteReader things = reader; // where one is damaged, those before it and the rest of the list are not
    // Places that are not filled below stay empty but keep their number: a count of 12 gives 12
    // entries, the last two without a thing.
    Entries.resize(count);
    for (size_t i = 0; i < std::min<size_t>(count, most); ++i)
    {
        const ThingRecord thing = ReadThingRecord(things);
        const size_t currency = kinds[i] - 1u;
        if (currency < currencies.size() && things.Ok())
        {
            Entries[i] = {currencies[currency], prices[i], thing};
        }
    }
    IsDamaged = count > most || !things.Ok();
}
