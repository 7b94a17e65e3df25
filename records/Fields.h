#pragma once

#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"

#include <algorithm>
#include <array>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <initializer_list>

// A record names its fields once, in the order in which they lie behind its header. The game, the practice server and
// the tests read, write and check it by that one list:
//
//     // The leader sends a member away.
//     struct KickMember
//     {
//         static constexpr uint16_t Identifier = 24419;
//         void Pass(auto& fields) { fields(As::OwnRole(Leader), As::OtherRole(Member)); }
//
//         uint32_t Leader = 0, Member = 0;
//     };
//
// A number, an enum or a bool is a field as it is, an array is as many, and another struct with Pass() stands for all
// of its own. What is more than that has a name in As. Pass() may have conditions for the fields that follow, and
// "fields.Require(…)" for what has to hold: a record that breaks it counts as damaged.

// Bytes between fields: zeros when they are written, and anything when they are read. At the end of a record they may
// be missing.
struct Unused
{
    size_t Bytes;
};

// What an id in a request of the game belongs to. The game can only have it from the server.
enum class IdKind : uint8_t
{
    None, // a plain number
    OwnObject,
    Object,
    Npc,
    Pet, // of the player
    Drop,
    OwnRole,
    OtherRole,
    Team, // the player's
    Guild,
    Union,
    Quest,
    Skill,
    Thing, // a kind of them
    Slot   // an open one
};

// Up to four ranges of numbers.
struct AllowedValues
{
    struct Range
    {
        constexpr Range(uint64_t only) : First(only), Last(only) {}
        constexpr Range(uint64_t first, uint64_t last) : First(first), Last(last) {}

        uint64_t First, Last;
    };

    constexpr AllowedValues(std::initializer_list<Range> ranges) : Count(ranges.size())
    {
        std::ranges::copy(ranges, Ranges.begin());
    }
    constexpr bool Contain(uint64_t value) const
    {
        return std::any_of(Ranges.begin(), Ranges.begin() + Count,
                           [=](const Range& range) { return range.First <= value && value <= range.Last; });
    }

    std::array<Range, 4> Ranges{0, 0, 0, 0};
    size_t Count;
};

namespace As
{
// A text in a field of so many units, which a zero ends.
template <typename Unit>
struct TextField
{
    void Read(ByteReader& bytes) const
    {
        if constexpr (sizeof(Unit) == 1)
        {
            Value = bytes.ReadText8(Units);
        }
        else
        {
            Value = bytes.ReadText16(Units);
        }
    }
    void Write(ByteWriter& bytes) const
    {
        if constexpr (sizeof(Unit) == 1)
        {
            bytes.WriteText8(Value, Units);
        }
        else
        {
            bytes.WriteText16(Value, Units);
        }
    }

    std::basic_string<Unit>& Value;
    size_t Units;
};
template <typename Unit>
TextField<Unit> Text(std::basic_string<Unit>& value, size_t units)
{
    return {value, units};
}

// A name that a player has chosen. It stands in texts of the game, where a bar would begin a colour or a link and a
// line feed another line: when it is read, it loses both.
struct Name : TextField<char16_t>
{
    explicit Name(std::u16string& value, size_t units = 32) : TextField{value, units} {}
    void Read(ByteReader& bytes) const;
};

// The same as the last field of a record, which some servers end with the name.
struct LastName : Name
{
    using Name::Name;
    void Read(ByteReader& bytes) const;
};

// How many entries a list has that follows as a field of its own: at once or later.
template <typename Number, typename Entries>
struct CountField
{
    Entries& Value;
    size_t Most; // that are read, whatever the number says
};
template <typename Number, typename Entries>
CountField<Number, Entries> Count(Entries& entries, size_t most = SIZE_MAX)
{
    return {entries, most};
}

// A text of any length, up to the end of the record, which is a zero.
template <typename Unit>
struct Rest
{
    explicit Rest(std::basic_string<Unit>& value) : Value(value) {}
    void Read(ByteReader& bytes) const { TextField<Unit>{Value, bytes.Left() / sizeof(Unit)}.Read(bytes); }
    void Write(ByteWriter& bytes) const { TextField<Unit>{Value, Value.size() + 1}.Write(bytes); }

