#pragma once

#include "records/ReportDamaged.h"

#include <vector>

// A list in a record, each entry as the function reads it. A count that promises more than there is costs no more than
// what lacks, and a line in the log: the entries before it are good.
template <typename ReadEntry>
auto ReadList(ByteReader& reader, size_t count, ReadEntry readEntry)
{
    std::vector<decltype(readEntry(reader))> entries;
    while (entries.size() < count && reader.Ok())
    {
        ByteReader rest = reader;
        auto entry = readEntry(rest);
        if (!rest.Ok())
        {
            ReportDamaged(reader);
            break;
        }
        entries.push_back(std::move(entry));
        reader = rest;
    }
    return entries;
}

// Of entries that read themselves.
template <typename Entry>
std::vector<Entry> ReadList(ByteReader& reader, size_t count)
{
    return ReadList(reader, count, [](ByteReader& entry) { return Entry(entry); });
}
