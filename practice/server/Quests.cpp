/*
 * Leads the player's quests from Acceptable through InProgress and Completable to Submitted, and
 * tells him of the changes. What a quest asks and gives comes from tables read once in the
 * constructor; how far he has come is kept with the hero. Kills, talks and changes in the bag
 * reach the targets through ForEachTarget and end in SetCount, which has Judge decide the state
 * again when a count has changed. Submit pays the reward and begins the quest that follows.
 */
#include "practice/server/Quests.h"

#include "Lib_Base/Inc/FindMapValue.h"
#include "logic/thing/ThingInfo.h"
#include "practice/land/CavePlaces.h"
#include "practice/land/ShorePlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Sounds.h"
#include "practice/server/Tables.h"
#include "practice/server/things/Purse.h"
#include "practice/server/things/Things.h"

#include <algorithm>
#include <glm/geometric.hpp>

enum class PracticeQuests::Target : int32_t
{
    Hunt = 1,
    Talk = QuestTargetRecord::TalkType,
    Collect = 3
};

namespace
{
// Numbers of texts that say why not.
enum Refusal : uint8_t
{
    AlreadyAccepted = 4,
    CannotBeGivenUp = 23,
    NotCompletable = 45,
    BagFull = 47
};

// The first quest stands above.
uint32_t GetOrder(uint32_t quest)
{
    // A lower number gives a higher value: quest 1 gets 4294967294 and quest 2 gets 4294967293.
    return UINT32_MAX - quest;
}

const char* GetMonsterName(const PracticeMonster& monster)
{
    // The type is the index, so a new type needs its name here. Types 2 and 5 share a name, and a
    // target that asks for Wolf counts both.
    constexpr const char* names[] = {"", "YoungWolf", "Wolf", "Boar", "OldBoar", "Wolf"}; // by type
    return names[monster.Like.Type];
}

// The things that only the server reads of a table, by the numbers of their rows.
std::map<uint32_t, uint32_t> ReadThingColumn(const XMLBase& table)
{
    std::map<uint32_t, uint32_t> things;
    for (const XMLRow& row : table.GetRows())
    {
        uint32_t id = 0, thing = 0;
        // Rows without a thing are left out, so finding an id in the map means that a thing
        // belongs to it.
        if (row.Read("ID", id) && row.Read("Thing", thing))
        {
            things[id] = thing;
        }
    }
    return things;
}

}

PracticeQuests::PracticeQuests(PracticeField& field)
    : PracticeArea(field), Quests(ReadQuests(ReadPracticeTable("Quest/Quest.xml"))),
      Targets(ReadQuestTargets(ReadPracticeTable("Quest/QuestTarget.xml"))),
      Rewards(ReadQuestRewards(ReadPracticeTable("Quest/QuestReward.xml"))),
      OfferingThings(ReadThingColumn(ReadPracticeTable("Quest/Quest.xml"))),
      SoughtThings(ReadThingColumn(ReadPracticeTable("Quest/QuestTarget.xml")))
{
    On(&PracticeQuests::OnOfferWanted);
    On(&PracticeQuests::Accept);
    On(&PracticeQuests::Submit);
    On(&PracticeQuests::GiveUp);
    On(&PracticeQuests::TellAcceptable);
    On(&PracticeQuests::OnAnswerWanted);
}

const std::map<uint32_t, PracticeQuest>& PracticeQuests::GetAll() const
{
    return Field.GetPlayer().Quests;
}

bool PracticeQuests::IsKnown(const RequestId& id)
{
    return id.What == IdKind::Quest && Find(id.Id);
}

std::vector<const QuestTargetRecord*> PracticeQuests::GetTargets(uint32_t quest) const
{
    std::vector<const QuestTargetRecord*> found;
    // The targets of a quest have the ids from ten times its number on: those of quest 3 lie
    // between 30 and 39. Their position in this order is also their index in the quest's Counts,
    // so it must stay the same everywhere.
    for (auto target = Targets.lower_bound(10 * quest); target != Targets.lower_bound(10 * quest + 10); ++target)
    {
        found.push_back(&target->second);
    }
    return found;
}

