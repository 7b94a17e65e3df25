#pragma once

#include "logic/quest/CQuestConifg.h"
#include "practice/server/Area.h"
#include "records/QuestRecords.h"
#include "records/ThingPlace.h"

class PracticeMonster;

// How far a role has come with a quest.
struct PracticeQuest
{
    void Pass(auto& fields) { fields(State, Counts); }
    bool IsAccepted() const { return State == QuestState::InProgress || State == QuestState::Completable; }

    QuestState State = QuestState::Acceptable;
    std::array<uint8_t, MostQuestTargets> Counts{};
};

// The quests that the people of the meadow have for the player, one after the other. Some are offered by a thing that
// he has got before.
class PracticeQuests final : public PracticeArea
{
public:
    explicit PracticeQuests(PracticeField& field);

    // Those of the player. Whoever looks at them from another thread pauses the server.
    const std::map<uint32_t, PracticeQuest>& GetAll() const;

    void OnPlayerEntered() override { ToldOf = 0; }
    void OnPlayerCame() override; // to his map
    void OnKilled(const PracticeMonster& prey) override;
    bool IsKnown(const RequestId& id) override;
    void OnRemembered(uint64_t asleep) override;
    void OnThingsChanged(); // in his bags

    // Things for his quests that such a monster has.
    std::vector<uint32_t> GetSoughtThings(const PracticeMonster& prey);
    // 0 when the thing offers none.
    uint32_t FindQuestOf(uint32_t thing) const;
    void OfferByThing(uint32_t quest, const ThingPlace& thing);

    // A villager near the player who waits for that thing gives his answer without a talk.
    void ShowThing(uint32_t thing);

    // A line over the world. Notes.lua has the words.
    enum Note : uint16_t
    {
        LookIntoBag = 2,
        CallTheDragon = 3,
        BoatGoesAgain = 4,
        TreasureFound = 5,
        NoRoomForReward = 6,
        BoatLeaves = 7,
        CanRise = 8,
        QuestWaits = 100 // and its number
    };
    void TellNote(Note note, const std::u16string& news = {});

private:
    void OnOfferWanted(const QuestOfferRequest& request);
    void Accept(const AcceptQuestRequest& request);
    void Submit(const SubmitQuestRequest& request);
    void GiveUp(const GiveUpQuestRequest& request);
    void TellAcceptable(const QuestListRequest&);
    void OnAnswerWanted(const QuestTalk& request);

    enum class Target : int32_t; // its type

    std::vector<const QuestTargetRecord*> GetTargets(uint32_t quest) const;
    // Of quests that he has accepted, with the quest and the target's place in it.
    template <typename Call>
    void ForEachTarget(Target type, Call call);
    PracticeQuest* Find(uint32_t quest);
    PracticeQuest* FindOpen(uint32_t quest);
    void BeginNext(uint32_t after);

    void Offer(uint32_t npc, uint32_t quest, const ThingPlace& thing = {});
    void Answer(uint32_t npc, uint32_t quest);

    bool Reward(const QuestRewardRecord& reward, uint32_t choice);
    void TakeSoughtThings(uint32_t quest);
    void SetCount(uint32_t quest, size_t target, uint32_t count);
    void Judge(uint32_t quest);

    void TellState(uint32_t quest);
    void TellWaiting();
    uint32_t FindWaiting();
    template <typename Filter>
    std::vector<QuestDescription> Describe(Filter isMeant);
    // What he gives, or takes back.
    template <typename List>
    void TellNPC(uint32_t npc, QuestPlace QuestRecord::*role);
    void Refuse(uint32_t quest, uint8_t reason);

    uint32_t ToldOf = 0; // the quest that waits for the player, as he has heard
    std::map<uint32_t, QuestRecord> Quests;
    std::map<uint32_t, QuestTargetRecord> Targets; // those of a quest begin with ten times its number
    std::map<uint32_t, QuestRewardRecord> Rewards;
    std::map<uint32_t, uint32_t> OfferingThings; // by quest
    std::map<uint32_t, uint32_t> SoughtThings;   // by target: to collect, or to show
};
