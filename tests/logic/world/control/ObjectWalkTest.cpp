/*
 * Plays the game against a practice server and checks how the player walks to a clicked place,
 * after the cursor, by order of other code and through a gate, and how others walk by the server's
 * notices. The fixture writes the map, its blocked cells and the table of gates before the game
 * reads them. Enter logs in and waits until he stands at Start; after that, time passes only as
 * the clock is put forward and frames are played. Most tests tell the view's listeners directly
 * which place on the ground was hit, while the comparison of frame rates sends screen positions
 * through a real camera.
 */
#include "core/config/ClientConfig.h"
#include "core/config/FrameInfo.h"
#include "core/message/NetClient.h"
#include "game/StateMachineManager.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/route/CRouteCalc.h"
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/status/PreattackModeManager.h"
#include "platform/WindowMessages.h"
#include "practice/formats/MapFile.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/World.h"
#include "Show/GraphicsManager.h"
#include "tests/GlWindow.h"
#include "tests/records/TellGame.h"
#include "tests/session/PracticeGame.h"

#include <glm/geometric.hpp>

namespace
{
// Nobody sees it, so nothing is drawn.
class HiddenWindow final : public GlWindow
{
public:
    bool AwaitFrame() override { return false; }
    Point CursorPosition() const override { return Cursor; }

    // SendMouse sets this along with the message, so code that asks the window for the cursor and
    // code that reads the message get the same place.
    Point Cursor{};
};

// What the camera looks at, and which ends after the game.
struct Screen
{
    // Screen is the first base of the fixture, so PracticeGame, the second, is torn down before
    // this runs. Window is a member and still exists while the graphics end.
    ~Screen() { GraphicsManager::Destroy(); }

    HiddenWindow Window;
};

// The player on a level field, south of a wall that lies across his way. At the gate, the next map begins.
class ObjectWalkTest : public Screen, public PracticeGame
{
protected:
    // These are places on the ground: the second number is the world's z, as UseButton shows when
    // it passes {x, 0, y}.
    static constexpr glm::vec2 Start{0, -15}, Wall{0, -10}, Gate{3, -14};

    ObjectWalkTest()
    {
        // Both maps bear the same name and so share the files below; only the number tells them
        // apart.
        Folder.Write("Localization/zh_cn/Scene/SceneMap.xml",
                     "<Maps><Map ID='1' Name='Field'/><Map ID='2' Name='Field'/></Maps>");
        Folder.Write("Mod/Scene/Field/Field.map", MakeMapFile(PracticeMap(8, 8, 8.0f)));
        std::string blocks(RouteBlockMap::Size, '\0');
        for (int column = -10; column <= 10; ++column)
        {
            constexpr int middle = RouteBlockMap::Side / 2;
            // One byte stands for a cell half a unit wide, and the rows count against y: y = -10
            // gives the row middle + 20. The 21 columns make a wall from about x = -5 to x = 5.
            blocks[size_t(middle - int(Wall.y) * 2) * RouteBlockMap::Side + size_t(middle + column)] = 1;
        }
        Folder.Write("Mod/Scene/Field/Field.aq", blocks);
        ByteWriter maps;
        for (uint32_t number : {100u, 1u, 1u}) // the version, and one entry: of map 1
        {
            maps.Write(number);
        }
        maps.Write(uint8_t(1)); // link
        maps.Write(uint32_t(2));
        // The table holds whole numbers, so Gate must have whole coordinates; {3, -14} loses
        // nothing here.
        maps.Write(int16_t(Gate.x));
        maps.Write(int16_t(Gate.y));
        // The size is passed along because the bytes contain zeros, at which a plain C string
        // would end.
        Folder.Write("Mod/Scene/map.rtp", {reinterpret_cast<const char*>(maps.GetData().data()), maps.GetSize()});
        CRouteCalc::Destroy(); // it has read those of another test
        CRouteCalc::BeginAnew();
        ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    }

