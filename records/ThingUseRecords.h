#pragma once

#include "records/ThingPlace.h"

// The player uses an item.
struct UseRequest
{
    static constexpr uint16_t Identifier = 21510;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Place), Unused{5}); }

    ThingPlace Place{};
};

// The server does not let him, or does something else first.
struct ItemUseAnswer
{
    static constexpr uint16_t Identifier = 21510;
    void Pass(auto& fields) { fields(IsOver, Place); }

    bool IsOver = false; // else the notice follows
    ThingPlace Place{};
};

// He has used it.
struct ItemUsed
{
    static constexpr uint16_t Identifier = 21511;
    void Pass(auto& fields) { fields(Place, Unused{2}, Thing); }

    ThingPlace Place{};
    uint32_t Thing = 0; // its kind
};

enum class EquipAction : uint8_t
{
    PutOn = 1, // into an empty slot
    TakeOff = 2,
    Exchange = 3
};

struct EquipRequest
{
    static constexpr uint16_t Identifier = 21512;
    void Pass(auto& fields)
    {
        fields(Unused{1}, As::InBag(InBag), As::Between(WornSlot, 0, 12), As::Between(Action, 1, 3), Unused{1});
    }

    ThingPlace InBag{};
    uint8_t WornSlot = 0;
    EquipAction Action{};
};

// The pieces themselves come with other records.
struct EquipAnswer
{
    static constexpr uint16_t Identifier = 21512;
    void Pass(auto& fields) { fields(IsRefused, InBag, WornSlot, Action, Unused{1}); }

    bool IsRefused = false;
    ThingPlace InBag{};
    uint8_t WornSlot = 0;
    EquipAction Action = EquipAction::PutOn;
};

// Scripts of the content open treasure boxes.
struct OpenBoxRequest
{
    static constexpr uint16_t Identifier = 22341;
    void Pass(auto& fields) { fields(Unused{1}, As::InBag(Box), Unused{1}, Parameter); }

    ThingPlace Box{};
    uint32_t Parameter = 0; // of the script
};

struct BoxAnswer
{
    static constexpr uint16_t Identifier = 22341;
    void Pass(auto& fields) { fields(IsRefused, Box); }

    bool IsRefused = false;
    ThingPlace Box{};
};

// A text for the scripts, or their answer, as the server writes it: in GBK.
struct BoxText
{
    static constexpr uint16_t Identifier = 22340;
    static constexpr size_t LongestText = 1499; // bytes
    void Pass(auto& fields) { fields(As::Rest(Text)); }

    std::string Text{};
};
