/*
 * Keeps the player's quests in step with the server. Records arrive in the private handlers, which
 * change Quests or the sets of quests by NPC and report to listeners through Tell. Wishes go the
 * other way: AcceptQuest, CompleteQuest and GiveUpQuest check what they can here, then either
 * refuse through those listeners or send a request, and the quest itself changes only when the
 * answer comes. Entries that are over are removed when the outermost Tell ends, so code that has
 * told something must go on with quest numbers and not with entry pointers. The talk menu and the
 * scripts share GetTalkEntries.
 */
#include "logic/quest/QstManager.h"

#include "core/message/LongestAnswer.h"
#include "core/message/SendRecord.h"
#include "core/script/LuaSystem.h"
#include "Lib_Base/Inc/FindMapValue.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/MessageTextManager.h"
#include "logic/team/TeamLogic.h"
#include "logic/world/object/GameObjectInfoRegistry.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/Clock.h"

#include <algorithm>

namespace
{
// Entries of dialogues: what they are stands in the highest byte, the quest below it.
constexpr uint32_t QuestEntryKind = 0, TalkEntryKind = 1;
// The lower 24 bits. A quest number above 16777215 would run into the kind.
constexpr uint32_t QuestBits = 0xFFFFFF;

// Numbers of texts.
enum Refusal : uint8_t
{
    // Zero must stay unused here, because AcceptQuest and CompleteQuest read a reason of 0 as
    // leave to go on.
    AcceptUnknown = 2,
    TooManyQuests = 3,
    AlreadyAccepted = 4,
    OnlyInTeam = 5,
    StatusForbids = 6,
    GiveUpUnknown = 22,
    CannotBeGivenUp = 23,
    CompleteUnknown = 42,
    NotCompletable = 45,
    LevelTooLow = 46
};

std::u16string GetLabel(const QuestEntry& entry, uint32_t kind)
{
    const std::u16string heading = CQuestConifg::Instance().GetHeading(*entry.Quest);
    if (heading.empty())
    {
        return u"Locale Config Error!";
    }
    // The kind is asked first: a quest with a talk target is in progress too, and would otherwise
    // be labelled as incomplete. An acceptable quest shows its heading alone.
    const char* state = kind == TalkEntryKind                    ? "QuestTalkTarget"
                        : entry.State == QuestState::Completable ? "QuestStatusComplete"
                        : entry.State == QuestState::InProgress  ? "QuestStatusIncomplete"
                                                                 : nullptr;
    return heading + (state ? Format(u" (%s)", GetMessageText(state)) : u"");
}

NPCTalkEntry MakeTalkEntry(const QuestEntry& entry, uint32_t kind)
{
    // Quest 23 becomes 0x00000017 as a quest entry and 0x01000017 as a talk entry, so the same
    // quest can stand in one menu twice under different numbers.
    return {.Id = kind << 24 | entry.Quest->ID, .Label = GetLabel(entry, kind), .Front = true};
}

// The player has yet to talk to him for it.
bool IsTalkTarget(const QuestEntry& entry, const std::string& npc)
{
    return entry.State == QuestState::InProgress &&
           std::ranges::any_of(entry.Targets,
                               [&](const QuestEntry::Target& target)
                               {
                                   // Config is tested first, as the tests after it read through
                                   // the pointer and a slot may have none.
                                   return target.Config && !target.IsDone &&
                                          target.Config->QuestTargetType == QuestTargetRecord::TalkType &&
                                          target.Config->Place.Name == npc;
                               });
}

// Of the tables; empty for one who is not here.
const std::string& GetNPCName(uint32_t npc)
{
    // Static, because callers get a reference that has to outlive the call.
    static const std::string none;
    const NPC* found = GameObjectManager::Instance().FindNPC(npc);
    const CfgNPCInfo* info = found ? GameObjectInfoRegistry::Instance().FindNPCInfo(found->GetTypeId()) : nullptr;
    return info ? info->Name : none;
}

// Another target begins anew; a count that has come before its target stays.
void SetTarget(QuestEntry::Target& target, uint32_t id)
{
    const QuestTargetRecord* config = CQuestConifg::Instance().GetTarget(id);
    if (config && config != target.Config)
    {
        // A slot without Config but with a count of 2 keeps the 2; one that had another Config
        // falls back to 0 and not done. Config is set afterwards, since the reset empties it too.
        target = target.Config ? QuestEntry::Target() : target;
        target.Config = config;
    }
}

// Overwrites all target slots but leaves OrderValue to the caller: OnList sets it, OnListUpdate
// keeps the one that is there.
void Describe(QuestEntry& entry, const QuestDescription& description)
{
    entry.State = description.State;
    for (size_t i = 0; i < MostQuestTargets; ++i)
    {
        const QuestDescription::Target& target = description.Targets[i];
        entry.Targets[i] = {CQuestConifg::Instance().GetTarget(target.Id), target.IsDone, target.Count};
    }
}

// A line for its title, and one for each target or for whom to report to.
size_t CountTraceLines(const QuestEntry& entry)
{
    // Three targets make 1 + 3 = 4 lines. The most is 1 + 4 = 5, so a single quest always fits on
    // a page of GetTracePage.
    return entry.State == QuestState::Completable
               ? 2
               : 1 + size_t(std::ranges::count_if(entry.Targets, [](const auto& target) { return target.Config; }));
}
}