    std::basic_string<Unit>& Value;
};

// A place in the world, with its height. A record with one that is off every map counts as damaged.
struct Place
{
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const;

    glm::vec3& Value;
};

// The same without its height.
struct Ground
{
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const;

    glm::vec2& Value;
};

// In units for each step of 20 ms, never below zero.
struct Speed
{
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const { bytes.Write(Value); }

    float& Value;
};

// In radians.
struct Direction
{
    void Read(ByteReader& bytes) const;
    void Write(ByteWriter& bytes) const { bytes.Write(Value); }

    float& Value;
};

// One member of each entry in turn, before the next member of all.
template <typename Entries, typename Member>
struct Column
{
    Column(Entries& entries, Member member) : Value(entries), Each(member) {}

    Entries& Value;
    Member Each;
};

// A number of which the game sends only some values. The practice server refuses all others; whoever reads the record
// takes it as it comes.
template <typename Number>
struct RuledField
{
    Number& Value;
    AllowedValues Allowed; // beside the ids that the server has told, for an id
    IdKind Kind = IdKind::None;
    const uint8_t* Container = nullptr; // for a slot: the field that has it, or null for the bag
};
template <typename Number>
RuledField<Number> OneOf(Number& value, AllowedValues allowed)
{
    return {value, allowed};
}
template <typename Number>
RuledField<Number> Between(Number& value, uint64_t least, uint64_t most)
{
    return {value, {{least, most}}};
}
template <typename Number>
RuledField<Number> Money(Number& value)
{
    return Between(value, 0, 4'000'000'000);
}
// Seconds since 1970: the year is 2000 or later.
template <typename Number>
RuledField<Number> Time(Number& value)
{
    return Between(value, 946'684'800, 4'102'444'800);
}

template <typename Number>
RuledField<Number> Id(IdKind kind, Number& value, AllowedValues others = {})
{
    return {value, others, kind};
}
auto OwnObject(auto& value)
{
    return Id(IdKind::OwnObject, value);
}
auto Object(auto& value, AllowedValues others = {})
{
    return Id(IdKind::Object, value, others);
}
auto Npc(auto& value, AllowedValues others = {})
{
    return Id(IdKind::Npc, value, others);
}
auto Pet(auto& value)
{
    return Id(IdKind::Pet, value);
}
auto Drop(auto& value)
{
    return Id(IdKind::Drop, value);
}
auto OwnRole(auto& value)
{
    return Id(IdKind::OwnRole, value);
}
auto OtherRole(auto& value)
{
    return Id(IdKind::OtherRole, value);
}
auto Team(auto& value)
{
    return Id(IdKind::Team, value);
}
auto Guild(auto& value, AllowedValues others = {})
{
    return Id(IdKind::Guild, value, others);
}
auto Union(auto& value)
{
    return Id(IdKind::Union, value);
}
auto Quest(auto& value)
{
    return Id(IdKind::Quest, value);
}
auto Skill(auto& value, AllowedValues others = {})
{
    return Id(IdKind::Skill, value, others);
}
auto Thing(auto& value, AllowedValues others = {})
{
    return Id(IdKind::Thing, value, others);
}
// Of the bag, or of the container that an earlier field names.
auto Slot(auto& value, AllowedValues others = {})
{
    return Id(IdKind::Slot, value, others);
}
auto SlotOf(const auto& container, auto& value, AllowedValues others = {})
{
    static_assert(sizeof(container) == 1);
    RuledField field = Slot(value, others);
    field.Container = reinterpret_cast<const uint8_t*>(&container);
    return field;
}
}
