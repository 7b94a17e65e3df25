/*
 * Leads the player through the quests, one after the other. The tables are read once in the
 * constructor and stay unchanged, while progress lies with the player whom Field returns. A quest
 * goes from Acceptable to InProgress, Completable and Submitted: requests from the game move it
 * on, and kills and talks raise its counts. Steps that change something are told to the game
 * through Field.Tell. OnPlayerCame gives a player without quests the first one, and each submitted
 * quest brings the next.
 */
#include "practice/Quests.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/thing/ThingInfo.h"
#include "practice/Field.h"
#include "practice/Tables.h"
#include "practice/Villagers.h"

#include <algorithm>

namespace
{
constexpr uint8_t BagFull = 47;

// The type is used as an index, so a new kind of monster needs its name here. It must equal the
// name in the quest targets, or OnKilled finds no match.
const char* GetMonsterName(const PracticeMonster& monster)
{
    constexpr const char* names[] = {"", "YoungWolf", "Wolf"}; // by type
    return names[monster.Like.Type];
}

void WriteQuest(ByteWriter& writer, uint32_t id, const PracticeQuest& quest,
                const std::vector<const QuestTargetRecord*>& targets)
{
    writer.Write(id);
    writer.Write(quest.State);
    writer.Write(UINT32_MAX - id); // the first one stands above
    // A row has MostQuestTargets places whatever the quest needs. Places without a target get
    // number 0 and are not done, so that rows keep one length.
    for (size_t i = 0; i < MostQuestTargets; ++i)
    {
        const QuestTargetRecord* target = i < targets.size() ? targets[i] : nullptr;
        writer.Write(target ? target->ID : 0u);
        writer.Write(bool(target && quest.Counts[i] >= target->TargetCount));
        writer.Write(quest.Counts[i]);
    }
}
}

PracticeQuests::PracticeQuests(PracticeField& field)
    : Field(field), Quests(ReadQuests(ReadPracticeTable("Quest/Quest.xml"))),
      Targets(ReadQuestTargets(ReadPracticeTable("Quest/QuestTarget.xml"))),
      Rewards(ReadQuestRewards(ReadPracticeTable("Quest/QuestReward.xml"))),
      Things(ReadThingInfo(ReadPracticeTable("Thing/ThingInfo.xml")))
{
}

// Quest 12 owns the targets 120 to 129, in the order of their numbers. A target's place in this
// list is also its place in PracticeQuest::Counts, so a quest may have no more than
// MostQuestTargets. The pointers lead into Targets and stay valid because that map does not
// change.
std::vector<const QuestTargetRecord*> PracticeQuests::GetTargets(uint32_t quest) const
{
    std::vector<const QuestTargetRecord*> found;
    for (auto target = Targets.lower_bound(10 * quest); target != Targets.lower_bound(10 * quest + 10); ++target)
    {
        found.push_back(&target->second);
    }
    return found;
}

// Null if the player has not been given the quest, even when the table knows it.
PracticeQuest* PracticeQuests::Find(uint32_t quest)
{
    return FindMapValue(Field.GetPlayer().Quests, quest);
}

// In the order of their numbers.
void PracticeQuests::BeginNext(uint32_t after)
{
    // Numbers may have gaps, since this takes the next higher one that exists. If the player has
    // that quest already, it keeps its progress and nothing is told.
    const auto next = Quests.upper_bound(after);
    if (next != Quests.end() && Field.GetPlayer().Quests.try_emplace(next->first).second)
    {
        TellState(next->first);
    }
}

void PracticeQuests::OnPlayerCame()
{
    std::map<uint32_t, PracticeQuest>& quests = Field.GetPlayer().Quests;
    if (quests.empty())
    {
        // No TellState is needed here, because the list sent next contains this quest.
        quests.try_emplace(Quests.begin()->first);
    }
    TellList(23900, [](const PracticeQuest& quest) { return quest.State != QuestState::Submitted; });
    for (const Villager& villager : GetVillagers())
    {
        TellNPC(GivenQuests::Identifier, villager.Npc, &QuestRecord::Giver);
        TellNPC(TakenQuests::Identifier, villager.Npc, &QuestRecord::Responder);
    }
}

template <typename Filter>
void PracticeQuests::TellList(uint16_t identifier, Filter isMeant)
{
    const std::map<uint32_t, PracticeQuest>& quests = Field.GetPlayer().Quests;
    PracticeRecord record(identifier);
    ByteWriter& rows = record.At(4);
    // The count stands before the rows and is found in a pass of its own. The filter must
    // therefore answer the same both times, or the count would not fit the rows.
    rows.Write(uint8_t(std::ranges::count_if(quests, [&](const auto& each) { return isMeant(each.second); })));
    // This record alone has one more byte between the count and the rows.
    if (identifier == QuestListUpdate::Identifier)
    {
        rows.Write(true); // in place of those before
    }
    for (const auto& [id, quest] : quests)
    {
        if (isMeant(quest))
        {
            WriteQuest(rows, id, quest, GetTargets(id));
        }
    }
    Field.Tell(std::move(record));
}