template <typename... Parameters, typename... Arguments>
void QstManager::Tell(void (IQuestEvent::*event)(Parameters...), const Arguments&... arguments)
{
    // Calls can nest, as when a listener asks for a quest and is refused. The counter holds the
    // depth, and the sweep below waits until it is back at 0, so that no listener further out
    // loses an entry it is still reading.
    ++Tellings;
    Listeners.Notify([&](IQuestEvent& listener) { (listener.*event)(arguments...); });
    if (--Tellings == 0)
    {
        std::erase_if(Quests,
                      [this](const QuestEntry& entry)
                      {
                          // WasSubmitted turns true only here. While listeners hear of the change,
                          // the entry itself is still in the list and shows the state Submitted.
                          const bool isSubmitted = entry.State == QuestState::Submitted;
                          isSubmitted ? void(Submitted.insert(entry.Quest->ID)) : void();
                          return isSubmitted || entry.State == QuestState::Dropped;
                      });
    }
}

void QstManager::SetUp()
{
    CQuestConifg::Instance(); // reads its tables now, and not in the middle of a frame
    Receive(&QstManager::OnList);
    Receive(&QstManager::OnListUpdate);
    Receive(&QstManager::OnGiven);
    Receive(&QstManager::OnTaken);
    Receive(&QstManager::OnOffer);
    Receive(&QstManager::OnAccepted);
    Receive(&QstManager::OnSubmitted);
    Receive(&QstManager::OnProgress);
    Receive(&QstManager::OnState);
    Receive(&QstManager::OnGivenUp);
    Receive(&QstManager::OnRefusal);
    Receive(&QstManager::OnTargets);
    Receive(&QstManager::OnTalk);
    NPCTalkManager::Instance().AddInjector(this);
    LuaSystem& scripts = LuaSystem::Instance();
    scripts.Bind("QuestAPI.getNPCTalkQuestItems",
                 [](uint32_t npc)
                 {
                     // Scripts get the entries sorted by number, not in the order of the talk
                     // menu.
                     std::map<uint32_t, std::u16string> labels;
                     for (const NPCTalkEntry& entry : Instance().GetTalkEntries(npc, GivesQuests | TakesQuests))
                     {
                         labels[entry.Id] = entry.Label;
                     }
                     return labels;
                 });
    scripts.Bind("QuestAPI.onQuestItemSelected",
                 [](uint32_t npc, uint32_t entry) { Instance().OnTalkEntrySelected(npc, entry); });
}

// One at a time: whoever hears of the free thing may want another quest.
void QstManager::SlowTick()
{
    const auto late = std::ranges::find_if(OfferingItems, [now = Clock::Milliseconds()](const auto& each)
                                           { return now - each.second.Since >= LongestAnswer; });
    if (late != OfferingItems.end())
    {
        // The node leaves the map before the lock in it is destroyed, so code that runs on the
        // release may change OfferingItems. If three are late, they go in three ticks.
        OfferingItems.extract(late);
    }
}

// Unknown is kept, so a quest that the tables lack is not logged again afterwards. Listeners stay
// registered as well.
void QstManager::Release()
{
    Quests.clear();
    Submitted.clear();
    Givers.clear();
    Responders.clear();
    OfferingItems.clear();
}

const QuestEntry* QstManager::FindQuest(uint32_t quest) const
{
    const auto found = std::ranges::find(Quests, quest, [](const QuestEntry& entry) { return entry.Quest->ID; });
    return found == Quests.end() ? nullptr : &*found;
}

QuestEntry* QstManager::Find(uint32_t quest)
{
    // Casting const away is allowed because this method is not const and the entries in Quests are
    // not either.
    return const_cast<QuestEntry*>(FindQuest(quest));
}

