/*
 * Reads the records in which the server reports on quests. Each constructor takes its fields from
 * the ByteReader strictly in the order of the stream, skipping what is not used, so a line moved
 * or left out shifts all that follow. The static Identifier tells the kinds of record apart, and
 * QstManager has a handler for each type. Nothing is judged here: ranges, unknown quests and zeros
 * are dealt with by those handlers.
 */
#pragma once

#include "logic/thing/ContainerRecords.h"
#include "records/ReadList.h"

#include <array>
#include <cstdint>
#include <vector>

// These numbers are read straight from the records, so they must not be renumbered or closed up.
enum class QuestState : uint8_t
{
    None = 0,
    Acceptable = 1, // from its giver
    Dropped = 2,    // given up
    Completable = 3,
    InProgress = 4,
    Submitted = 6 // handed in
};
// Also part of the layout: descriptions, offers and target notices hold exactly this many slots
// with no count before them.
constexpr size_t MostQuestTargets = 4;

// What the server tells of quests.

struct QuestDescription
{
    struct Target
    {
        uint32_t Id;
        bool IsDone;
        uint8_t Count;
    };
    explicit QuestDescription(ByteReader& reader)
    {
        Quest = reader.Read<uint32_t>();
        State = reader.Read<QuestState>();
        OrderValue = reader.Read<uint32_t>();
        // All slots are read, used or not. With each value at its own size, a description takes 4
        // + 1 + 4 + 4 * (4 + 1 + 1) = 33 bytes.
        for (Target& target : Targets)
        {
            target.Id = reader.Read<uint32_t>();
            target.IsDone = reader.Read<bool>();
            target.Count = reader.Read<uint8_t>();
        }
    }
    uint32_t Quest;
    QuestState State;
    uint32_t OrderValue;
    std::array<Target, MostQuestTargets> Targets;
};

// All that the player has, at the beginning.
struct QuestList
{
    static constexpr uint16_t Identifier = 23900;
    explicit QuestList(ByteReader& reader)
    {
        reader.Skip(4);
        // The count is a single byte, so a list holds at most 255 quests.
        Quests = ReadList<QuestDescription>(reader, reader.Read<uint8_t>());
    }
    std::vector<QuestDescription> Quests;
};

// What has changed, and what he can accept.
struct QuestListUpdate
{
    static constexpr uint16_t Identifier = 23909;
    explicit QuestListUpdate(ByteReader& reader)
    {
        reader.Skip(4);
        // Kept in a variable because the flag stands between the count and the entries it counts.
        const auto count = reader.Read<uint8_t>();
        ReplacesAcceptable = reader.Read<bool>();
        Quests = ReadList<QuestDescription>(reader, count);
    }
    // When set, acceptable quests that are not in Quests are dropped by OnListUpdate; otherwise
    // the update only adds and changes.
    bool ReplacesAcceptable;
    std::vector<QuestDescription> Quests;
};

// Those that an NPC gives, or takes back.
template <uint16_t Number>
struct NPCQuests
{
    // The number makes two types out of one layout, so that given and taken quests reach different
    // handlers.
    static constexpr uint16_t Identifier = Number;
    struct Entry
    {
        explicit Entry(ByteReader& reader)
        {
            Quest = reader.Read<uint32_t>();
            State = reader.Read<QuestState>();
            // Belongs to each entry; without it the second entry would begin 4 bytes too early.
            reader.Skip(4);
        }
        uint32_t Quest;
        QuestState State;
    };
    explicit NPCQuests(ByteReader& reader)
    {
        reader.Skip(4);
        Npc = reader.Read<uint32_t>();
        Quests = ReadList<Entry>(reader, reader.Read<uint8_t>());
    }
    uint32_t Npc;
    std::vector<Entry> Quests;
};
using GivenQuests = NPCQuests<23901>;
using TakenQuests = NPCQuests<23902>;

using QuestTargetIds = std::array<uint32_t, MostQuestTargets>; // 0 for none

