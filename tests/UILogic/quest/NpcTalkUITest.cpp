/*
 * Tests the talk with an NPC from the click to its end: when the player walks, when the server is
 * asked, which entries appear and what breaks the talk off. The fixture steps in before the
 * practice server's answer to a TalkRequest, counts the request and passes it on. So the tests can
 * tell one talk from two, and see that none was asked for at all.
 */
#include "logic/bag/StorageManager.h"
#include "logic/guild/ConsortiaManager.h"
#include "logic/quest/NPCManager.h"
#include "logic/quest/QstManager.h"
#include "logic/world/control/ObjectWalk.h"
#include "practice/server/Fighters.h"
#include "practice/server/Neighbours.h"
#include "practice/server/Talks.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/quest/TalkGame.h"
#include "UILogic/bag/StorageUI.h"

#include <atomic>
#include <set>

namespace
{
constexpr int32_t TalkWindow = 170009, Words = 170010;

class NpcTalkUITest : public TalkGame
{
protected:
    NpcTalkUITest()
    {
        Server.On(TalkRequest::Identifier,
                  [this](const NetMessage& request)
                  {
                      ++Requests;
                      // The handler stands in place of the usual answer, so the request has to be
                      // handed on or no talk would ever open.
                      World->Answer(request);
                  });
    }

    static float GetDistance(uint32_t npc)
    {
        return GetGroundDistance(*GameObjectManager::Instance().FindNPC(npc), GetHero());
    }

    // Atomic, so that the handler may count on another thread than the one the test reads from.
    std::atomic<int> Requests = 0;
};
}

TEST_F(NpcTalkUITest, TheSecondClickLeadsToWhoSpeaks)
{
    const glm::vec2 place = MeadowPlaces::Trainer + glm::vec2(-11, 0);
    GoTo(place);
    ClickOn(Trainer);
    PlayFor(200);
    EXPECT_EQ(GetHero().GetGroundPosition(), place) << "he has only selected him";
    ClickOn(Trainer);
    PlayUntil(IsTalking);
    EXPECT_LE(GetDistance(Trainer), 5.1f);
    EXPECT_EQ(Read(TalkWindow), u"Shan");
    EXPECT_EQ(Read(Words).substr(0, 14), u"The straw men ");

    GoTo(MeadowPlaces::Smith + glm::vec2(11, 0));
    ClickOn(Smith);
    ClickOn(Smith);
    // He started 11 units away, so below 9 he is on his way but has not arrived. The next click
    // therefore falls into a walk that already leads to the smith.
    PlayUntil([&] { return GetDistance(Smith) < 9; });
    EXPECT_FALSE(IsTalking());
    ClickOn(Smith);
    PlayUntil(IsTalking);
    // Long enough for a second request or another walk to show itself. Two requests in all are one
    // for the trainer and one for the smith.
    PlayFor(2000);
    EXPECT_TRUE(IsTalking() && !GetHero().IsOnTheWay());
    EXPECT_EQ(Requests, 2) << "it is the same talk when he is there";
    EXPECT_EQ(Read(TalkWindow), u"Han");
}

// He goes as far as he can, and stands there.
TEST_F(NpcTalkUITest, NobodySpeaksThroughWalls)
{
    GoTo(MeadowPlaces::Pier);
    const glm::vec2 sea = MeadowPlaces::Pier + glm::vec2(0, 12);
    GameObject& npc = *GameObjectManager::Instance().FindNPC(Trainer);
    // Only the game's own object is moved, 12 units out from the pier. The second ground
    // coordinate is the z of the position.
    npc.SetPosition({sea.x, 0, sea.y});
    NPCTalkManager::Instance().TalkTo(npc);
    PlayUntil([] { return !GetHero().IsOnTheWay() && !GetHero().GetCurrentDeportment(); });
    PlayFor(200);
    EXPECT_GT(GetDistance(Trainer), NpcVisit::TalkReach);
    // The request is sent only within TalkReach. He has stopped outside it, so the server must not
    // have been asked.
    EXPECT_EQ(Requests, 0);
}

TEST_F(NpcTalkUITest, EverybodyHasSomethingOfHisOwn)
{
    const QstManager& quests = QstManager::Instance();
    const NPCManager& menus = NPCManager::Instance();
    const ConsortiaManager& guilds = ConsortiaManager::Instance();
    const StorageManager& storage = StorageManager::Instance();
    // An entry is known by its id together with the manager that supplies it. The id alone is not
    // enough: the keeper has two entries with id 0.
    struct Entry
    {
        uint32_t Id;
        const INPCTalkInjector& Injector;
    };
    const struct
    {
        uint32_t Npc;
        glm::vec2 Place;
        std::vector<Entry> Entries; // from top to bottom
    } cases[] = {{Smith, MeadowPlaces::Smith, {{1, quests}}},
                 {Keeper, MeadowPlaces::Keeper, {{3, quests}, {1, menus}, {0, guilds}, {0, storage}}},
                 {Jeweller, MeadowPlaces::Jeweller, {{2, menus}}},
                 {Trainer, MeadowPlaces::Trainer, {{3, menus}}}};
    std::set<std::u16string> said;
    for (const auto& [npc, place, entries] : cases)
    {
        GoTo(place + glm::vec2(0, -3));
        TellGame(GivenQuests{Keeper, {{3, QuestState::Acceptable}}});
        TalkTo(npc);
        EXPECT_EQ(TargetGameObjectManager::Instance().GetTargetObject(), GameObjectManager::Instance().FindNPC(npc));
        said.insert(Read(Words));
        const UI::GUIRect words = Interface.FindElementByID(Words)->GetRect();
        // Moves down with each row. A row has to begin at or below the end of the one before it,
        // and the first below the words, which checks the order of the entries and that none
        // overlap.
        float top = words.Bottom;
        for (const auto& [id, injector] : entries)
        {
            const UI::IGUIElement* row = NpcTalkUI::Instance().FindEntryRow(id, injector);
            ASSERT_TRUE(row) << npc;
            EXPECT_TRUE(row->IsOnScreen());
            EXPECT_GE(row->GetRect().Top, top) << npc;
            top = row->GetRect().Bottom;
        }
    }
    // The set drops equal greetings, so its size matches the number of cases only if no two NPCs
    // say the same.
    EXPECT_EQ(said.size(), std::size(cases));
    EXPECT_FALSE(said.contains(u""));
}

