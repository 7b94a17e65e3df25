#pragma once

#include "records/Fields.h"
#include "records/ReportDamaged.h"
#include "records/WriteRecord.h"

#include <utility>
#include <vector>

// Reads the fields that a record lists. Whether all of them were there and possible is known to the ByteReader.
class FieldReader
{
public:
    explicit FieldReader(ByteReader& bytes) : Bytes(bytes) {}

    void operator()(auto&&... fields) { (Read(fields), ...); }
    void Require(bool holds)
    {
        if (!holds)
        {
            Bytes.Reject();
        }
    }

private:
    // Skipped only when something follows: records may end before.
    void Read(Unused unused) { Gap += unused.Bytes; }
    void SkipUnused() { Bytes.Skip(std::exchange(Gap, 0)); }

    template <typename Field>
    void Read(Field& field)
    {
        if constexpr (requires { field.Pass(*this); })
        {
            field.Pass(*this);
        }
        else if constexpr (std::ranges::range<Field>)
        {
            std::ranges::for_each(field, [this](auto& each) { Read(each); });
        }
        else if constexpr (requires { field.Read(Bytes); })
        {
            SkipUnused();
            field.Read(Bytes);
        }
        else
        {
            SkipUnused();
            Bytes.ReadAll(field);
        }
    }

    // A count that promises more entries than there are costs no more than what lacks, and a line in the log: the
    // entries before it are good.
    template <typename Entry>
    void Read(std::vector<Entry>& entries)
    {
        SkipUnused();
        for (size_t i = 0; i < entries.size() && Bytes.Ok(); ++i)
        {
            const ByteReader before = Bytes;
            Read(entries[i]);
            if (!Bytes.Ok())
            {
                Bytes = before;
                ReportDamaged(Bytes);
                entries.resize(i);
            }
        }
    }

    template <typename Number, typename Entry>
    void Read(As::CountField<Number, std::vector<Entry>> count)
    {
        static const size_t leastSize = std::max<size_t>(WriteFields(Entry()).size(), 1);
        // One more than there can be, so that reading them finds that some lack.
        const size_t most = std::min(count.Most, Bytes.Left() / leastSize + 1);
        count.Value.resize(std::min<size_t>(ReadNumber<Number>(), most));
    }

    template <typename Entries, typename Member>
    void Read(As::Column<Entries, Member> column)
    {
        std::ranges::for_each(column.Value, [&](auto& entry) { Read(entry.*column.Each); });
    }

    template <typename Number>
    void Read(As::RuledField<Number> field)
    {
        Read(field.Value);
    }

    template <typename Number>
    Number ReadNumber()
    {
        Number number{};
        Read(number);
        return number;
    }

    ByteReader& Bytes;
    size_t Gap = 0; // unused bytes before the next field
};
