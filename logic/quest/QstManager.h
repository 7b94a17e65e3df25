#pragma once

#include "core/message/RecordReceiver.h"
#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"
#include "logic/quest/CQuestConifg.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/thing/ThingContainers.h"
#include "records/QuestRecords.h"

#include <list>
#include <map>
#include <set>

// A quest that the player has, or can have.
struct QuestEntry
{
    struct Target
    {
        const QuestTargetRecord* Config = nullptr; // null without one
        bool IsDone = false;
        uint32_t Count = 0;
    };

    bool IsAccepted() const { return State == QuestState::InProgress || State == QuestState::Completable; }

    const QuestRecord* Quest;
    std::array<Target, MostQuestTargets> Targets{};
    QuestState State = QuestState::None;
    uint32_t OrderValue = 0; // the greater, the higher in the list of those he has accepted
};

// What stands over an NPC's head.
enum class QuestMark
{
    None = 0,
    Acceptable = 1,
    Completable = 3,
    InProgress = 4
};

// Where a quest can lead. Targets follow the responder.
enum class QuestSpot : uint32_t
{
    Giver = 1,
    Responder = 2,
    FirstTarget = 3
};

// An entry that is over is there until all have heard of it.
class IQuestEvent : public virtual ListenerBase
{
public:
    virtual void OnQuestOffered(uint32_t /*npc*/, uint32_t /*quest*/) {}
    virtual void OnQuestOfferedByItem(const ThingPlace& /*item*/, uint32_t /*quest*/) {}
    virtual void OnQuestTalkTarget(uint32_t /*npc*/, uint32_t /*quest*/) {}
    virtual void OnNPCQuestsChanged(uint32_t /*npc*/) {}
    virtual void OnQuestStateChanged(uint32_t /*quest*/, QuestState /*before*/) {}
    virtual void OnQuestTargetChanged(uint32_t /*quest*/, size_t /*target*/) {}
    virtual void OnQuestListUpdated() {} // what he can accept
    virtual void OnQuestListLoaded() {}
    // The number of a text says why.
    virtual void OnQuestRequestFailed(uint8_t /*reason*/, uint32_t /*quest*/) {}
    virtual void OnQuestSubmitted(uint32_t /*quest*/, uint32_t /*choice*/) {}

protected:
    ~IQuestEvent() = default;
};

// The player's quests, as the server has them, and what he wants to do with them. A quest that the tables do not have
// is left out.
class QstManager final : public GameManager,
                         public RecordReceiver,
                         public INPCTalkInjector,
                         public Singleton<QstManager>
{
public:
    static constexpr size_t MostAccepted = 20;

    void SetUp() override;
    void SlowTick() override;
    void Release() override;

    void AddListener(IQuestEvent* listener) { Listeners.Add(listener); }
    void RemoveListener(IQuestEvent* listener) { Listeners.Remove(listener); }

    // Null for one that he has nothing to do with.
    const QuestEntry* FindQuest(uint32_t quest) const;
    // Since he has come. The quest may be gone by then, or there again.
    bool WasSubmitted(uint32_t quest) const { return Submitted.contains(quest); }
    // As they came.
    const std::list<QuestEntry>& GetQuests() const { return Quests; }
    size_t CountAcceptedQuests() const;
    // Those that he has accepted, in the order of the panel, as many as one page of it holds; none behind the last one.
    std::vector<const QuestEntry*> GetTracePage(size_t page) const;

    // Of an NPC who is here.
    QuestMark GetNPCQuestMark(uint32_t npc) const;
    // 0 when he has yet to come into view.
    uint32_t FindGiverNPC(uint32_t quest) const { return FindNPC(Givers, quest); }
    uint32_t FindResponderNPC(uint32_t quest) const { return FindNPC(Responders, quest); }

    // False, and listeners hear why, when it cannot be. A thing that offers the quest is held until the server has
    // answered, or for ten seconds.
    bool AcceptQuest(uint32_t npc, uint32_t quest, ThingLock item = {});
    // With the n-th of the things from which he may choose.
    bool CompleteQuest(uint32_t npc, uint32_t quest, uint32_t choice);
    bool GiveUpQuest(uint32_t quest);
    void RequestQuestList(); // of what he can accept

    // He walks there, and talks to who waits there.
    void GoToQuestPlace(uint32_t quest, QuestSpot spot);

private:
    using QuestsOfNPCs = std::map<uint32_t, std::set<uint32_t>>;
    static uint32_t FindNPC(const QuestsOfNPCs& npcs, uint32_t quest);

    std::vector<NPCTalkEntry> GetTalkEntries(uint32_t npc, uint32_t services) override;
    void OnTalkEntrySelected(uint32_t npc, uint32_t entry) override;

    void OnList(const QuestList& list);
    void OnListUpdate(const QuestListUpdate& update);
    void OnGiven(const GivenQuests& given) { AddNPCQuests(Givers, given.Npc, given.Quests); }
    void OnTaken(const TakenQuests& taken) { AddNPCQuests(Responders, taken.Npc, taken.Quests); }
    void OnOffer(const QuestOffer& offer);
    void OnAccepted(const QuestAccepted& accepted);
    void OnSubmitted(const QuestSubmitted& submitted);
    void OnProgress(const QuestProgress& progress);
    void OnState(const QuestStateNotice& notice);
    void OnGivenUp(const QuestGivenUp& givenUp);
    void OnRefusal(const QuestRefusal& refusal);
    void OnTargets(const QuestTargetsNotice& notice);
    void OnTalk(const QuestTalk& talk);

    template <typename Entries>
    void AddNPCQuests(QuestsOfNPCs& npcs, uint32_t npc, const Entries& quests);
    void AddNPCQuest(QuestsOfNPCs& npcs, uint32_t npc, uint32_t quest);
    // Made when there is none; null when the tables do not have it.
    QuestEntry* Obtain(uint32_t quest);
    QuestEntry* Find(uint32_t quest);
    void ChangeState(QuestEntry& entry, QuestState state);

    bool Refuse(uint8_t reason, uint32_t quest);
    template <typename... Parameters, typename... Arguments>
    void Tell(void (IQuestEvent::*event)(Parameters...), const Arguments&... arguments);

    struct OfferingItem
    {
        ThingLock Lock;
        uint64_t Since;
    };

    std::list<QuestEntry> Quests;
    std::set<uint32_t> Submitted;
    uint32_t Tellings = 0; // under way
    QuestsOfNPCs Givers, Responders;
    std::map<uint32_t, OfferingItem> OfferingItems; // by the quest that he wants to accept
    std::set<uint32_t> Unknown;                     // in the log already
    Register<IQuestEvent> Listeners;
};
