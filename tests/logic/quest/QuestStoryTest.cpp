/*
 * Plays the six quests of the meadow one after the other, with the real client on one side and a
 * practice server on the other. Each action is followed by an Await, as its answer comes only some
 * frames later. Accept, Complete and Hunt put both together, and Kill and the PracticeThings work
 * on the server's side. On the way the connection is lost, the bag is full, a quest is given up
 * and things go missing, and the story must still reach its end.
 */
#include "core/message/MessageBox.h"
#include "Lib_Base/Inc/Format.h"
#include "logic/bag/BagManage.h"
#include "logic/quest/QstManager.h"
#include "logic/thing/ThingAttributeManager.h"
#include "logic/world/effect/EffectManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "practice/server/things/Things.h"
#include "tests/UILogic/InterfaceGame.h"

namespace
{
constexpr uint32_t Sack = 102, Jade = 103, Scroll = 8012, HansSword = 20101, YusStar = 20042, MastersSword = 20111,
                   JadeBelt = 20052;
const auto Smith = FindVillager("Smith"), Keeper = FindVillager("Keeper"), Jeweller = FindVillager("Jeweller"),
           Trainer = FindVillager("Trainer");

// A warrior of level 10 who is in a hurry: he calls from afar, and the wolves fall by themselves.
class QuestStoryTest : public InterfaceGame, protected IQuestEvent
{
protected:
    QuestStoryTest()
    {
        EnterWorld();
        Quests().AddListener(this);
    }

    static QstManager& Quests() { return QstManager::Instance(); }
    static QuestState GetState(uint32_t quest)
    {
        const QuestEntry* entry = Quests().FindQuest(quest);
        return entry ? entry->State : QuestState::None;
    }
    static uint32_t GetCount(uint32_t quest, size_t target = 0)
    {
        const QuestEntry* entry = Quests().FindQuest(quest);
        return entry ? entry->Targets[target].Count : 0;
    }
    static uint32_t CountThings(uint32_t thing) { return BagManage::Instance().CountThings(thing); }
    static bool LiesThere(uint32_t thing)
    {
        bool isFound = false;
        const std::u16string& name = ThingAttributeManager::Instance().GetThingName(thing);
        // What lies on the ground is known here by the name of its thing, so two things of the
        // same name would count as one.
        GameObjectManager::Instance().ForEach(GameObjectType::DropObject, [&](const GameObject& object)
                                              { isFound = isFound || object.GetName() == name; });
        return isFound;
    }
    static size_t CountEffects()
    {
        size_t count = 0;
        // There is no list to ask, so the ids are tried one by one. An effect with an id of 1000
        // or more would not be counted.
        for (uint32_t effect = 1; effect < 1000; ++effect)
        {
            count += EffectManager::Instance().IsPlaying(effect);
        }
        return count;
    }

    // A test that has failed waits for nothing more.
    template <typename Condition>
    void Await(const char* what, Condition condition)
    {
        if (!HasFailure())
        {
            SCOPED_TRACE(what);
            PlayUntil(condition);
        }
    }
    void Await(uint32_t quest, QuestState state)
    {
        Await(Format("quest %u in state %u", quest, uint32_t(state)).c_str(), [=] { return GetState(quest) == state; });
    }

    // The one entry that there is for it in his dialogue.
    void Choose(uint32_t npc, uint32_t quest)
    {
        std::vector<NPCTalkEntry> entries =
            NPCTalkManager::Instance().CollectTalkEntries(npc, GivesQuests | TakesQuests);
        // The low byte is enough for the quests 1 to 6, and it leaves out the kind in the top
        // byte, so the entry for a talk is found in the same way as one for an offer.
        std::erase_if(entries, [=](const NPCTalkEntry& entry) { return (entry.Id & 0xFF) != quest; });
        ASSERT_EQ(entries.size(), 1u) << quest;
        entries[0].Injector->OnTalkEntrySelected(npc, entries[0].Id);
    }
    void Accept(uint32_t npc, uint32_t quest)
    {
        Await(quest, QuestState::Acceptable);
        Choose(npc, quest);
        // The quest can be acceptable before its targets are known. The choice in the dialogue
        // asks for the offer, and the first target with a row shows that it has come.
        Await("its offer", [=] { return Quests().FindQuest(quest)->Targets[0].Config; });
        EXPECT_TRUE(Quests().AcceptQuest(npc, quest));
        Await(quest, QuestState::InProgress);
    }
    void Complete(uint32_t npc, uint32_t quest, uint32_t choice = 0)
    {
        Await(quest, QuestState::Completable);
        EXPECT_TRUE(Quests().CompleteQuest(npc, quest, choice));
    }
    // One that nobody has seen before, and dies at once.
    void Kill(const PracticeMonster::Kind& kind)
    {
        std::vector<std::unique_ptr<PracticeFigure>> wolf;
        // Each one gets a new id, the first being 3101. After the move below, this id is the only
        // way to reach it.
        wolf.push_back(std::make_unique<PracticeMonster>(++LastWolf, kind, MeadowPlaces::Wolves[0]));
        World->Get<PracticeNeighbours>().Add(std::move(wolf));
        World->Get<PracticeFighters>().Hurt(LastWolf, 1000);
    }
    void Hunt(uint32_t quest, size_t target, const PracticeMonster::Kind& kind, uint32_t count)
    {
        // The count must start at 0: if it stood at 2, the wait for 1 would never end. Each death
        // is counted before the next one comes.
        for (uint32_t i = 1; i <= count; ++i)
        {
            Kill(kind);
            Await("one wolf more", [=] { return GetCount(quest, target) == i; });
        }
    }