QuestEntry* QstManager::Obtain(uint32_t quest)
{
    if (QuestEntry* entry = Find(quest))
    {
        return entry;
    }
    constexpr size_t mostLines = 100; // of the log
    const QuestRecord* config = CQuestConifg::Instance().GetQuest(quest);
    // The size is tested before the insertion, so the set stops growing at 100 numbers, and each
    // of them is logged once.
    if (!config && Unknown.size() < mostLines && Unknown.insert(quest).second)
    {
        LogSys("The tables do not have quest %u", quest);
    }
    // A list does not move its entries when it grows, so pointers to the others stay valid. The
    // new entry has the state None until the caller gives it one.
    return config ? &Quests.emplace_back(QuestEntry{.Quest = config}) : nullptr;
}

size_t QstManager::CountAcceptedQuests() const
{
    return size_t(std::ranges::count_if(Quests, &QuestEntry::IsAccepted));
}

std::vector<const QuestEntry*> QstManager::GetTracePage(size_t page) const
{
    constexpr size_t mostLines = 12;
    std::vector<const QuestEntry*> accepted;
    for (const QuestEntry& entry : Quests)
    {
        if (entry.IsAccepted())
        {
            accepted.push_back(&entry);
        }
    }
    // Stable, so quests with the same OrderValue stay in the order in which they came.
    std::ranges::stable_sort(accepted, std::greater(), &QuestEntry::OrderValue);

    std::vector<const QuestEntry*> shown;
    size_t lines = 0;
    for (const QuestEntry* entry : accepted)
    {
        lines += CountTraceLines(*entry);
        if (lines > mostLines)
        {
            // A quest that does not fit opens the next page, and page counts down to the one
            // wanted. With three quests of 5 lines, the third would make 15 and so starts page 1
            // with 5 lines. For a page behind the last one the count never reaches 0 and nothing
            // is shown.
            if (page-- == 0)
            {
                break;
            }
            lines = CountTraceLines(*entry);
        }
        if (page == 0)
        {
            shown.push_back(entry);
        }
    }
    return shown;
}

QuestMark QstManager::GetNPCQuestMark(uint32_t npc) const
{
    // The order is the precedence: an NPC who can take back one quest and give another gets the
    // mark Completable. Roles are compared by the name in the tables, not by Givers and
    // Responders, so the mark does not depend on the server having listed his quests.
    constexpr struct
    {
        QuestState State;
        QuestPlace QuestRecord::*Role;
        QuestMark Mark;
    } marks[] = {{QuestState::Completable, &QuestRecord::Responder, QuestMark::Completable},
                 {QuestState::Acceptable, &QuestRecord::Giver, QuestMark::Acceptable},
                 {QuestState::InProgress, &QuestRecord::Responder, QuestMark::InProgress}};
    const std::string& name = GetNPCName(npc);
    const auto isHis = [&](const auto& mark)
    {
        return std::ranges::any_of(Quests, [&](const QuestEntry& entry)
                                   { return entry.State == mark.State && (entry.Quest->*mark.Role).Name == name; });
    };
    const auto found = name.empty() ? std::end(marks) : std::ranges::find_if(marks, isHis);
    return found == std::end(marks) ? QuestMark::None : found->Mark;
}

uint32_t QstManager::FindNPC(const QuestsOfNPCs& npcs, uint32_t quest)
{
    // Goes through the NPCs by rising object number, so with several for one quest the lowest
    // number wins.
    const auto npc = std::ranges::find_if(npcs, [=](const auto& each) { return each.second.contains(quest); });
    return npc == npcs.end() ? 0 : npc->first;
}

bool QstManager::Refuse(uint8_t reason, uint32_t quest)
{
    Tell(&IQuestEvent::OnQuestRequestFailed, reason, quest);
    return false;
}

