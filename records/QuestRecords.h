#pragma once

#include "records/ThingPlace.h"

#include <vector>

enum class QuestState : uint8_t
{
    None = 0,
    Acceptable = 1, // from its giver
    Dropped = 2,    // given up
    Completable = 3,
    InProgress = 4,
    Submitted = 6 // handed in
};
constexpr size_t MostQuestTargets = 4;

struct QuestDescription
{
    struct Target
    {
        void Pass(auto& fields) { fields(Id, IsDone, Count); }

        uint32_t Id = 0; // 0 for none
        bool IsDone = false;
        uint8_t Count = 0;
    };
    void Pass(auto& fields) { fields(Quest, State, OrderValue, Targets); }

    uint32_t Quest = 0;
    QuestState State{};
    uint32_t OrderValue = 0; // the greater, the higher in the list
    std::array<Target, MostQuestTargets> Targets{};
};

// All that the player has, at the beginning.
struct QuestList
{
    static constexpr uint16_t Identifier = 23900;
    void Pass(auto& fields) { fields(As::Count<uint8_t>(Quests), Quests); }

    std::vector<QuestDescription> Quests{};
};

// What he can accept, and what has changed.
struct QuestListUpdate
{
    static constexpr uint16_t Identifier = 23909;
    void Pass(auto& fields) { fields(As::Count<uint8_t>(Quests), ReplacesAcceptable, Quests); }

    bool ReplacesAcceptable = false;
    std::vector<QuestDescription> Quests{};
};

struct QuestListRequest
{
    static constexpr uint16_t Identifier = 23909;
    void Pass(auto& fields) { fields(Unused{2}); }
};

// Those that an NPC gives, or takes back.
template <uint16_t Number>
struct NPCQuests
{
    static constexpr uint16_t Identifier = Number;
    struct Entry
    {
        void Pass(auto& fields) { fields(Quest, State, Unused{4}); }

        uint32_t Quest = 0;
        QuestState State{};
    };
    void Pass(auto& fields) { fields(Npc, As::Count<uint8_t>(Quests), Quests); }

    uint32_t Npc = 0;
    std::vector<Entry> Quests{};
};
using GivenQuests = NPCQuests<23901>;
using TakenQuests = NPCQuests<23902>;

using QuestTargetIds = std::array<uint32_t, MostQuestTargets>; // 0 for none

struct QuestOfferRequest
{
    static constexpr uint16_t Identifier = 23903;
    void Pass(auto& fields) { fields(As::Npc(Npc), As::Quest(Quest), Unused{20}); }

    uint32_t Npc = 0, Quest = 0;
};

// An NPC offers a quest, or a thing in a bag does.
struct QuestOffer
{
    static constexpr uint16_t Identifier = 23903;
    void Pass(auto& fields) { fields(Npc, Quest, Targets, Thing, Unused{2}); }

    uint32_t Npc = 0; // 0 with a thing
    uint32_t Quest = 0;
    QuestTargetIds Targets{};
    ThingPlace Thing{}; // in no container without one
};

struct AcceptQuestRequest
{
    static constexpr uint16_t Identifier = 23904;
    void Pass(auto& fields)
    {
        fields(As::Npc(Npc, {0}), Unused{4}, As::Quest(Quest), Unused{5}, Thing, Unused{1});
        fields.Require(Thing.Container == ContainerType::None || IsBag(Thing.Container));
    }

    uint32_t Npc = 0; // 0 with a thing that has offered it
    uint32_t Quest = 0;
    ThingPlace Thing{ContainerType::None, 0};
};

struct QuestAccepted
{
    static constexpr uint16_t Identifier = 23904;
    void Pass(auto& fields) { fields(Unused{4}, Responder, Quest, OrderValue, Unused{4}); }

    uint32_t Responder = 0, Quest = 0, OrderValue = 0;
};

struct SubmitQuestRequest
{
    static constexpr uint16_t Identifier = 23905;
    void Pass(auto& fields) { fields(As::Npc(Npc), As::Quest(Quest), As::Between(Choice, 0, 3)); }

    uint32_t Npc = 0, Quest = 0;
    uint32_t Choice = 0; // of the things from which the player gets one
};

struct QuestSubmitted
{
    static constexpr uint16_t Identifier = 23905;
    void Pass(auto& fields) { fields(Unused{4}, Quest, Choice); }

    uint32_t Quest = 0, Choice = 0;
};

struct QuestProgress
{
    static constexpr uint16_t Identifier = 23906;
    void Pass(auto& fields) { fields(Quest, Target, Unused{4}, IsDone, Count); }

    uint32_t Quest = 0;
    uint8_t Target = 0; // its place in the quest
    bool IsDone = false;
    uint8_t Count = 0;
};

struct QuestStateNotice
{
    static constexpr uint16_t Identifier = 23907;
    void Pass(auto& fields) { fields(Giver, Responder, Quest, State, OrderValue); }

    uint32_t Giver = 0, Responder = 0, Quest = 0;
    QuestState State{};
    uint32_t OrderValue = 0;
};

struct GiveUpQuestRequest
{
    static constexpr uint16_t Identifier = 23908;
    void Pass(auto& fields) { fields(Unused{4}, As::Quest(Quest)); }

    uint32_t Quest = 0;
};

struct QuestGivenUp
{
    static constexpr uint16_t Identifier = 23908;
    void Pass(auto& fields) { fields(Giver, Quest); }

    uint32_t Giver = 0, Quest = 0;
};

struct QuestRefusal
{
    static constexpr uint16_t Identifier = 23910;
    void Pass(auto& fields) { fields(Quest, Reason, Unused{2}); }

    uint32_t Quest = 0;
    uint8_t Reason = 0; // the number of a text
};

struct QuestTargetsNotice
{
    static constexpr uint16_t Identifier = 23911;
    void Pass(auto& fields) { fields(Quest, Targets); }

    uint32_t Quest = 0;
    QuestTargetIds Targets{};
};

// The player talks to an NPC as a target of the quest wants it, and he answers with the same.
struct QuestTalk
{
    static constexpr uint16_t Identifier = 23912;
    void Pass(auto& fields) { fields(As::Npc(Npc), As::Quest(Quest)); }

    uint32_t Npc = 0, Quest = 0;
};
