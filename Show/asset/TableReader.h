#pragma once

#include <cstring>
#include <span>
#include <string>
#include <vector>

// Reads the tables of a content file, whose places count from its start. One that does not lie in the file is empty,
// and marks the reader as failed for good.
class TableReader
{
public:
    explicit TableReader(std::span<const std::byte> bytes)
        : Bytes(bytes), Budget(std::max(bytes.size() * MaxGrowth, SmallRoom))
    {
    }

    // The bytes themselves, valid as long as those of the file are.
    std::span<const std::byte> Find(size_t place, size_t count, size_t entrySize)
    {
        if (count == 0)
        {
            return {};
        }
        if (place > Bytes.size() || count > (Bytes.size() - place) / entrySize)
        {
            Failed = true;
            return {};
        }
        return Bytes.subspan(place, count * entrySize);
    }

    template <typename T>
    std::vector<T> Read(size_t place, size_t count)
    {
        std::span<const std::byte> table = Find(place, count, sizeof(T));
        if (table.size() > Budget)
        {
            Failed = true;
            return {};
        }
        Budget -= table.size();
        std::vector<T> values(table.size() / sizeof(T));
        if (!table.empty())
        {
            std::memcpy(static_cast<void*>(values.data()), table.data(), table.size());
        }
        return values;
    }

    // File names, each with a zero at its end, one after the other.
    std::vector<std::string> ReadNames(size_t place, size_t count);

    void Fail() { Failed = true; }
    bool Ok() const { return !Failed; }

private:
    // Copied tables may lie over each other, but not so often that a small file takes much memory.
    static constexpr size_t MaxGrowth = 8, SmallRoom = 4 << 20;

    std::span<const std::byte> Bytes;
    size_t Budget;
    bool Failed = false;
};

// An entry of a table, which need not be aligned.
template <typename T>
T EntryOf(std::span<const std::byte> table, size_t index)
{
    T value;
    std::memcpy(static_cast<void*>(&value), table.data() + index * sizeof(T), sizeof(T));
    return value;
}