bool QstManager::AcceptQuest(uint32_t npc, uint32_t quest, ThingLock item)
{
    const QuestEntry* entry = FindQuest(quest);
    // The first case that applies gives the reason, and the missing entry has to come first
    // because the others read through it. With 20 quests accepted, 20 >= MostAccepted holds and a
    // further one is refused. A TeamLimit of -1 asks for no team.
    const uint8_t reason =
        !entry                                                              ? AcceptUnknown
        : entry->IsAccepted()                                               ? AlreadyAccepted
        : entry->Quest->TeamLimit != -1 && !TeamLogic::Instance().HasTeam() ? OnlyInTeam
        : CountAcceptedQuests() >= MostAccepted                             ? TooManyQuests
        : entry->Quest->AccStatusID && GetMainPlayer().GetStatusManager().FindStatus(entry->Quest->AccStatusID)
            ? StatusForbids
            : 0;
    if (reason)
    {
        return Refuse(reason, quest);
    }
    AcceptQuestRequest request{npc, quest};
    // Has to be read before the lock is moved away below. Without a thing the request keeps its
    // default place.
    request.Thing = item.GetPlace().value_or(request.Thing);
    SendRecord(request);
    if (item)
    {
        // The lock must outlive this call; it is let go by OnAccepted, OnRefusal or SlowTick.
        // Asking again for the same quest replaces the earlier lock and starts its time anew.
        OfferingItems.insert_or_assign(quest, OfferingItem{std::move(item), Clock::Milliseconds()});
    }
    return true;
}

bool QstManager::CompleteQuest(uint32_t npc, uint32_t quest, uint32_t choice)
{
    const QuestEntry* entry = FindQuest(quest);
    // As in AcceptQuest, the order matters: the level is looked at only for a quest that is known
    // and completable.
    const uint8_t reason = !entry                                                             ? CompleteUnknown
                           : entry->State != QuestState::Completable                          ? NotCompletable
                           : GetMainPlayer().GetLevel() < entry->Quest->CompQuestNeedPlayerLv ? LevelTooLow
                                                                                              : 0;
    if (reason)
    {
        return Refuse(reason, quest);
    }
    SendRecord(SubmitQuestRequest{npc, quest, choice});
    return true;
}

bool QstManager::GiveUpQuest(uint32_t quest)
{
    const QuestEntry* entry = FindQuest(quest);
    if (!entry || entry->Quest->CannotBeGivenUp)
    {
        return Refuse(entry ? CannotBeGivenUp : GiveUpUnknown, quest);
    }
    SendRecord(GiveUpQuestRequest{quest});
    return true;
}

void QstManager::RequestQuestList()
{
    SendRecord(QuestListRequest());
}

void QstManager::GoToQuestPlace(uint32_t quest, QuestSpot spot)
{
    const QuestEntry* entry = FindQuest(quest);
    if (!entry)
    {
        return;
    }
    const QuestPlace* place = spot == QuestSpot::Giver ? &entry->Quest->Giver : &entry->Quest->Responder;
    bool talks = true;
    if (spot >= QuestSpot::FirstTarget)
    {
        // Spot 5 is 5 - 3 = 2, the third target. Spot 7 would be 4, which is outside the array, so
        // it leads to no place and the call does nothing.
        const size_t target = size_t(spot) - size_t(QuestSpot::FirstTarget);
        const QuestTargetRecord* config = target < MostQuestTargets ? entry->Targets[target].Config : nullptr;
        place = config ? &config->Place : nullptr;
        talks = config && config->QuestTargetType == QuestTargetRecord::TalkType;
    }
    if (!place || place->Map < 0)
    {
        return;
    }
    // For a target that is not of the talk type no name is passed on, only where to go.
    NPCTalkManager::Instance().LeadTo(place->Position, place->Map, talks ? place->Name : "");
}

std::vector<NPCTalkEntry> QstManager::GetTalkEntries(uint32_t npc, uint32_t services)
{
    std::vector<NPCTalkEntry> entries;
    const std::string& name = GetNPCName(npc);
    // Talk targets come first and do not depend on services, since the NPC need neither give nor
    // take the quest.
    for (const QuestEntry& entry : Quests)
    {
        if (IsTalkTarget(entry, name))
        {
            entries.push_back(MakeTalkEntry(entry, TalkEntryKind));
        }
    }
    const auto addQuests = [&](const QuestsOfNPCs& npcs, auto isMeant)
    {
        const std::set<uint32_t>* quests = FindMapValue(npcs, npc);
        // Runs over a copy of the set, or over an empty one for an NPC without quests.
        for (uint32_t quest : quests ? *quests : std::set<uint32_t>())
        {
            const QuestEntry* entry = FindQuest(quest);
            // The sets keep numbers of quests whose entries are gone or have moved on, so each one
            // is checked against its present state.
            if (entry && isMeant(*entry))
            {
                entries.push_back(MakeTalkEntry(*entry, QuestEntryKind));
            }
        }
    };
    if (services & TakesQuests)
    {
        addQuests(Responders, [](const QuestEntry& entry) { return entry.IsAccepted(); });
    }
    if (services & GivesQuests)
    {
        addQuests(Givers, [](const QuestEntry& entry) { return entry.State == QuestState::Acceptable; });
    }
    return entries;
}