// An NPC offers one, or a thing in a bag.
struct QuestOffer
{
    static constexpr uint16_t Identifier = 23903;
    explicit QuestOffer(ByteReader& reader)
    {
        reader.Skip(4);
        Npc = reader.Read<uint32_t>();
        Quest = reader.Read<uint32_t>();
        reader.ReadInto(std::span<uint32_t>(Targets));
        Item = ReadThingPlace(reader);
    }
    uint32_t Npc; // 0 with a thing
    uint32_t Quest;
    QuestTargetIds Targets{};
    ThingPlace Item; // in no container without one
};

struct QuestAccepted
{
    static constexpr uint16_t Identifier = 23904;
    explicit QuestAccepted(ByteReader& reader)
    {
        // Skips 8 bytes where most of the records here skip 4.
        reader.Skip(8);
        Responder = reader.Read<uint32_t>();
        Quest = reader.Read<uint32_t>();
        OrderValue = reader.Read<uint32_t>();
    }
    uint32_t Responder, Quest, OrderValue;
};

struct QuestSubmitted
{
    static constexpr uint16_t Identifier = 23905;
    explicit QuestSubmitted(ByteReader& reader)
    {
        reader.Skip(8);
        Quest = reader.Read<uint32_t>();
        Choice = reader.Read<uint32_t>();
    }
    uint32_t Quest;
    uint32_t Choice; // of the things from which the player gets one
};

struct QuestProgress
{
    static constexpr uint16_t Identifier = 23906;
    explicit QuestProgress(ByteReader& reader)
    {
        reader.Skip(4);
        Quest = reader.Read<uint32_t>();
        Target = reader.Read<uint8_t>();
        // These bytes lie between the index of the target and its progress.
        reader.Skip(4);
        IsDone = reader.Read<bool>();
        Count = reader.Read<uint8_t>();
    }
    uint32_t Quest;
    // Index of the slot, from 0; OnProgress ignores 4 and above.
    uint8_t Target;
    bool IsDone;
    uint8_t Count;
};

struct QuestStateNotice
{
    static constexpr uint16_t Identifier = 23907;
    explicit QuestStateNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Giver = reader.Read<uint32_t>();
        Responder = reader.Read<uint32_t>();
        Quest = reader.Read<uint32_t>();
        State = reader.Read<QuestState>();
        OrderValue = reader.Read<uint32_t>();
    }
    // OnState enters the quest with both NPCs, and a 0 for either is passed over.
    uint32_t Giver, Responder, Quest;
    QuestState State;
    uint32_t OrderValue;
};

struct QuestGivenUp
{
    static constexpr uint16_t Identifier = 23908;
    explicit QuestGivenUp(ByteReader& reader)
    {
        reader.Skip(4);
        Giver = reader.Read<uint32_t>();
        Quest = reader.Read<uint32_t>();
    }
    // The giver is named so that the quest can be listed with him again.
    uint32_t Giver, Quest;
};

struct QuestRefusal
{
    static constexpr uint16_t Identifier = 23910;
    explicit QuestRefusal(ByteReader& reader)
    {
        reader.Skip(4);
        Quest = reader.Read<uint32_t>();
        Reason = reader.Read<uint8_t>();
    }
    uint32_t Quest;
    // Reaches listeners by the same call as the reasons that QstManager finds itself, so both must
    // come from one numbering.
    uint8_t Reason; // the number of a text
};

struct QuestTargetsNotice
{
    static constexpr uint16_t Identifier = 23911;
    explicit QuestTargetsNotice(ByteReader& reader)
    {
        reader.Skip(4);
        Quest = reader.Read<uint32_t>();
        reader.ReadInto(std::span<uint32_t>(Targets));
    }
    uint32_t Quest;
    // Here 0 means that the slot does not change, not that it is emptied.
    QuestTargetIds Targets{};
};

// The answer of somebody to whom the player had to talk.
struct QuestTalk
{
    static constexpr uint16_t Identifier = 23912;
    explicit QuestTalk(ByteReader& reader)
    {
        reader.Skip(4);
        Npc = reader.Read<uint32_t>();
        Quest = reader.Read<uint32_t>();
    }
    // OnTalk only passes these on to listeners; progress of the target comes in a record of its
    // own.
    uint32_t Npc, Quest;
};
