#pragma once

#include "records/ThingRecord.h"
#include "records/WorldRecords.h"

#include <vector>

// One of the things that somebody drops.
struct DroppedThing
{
    static constexpr size_t Size = 24; // bytes
    void Pass(auto& fields) { fields(Id, Thing, As::Place{Position}, Kind, Look, Unused{2}); }

    uint32_t Id = 0;
    uint32_t Thing = 0;       // its kind
    glm::vec3 Position{0.0f}; // where it comes to lie
    uint8_t Kind = 0;         // 1 to 8
    uint8_t Look = 0;         // its quality, and which of several looks it has
};

struct DropNotice
{
    static constexpr uint16_t Identifier = 20610;
    static constexpr size_t Most = 8; // there is always room for so many
    void Pass(auto& fields)
    {
        fields(Dropper, CanPick, As::Count<uint8_t>(Things, Most), Unused{2}, Things);
        fields(Unused{(Most - Things.size()) * DroppedThing::Size});
    }

    uint32_t Dropper = 0;
    bool CanPick = false; // the player may have them
    std::vector<DroppedThing> Things{};
};

// From now on the player may have that one.
using DropRelease = ObjectNotice<20612>;

struct PickRequest
{
    static constexpr uint16_t Identifier = 20611;
    void Pass(auto& fields) { fields(As::Drop(Drop)); }

    uint32_t Drop = 0;
};

enum class PickResult : uint8_t
{
    Done,
    BagFull,
    QuestBagFull // anything else is another error
};

struct PickAnswer
{
    static constexpr uint16_t Identifier = 20613;
    void Pass(auto& fields)
    {
        constexpr size_t room = 118; // for the thing
        fields(Picker, Receiver, Result);
        const bool isDone = Result == PickResult::Done;
        if (isDone)
        {
            fields(Thing);
        }
        fields(Unused{room - (isDone ? Thing.GetSize() : 0)});
    }

    uint32_t Picker = 0, Receiver = 0; // in a team, not always the same
    PickResult Result{};
    ThingRecord Thing{};
};