void QstManager::OnTalkEntrySelected(uint32_t npc, uint32_t entry)
{
    // Undoes MakeTalkEntry: 0x01000017 gives kind 1 and quest 23. An entry of another kind is
    // passed over.
    const uint32_t kind = entry >> 24, quest = entry & QuestBits;
    if (kind == QuestEntryKind)
    {
        SendRecord(QuestOfferRequest{npc, quest});
    }
    else if (kind == TalkEntryKind)
    {
        SendRecord(QuestTalk{npc, quest});
    }
}

template <typename Entries>
void QstManager::AddNPCQuests(QuestsOfNPCs& npcs, uint32_t npc, const Entries& quests)
{
    for (const auto& quest : quests)
    {
        if (QuestEntry* entry = Obtain(quest.Quest))
        {
            // Set without OnQuestStateChanged; listeners learn of it through OnNPCQuestsChanged,
            // which AddNPCQuest sends for every quest in the record.
            entry->State = quest.State;
            AddNPCQuest(npcs, npc, quest.Quest);
        }
    }
}

void QstManager::AddNPCQuest(QuestsOfNPCs& npcs, uint32_t npc, uint32_t quest)
{
    constexpr size_t mostNPCs = 5000; // as the world has objects
    // Zero stands for no NPC, which is also what FindNPC returns when it finds none. At the limit
    // new NPCs are left out, but those already known still get quests.
    if (npc != 0 && (npcs.size() < mostNPCs || npcs.contains(npc)))
    {
        npcs[npc].insert(quest);
        Tell(&IQuestEvent::OnNPCQuestsChanged, npc);
    }
}

void QstManager::ChangeState(QuestEntry& entry, QuestState state)
{
    // The new state is in place before anybody hears of it, so listeners who look the quest up see
    // it. With Submitted or Dropped the entry may be gone when this returns.
    const QuestState before = std::exchange(entry.State, state);
    Tell(&IQuestEvent::OnQuestStateChanged, entry.Quest->ID, before);
}

void QstManager::OnList(const QuestList& list)
{
    for (const QuestDescription& description : list.Quests)
    {
        // A quest that is already known keeps what later records have made of it; the list only
        // fills in the missing ones.
        QuestEntry* entry = FindQuest(description.Quest) ? nullptr : Obtain(description.Quest);
        if (entry)
        {
            Describe(*entry, description);
            entry->OrderValue = entry->IsAccepted() ? description.OrderValue : 0;
        }
    }
    Tell(&IQuestEvent::OnQuestListLoaded);
}

void QstManager::OnListUpdate(const QuestListUpdate& update)
{
    // Only acceptable quests can go this way. With 5 and 7 acceptable and an update naming 7 and
    // 9, 5 is erased, 7 is described anew and 9 is made.
    const auto isGone = [&](const QuestEntry& entry)
    {
        return entry.State == QuestState::Acceptable &&
               std::ranges::count(update.Quests, entry.Quest->ID, &QuestDescription::Quest) == 0;
    };
    if (update.ReplacesAcceptable)
    {
        std::erase_if(Quests, isGone);
    }
    for (const QuestDescription& description : update.Quests)
    {
        if (QuestEntry* entry = Obtain(description.Quest))
        {
            // Kept because Describe overwrites it. A quest made just now counts as coming from
            // None.
            const QuestState before = entry->State;
            Describe(*entry, description);
            if (entry->State != before)
            {
                Tell(&IQuestEvent::OnQuestStateChanged, description.Quest, before);
            }
        }
    }
    Tell(&IQuestEvent::OnQuestListUpdated);
}

void QstManager::OnOffer(const QuestOffer& offer)
{
    // Has to be asked before Obtain, which makes the entry and would turn the answer around.
    const bool isNew = !FindQuest(offer.Quest);
    QuestEntry* entry = Obtain(offer.Quest);
    if (!entry)
    {
        return;
    }
    for (size_t i = 0; i < MostQuestTargets; ++i)
    {
        SetTarget(entry->Targets[i], offer.Targets[i]);
    }
    if (isNew)
    {
        // Only a new quest becomes acceptable; an offer for one that is known must not set back
        // its state.
        entry->State = QuestState::Acceptable;
        AddNPCQuest(Givers, offer.Npc, offer.Quest);
    }
    if (offer.Thing.Container == ContainerType::None)
    {
        Tell(&IQuestEvent::OnQuestOffered, offer.Npc, offer.Quest);
    }
    else
    {
        // This is what its use has led to, also when the answer to that is still on its way.
        ThingContainers::Instance().Free(offer.Thing, ThingLockState::Use);
        Tell(&IQuestEvent::OnQuestOfferedByItem, offer.Thing, offer.Quest);
    }
}