template <typename Call>
void PracticeQuests::ForEachTarget(Target type, Call call)
{
    for (const auto& [id, quest] : Field.GetPlayer().Quests)
    {
        const std::vector<const QuestTargetRecord*> targets = GetTargets(id);
        // The state is asked again before each target, since the call may have changed it. The
        // call may alter the quests but must not add or remove any, as the loop outside is still
        // walking through the map.
        for (size_t i = 0; quest.IsAccepted() && i < targets.size(); ++i)
        {
            if (targets[i]->QuestTargetType == int32_t(type))
            {
                call(id, i, *targets[i]);
            }
        }
    }
}

PracticeQuest* PracticeQuests::Find(uint32_t quest)
{
    return FindMapValue(Field.GetPlayer().Quests, quest);
}

// In the order of their numbers. What a thing offers begins with its use.
void PracticeQuests::BeginNext(uint32_t after)
{
    const auto next = Quests.upper_bound(after);
    // The quest is told only when it is new to the hero. If the next one belongs to a thing,
    // nothing is added, and the ones behind it wait until that quest has been submitted.
    if (next != Quests.end() && !OfferingThings.contains(next->first) &&
        Field.GetPlayer().Quests.try_emplace(next->first).second)
    {
        TellState(next->first);
    }
    TellWaiting();
}

void PracticeQuests::OnPlayerCame()
{
    std::map<uint32_t, PracticeQuest>& quests = Field.GetPlayer().Quests;
    if (quests.empty())
    {
        // A hero without quests gets the one with the lowest number, so the table must hold at
        // least one.
        quests.try_emplace(Quests.begin()->first);
    }
    Field.Tell(QuestList{Describe([](const PracticeQuest& quest) { return quest.State != QuestState::Submitted; })});
    for (const Villager& villager : GetVillagers())
    {
        TellNPC<GivenQuests>(villager.Npc, &QuestRecord::Giver);
        TellNPC<TakenQuests>(villager.Npc, &QuestRecord::Responder);
    }
    TellWaiting();
}

// Whoever has nothing to do hears once who needs him. All of them live in the meadow.
void PracticeQuests::TellWaiting()
{
    const auto isAccepted = [](const auto& quest) { return quest.second.IsAccepted(); };
    const bool isBusy = std::ranges::any_of(Field.GetPlayer().Quests, isAccepted);
    const uint16_t map = Field.GetPlayer().Map;
    const bool isAway = map == ShorePlaces::Map || map == CavePlaces::Map;
    const uint32_t waiting = isBusy || isAway ? 0 : FindWaiting();
    // ToldOf changes only when somebody waits. Being busy or away in between therefore does not
    // make the same quest be told again.
    if (waiting != 0 && std::exchange(ToldOf, waiting) != waiting)
    {
        TellNote(Note(QuestWaits + waiting));
    }
}

// A quest that he can have at once, from somebody or from a thing in his bag; 0 without one.
uint32_t PracticeQuests::FindWaiting()
{
    const std::map<uint32_t, PracticeQuest>& quests = Field.GetPlayer().Quests;
    for (const auto& [id, quest] : Quests)
    {
        const PracticeQuest* begun = FindMapValue(quests, id);
        const uint32_t* thing = FindMapValue(OfferingThings, id);
        // A quest that he has begun counts while it is Acceptable. One that he has not begun
        // counts only if a thing offers it and he carries that thing.
        if (begun ? begun->State == QuestState::Acceptable : thing && Field.Get<PracticeThings>().Count(*thing) != 0)
        {
            return id;
        }
    }
    return 0;
}

template <typename Filter>
std::vector<QuestDescription> PracticeQuests::Describe(Filter isMeant)
{
    std::vector<QuestDescription> described;
    for (const auto& [id, quest] : Field.GetPlayer().Quests)
    {
        if (!isMeant(quest))
        {
            continue;
        }
        QuestDescription& last =
            described.emplace_back(QuestDescription{.Quest = id, .State = quest.State, .OrderValue = GetOrder(id)});
        const std::vector<const QuestTargetRecord*> targets = GetTargets(id);
        for (size_t i = 0; i < targets.size(); ++i)
        {
            // A quest can have no more targets than Targets and Counts have places.
            last.Targets[i] = {uint32_t(targets[i]->ID), quest.Counts[i] >= targets[i]->TargetCount, quest.Counts[i]};
        }
    }
    return described;
}