// Two windows hold the same NPC, and one of them begins anew when it hears of the end.
TEST_F(NpcTalkUITest, ATalkEndsWithWhoLeaves)
{
    const glm::vec2 place = MeadowPlaces::Keeper + glm::vec2(-3, -3);
    const struct
    {
        const char* Name;
        std::function<void()> Leave;
    } cases[] = {
        {"the keeper leaves", [&] { World->Get<PracticeNeighbours>().Hide(Keeper); }},
        {"the player walks off", [&] { ObjectWalk::Instance().WalkTo(place + glm::vec2(-4, -12)); }},
        {"another map", [&] { World->MovePlayer(1, MeadowPlaces::Arrival); }},
        {"the player falls", [&] { World->Get<PracticeFighters>().Hurt(GetHero().GetId(), UINT32_MAX); }},
    };
    for (const auto& [name, leave] : cases)
    {
        GoTo(place);
        TalkTo(Keeper);
        int ends = 0;
        NpcVisit other([&] { ++ends; });
        // The callback uses the visit it belongs to. That works because it runs only when a visit
        // ends, long after the construction. Its new Begin must fail once the NPC is out of reach,
        // or the wait below would never see it empty.
        NpcVisit stubborn([&] { stubborn.Begin(Keeper); });
        EXPECT_TRUE(other.Begin(Keeper) && stubborn.Begin(Keeper));
        PlayFor(200);
        EXPECT_TRUE(IsTalking() && other && stubborn && ends == 0) << name;
        leave();
        PlayUntil([&] { return !IsTalking() && !stubborn; });
        EXPECT_FALSE(other) << name;
        // The end is told exactly once, even though the other visit tries to start again in the
        // middle of it.
        EXPECT_EQ(ends, 1) << name;
        World->Get<PracticeNeighbours>().Show(Keeper);
    }
    const int before = Requests;
    NPCTalkManager::Instance().TalkTo(*GameObjectManager::Instance().FindNPC(Keeper));
    PlayFor(200);
    EXPECT_EQ(Requests, before) << "the dead do not talk";
}

// Or he would walk away from what he has just asked for.
TEST_F(NpcTalkUITest, TheSecondClickOnAnEntryIsNotForTheGroundBelow)
{
    struct Ground final : MessageObserver
    {
        bool OnWindowMessage(uint32_t message, uintptr_t, intptr_t) override
        {
            Presses += message == WM_LBUTTONDOWN;
            Turns += message == WM_RBUTTONDOWN;
            // Lets the message pass on. The counters show what reaches the receivers behind the
            // interface.
            return false;
        }
        int Presses = 0, Turns = 0;
    } ground;
    GoTo(MeadowPlaces::Keeper + glm::vec2(0, -3));
    TalkTo(Keeper);
    const UI::GUIPoint entry = Middle(*NpcTalkUI::Instance().FindEntryRow(0, StorageManager::Instance()));
    ClickAt(entry);
    EXPECT_FALSE(IsTalking());
    StorageUI::Instance().Hide(); // whatever the picture's size, nothing else lies there
    ItemBagsUI::Instance().Hide();
    MessageSubject::Instance().AddWindowReceiver(&ground);
    // The next left click follows the first one after 150 and counts as its second click, so it is
    // swallowed. After a further 500 the same click is a new one and reaches the ground.
    PlayFor(150);
    Mouse(WM_RBUTTONDOWN, entry);
    Mouse(WM_RBUTTONUP, entry);
    EXPECT_EQ(ground.Turns, 1) << "another button is no second click";
    ClickAt(entry);
    EXPECT_EQ(ground.Presses, 0);
    PlayFor(500);
    ClickAt(entry);
    EXPECT_EQ(ground.Presses, 1);
}

// As a slow server says it.
TEST_F(NpcTalkUITest, AnAnswerMayComeTooLate)
{
    GoTo(MeadowPlaces::Trainer + glm::vec2(0, -3));
    TalkTo(Trainer);
    // None of these is the trainer he is talking to. An answer in another's name must close the
    // talk instead of filling it, and so the talk is begun anew in each round.
    for (const uint32_t npc : {Smith, 1u, 0u, GetHero().GetId()})
    {
        TalkTo(Trainer);
        TellGame(NPCTalk{.Npc = npc, .Services = UINT32_MAX, .Function = -1, .Greeting = std::string(32, 'x')});
        EXPECT_FALSE(IsTalking()) << npc;
    }
}
