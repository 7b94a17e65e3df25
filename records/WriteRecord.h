#pragma once

#include "records/Fields.h"

#include <vector>

// Writes the fields that a record lists.
class FieldWriter
{
public:
    explicit FieldWriter(ByteWriter& bytes) : Bytes(bytes) {}

    void operator()(auto&&... fields) { (Write(fields), ...); }
    void Require(bool) {} // the game and its servers write no nonsense

private:
    void Write(Unused unused) { Bytes.WriteZeros(unused.Bytes); }

    template <typename Field>
    void Write(Field& field)
    {
        if constexpr (requires { field.Pass(*this); })
        {
            field.Pass(*this);
        }
        else if constexpr (requires { field.Write(Bytes); })
        {
            field.Write(Bytes);
        }
        else if constexpr (std::ranges::range<Field>)
        {
            std::ranges::for_each(field, [this](auto& each) { Write(each); });
        }
        else
        {
            Bytes.Write(field);
        }
    }

    template <typename Number, typename Entries>
    void Write(As::CountField<Number, Entries> count)
    {
        Bytes.Write(Number(count.Value.size()));
    }

    template <typename Entries, typename Member>
    void Write(As::Column<Entries, Member> column)
    {
        std::ranges::for_each(column.Value, [&](auto& entry) { Write(entry.*column.Each); });
    }

    template <typename Number>
    void Write(As::RuledField<Number> field)
    {
        Bytes.Write(field.Value);
    }

    ByteWriter& Bytes;
};

// The bytes of a record, without its header, or of a single field.
template <typename Kind>
std::vector<std::byte> WriteFields(Kind record)
{
    ByteWriter bytes;
    FieldWriter fields(bytes);
    fields(record);
    return bytes.Take();
}

// The whole record: its size, its identifier and its fields.
template <typename Kind>
std::vector<std::byte> WriteRecord(Kind record)
{
    ByteWriter bytes;
    bytes.Write(uint16_t());
    bytes.Write(Kind::Identifier);
    FieldWriter fields(bytes);
    record.Pass(fields);
    bytes.Overwrite(0, uint16_t(bytes.GetSize()));
    return bytes.Take();
}