template <typename List>
void PracticeQuests::TellNPC(uint32_t npc, QuestPlace QuestRecord::*role)
{
    List list{.Npc = npc, .Quests = {}};
    for (const auto& [id, quest] : Field.GetPlayer().Quests)
    {
        // The member pointer picks the giver or the one who takes the quest back. The lookup
        // throws for a quest that the table does not have; OnRemembered removes such quests from
        // the heroes.
        if (quest.State != QuestState::Submitted && FindVillager((Quests.at(id).*role).Name) == npc)
        {
            list.Quests.push_back({id, quest.State});
        }
    }
    Field.Tell(std::move(list));
}

// Null for one that there is no more.
PracticeQuest* PracticeQuests::FindOpen(uint32_t quest)
{
    PracticeQuest* found = Find(quest);
    return found && found->State != QuestState::Submitted ? found : nullptr;
}

void PracticeQuests::TellAcceptable(const QuestListRequest&)
{
    Field.Tell(QuestListUpdate{
        .ReplacesAcceptable = true,
        .Quests = Describe([](const PracticeQuest& quest) { return quest.State == QuestState::Acceptable; })});
}

void PracticeQuests::OnOfferWanted(const QuestOfferRequest& request)
{
    if (FindOpen(request.Quest))
    {
        Offer(request.Npc, request.Quest);
    }
}

void PracticeQuests::OnAnswerWanted(const QuestTalk& request)
{
    if (FindOpen(request.Quest))
    {
        Answer(request.Npc, request.Quest);
    }
}

void PracticeQuests::Offer(uint32_t npc, uint32_t quest, const ThingPlace& thing)
{
    // Places beyond the quest's targets keep their initial value. An offer from a thing comes with
    // 0 for the NPC and with the place of the thing.
    QuestOffer offer{.Npc = npc, .Quest = quest, .Thing = thing};
    std::ranges::transform(GetTargets(quest), offer.Targets.begin(), &QuestTargetRecord::ID);
    Field.Tell(offer);
}

uint32_t PracticeQuests::FindQuestOf(uint32_t thing) const
{
    // Searches by thing, not by quest, and finds the lowest quest number if several share one. The
    // 0 stands for none.
    const auto quest = std::ranges::find(OfferingThings, thing, &std::pair<const uint32_t, uint32_t>::second);
    return quest == OfferingThings.end() ? 0 : quest->first;
}

void PracticeQuests::OfferByThing(uint32_t quest, const ThingPlace& thing)
{
    // The first use adds the quest to the hero, later ones find it as it stands. A thing used
    // again after its quest was submitted is thus refused as well.
    const QuestState state = Field.GetPlayer().Quests.try_emplace(quest).first->second.State;
    state == QuestState::Acceptable ? Offer(0, quest, thing) : Refuse(quest, AlreadyAccepted);
}

void PracticeQuests::Accept(const AcceptQuestRequest& request)
{
    const uint32_t id = request.Quest;
    PracticeQuest* quest = FindOpen(id);
    if (!quest)
    {
        return;
    }
    if (quest->State != QuestState::Acceptable)
    {
        return Refuse(id, AlreadyAccepted);
    }
    // ForEachTarget passes over quests that are not accepted, so the state has to change before
    // the bag is counted.
    quest->State = QuestState::InProgress;
    PlaySound(Field, PracticeSound::QuestTaken);
    Field.Tell(QuestAccepted{FindVillager(Quests.at(id).Responder.Name), id, GetOrder(id)});
    OnThingsChanged(); // he may have found some before
    // SetCount judges only when a count changes. Without this call, a quest that has no targets
    // would never become Completable.
    Judge(id);
}

void PracticeQuests::OnKilled(const PracticeMonster& prey)
{
    ForEachTarget(Target::Hunt,
                  [&](uint32_t quest, size_t target, const QuestTargetRecord& config)
                  {
                      if (config.Place.Name == GetMonsterName(prey))
                      {
                          // Adding in 32 bits keeps a full count from wrapping round; SetCount
                          // then holds it at what is needed.
                          SetCount(quest, target, Find(quest)->Counts[target] + 1u);
                      }
                  });
}

void PracticeQuests::OnThingsChanged()
{
    // Counts the bag afresh instead of adding, so the progress also falls when things leave it.
    // Each Collect target needs a thing in its table row, or the lookup throws.
    ForEachTarget(Target::Collect, [this](uint32_t quest, size_t target, const QuestTargetRecord& config)
                  { SetCount(quest, target, Field.Get<PracticeThings>().Count(SoughtThings.at(config.ID))); });
}

