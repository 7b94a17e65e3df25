/*
 * Plays the opening scenes through the whole client against a practice server: the picture that
 * waits for a key, the wolf, the dark after it and the flight on the dragon. Watch plays frame
 * after frame until a condition holds, and the conditions read the screen, the hero's model and
 * the map manager. What the client hears comes either from the practice World or straight from
 * Tell, which lets a test put an event at a moment of its own choice.
 */
#include "core/config/ClientConfig.h"
#include "core/message/DataStreamControlManager.h"
#include "core/message/MessageBox.h"
#include "game/StateMachineManager.h"
#include "logic/prologue/PrologueSceneManager.h"
#include "logic/quest/NPCManager.h"
#include "logic/talk/NPCTalkManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectDeadHandler.h"
#include "logic/world/object/GameObjectManager.h"
#include "platform/VirtualKeys.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/land/Villagers.h"
#include "practice/server/Fighters.h"
#include "practice/server/World.h"
#include "Show/GraphicsManager.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/bag/ItemBagsUI.h"
#include "UILogic/quest/NpcTalkUI.h"

#include <glm/geometric.hpp>

namespace
{
constexpr uint16_t Meadow = 1;

// A hero who has just come to the first map.
class PrologueSceneManagerTest : public InterfaceGame
{
protected:
    PrologueSceneManagerTest()
    {
        ClientConfig::Instance().SetParameter(u"userid", u"flyer");
        ClientConfig::Instance().SetParameter(u"autoenter", u"1");
        World = ServeWorld(Server);
        LogIn();
        PlayUntilIn(Machine.GetMainState());
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static PrologueScreen& GetScreen() { return PrologueSceneManager::Instance().GetScreen(); }
    static bool AwaitsKey() { return GetScreen().AwaitsKey(); }
    // He plays, and sees all that he needs for it.
    static bool IsFree()
    {
        // Five things must hold at once: the user's control, no darkness, no picture, a visible
        // interface and a model. The model counts because the tests go on to read its place and
        // its mount.
        auto& controls = DataStreamControlManager::Instance();
        return controls.GetCurrentControl() == &controls.GetUserControl() && GetScreen().GetDarkness() == 0 &&
               GetScreen().GetPicture() == 0 && UI::GUIManager::Instance().IsVisible() && GetHero().GetModel();
    }
    bool IsDark() { return Widget("ContinueUI").IsVisible(); }
    // A mount file in the model's description counts as flying. A hero whose model is not there
    // yet does not fly, so this can be asked in any frame.
    static bool IsFlying() { return GetHero().GetModel() && !GetHero().GetModel()->GetDesc().MountFile.Get().empty(); }

    // The condition is asked before each frame, so one that holds already costs no time, and one
    // with side effects runs once a frame. The limit is in played time, not in real time. The
    // assertion leaves only this method: a caller that must stop has to ask HasFatalFailure.
    template <typename Condition>
    void Watch(Condition condition, int32_t longest = 60'000)
    {
        for (int32_t time = 0; !condition(); time += FrameTime)
        {
            ASSERT_LT(time, longest);
            PlayFor(FrameTime);
        }
    }
    void BeginToPlay()
    {
        Watch(AwaitsKey);
        PressKey(VK_ESCAPE);
        Watch(IsFree);
    }
    void KillWolf()
    {
        // Zero stands for no wolf seen yet. The id is taken from the client's objects, but the
        // blow falls on the server's side, so the client learns of the death by message.
        uint32_t wolf = 0;
        Watch(
            [&]
            {
                GameObjectManager::Instance().ForEach(GameObjectType::Monster,
                                                      [&](GameObject& each) { wolf = each.GetId(); });
                return wolf != 0;
            });
        constexpr uint32_t all = 1'000'000;
        World->Get<PracticeFighters>().Hurt(wolf, all);
    }

    // As the server sends them.
    template <typename Record>
    static void Tell(Record record)
    {
        // The record goes to the client without the practice server, whose World knows nothing of
        // it.
        DataStreamControlManager::Instance().OnNetMessage(NetMessage(WriteRecord(std::move(record))));
    }
    // The second number of a ground place is the z of the world, and the height is sent as 0.
    static void Place(const glm::vec2& place) { Tell(MapPlacement{.Place = {place.x, 0, place.y}, .Map = Meadow}); }
    static void ChangeLine(const glm::vec2& place)
    {
        Tell(MapTransfer{.PlayerId = GetHero().GetId(), .Map = Meadow, .Place = place});
    }
};
}

TEST_F(PrologueSceneManagerTest, TheDragonCarriesTheHeroToTheMeadow)
{
    Machine.OnMessage(WM_KEYDOWN, VK_RETURN, 0); // held since before the picture
    Watch(AwaitsKey);
    // Neither the repeat of a held key nor its release is a new press, so the picture must still
    // wait a while later.
    Machine.OnMessage(WM_KEYDOWN, VK_RETURN, KeyRepeats);
    Machine.OnMessage(WM_KEYUP, VK_RETURN, 0);
    PlayFor(1000);
    ASSERT_TRUE(AwaitsKey());
    // Another key than Return will do as well, but it is used up by the picture: the bag must not
    // open from it.
    PressKey('B');
    Watch(IsFree);
    EXPECT_FALSE(ItemBagsUI::Instance().IsShown());
    EXPECT_FALSE(IsDark());

    KillWolf();
    Watch([&] { return IsDark(); });
    constexpr uint32_t all = 1'000'000;
    // He dies while it is dark. The scene must still end with him near the keeper and able to act.
    World->Get<PracticeFighters>().Hurt(GetHero().GetId(), all); // by the next wolf
    Watch(IsFree);
    const glm::vec2 keeper = MeadowPlaces::Keeper;
    EXPECT_LT(glm::distance(GetHero().GetGroundPosition(), keeper), 4);
    EXPECT_TRUE(GetHero().CanAct());

    constexpr int32_t fourthOption = 370013;
    NPCTalkManager::Instance().TalkTo(*GameObjectManager::Instance().FindNPC(FindVillager("Keeper")));
    Watch([] { return NpcTalkUI::Instance().IsShown(); });
    Click(*NpcTalkUI::Instance().FindEntryRow(uint32_t(NPCTalkManager::Instance().GetFunction()),
                                              NPCManager::Instance()));
    Watch([&] { return Widget(fourthOption).IsOnScreen(); });
    Click(Widget(fourthOption));
    Watch(IsFlying);
    EXPECT_FALSE(Interface.IsVisible());
    // This comes while he is still in the air. It must not end the flight: he is carried on until
    // the map changes, and stands at Arrival only after that.
    Place(MeadowPlaces::Arrival); // the server may be slower than this flight
    glm::vec3 last = GetHero().GetModel()->GetPosition();
    float highest = 0;
    // Watch asks this once a frame, so it also measures the way of each frame and keeps the
    // greatest height.
    const auto isCarried = [&]
    {
        const glm::vec3 now = GetHero().GetModel()->GetPosition();
        highest = std::max(highest, now.y);
        // The exchange hands back the place of the frame before and stores the new one for the
        // next.
        EXPECT_LT(glm::distance(now, std::exchange(last, now)), 3.5f); // from the dragon's feet to its back
        return MapManager::Instance().IsChangingMap();
    };
    Watch(isCarried);
    EXPECT_GT(highest, 12);
    Watch(IsFree);
    EXPECT_EQ(MapManager::Instance().GetCurMapID(), Meadow);
    EXPECT_EQ(GetHero().GetGroundPosition(), MeadowPlaces::Arrival);
    EXPECT_FALSE(IsFlying());
    // The flight must leave no height behind: his feet are on the ground again, not where the
    // dragon's back was.
    const glm::vec3 feet = GetHero().GetModel()->GetPosition();
    EXPECT_NEAR(feet.y, GraphicsManager::Instance().GetTerrainHeight(feet.x, feet.z), 0.01f);
}

// At any moment of each scene: he plays on, where the server has him.
TEST_F(PrologueSceneManagerTest, NothingHoldsTheHeroForEver)
{
    BeginToPlay();
    auto& scenes = PrologueSceneManager::Instance();
    const auto arrive = [](bool isNew)
    { TellGame(WorldEntry{.PlayerId = GetHero().GetId(), .Map = PrologueSceneManager::Map, .IsPrologue = isNew}); };
    // Three ways into a scene: an entry into the world that is marked as the prologue, the end of
    // the prologue, and a flight that the client starts by itself.
    const std::function<void()> begins[] = {
        [&] { arrive(true); },
        [] { TellGame(PrologueEnded()); },
        [&] { EXPECT_TRUE(scenes.StartFlight()); },
    };
    constexpr glm::vec2 place(-6, -4);
    const std::function<void()> events[] = {
        [&] { Place(place); },
        [&] { ChangeLine(place); },
        [] { GameObjectDeadHandler::Instance().MakeDead(GetHero()); },
        [this] { Machine.OnMessage(WM_CLOSE, 0, 0); },
    };
    // Three scenes, four events and two moments make 24 rounds in one and the same game, so each
    // round has to bring the hero back to a known place first.
    for (const auto& begin : begins)
    {
        for (const auto& event : events)
        {
            for (int32_t moment : {1000, 5000})
            {
                // The distance from the start of the array is the index, so the second event is
                // shown as 1.
                SCOPED_TRACE(testing::Message()
                             << "scene " << &begin - begins << ", event " << &event - events << " after " << moment);
                World->MovePlayer(PrologueSceneManager::Map, MeadowPlaces::Keeper + glm::vec2(0, -3));
                // The change of map is awaited before the freedom after it. IsFree alone could
                // still be true from before the move, and the scene would begin too early.
                Watch([] { return MapManager::Instance().IsChangingMap(); });
                Watch(IsFree);
                begin();
                PlayFor(moment);
                event();
                // One frame for the event to take effect before the first look at the result.
                PlayFor(FrameTime);
                Watch(
                    [&]
                    {
                        // A box may come up in the middle of a scene that hides the interface. It
                        // must be seen then, or the player could not answer it.
                        if (GetMessageBox().IsVisible())
                        {
                            EXPECT_TRUE(Interface.IsVisible());
                            PressKey(VK_ESCAPE);
                        }
                        if (AwaitsKey())
                        {
                            PressKey(VK_ESCAPE);
                        }
                        return IsFree() && !MapManager::Instance().IsChangingMap();
                    });
                // A failed Watch returns here like any other. Without this, each later round could
                // run into the time limit as well.
                if (HasFatalFailure())
                {
                    return;
                }
                EXPECT_FALSE(IsFlying()) << GetHero().GetModel()->GetDesc().MountFile.Get();
                EXPECT_FALSE(IsDark());
            }
        }
    }
}

TEST_F(PrologueSceneManagerTest, ALostConnectionIsToldInTheAir)
{
    BeginToPlay();
    ASSERT_TRUE(PrologueSceneManager::Instance().StartFlight());
    PlayFor(3000);
    Server.HangUp();
    Watch(
        [this]
        {
            Machine.OnMessage(WM_CONNECTION_LOST, 0, 0); // as a window would hand it back
            return GetMessageBox().IsVisible();
        });
    PlayFor(FrameTime);
    // The flight hides the interface, so the loss has to bring it back for the box to be read and
    // answered.
    EXPECT_TRUE(Interface.IsVisible());
    PressKey(VK_RETURN);
    EXPECT_EQ(Machine.GetCurrentState(), &Machine.GetExitState());
}
