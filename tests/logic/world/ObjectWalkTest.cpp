/*
 * Walks the player over a level field, by mouse and by direct orders, and checks where he goes and
 * what he reports. The fixture writes a map and a file of blocked cells, and Enter logs in to the
 * practice server and puts him at Start. PlayFor moves the clock on by a frame and then runs one,
 * so a test decides the frame rate.
 */
#include "core/config/FrameInfo.h"
#include "logic/route/RouteBlockMap.h"
#include "logic/world/MapManager.h"
#include "logic/world/ObjectWalk.h"
#include "platform/WindowMessages.h"
#include "practice/formats/MapFile.h"
#include "Show/GraphicsManager.h"
#include "tests/core/session/PracticeGame.h"
#include "tests/GlWindow.h"

#include <glm/geometric.hpp>

namespace
{
// Nobody sees it, so nothing is drawn.
class HiddenWindow final : public GlWindow
{
public:
    bool AwaitFrame() override { return false; }
    Point CursorPosition() const override { return Cursor; }

    Point Cursor{};
};

// What the camera looks at, and which ends after the game.
struct Screen
{
    // Screen is the first base of the fixture, so this runs after the game has ended. The window
    // is a member and outlives the graphics.
    ~Screen() { GraphicsManager::Destroy(); }

    HiddenWindow Window;
};

// The player on a level field, south of a wall that lies across his way.
class ObjectWalkTest : public Screen, public PracticeGame
{
protected:
    static constexpr glm::vec2 Start{0, -15}, Wall{0, -10};

    ObjectWalkTest()
    {
        Folder.Write("Localization/zh_cn/Scene/SceneMap.xml",
                     "<Maps><Map ID='1' Name='Field'/><Map ID='2' Name='Field'/></Maps>");
        Folder.Write("Mod/Scene/Field/Field.map", MakeMapFile(PracticeMap(8, 8, 8.0f)));
        std::string blocks(RouteBlockMap::Size, '\0');
        for (int column = -10; column <= 10; ++column)
        {
            const int middle = RouteBlockMap::Side / 2;
            // There are two cells to a unit, and rows count against y: for y = -10 the row is the
            // middle plus 20. The wall is 21 cells wide, ten on each side of the middle cell.
            blocks[size_t(middle - int(Wall.y) * 2) * RouteBlockMap::Side + size_t(middle + column)] = 1;
        }
        Folder.Write("Mod/Scene/Field/Field.aq", blocks);
        ServeWorld(Server);
        Server.On(15005, [](const NetMessage&) {}); // or it would bring him back to the meadow
        ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    }

    void Enter()
    {
        LogIn();
        PlayUntilIn(Machine.GetMainState());
        PlayUntil([&] { return GetHero().CanAct(); });
        GetHero().SetPosition({Start.x, 0, Start.y});
        GetHero().SetDirection(0);
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }

    void PlayFor(uint32_t milliseconds, uint32_t frame = FrameInfo::StepTime)
    {
        for (uint32_t time = 0; time < milliseconds; time += frame)
        {
            Clock::Sleep(frame);
            Machine.Frame();
        }
    }

    void SendMouse(uint32_t message, Window::Point place)
    {
        // The position goes into the window as well as into the message, since the game can also
        // ask the window for the cursor.
        Screen::Window.Cursor = place;
        Machine.OnMessage(message, 0, PackWords(place.X, place.Y));
    }
};
}

TEST_F(ObjectWalkTest, IsTheSameAtEachFrameRate)
{
    struct Input
    {
        uint32_t Time, Message;
        Window::Point Place;
    };
    constexpr Window::Point ahead{320, 60}, aside{600, 300}, below{200, 440};
    // Times count from the start of the walk and have to rise. The last row has no mouse message
    // and just lets him walk on until nine seconds are over.
    const Input inputs[] = {
        {0, WM_LBUTTONDOWN, ahead},    {100, WM_LBUTTONUP, ahead},  // round the wall
        {900, WM_LBUTTONDOWN, aside},  {1000, WM_LBUTTONUP, aside}, // somewhere else on the way
        {2000, WM_LBUTTONDOWN, ahead}, {2700, WM_MOUSEMOVE, below}, // after the cursor
        {3500, WM_LBUTTONUP, below},   {9000, 0, {}},
    };
    std::vector<std::vector<glm::vec2>> walks; // his place at each tenth of a second
    for (uint32_t frame : {5, 50})
    {
        // The game is left and entered again, so that both walks begin alike. The graphics stay
        // from the first round and are not set up twice.
        Machine.SetState(nullptr);
        Enter();
        if (!GraphicsManager::Instance().GetPipeline())
        {
            ASSERT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
        }
        GraphicsManager::Instance().LoadSceneMap("Field");
        PlayFor(100);
        std::vector<glm::vec2>& walk = walks.emplace_back();
        uint32_t time = 0;
        for (const Input& input : inputs)
        {
            for (; time < input.Time; time += 100)
            {
                // A hundred milliseconds are 20 frames of 5 or 2 of 50, so both walks are measured
                // at the same times and have 90 places each.
                PlayFor(100, frame);
                walk.push_back(GetHero().GetGroundPosition());
            }
            SendMouse(input.Message, input.Place);
        }
    }
    for (size_t i = 0; i < walks[0].size(); ++i)
    {
        EXPECT_LT(glm::distance(walks[0][i], walks[1][i]), 0.05f) << i; // half a step
    }
}

TEST_F(ObjectWalkTest, TellsHowAWalkEnds)
{
    Enter();
    std::vector<bool> heard;
    const auto note = [&](bool arrived) { heard.push_back(arrived); };
    // The second place is just 0.005 from the first, and the third lies on the wall, yet each of
    // these walks has to report true.
    const glm::vec2 goal{0, -14}, beside{0, -14.005f};
    for (const glm::vec2& place : {goal, beside, Wall})
    {
        ObjectWalk::Instance().WalkTo(place, ObjectWalk::ThisMap, note);
        PlayFor(2000);
    }
    EXPECT_EQ(heard, std::vector({true, true, true}));

    const glm::vec2 before = GetHero().GetGroundPosition();
    MapManager::Instance().ChangeMap(2, {5, 0, 5});
    // The change to map 2 has been asked for but not made. The walk ends with false, and he stands
    // at the new place afterwards, not at Start.
    ObjectWalk::Instance().WalkTo(Start, ObjectWalk::ThisMap, note);
    GameObjectManager::Instance().Step();
    EXPECT_EQ(GetHero().GetGroundPosition(), before); // nobody walks between two maps
    PlayFor(2000);
    EXPECT_EQ(GetHero().GetGroundPosition(), glm::vec2(5));
    EXPECT_EQ(heard, std::vector({true, true, true, false}));
}
