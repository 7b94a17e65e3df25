#pragma once

#include "records/ReadRecord.h"

#include <string>

// What outlives the server names its fields in Pass(), as records do. Here, there may also be texts, lists, sets and
// maps with as many entries as they like. Each struct knows its size: in a file from before it got more fields at its
// end, it keeps their first values. Any other change of what is kept takes a new PracticeHeroFile::Version.

template <typename Field>
concept KeptList = requires(Field& field, typename Field::value_type entry)
{
    field.clear();
    field.insert(field.end(), std::move(entry));
};

class KeptWriter
{
public:
    explicit KeptWriter(ByteWriter& bytes) : Bytes(bytes) {}

    void operator()(auto&&... fields) { (Write(fields), ...); }
    void Require(bool) {}

private:
    void Write(Unused) {}

    // A key, which a Pass() of its own may not touch.
    template <typename Field>
    void Write(const Field& field)
    {
        Field copy = field;
        Write(copy);
    }

    template <typename First, typename Second>
    void Write(std::pair<First, Second>& pair)
    {
        (*this)(pair.first, pair.second);
    }

    template <typename Field>
    void Write(Field& field)
    {
        if constexpr (requires { field.Pass(*this); })
        {
            const size_t start = Bytes.GetSize();
            Bytes.Write(uint32_t());
            field.Pass(*this);
            Bytes.Overwrite(start, uint32_t(Bytes.GetSize() - start - sizeof(uint32_t)));
        }
        else if constexpr (std::ranges::range<Field>)
        {
            if constexpr (KeptList<Field>)
            {
                Bytes.Write(uint32_t(field.size()));
            }
            std::ranges::for_each(field, [this](auto& each) { Write(each); });
        }
        else
        {
            FieldWriter{Bytes}(field);
        }
    }

    ByteWriter& Bytes;
};

// Whether all was there and possible is known to the ByteReader.
class KeptReader
{
public:
    explicit KeptReader(ByteReader& bytes) : Bytes(bytes) {}

    void operator()(auto&&... fields) { (Read(fields), ...); }
    void Require(bool holds) { FieldReader{Bytes}.Require(holds); }

private:
    void Read(Unused) {}

    template <typename First, typename Second>
    void Read(std::pair<First, Second>& pair)
    {
        (*this)(pair.first, pair.second);
    }

    template <typename Field>
    void Read(Field& field)
    {
        if (Bytes.Left() == 0)
        {
            return; // it is younger than the file
        }
        if constexpr (requires { field.Pass(*this); })
        {
            ByteReader own(Bytes.ReadBytes(Bytes.Read<uint32_t>()));
            KeptReader fields(own);
            field.Pass(fields);
            Require(own.Ok());
        }
        else if constexpr (KeptList<Field>)
        {
            ReadEntries(field);
        }
        else if constexpr (std::ranges::range<Field>)
        {
            std::ranges::for_each(field, [this](auto& each) { Read(each); });
        }
        else
        {
            FieldReader{Bytes}(field);
        }
    }

    template <typename Entry>
    struct Readable
    {
        using Type = Entry;
    };
    template <typename Key, typename Value>
    struct Readable<std::pair<const Key, Value>>
    {
        using Type = std::pair<Key, Value>;
    };

    // One after the other: a number that promises too many costs nothing.
    template <typename List>
    void ReadEntries(List& list)
    {
        using Entry = typename Readable<typename List::value_type>::Type;
        list.clear();
        auto count = Bytes.Read<uint32_t>();
        for (; count != 0 && Bytes.Left() != 0; --count)
        {
            auto entry = Entry();
            Read(entry);
            list.insert(list.end(), std::move(entry));
        }
        Require(count == 0);
    }

    ByteReader& Bytes;
};