std::vector<uint32_t> PracticeQuests::GetSoughtThings(const PracticeMonster& prey)
{
    std::vector<uint32_t> things;
    ForEachTarget(Target::Collect,
                  [&](uint32_t quest, size_t target, const QuestTargetRecord& config)
                  {
                      // Targets that are already full ask for nothing more. A thing that two open
                      // targets seek is listed twice.
                      if (config.Place.Name == GetMonsterName(prey) && Find(quest)->Counts[target] < config.TargetCount)
                      {
                          things.push_back(SoughtThings.at(config.ID));
                      }
                  });
    return things;
}

void PracticeQuests::Answer(uint32_t npc, uint32_t id)
{
    ForEachTarget(Target::Talk,
                  [&](uint32_t quest, size_t target, const QuestTargetRecord& config)
                  {
                      // The walk goes over all accepted quests, so the one that was asked about
                      // has to be picked out here. Without a matching target nothing is told.
                      if (quest == id && FindVillager(config.Place.Name) == npc)
                      {
                          Field.Tell(QuestTalk{npc, id});
                          SetCount(id, target, 1);
                      }
                  });
}

void PracticeQuests::ShowThing(uint32_t thing)
{
    constexpr float reach = 10;
    ForEachTarget(Target::Talk,
                  [&](uint32_t quest, size_t, const QuestTargetRecord& config)
                  {
                      const uint32_t* known = FindMapValue(SoughtThings, uint32_t(config.ID));
                      // Coordinates mean something only on one map, so the map is compared as well
                      // as the distance. The target is then met as if the player had talked to the
                      // villager whom it names.
                      if (known && *known == thing && Field.GetPlayer().Map == config.Place.Map &&
                          glm::distance(Field.GetPlayer().Place, config.Place.Position) < reach)
                      {
                          Answer(FindVillager(config.Place.Name), quest);
                      }
                  });
}

// As far as the target goes.
void PracticeQuests::SetCount(uint32_t id, size_t target, uint32_t count)
{
    uint8_t& reached = Find(id)->Counts[target];
    const auto needed = uint32_t(GetTargets(id)[target]->TargetCount);
    // With 5 needed, a count of 7 is stored as 5, and a second look at the same bag changes
    // nothing. The count is kept in 8 bits, so a target cannot ask for more than 255.
    const auto now = uint8_t(std::min(count, needed));
    if (std::exchange(reached, now) == now)
    {
        return;
    }
    Field.Tell(QuestProgress{id, uint8_t(target), now == needed, now});
    Judge(id);
}

// Whether all is done by now, or no longer.
void PracticeQuests::Judge(uint32_t id)
{
    PracticeQuest& quest = *Find(id);
    const std::vector<const QuestTargetRecord*> targets = GetTargets(id);
    bool isDone = true;
    for (size_t i = 0; i < targets.size(); ++i)
    {
        // A single unmet target is enough to keep the quest open; with no targets at all it is
        // done at once.
        isDone = isDone && quest.Counts[i] >= targets[i]->TargetCount;
    }
    const QuestState state = isDone ? QuestState::Completable : QuestState::InProgress;
    // Only a change is told. A quest that was Completable falls back to InProgress when a sought
    // thing is gone.
    if (std::exchange(quest.State, state) != state)
    {
        TellState(id);
    }
}

void PracticeQuests::Submit(const SubmitQuestRequest& request)
{
    const uint32_t id = request.Quest, choice = request.Choice;
    PracticeQuest* quest = FindOpen(id);
    if (!quest)
    {
        return;
    }
    const QuestRewardRecord& reward = Rewards[Quests.at(id).RewardID];
    const bool hasChoice = std::ranges::any_of(reward.VariableThing, [](uint32_t thing) { return thing != 0; });
    // When the reward goes by calling, the choice has to be the position of the calling's bit: a
    // mage, 4, can take only choice 2, since 4 >> 2 is 1. The range is tested first because the
    // choice comes from the client.
    const bool isChosen = choice < reward.VariableThing.size() && reward.VariableThing[choice] != 0 &&
                          (!reward.ClassCompatible || (Field.GetPlayer().Look.Job >> choice & 1));
    if (quest->State != QuestState::Completable || (hasChoice && !isChosen))
    {
        return Refuse(id, NotCompletable);
    }
    // The reward comes before any change to the quest, so with a full bag it stays Completable and
    // can be submitted again later.
    if (!Reward(reward, choice))
    {
        return Refuse(id, BagFull);
    }
    // Set before the things are taken, so that a recount of the bag no longer touches this quest.
    quest->State = QuestState::Submitted;
    TakeSoughtThings(id);
    if (const uint32_t* thing = FindMapValue(OfferingThings, id))
    {
        Field.Get<PracticeThings>().Take(*thing);
    }
    PlaySound(Field, PracticeSound::QuestDone);
    Field.Tell(QuestSubmitted{id, choice});
    // Comes last, because TellWaiting keeps silent while a quest is still accepted.
    BeginNext(id);
}

