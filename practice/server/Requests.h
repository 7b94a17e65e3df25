#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <vector>

// A field of a record that games send.
struct RequestField
{
    enum class Kind : uint8_t
    {
        Number,
        Place,   // a coordinate on a map
        Text8,   // ended by a zero, with nothing behind that
        Text16,  // the same
        Ticket,  // that the login has given
        Chat,    // a line's names, text and links
        Entries, // each with fields of its own
        // Ids: of what the game has heard of.
        Self, // the player's object
        Object,
        Npc,
        Pet, // of the player
        Drop,
        Role, // the player's
        OtherRole,
        Team, // the player's
        Guild,
        Union,
        Quest,
        Skill,
        Thing, // a kind of them
        Slot   // an open one
    };
    struct Range
    {
        Range(uint64_t only) : First(only), Last(only) {}
        Range(uint64_t first, uint64_t last) : First(first), Last(last) {}

        uint64_t First, Last;
    };

    size_t Offset; // in the record, or in the entry
    const char* Name;
    Kind What;
    size_t Size;                // bytes of one value, unit or entry
    std::vector<Range> Allowed; // for a number: every value when there is none. For an id: beside those known
    size_t Count = 1;
    const char* CountIn = nullptr;   // the earlier field that has it instead
    const char* Container = nullptr; // of a slot: the earlier field that has it, or none for the bag
    std::vector<RequestField> Fields{};
};

// All records that games send. Their lengths stand in core/message/RecordSizes.h: one that grows has the least there,
// to which come its counted fields. A text without a count goes to the end. Bytes that no field names are zero.
extern const std::map<uint16_t, std::vector<RequestField>> Requests;