// Answers that come again, or late, undo nothing of what has been done since.
void QstManager::OnAccepted(const QuestAccepted& accepted)
{
    // Comes before the test of the state, so the thing is let go even when the answer changes
    // nothing else.
    OfferingItems.extract(accepted.Quest);
    QuestEntry* entry = Obtain(accepted.Quest);
    if (entry && !entry->IsAccepted())
    {
        entry->OrderValue = accepted.OrderValue;
        ChangeState(*entry, QuestState::InProgress);
        AddNPCQuest(Responders, accepted.Responder, accepted.Quest);
    }
}

void QstManager::OnSubmitted(const QuestSubmitted& submitted)
{
    QuestEntry* entry = Find(submitted.Quest);
    if (entry && entry->IsAccepted())
    {
        // Told while the quest still counts as accepted, because the change of state after it
        // leads to the removal of the entry.
        Tell(&IQuestEvent::OnQuestSubmitted, submitted.Quest, submitted.Choice);
        ChangeState(*entry, QuestState::Submitted);
    }
}

void QstManager::OnProgress(const QuestProgress& progress)
{
    // The index comes from the server and is checked before it reaches the array. Progress for an
    // unknown quest makes no entry.
    QuestEntry* entry = progress.Target < MostQuestTargets ? Find(progress.Quest) : nullptr;
    if (!entry)
    {
        return;
    }
    QuestEntry::Target& target = entry->Targets[progress.Target];
    if (target.IsDone != progress.IsDone || target.Count != progress.Count)
    {
        target.IsDone = progress.IsDone;
        target.Count = progress.Count;
        Tell(&IQuestEvent::OnQuestTargetChanged, progress.Quest, size_t(progress.Target));
    }
}

void QstManager::OnState(const QuestStateNotice& notice)
{
    QuestEntry* entry = Obtain(notice.Quest);
    if (!entry)
    {
        return;
    }
    entry->OrderValue = notice.OrderValue;
    for (QuestEntry::Target& target : entry->Targets)
    {
        if (notice.State == QuestState::Acceptable)
        {
            target = {target.Config}; // he has failed, and begins anew
        }
        else if (target.Config && notice.State == QuestState::Completable)
        {
            // All targets are filled up without waiting for progress records: 3 of 10 becomes 10
            // of 10.
            target.IsDone = true;
            target.Count = uint32_t(target.Config->TargetCount);
        }
    }
    ChangeState(*entry, notice.State);
    // From here on only the numbers in the notice are used, as ChangeState may have removed the
    // entry.
    AddNPCQuest(Givers, notice.Giver, notice.Quest);
    AddNPCQuest(Responders, notice.Responder, notice.Quest);
}

void QstManager::OnGivenUp(const QuestGivenUp& givenUp)
{
    QuestEntry* entry = Find(givenUp.Quest);
    if (entry && entry->IsAccepted())
    {
        ChangeState(*entry, QuestState::Dropped);
        // Adds the quest to its giver's set though the entry may be gone; GetTalkEntries skips it
        // until the server describes it again.
        AddNPCQuest(Givers, givenUp.Giver, givenUp.Quest);
    }
}

void QstManager::OnRefusal(const QuestRefusal& refusal)
{
    // Lets the thing go before listeners hear of the refusal, so they find it free.
    OfferingItems.extract(refusal.Quest);
    Refuse(refusal.Reason, refusal.Quest);
}

void QstManager::OnTargets(const QuestTargetsNotice& notice)
{
    for (size_t i = 0; i < MostQuestTargets; ++i)
    {
        // Looked up anew in each round, because a listener told in the round before may have
        // caused its removal. A target number of 0 leaves that slot as it is.
        QuestEntry* entry = Find(notice.Quest);
        if (entry && notice.Targets[i] != 0)
        {
            SetTarget(entry->Targets[i], notice.Targets[i]);
            Tell(&IQuestEvent::OnQuestTargetChanged, notice.Quest, i);
        }
    }
}

void QstManager::OnTalk(const QuestTalk& talk)
{
    Tell(&IQuestEvent::OnQuestTalkTarget, talk.Npc, talk.Quest);
}