// All of it, or nothing when there is no room.
bool PracticeQuests::Reward(const QuestRewardRecord& reward, uint32_t choice)
{
    std::vector<int32_t> numbers(reward.ConstantThing.begin(), reward.ConstantThing.end());
    numbers.push_back(choice < reward.VariableThing.size() ? int32_t(reward.VariableThing[choice]) : 0);
    const std::vector<ThingRecord> things = Field.Get<PracticeThings>().GetTable().MakeRewards(numbers);
    // Giving the things is the only step that can fail, so it goes before money and experience;
    // otherwise a second try would pay them twice.
    if (!Field.Get<PracticeThings>().Give(things))
    {
        return false;
    }
    if (!things.empty())
    {
        TellNote(LookIntoBag);
    }
    Field.Get<PracticePurse>().Earn(Currency::Money, reward.Money);
    Field.Get<PracticePurse>().Earn(Currency::BindMoney, reward.BindMoney);
    Field.Get<PracticeFighters>().GainExperience(reward.Exp);
    return true;
}

void PracticeQuests::TakeSoughtThings(uint32_t quest)
{
    for (const QuestTargetRecord* target : GetTargets(quest))
    {
        if (target->QuestTargetType == int32_t(Target::Collect))
        {
            const uint32_t thing = SoughtThings.at(target->ID);
            // Takes all that he carries of the thing, even beyond what the target asked for.
            Field.Get<PracticeThings>().Take(thing, Field.Get<PracticeThings>().Count(thing));
        }
    }
}

void PracticeQuests::GiveUp(const GiveUpQuestRequest& request)
{
    const uint32_t id = request.Quest;
    PracticeQuest* quest = FindOpen(id);
    if (!quest)
    {
        return;
    }
    // A quest that is merely on offer is refused here too, as there is nothing to give up.
    if (!quest->IsAccepted() || Quests.at(id).CannotBeGivenUp)
    {
        return Refuse(id, CannotBeGivenUp);
    }
    *quest = {};
    // The quest has been reset by now, so taking its things does not count as progress lost. The
    // thing that offered it stays in the bag and can offer it again.
    TakeSoughtThings(id);
    Field.Tell(QuestGivenUp{FindVillager(Quests.at(id).Giver.Name), id});
    TellState(id);
}

void PracticeQuests::TellState(uint32_t id)
{
    const QuestRecord& config = Quests.at(id);
    Field.Tell(QuestStateNotice{.Giver = FindVillager(config.Giver.Name),
                                .Responder = FindVillager(config.Responder.Name),
                                .Quest = id,
                                .State = Find(id)->State,
                                .OrderValue = GetOrder(id)});
}

void PracticeQuests::TellNote(Note note, const std::u16string& news)
{
    Field.Tell(ScriptNote{.First = note, .Title = Field.GetName(), .Text = news});
}

void PracticeQuests::Refuse(uint32_t id, uint8_t reason)
{
    Field.Tell(QuestRefusal{id, reason});
}

// There may be others by now: those that follow what he has done are his.
void PracticeQuests::OnRemembered(uint64_t)
{
    for (auto& [role, hero] : Field.GetHeroes())
    {
        // Quests that the table no longer has must go first, since other methods look up each of
        // the hero's quests there and would throw.
        std::erase_if(hero.Quests, [this](const auto& quest) { return !Quests.contains(quest.first); });
        bool isNext = false;
        for (const auto& [id, config] : Quests)
        {
            if (isNext && !OfferingThings.contains(id))
            {
                hero.Quests.try_emplace(id);
            }
            const PracticeQuest* quest = FindMapValue(hero.Quests, id);
            // Read after the quest may have been added, so that a new one, not yet submitted,
            // stops the chain. With 1 and 2 submitted and 3 and 4 new in the table, only 3 is
            // added.
            isNext = quest && quest->State == QuestState::Submitted;
        }
    }
}