    void OnQuestRequestFailed(uint8_t reason, uint32_t) override { Refusal = reason; }

    static constexpr PracticeMonster::Kind YoungWolf{1, 2, 60}, Wolf{2, 5, 120}, OldBoar{4, 8, 170};
    uint32_t LastWolf = 3100;
    uint8_t Refusal = 0;
};
}

TEST_F(QuestStoryTest, EachQuestLeadsToTheNextOne)
{
    using enum QuestState;
    PracticeThings& things = World->Get<PracticeThings>();
    const auto make = [&](uint32_t thing, uint16_t count = 1) { return things.GetTable().Make(thing, count); };

    Accept(Smith, 1);
    Hunt(1, 0, YoungWolf, 2);
    // Two of the three wolves are counted at this point. The server has to keep them, as the
    // client begins its log anew.
    Server.HangUp();
    PlayFor(100);
    GetMessageBox().Close();
    ReturnToWorld();
    // The refusal for the full bag further down is only known through this listener, so it has to
    // listen again after the return.
    Quests().AddListener(this);
    Await("what the server has kept", [] { return GetCount(1) == 2; });
    Await("the mark over his head", [] { return CountEffects() == 1; });
    Kill(YoungWolf);

    // Give fails once there is no room left, which ends the loop.
    while (things.Give(make(20010)))
    {
    }
    Complete(Smith, 1);
    Await("a full bag", [this] { return Refusal == 47; });
    while (things.Take(20010))
    {
    }
    // The refusal has left the quest as it was, so the same request works as soon as there is
    // room.
    Complete(Smith, 1);
    Await(2, Acceptable);
    EXPECT_EQ(CountThings(HansSword), 1u);

    Accept(Smith, 2);
    // His word is the target of this quest, and the entry for it is the one that Choose finds in
    // his dialogue.
    Choose(Keeper, 2);
    Complete(Smith, 2);

    Accept(Keeper, 3);
    Kill(Wolf);
    Await("what he has lost", [] { return LiesThere(Sack); });
    // The sacks are put into the bag by the server, as nothing is picked up in this story.
    things.Give(make(Sack, 2));
    Await("two sacks", [] { return GetCount(3) == 2; });
    EXPECT_TRUE(Quests().GiveUpQuest(3));
    Accept(Keeper, 3);
    // With the quest given up, the two sacks are gone as well, so the new try starts from none.
    EXPECT_EQ(CountThings(Sack), 0u);
    things.Give(make(Sack, 3));
    Await(3, Completable);
    // The state follows what is in the bag: three sacks finish the quest, one less puts it back in
    // progress, and one more finishes it again.
    things.Take(Sack);
    Await(3, InProgress);
    things.Give(make(Sack));
    Complete(Keeper, 3, 1);
    Await("the scroll", [] { return CountThings(Scroll) == 1 && CountThings(Sack) == 0; });

    const std::vector<ThingPlace> scrolls = BagManage::Instance().FindThings(Scroll);
    ASSERT_EQ(scrolls.size(), 1u);
    // The next quest comes from using the scroll and not from a villager, so it is accepted with
    // the button of the offer's window.
    BagManage::Instance().UseThing(scrolls[0]);
    Await(4, Acceptable);
    EXPECT_EQ(FindThing(scrolls[0])->GetLockState(), ThingLockState::Quest) << "the offer holds it";
    constexpr int32_t acceptButton = 350002;
    Click(*Interface.FindElementByID(acceptButton));
    Complete(Jeweller, 4);
    Await(5, Acceptable);
    // The scroll was only held during the offer, but by the end of the quest it is used up.
    EXPECT_EQ(CountThings(Scroll), 0u);
    EXPECT_EQ(CountThings(YusStar), 1u);

    Accept(Trainer, 5);
    Hunt(5, 0, YoungWolf, 5);
    Hunt(5, 1, Wolf, 3);
    Complete(Trainer, 5);
    Await(6, Acceptable);
    EXPECT_EQ(CountThings(MastersSword), 1u);

    Accept(Jeweller, 6);
    Kill(OldBoar);
    Await("what he has rolled in", [] { return LiesThere(Jade); });
    things.Give(make(Jade, 4));
    Complete(Jeweller, 6, 1);
    // No quest follows the sixth, so an empty log is the sign that it was handed in.
    Await("the end", [] { return Quests().GetQuests().empty(); });
    EXPECT_EQ(CountThings(JadeBelt), 1u);
}