// What he gives, or takes back.
void PracticeQuests::TellNPC(uint16_t identifier, uint32_t npc, QuestPlace QuestRecord::*role)
{
    // The member pointer chooses between Giver and Responder, so one method fills both kinds of
    // record. A name that no villager has becomes 0 in FindVillager and matches none of them.
    const std::map<uint32_t, PracticeQuest>& quests = Field.GetPlayer().Quests;
    const auto isHis = [&](const auto& each)
    { return each.second.State != QuestState::Submitted && FindVillager((Quests.at(each.first).*role).Name) == npc; };
    PracticeRecord record(identifier);
    record.At(4).Write(npc);
    ByteWriter& rows = record.At(8);
    rows.Write(uint8_t(std::ranges::count_if(quests, isHis)));
    for (const auto& each : quests)
    {
        if (isHis(each))
        {
            rows.Write(each.first);
            rows.Write(each.second.State);
            rows.WriteZeros(4);
        }
    }
    Field.Tell(std::move(record));
}

void PracticeQuests::OnRequest(const NetMessage& request)
{
    // The requests keep the quest's number in different places: Accept finds it in the third,
    // GiveUp in the second and Submit in the second with the choice after it. So three numbers are
    // read before the switch.
    ByteReader reader = request.GetReader();
    const auto first = reader.Read<uint32_t>(), second = reader.Read<uint32_t>(), third = reader.Read<uint32_t>();
    switch (request.GetIdentifier())
    {
    case 23903: return Offer(first, second);
    case 23904: return Accept(third);
    case 23905: return Submit(second, third);
    case 23908: return GiveUp(second);
    case 23909:
        return TellList(23909, [](const PracticeQuest& quest) { return quest.State == QuestState::Acceptable; });
    case 23912: return Answer(first, second);
    default: return;
    }
}

void PracticeQuests::Offer(uint32_t npc, uint32_t quest)
{
    if (!Find(quest))
    {
        return;
    }
    PracticeRecord record(23903);
    record.At(4).Write(npc);
    record.At(8).Write(quest);
    ByteWriter& targets = record.At(12);
    for (const QuestTargetRecord* target : GetTargets(quest))
    {
        targets.Write(target->ID);
    }
    record.At(32);
    Field.Tell(std::move(record));
}

void PracticeQuests::Accept(uint32_t id)
{
    // A repeated request finds the quest already InProgress and is dropped, so it cannot set a
    // finished quest back.
    PracticeQuest* quest = Find(id);
    if (!quest || quest->State != QuestState::Acceptable)
    {
        return;
    }
    quest->State = QuestState::InProgress;
    PracticeRecord record(23904);
    record.At(8).Write(FindVillager(Quests.at(id).Responder.Name));
    record.At(12).Write(id);
    record.At(16).Write(UINT32_MAX - id);
    record.At(24);
    Field.Tell(std::move(record));
}

// One kill can count for several quests, and for several targets of one quest.
void PracticeQuests::OnKilled(const PracticeMonster& prey)
{
    constexpr int32_t hunt = 1;
    for (const auto& [id, quest] : Field.GetPlayer().Quests)
    {
        const std::vector<const QuestTargetRecord*> targets = GetTargets(id);
        // The state is asked again before each target, because Count may have just made the quest
        // Completable. Count changes entries but adds none, so the loop over the map may go on.
        for (size_t i = 0; quest.State == QuestState::InProgress && i < targets.size(); ++i)
        {
            if (targets[i]->QuestTargetType == hunt && targets[i]->Place.Name == GetMonsterName(prey))
            {
                Count(id, i);
            }
        }
    }
}

void PracticeQuests::Answer(uint32_t npc, uint32_t id)
{
    PracticeQuest* quest = Find(id);
    if (!quest || quest->State != QuestState::InProgress)
    {
        return;
    }
    // The answer goes out before the counting, so the game hears the reply first and any progress
    // after it.
    PracticeRecord record(23912);
    record.At(4).Write(npc);
    record.At(8).Write(id);
    Field.Tell(std::move(record));
    const std::vector<const QuestTargetRecord*> targets = GetTargets(id);
    for (size_t i = 0; i < targets.size(); ++i)
    {
        if (targets[i]->QuestTargetType == QuestTargetRecord::TalkType && FindVillager(targets[i]->Place.Name) == npc)
        {
            Count(id, i);
        }
    }
}

