#pragma once

#include "core/message/NetMessage.h"
#include "logic/quest/CQuestConifg.h"
#include "logic/quest/QuestRecords.h"

class PracticeField;
class PracticeMonster;

// How far a role has come with a quest.
struct PracticeQuest
{
    QuestState State = QuestState::Acceptable;
    std::array<uint8_t, MostQuestTargets> Counts{};
};

// The quests that the people of the meadow have for the player, one after the other.
class PracticeQuests
{
public:
    explicit PracticeQuests(PracticeField& field);

    void OnPlayerCame(); // to his map
    void OnKilled(const PracticeMonster& prey);

    // What the game asks.
    static constexpr uint16_t Requests[] = {23903, 23904, 23905, 23908, 23909, 23912};
    void OnRequest(const NetMessage& request);

private:
    std::vector<const QuestTargetRecord*> GetTargets(uint32_t quest) const;
    PracticeQuest* Find(uint32_t quest);
    void BeginNext(uint32_t after);

    void Offer(uint32_t npc, uint32_t quest);
    void Accept(uint32_t quest);
    void Submit(uint32_t quest, uint32_t choice);
    void GiveUp(uint32_t quest);
    void Answer(uint32_t npc, uint32_t quest);

    bool Reward(uint32_t quest, uint32_t choice);
    void Count(uint32_t quest, size_t target);
    void TellState(uint32_t quest);
    template <typename Filter>
    void TellList(uint16_t identifier, Filter isMeant);
    void TellNPC(uint16_t identifier, uint32_t npc, QuestPlace QuestRecord::*role);
    void Refuse(uint32_t quest, uint8_t reason);

    PracticeField& Field;
    std::map<uint32_t, QuestRecord> Quests;
    std::map<uint32_t, QuestTargetRecord> Targets; // those of a quest begin with ten times its number
    std::map<uint32_t, QuestRewardRecord> Rewards;
    std::map<uint32_t, ThingRecord> Things; // that rewards name
};