    void Enter()
    {
        LogIn();
        PlayUntilIn(Machine.GetMainState());
        Field->MovePlayer(1, Start);
        // The move comes from the server and reaches the client in a later frame, so the wait is
        // for the place as well as for his being able to act.
        PlayUntil([&] { return GetHero().GetGroundPosition() == Start && GetHero().CanAct(); });
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    static ObjectWalk& GetWalk() { return ObjectWalk::Instance(); }

    void PlayFor(uint32_t milliseconds, uint32_t frame = FrameInfo::StepTime)
    {
        // The time is rounded up to whole frames: 20 milliseconds in frames of 50 would still play
        // one of 50.
        for (uint32_t time = 0; time < milliseconds; time += frame)
        {
            Clock::Sleep(frame);
            Machine.Frame();
        }
    }

    void SendMouse(uint32_t message, Window::Point place)
    {
        Screen::Window.Cursor = place;
        Machine.OnMessage(message, 0, PackWords(place.X, place.Y));
    }

    // Where nobody has a window to click into. Over a widget, the world does not hear of it.
    void UseButton(uint32_t message, glm::vec2 ground, uint32_t object = ShowLayerEvent::NoObject)
    {
        // The game first learns that the button went down or up, then the listeners learn what was
        // hit. A test that sends only the window message thereby plays a click that a widget has
        // swallowed.
        Machine.OnMessage(message, 0, 0);
        // Anything but WM_LBUTTONDOWN counts as a release, so only the two messages of the left
        // button belong here.
        const MouseButton button = message == WM_LBUTTONDOWN ? MouseButton::LeftDown : MouseButton::LeftUp;
        ShowLayerEventList::Instance().Notify(
            [&](ShowLayerEvent& listener) {
                listener.OnMouseObject(button, object, {ground.x, 0, ground.y});
            });
    }

    // Server belongs to a base class and so exists before this member is initialised.
    std::shared_ptr<PracticeField> Field = ServeWorld(Server);
};
}

// Plays the same input in frames of 5 and of 50 milliseconds and notes the position after each
// 100. The places reported to the server are appended to these, and both lists must agree entry by
// entry.
TEST_F(ObjectWalkTest, IsTheSameAtEachFrameRate)
{
    struct Input
    {
        uint32_t Time, Message;
        Window::Point Place;
    };
    constexpr Window::Point ahead{320, 60}, aside{600, 300}, below{200, 440};
    // The times are multiples of 100, and 100 is a multiple of both frame lengths, so an input
    // falls on the same moment in both rounds.
    const Input inputs[] = {
        {0, WM_LBUTTONDOWN, ahead},    {100, WM_LBUTTONUP, ahead},  // round the wall
        {900, WM_LBUTTONDOWN, aside},  {1000, WM_LBUTTONUP, aside}, // somewhere else on the way
        {2000, WM_LBUTTONDOWN, ahead}, {2700, WM_MOUSEMOVE, below}, // after the cursor
        {3500, WM_LBUTTONUP, below},   {9000, WM_MOUSEMOVE, below},
    };
    std::vector<glm::vec2> reports;
    Server.On<WalkReport>([&](const WalkReport& report) { reports.push_back(report.Place); });
    std::vector<std::vector<glm::vec2>> walks;
    for (uint32_t frame : {5, 50})
    {
        Enter();
        // The view is made in the first round and kept for the second. It is needed because these
        // clicks are places on the screen, which have to be turned into places on the ground.
        if (!GraphicsManager::Instance().GetPipeline())
        {
            ASSERT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
            GraphicsManager::Instance().LoadSceneMap("Field");
        }
        PlayFor(100);
        std::vector<glm::vec2>& walk = walks.emplace_back();
        uint32_t time = 0;
        for (const Input& input : inputs)
        {
            for (; time < input.Time; time += 100)
            {
                PlayFor(100, frame);
                walk.push_back(GetHero().GetGroundPosition());
            }
            SendMouse(input.Message, input.Place);
        }
        // Records arrive in the order they were sent, so once the server has this one, the reports
        // of the walk have come in before it.
        NetClient::Instance().Send(WriteRecord(PrologueEnded())); // the last one
        while (NetMessage(Server.WaitForRecord()).GetIdentifier() != PrologueEnded::Identifier)
        {
        }
        std::ranges::move(std::exchange(reports, {}), std::back_inserter(walk));
        // Leaving the state ends this game, so that the next round can log in from the start.
        Machine.SetState(nullptr);
    }
    ASSERT_EQ(walks[0].size(), walks[1].size());
    // 90 positions come from 9000 / 100 samples; the rest are reports, of which there must be more
    // than 50.
    ASSERT_GT(walks[0].size(), 90u + 50u);
    for (size_t i = 0; i < walks[0].size(); ++i)
    {
        constexpr float tolerance = 0.05f; // a click means what is seen, and that moves with the frames
        // Samples 0 to 9 end at 1000 milliseconds, before the second click is released. They
        // depend only on the first click, made while he and the camera stood still, so they must
        // agree almost exactly.
        EXPECT_LT(glm::distance(walks[0][i], walks[1][i]), i < 10 ? 1e-5f : tolerance) << i;
    }
}

TEST_F(ObjectWalkTest, AClickOnTheGroundLeadsHim)
{
    Enter();
    constexpr uint32_t nobody = ShowLayerEvent::NoObject, somebody = 3001;
    // A click at {0, 0} counts as one that hit no ground, so the case of the sky expects no goal.
    constexpr glm::vec2 there{4, -15}, sky{0, 0};
    struct Case
    {
        const char* What;
        glm::vec2 PressedAt;
        uint32_t Pressed;
        glm::vec2 ReleasedAt;
        uint32_t Released;
        // Without a value, he must stay where he is.
        std::optional<glm::vec2> Goal;
    };
    // What the press hits decides: somebody there at the press prevents the walk, somebody who is
    // there only at the release does not. A click into the wall leads to the free cell before it,
    // half a unit nearer to Start.
    const Case cases[] = {
        {"the ground", there, nobody, there, nobody, there},
        {"who stands there later", there, nobody, there, somebody, there},
        {"somebody", there, somebody, there, nobody, {}},
        {"the sky", sky, nobody, sky, nobody, {}},
        {"the wall", Wall, nobody, Wall, nobody, glm::vec2(0, -10.5f)},
    };
    for (const Case& c : cases)
    {
        // This also ends the walk of the case before; he would otherwise be moving already when
        // only the press has come.
        GetHero().SetPosition({Start.x, 0, Start.y});
        UseButton(WM_LBUTTONDOWN, c.PressedAt, c.Pressed);
        PlayFor(100);
        EXPECT_FALSE(GetHero().IsMoving()) << c.What;
        UseButton(WM_LBUTTONUP, c.ReleasedAt, c.Released);
        PlayFor(20);
        EXPECT_EQ(GetHero().IsMoving(), c.Goal.has_value()) << c.What;
        if (c.Goal)
        {
            EXPECT_LT(glm::distance(GetHero().GetMoveSteps().GetEnd(), *c.Goal), 0.6f) << c.What;
        }
    }
    for (const glm::vec2& place : {there, Gate, there}) // he turns at once, and does not stop for it
    {
        const glm::vec2 before = GetHero().GetGroundPosition();
        UseButton(WM_LBUTTONDOWN, place);
        UseButton(WM_LBUTTONUP, place);
        PlayFor(100);
        // 100 milliseconds are five steps, and the speed is the way of one step. A step lost in
        // turning round would make the distance too short.
        EXPECT_NEAR(glm::distance(GetHero().GetGroundPosition(), before), 5 * GetHero().GetSpeed(), 0.001f);
        EXPECT_EQ(GetHero().GetAction(), ObjectAction::Walk);
    }

    GetHero().SetPosition({Start.x, 0, Start.y});
    // The widget has the press, so the world hears of the release alone, which must not start a
    // walk.
    Machine.OnMessage(WM_LBUTTONDOWN, 0, 0); // on a widget
    UseButton(WM_LBUTTONUP, there);
    EXPECT_TRUE(GetHero().GetMoveSteps().IsEmpty());
}

TEST_F(ObjectWalkTest, FollowsTheCursorWhileTheButtonIsHeld)
{
    Enter();
    const auto press = [&](uint32_t milliseconds)
    {
        UseButton(WM_LBUTTONDOWN, {4, -15});
        PlayFor(milliseconds);
    };
    // A press turns into following between 260 and 300 milliseconds; the 40 played below carry it
    // over that limit.
    press(260); // which may take a step more
    EXPECT_FALSE(GetHero().IsFollowingCursor());
    PlayFor(40);
    EXPECT_TRUE(GetHero().IsFollowingCursor());
    // While he follows the cursor, an order to walk is refused.
    EXPECT_FALSE(GetWalk().WalkTo({1, -15}));
    // The listeners of the view hear nothing of this release, so the window message by itself has
    // to end the following.
    Machine.OnMessage(WM_LBUTTONUP, 0, 0); // over a widget
    EXPECT_FALSE(GetHero().IsFollowingCursor());

    // The same again for the longer limit, which lies between 1900 and 2100 milliseconds. Beyond
    // it he goes on after the cursor with the button released, until the next press ends that.
    press(1900);
    EXPECT_FALSE(GetWalk().IsStillMoveActive());
    PlayFor(200);
    EXPECT_TRUE(GetWalk().IsStillMoveActive());
    UseButton(WM_LBUTTONUP, {4, -15});
    PlayFor(100);
    EXPECT_TRUE(GetHero().IsFollowingCursor());
    press(20);
    EXPECT_FALSE(GetWalk().IsStillMoveActive());
    EXPECT_TRUE(GetHero().IsMoving());

    press(2400);
    // Unlike the plain WalkTo above, a walk from the minimap takes over from the following.
    MiniMapLogic::Instance().WalkToPoint({9, 0}, 50);
    EXPECT_FALSE(GetHero().IsFollowingCursor());
    EXPECT_TRUE(GetHero().IsOnTheWay());

    press(400);
    GetHero().Set(ObjectProperty::HP, 0);
    PlayFor(20);
    EXPECT_FALSE(GetHero().IsFollowingCursor());
}

TEST_F(ObjectWalkTest, WhoSentHimHearsHowItEnds)
{
    Enter();
    std::string heard;
    const auto send = [&](const char* name, const glm::vec2& place, int32_t map = ObjectWalk::ThisMap)
    {
        // The name is copied into the callback because it is called after send has returned; heard
        // is shared by reference. A plus means that he arrived, a minus that he did not.
        return GetWalk().WalkTo(place, map,
                                [&, name](bool arrived) { heard += name + std::string(arrived ? "+ " : "- "); });
    };
    EXPECT_TRUE(send("near", {1, -15}));
    EXPECT_EQ(heard, "");
    PlayFor(400);
    // He stands there already, and still the answer is an arrival.
    EXPECT_TRUE(send("here", {1, -15}));
    PlayFor(20);
    // The order to go on replaces this one, which is answered with a minus; StopWalk does the same
    // to its successor. The last order names map 3, to which no gate leads: it returns false and
    // is answered too. So one answer comes for each order, in their sequence.
    EXPECT_TRUE(send("left", {9, -15}));
    EXPECT_TRUE(send("stopped", {5, -15}));
    GetWalk().StopWalk(GetHero());
    EXPECT_FALSE(send("nowhere", {0, 0}, 3));
    EXPECT_EQ(std::exchange(heard, ""), "near+ here+ left- stopped- nowhere- ");

    constexpr glm::vec2 goal{5, 5}, elsewhere{0, 0};
    // He walks to the gate and waits there without an answer, since the way goes on behind it. If
    // the server then puts him on map 2, he walks on to the goal; if it puts him elsewhere on map
    // 1, the order has failed.
    for (uint16_t map : {2, 1}) // where the gate leads to
    {
        EXPECT_TRUE(send("far", goal, 2));
        PlayFor(2000);
        EXPECT_EQ(GetHero().GetGroundPosition(), Gate);
        EXPECT_EQ(heard, "");
        Field->MovePlayer(map, elsewhere);
        PlayUntil([&] { return !heard.empty(); });
        EXPECT_EQ(GetHero().GetGroundPosition(), map == 2 ? goal : elsewhere);
        EXPECT_EQ(std::exchange(heard, ""), map == 2 ? "far+ " : "far- ");

        Field->MovePlayer(1, Start);
        PlayUntil([&] { return GetHero().GetGroundPosition() == Start; }); // who stands there is yet to be told
    }
}

TEST_F(ObjectWalkTest, WhoIsLedToSomebodyStopsBeforeHim)
{
    Enter();
    // He begins 6 units away, so he has to walk, and must halt between 2 and 4 units before the
    // smith.
    const glm::vec2 near = MeadowPlaces::Smith + glm::vec2(6, 0);
    Field->MovePlayer(1, near);
    PlayUntil([&] { return GetHero().GetGroundPosition() == near; });
    bool hasArrived = false;
    EXPECT_TRUE(GetWalk().LeadTo(MeadowPlaces::Smith, 1, [&](bool arrived) { hasArrived = arrived; }));
    PlayUntil([&] { return hasArrived; });
    const float distance = glm::distance(GetHero().GetGroundPosition(), MeadowPlaces::Smith);
    EXPECT_GT(distance, 2);
    EXPECT_LT(distance, 4);
}

TEST_F(ObjectWalkTest, NobodyWalksBetweenTwoMaps)
{
    Enter();
    MapManager::Instance().ChangeMap(2, {5, 0, 5});
    GetWalk().WalkTo({1, -15});
    // The objects are stepped directly, without a frame of the game in which the change of map
    // could be completed first.
    GameObjectManager::Instance().Step();
    EXPECT_EQ(GetHero().GetGroundPosition(), Start);
}

TEST_F(ObjectWalkTest, OthersWalkWhereTheServerSays)
{
    Enter();
    constexpr uint32_t mei = 4002;
    // The figure is known to the client only after the server has told of it, so the pointer below
    // may be taken only then.
    PlayUntil([&] { return GameObjectManager::Instance().FindObject(mei); });
    const auto send = [](uint32_t id, const glm::vec2& place) { TellGame(WalkNotice{id, place}); };
    GameObject& other = *GameObjectManager::Instance().FindObject(mei);
    other.SetPosition({});
    send(mei, {1, 0});
    send(mei, {1, 1});
    // A place far outside and one that is not a number must both be dropped, or he would not end
    // at {1, 1}.
    for (const glm::vec2& place : {glm::vec2(300, 0), glm::vec2(0, NAN)})
    {
        send(mei, place);
    }
    // Notices about the player himself or about an unknown id change nothing.
    send(GetHero().GetId(), {1, 0});
    send(999'999, {1, 0});
    PlayFor(600);
    EXPECT_EQ(other.GetGroundPosition(), glm::vec2(1, 1));
    EXPECT_EQ(GetHero().GetGroundPosition(), Start);

    // No frame is played in between, so nothing is walked off while the notices come in.
    // Neighbouring places differ in x each time, hence none is a mere repetition, and still the
    // list of steps must stay short.
    for (int i = 0; i < 100'000; ++i)
    {
        send(mei, {i % 2, i % 3});
    }
    EXPECT_LT(other.GetMoveSteps().GetLineCount(), 100u);
}

TEST_F(ObjectWalkTest, WhoHasJustFoughtFollowsTheCursorAllTheSame)
{
    Enter();
    PreattackModeManager::Instance().Begin(GetHero().GetId());
    PlayFor(100);
    EXPECT_EQ(GetHero().GetAction(), ObjectAction::PreAttack);
    // He presses where he stands and holds the button for 400 milliseconds, which is beyond the
    // limit for following; the stance after a fight must not hinder it.
    UseButton(WM_LBUTTONDOWN, Start);
    PlayFor(400);
    EXPECT_TRUE(GetHero().IsFollowingCursor());
}