// The player must have the quest, as Find's result is used unchecked. Both callers have made sure
// of that.
void PracticeQuests::Count(uint32_t id, size_t target)
{
    PracticeQuest& quest = *Find(id);
    const std::vector<const QuestTargetRecord*> targets = GetTargets(id);
    const auto isDone = [&](size_t index) { return quest.Counts[index] >= targets[index]->TargetCount; };
    // A full target stays as it is. With a TargetCount of 3, the fourth wolf changes nothing,
    // sends nothing and does not announce the quest as Completable a second time.
    if (isDone(target))
    {
        return;
    }
    ++quest.Counts[target];
    PracticeRecord record(23906);
    record.At(4).Write(id);
    record.At(8).Write(uint8_t(target));
    record.At(13).Write(isDone(target));
    record.At(14).Write(quest.Counts[target]);
    Field.Tell(std::move(record));
    // The target just filled need not be the last one, so all are looked at before the state
    // changes.
    bool isAllDone = true;
    for (size_t i = 0; i < targets.size(); ++i)
    {
        isAllDone = isAllDone && isDone(i);
    }
    if (isAllDone)
    {
        quest.State = QuestState::Completable;
        TellState(id);
    }
}

void PracticeQuests::Submit(uint32_t id, uint32_t choice)
{
    PracticeQuest* quest = Find(id);
    if (!quest || quest->State != QuestState::Completable)
    {
        return;
    }
    // The reward comes before the new state. If the bag has no room, the quest stays Completable
    // and the player can submit it again later.
    if (!Reward(id, choice))
    {
        return Refuse(id, BagFull);
    }
    quest->State = QuestState::Submitted;
    PracticeRecord record(23905);
    record.At(8).Write(id);
    record.At(12).Write(choice);
    Field.Tell(std::move(record));
    BeginNext(id);
}

// All of it, or nothing.
bool PracticeQuests::Reward(uint32_t id, uint32_t choice)
{
    // A quest without an entry among the rewards can still be submitted, so this counts as
    // success.
    const QuestRewardRecord* reward = FindMapValue(Rewards, Quests.at(id).RewardID);
    if (!reward)
    {
        return true;
    }
    std::vector<uint32_t> numbers(reward->ConstantThing.begin(), reward->ConstantThing.end());
    // The choice counts from 0. With three things to choose from, 2 is the last, and 3 puts number
    // 0 in its place.
    numbers.push_back(choice < reward->VariableThing.size() ? reward->VariableThing[choice] : 0);
    std::vector<ThingRecord> things;
    for (uint32_t number : numbers)
    {
        // Numbers that the table does not know are passed over. The others are copied, so that the
        // new Guid goes to the player's piece and not into the table.
        if (const ThingRecord* thing = FindMapValue(Things, number))
        {
            things.push_back(*thing);
            GetHead(things.back())->Guid = PracticeThingTable::MakeGuid();
        }
    }
    // This looks at the whole list before the first Give, because nothing given below is taken
    // back.
    if (!std::ranges::all_of(things, [this](const ThingRecord& thing) { return Field.Things.HasRoomFor(thing); }))
    {
        return false;
    }
    std::ranges::for_each(things, [this](const ThingRecord& thing) { Field.Things.Give(thing); });
    Field.Things.Earn(Currency::Money, reward->Money);
    Field.Things.Earn(Currency::BindMoney, reward->BindMoney);
    Field.Fighters.GainExperience(reward->Exp);
    return true;
}

// The entry remains in the player's map but returns to Acceptable with its counts at zero, so the
// quest can be accepted anew. TellState comes last in order to report this new state.
void PracticeQuests::GiveUp(uint32_t id)
{
    PracticeQuest* quest = Find(id);
    if (!quest || Quests.at(id).CannotBeGivenUp)
    {
        return;
    }
    *quest = {};
    PracticeRecord record(23908);
    record.At(4).Write(FindVillager(Quests.at(id).Giver.Name));
    record.At(8).Write(id);
    Field.Tell(std::move(record));
    TellState(id);
}

// The player must have the quest by now, because its state is read through Find without a check.
// BeginNext therefore adds the entry before it calls this.
void PracticeQuests::TellState(uint32_t id)
{
    const QuestRecord& config = Quests.at(id);
    PracticeRecord record(23907);
    record.At(4).Write(FindVillager(config.Giver.Name));
    record.At(8).Write(FindVillager(config.Responder.Name));
    record.At(12).Write(id);
    record.At(16).Write(Find(id)->State);
    record.At(17).Write(UINT32_MAX - id);
    Field.Tell(std::move(record));
}

void PracticeQuests::Refuse(uint32_t id, uint8_t reason)
{
    PracticeRecord record(23910);
    record.At(4).Write(id);
    record.At(8).Write(reason);
    record.At(12);
    Field.Tell(std::move(record));
}
