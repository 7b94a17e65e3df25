#pragma once

#include "records/Fields.h"

#include <vector>

// What an NPC does for players; bits of a dialogue.
enum NPCService : uint32_t
{
    GivesQuests = 0x1,
    TakesQuests = 0x2,
    SellsThings = 0x4,
    KeepsThings = 0x20,
    FoundsGuilds = 0x80, // and their alliances
    HasFunction = 0x200, // a menu of the server's
    ForgesThings = 0x1000,
    WorksOnGems = 0x2000,
    WorksOnSouls = 0x4000, // of artifacts, and refines pets into them
    AppraisesThings = 0x8000,
    TeachesPets = 0x10000,
    ReadsMaps = 0x20000,
    HoldsAuctions = 0x40000
};

struct TalkRequest
{
    static constexpr uint16_t Identifier = 23200;
    void Pass(auto& fields) { fields(As::Npc(Npc), Unused{40}); }

    uint32_t Npc = 0;
};

// An NPC speaks.
struct NPCTalk
{
    static constexpr uint16_t Identifier = 23200;
    void Pass(auto& fields) { fields(Npc, Services, Function, As::Text(Greeting, 32)); }

    uint32_t Npc = 0;
    uint32_t Services = 0;
    int32_t Function = 0;   // the number of his menu; below 1 for none
    std::string Greeting{}; // the key of what he says
};

// A list in a field for so many numbers: the places behind its end have none.
struct MenuNumbers
{
    static constexpr uint32_t None = UINT32_MAX;

    void Read(ByteReader& bytes) const
    {
        Value.resize(Places);
        bytes.ReadInto(std::span(Value));
        Value.erase(std::ranges::find(Value, None), Value.end());
    }
    void Write(ByteWriter& bytes) const
    {
        for (size_t i = 0; i < Places; ++i)
        {
            bytes.Write(i < Value.size() ? Value[i] : None);
        }
    }

    std::vector<uint32_t>& Value;
    size_t Places;
};

// The player has chosen something in the menu of an NPC.
struct MenuRequest
{
    static constexpr uint16_t Identifier = 23202;
    static constexpr size_t ThingCount = 4;
    void Pass(auto& fields)
    {
        fields(As::Npc(Npc), Function, MenuNumbers{Path, 8});
        for (uint32_t& slot : Slots)
        {
            fields(As::Slot(slot, {MenuNumbers::None}));
        }
        fields(Unused{16}, Shown);
    }

    uint32_t Npc = 0, Function = 0;
    std::vector<uint32_t> Path{};          // all that he has chosen so far, the menu first
    std::array<uint32_t, ThingCount> Slots{// of the bag, with what he has put into the menu
                                           MenuNumbers::None, MenuNumbers::None, MenuNumbers::None, MenuNumbers::None};
    std::array<uint32_t, ThingCount> Shown{}; // things that its script has named
};

// What he can choose next. Scripts know what the numbers mean.
struct NPCMenu
{
    static constexpr uint16_t Identifier = 23203;
    static constexpr uint8_t Refused = 255;
    void Pass(auto& fields)
    {
        fields(Npc, Function, Result, IsNew, Unused{2}, MenuNumbers{Options, 10}, MenuNumbers{Texts, 20});
    }

    uint32_t Npc = 0, Function = 0;
    uint8_t Result = 0; // of the last choice
    bool IsNew = false; // it begins here
    std::vector<uint32_t> Options{}, Texts{};
};
