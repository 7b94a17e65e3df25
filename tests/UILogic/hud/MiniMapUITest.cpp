/*
 * Points at and clicks on the small map, the large map of a land and the lists of places and
 * people, and checks what is read there and where the player walks. Places are given in units and
 * turned into points: FindPoint counts from the player in the middle of the small map, while the
 * large map lies around the origin of its land. Place puts objects around him, and PointAt returns
 * the words of the tooltip. One test starts the graphics and reads the pixels that are shown; the
 * others work without them.
 */
#include "gui/draw/GUIRenderManager.h"
#include "gui/widget/GUIListBox.h"
#include "gui/widget/GUITabBar.h"
#include "gui/widget/GUITree.h"
#include "gui/widget/GUIWindow.h"
#include "logic/automation/AutoFightLogic.h"
#include "logic/minimap/MiniMapLogic.h"
#include "logic/world/control/TargetGameObjectManager.h"
#include "logic/world/map/MapManager.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/formats/DdsFile.h"
#include "practice/server/Field.h"
#include "Show/GraphicsManager.h"
#include "tests/PictureWindow.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/chat/PlayerMenu.h"
#include "UILogic/guide/RookieGuideManager.h"
#include "UILogic/tooltip/SuspendMng.h"

namespace
{
constexpr int32_t NorthButton = 900501, NearerButton = 900502, FartherButton = 900503, MapPicture = 900509,
                  WayButton = 900506, FightButton = 900511, LandList = 900602, LargeMap = 900606, WayTabs = 900702,
                  PlaceTree = 900703, PeopleArea = 900704, NobodyText = 900705;

class PointedWindow final : public PictureWindow
{
public:
    PointedWindow() : PictureWindow(1024, 768) {}

    // The pointer is where the test puts it, not where the mouse of the machine is.
    Point CursorPosition() const override { return Cursor; }

    Point Cursor{};
};

// What the widgets are drawn on, which ends after them.
struct Screen
{
    // Ends the graphics while Window is still there, since members are destroyed after this body.
    // As the first base of the fixture, Screen is itself destroyed after InterfaceGame.
    ~Screen() { GraphicsManager::Destroy(); }

    PointedWindow Window;
};

// The player stands in the meadow, and those whom he had seen there have left.
class MiniMapUITest : public Screen, public InterfaceGame
{
protected:
    MiniMapUITest()
    {
        EnterWorld();
        World->MovePlayer(1, Start);
        // Mei is awaited as a sign that those around him have come. If they were cleared earlier,
        // they could still arrive and be read on the map beside those whom the tests place.
        PlayUntil([] { return GetHero().GetGroundPosition() == Start && Objects().FindProxyPlayerByName(u"Mei"); });
        Objects().ClearAll();
    }

    // The numbers on the map are 256 + x and 256 - y of such a place, cut to whole ones. Han, 18
    // to the north of here, stands at 0,3 and so reads 256,253.
    static constexpr glm::vec2 Start{0, -15}; // 256,271 on the map

    static GameObjectManager& Objects() { return GameObjectManager::Instance(); }
    static Player& GetHero() { return Objects().GetMainPlayer(); }

    UI::GUIPoint GetMiddle() const
    {
        const UI::GUIRect map = Interface.FindElementByID(MapPicture)->GetRect();
        return {map.Left + map.GetWidth() / 2, map.Top + map.GetHeight() / 2};
    }
    // Where the map shows what is so far from the player, to the east and to the north.
    UI::GUIPoint FindPoint(const glm::vec2& way) const
    {
        // Distances grow with the zoom. The result is rounded because the cursor has whole points.
        const glm::vec2 offset = way * MiniMapLogic::PointsPerUnit * MiniMapLogic::Instance().GetZoom();
        return GetMiddle() + UI::GUIPoint{std::round(offset.x), std::round(offset.y)};
    }
    template <typename Kind>
    static void Place(uint32_t id, const char16_t* name, const glm::vec2& way)
    {
        // The way counts from the player. Its second number goes into z below, as y is the height.
        const glm::vec2 place = GetHero().GetGroundPosition() + way;
        Kind* object = Objects().Obtain<Kind>(id);
        object->SetName(name);
        object->SetPosition({place.x, 0, place.y});
    }

    // What he reads then.
    std::u16string PointAt(UI::GUIPoint point)
    {
        // The cursor is set as well as told by the message, so that whoever asks the window gets
        // the same point.
        Screen::Window.Cursor = {int32_t(point.X), int32_t(point.Y)};
        Machine.OnMessage(WM_MOUSEMOVE, 0, PackWords(int32_t(point.X), int32_t(point.Y)));
        PlayFor(60);
        // The tooltip lies over the rest and is therefore the last child, and its own last child
        // holds the text. While it is hidden, the last child may be something else, so visibility
        // decides.
        const UI::IGUIElement& tooltip = *Interface.GetChildren().back();
        return SuspendMng::Instance().IsVisible() ? tooltip.GetChildren().back()->GetText() : u"";
    }
    bool IsOnTheWayTo(const glm::vec2& place) const
    {
        const MoveSteps& steps = GetHero().GetMoveSteps();
        // A way without steps has no end to measure, so emptiness is asked first. Less than one
        // unit from the place counts as there.
        return !steps.IsEmpty() && glm::distance(steps.GetEnd(), place) < 1;
    }
};
}

TEST_F(MiniMapUITest, ThePlayerReadsWhoStandsWhereAndWalksThere)
{
    Place<NPC>(1, u"Han", {0, 18});
    Place<ProxyPlayer>(2, u"Mei", {14, 0});
    Place<Monster>(3, u"Grey wolf", {0, -12});
    Place<NPC>(5, u"Too far", {0, 90});
    EXPECT_EQ(PointAt(FindPoint({0, 18})), u"Han 256,253");
    EXPECT_EQ(PointAt(FindPoint({14, 0})), u"Mei 270,271");
    EXPECT_EQ(PointAt(FindPoint({0, -12})), u"Grey wolf 256,283");
    EXPECT_EQ(PointAt(FindPoint({-9, 20})), u"Han 247,251") << "who has a quest for him, and is not in view";
    EXPECT_EQ(PointAt(FindPoint({32, 0})), u"288,271") << "nobody there";
    // 60 points each way are about 85 from the middle. That is outside the round map, where
    // nothing is read and, further down, a click starts no walk.
    EXPECT_EQ(PointAt(GetMiddle() + UI::GUIPoint{60, 60}), u"") << "beside the rim";

    // Hiding the NPCs takes the name away but leaves the place to be read, and other players keep
    // their names.
    MiniMapLogic::Instance().SetOption(MiniMapLogic::Option::NPCs, false);
    EXPECT_EQ(PointAt(FindPoint({0, 18})), u"256,253");
    EXPECT_EQ(PointAt(FindPoint({14, 0})), u"Mei 270,271");
    Objects().RemoveObject(2);
    PlayFor(60);
    EXPECT_EQ(PointAt(FindPoint({14, 0})), u"270,271") << "she has left below a resting pointer";

    const glm::vec2 start = GetHero().GetGroundPosition();
    ClickAt(GetMiddle() + UI::GUIPoint{60, 60});
    EXPECT_TRUE(GetHero().GetMoveSteps().IsEmpty());
    ClickAt(FindPoint({-3, 3}));
    EXPECT_TRUE(IsOnTheWayTo(start + glm::vec2(-3, 3)));
    // The click is three points beside the middle of the mark, yet the way has to end at the wolf
    // itself.
    ClickAt(FindPoint({0, -12}) + UI::GUIPoint{3, 0});
    EXPECT_TRUE(IsOnTheWayTo(start + glm::vec2(0, -12))) << "to the wolf whose mark it is";
}

TEST_F(MiniMapUITest, TheLargeMapShowsEachLandAndLeadsToItsPlaces)
{
    Place<Monster>(3, u"Grey wolf", {0, -12});
    PressKey('M');
    PlayFor(60);
    const UI::IGUIElement &map = Widget(LargeMap), &window = *map.GetParent();
    const auto find = [&](const glm::vec2& place)
    {
        // The map is 96 units wide, and its points grow downwards, so the second number changes
        // its sign. At a width of 480 a unit would be 5 points, and a place 20 to the south would
        // be 100 points below the middle.
        const float scale = map.GetRect().GetWidth() / 96; // units, around the origin
        return Middle(map) + UI::GUIPoint{std::round(place.x * scale), std::round(-place.y * scale)};
    };
    EXPECT_EQ(window.GetText(), u"Meadow");
    EXPECT_EQ(PointAt(find(Start - glm::vec2(0, 12))), u"Grey wolf 256,283");
    EXPECT_EQ(PointAt(find({25.5f, 16})), u"Watchtower 281,240\nOne way leads up, from the east");
    EXPECT_EQ(PointAt(find({-19.5f, -25.5f})), u"236,281") << "nothing there";
    ClickAt(find({-3, -20}));
    EXPECT_TRUE(IsOnTheWayTo({-3, -20}));
    ClickAt(find({14.2f, 3.6f}) + UI::GUIPoint{4, 4});
    EXPECT_TRUE(IsOnTheWayTo({14.2f, 3.6f})) << "to the place whose mark it is";

    auto& lands = *UI::As<UI::GUIListBox>(&Widget(LandList));
    Click(*lands.GetListItem(1));
    EXPECT_EQ(window.GetText(), u"Shore");
    EXPECT_EQ(PointAt(find({25, -14})), u"Boars 281,270\nAt the edge of the wood, the old ones behind");
    EXPECT_EQ(PointAt(find({0.75f, -15.75f})), u"256,271") << "he is not there";
    // Closing and opening the map again has to forget the land that was chosen in the list.
    PressKey('M');
    EXPECT_FALSE(window.IsVisible());
    PressKey('M');
    PlayFor(60);
    EXPECT_EQ(window.GetText(), u"Meadow") << "his own land comes first";
}

TEST_F(MiniMapUITest, ListsWhereOneCanGoAndWhoIsNear)
{
    Place<ProxyPlayer>(2, u"Mei", {4, 0});
    Objects().Add(*Objects().FindObject(2));
    Click(Widget(WayButton));
    PlayFor(60);
    const UI::GUITreeNode& people = *UI::As<UI::GUITree>(&Widget(PlaceTree))->GetTopNodes()[0];
    ASSERT_EQ(people.GetText(), u"People");
    Click(*people.GetChildNodes()[1]);
    EXPECT_TRUE(IsOnTheWayTo({7.5f, 10.5f})) << "to the keeper";

    Click(*UI::As<UI::GUITabBar>(&Widget(WayTabs))->GetTabButton(1));
    // With Mei as the one who is near, the last child of the area is her row.
    const UI::IGUIElement* mei = Widget(PeopleArea).GetChildren().back();
    ASSERT_EQ(mei->GetText(), u"Mei");
    Click(*mei);
    EXPECT_EQ(TargetGameObjectManager::Instance().GetTargetObject(), Objects().FindObject(2));
    Mouse(WM_RBUTTONDOWN, Middle(*mei));
    Mouse(WM_RBUTTONUP, Middle(*mei));
    EXPECT_TRUE(PlayerMenu::Instance().IsShown());
    Objects().RemoveObject(2);
    PlayFor(60);
    EXPECT_TRUE(Widget(NobodyText).IsOnScreen());
}

TEST_F(MiniMapUITest, BeginsAndEndsAutomaticFighting)
{
    GetHero().Change(ObjectProperty::Level, 11);
    const auto isFighting = [] { return AutoFightLogic::Instance().IsRunning(); };
    Click(Widget(FightButton));
    // The fighting may begin some time after the click, so it is awaited. The second click has to
    // end it at once.
    PlayUntil(isFighting);
    Click(Widget(FightButton));
    EXPECT_FALSE(isFighting());
}

TEST_F(MiniMapUITest, ItsButtonsChangeTheView)
{
    const MiniMapLogic& logic = MiniMapLogic::Instance();
    for (const auto& [button, limit] : {std::pair(NearerButton, 1.5f), std::pair(FartherButton, 0.7f)})
    {
        // Ten clicks are enough to go from one limit to the other, and the zoom has to stop there.
        for (int i = 0; i < 10; ++i)
        {
            Click(*Interface.FindElementByID(button));
        }
        EXPECT_FLOAT_EQ(logic.GetZoom(), limit);
    }
    WorldCamera& camera = GraphicsManager::Instance().GetCamera();
    // Kept as a reference to the camera's own vector, so it follows each turn without being asked
    // for again.
    const glm::vec3& look = camera.GetCamera().GetLook();
    camera.Turn(2);
    ASSERT_GT(look.x, 0.1f);
    Click(*Interface.FindElementByID(NorthButton));
    EXPECT_NEAR(look.x, 0, 1e-5f);
    // An x of 0 would also fit a look to the south; z above 0 leaves the north.
    EXPECT_GT(look.z, 0);
}

// Over the world, and below the windows that lie there.
TEST_F(MiniMapUITest, ShowsTheLandFromAbove)
{
    constexpr glm::vec4 west(0, 0, 1, 1), east(0, 1, 0, 1), north(1, 0, 0, 1);
    PracticeImage land(512, 512);
    for (uint32_t i = 0; i < land.Pixels.size(); ++i)
    {
        // Pixels lie row by row. The upper half is red, the lower one blue in the west and green
        // in the east. The player is at 256,271, 15 rows below the border: 40 to the north is row
        // 231 and red, while 30 to the east and 10 to the north is 286,261 and green.
        const uint32_t x = i % 512, y = i / 512;
        land.Pixels[i] = y < 256 ? north : x < 256 ? west : east;
    }
    Folder.Write("Localization/zh_cn/Scene/MiniMap/Meadow.dds", MakeDdsFile(land, DdsFormat::Dxt1));
    ASSERT_TRUE(GraphicsManager::Instance().Init(Screen::Window));
    PlayFor(200);
    RookieGuideManager::Instance().Release();   // its frame would lie over the map
    Server.On(10009, [](const NetMessage&) {}); // nobody else comes
    // He first entered before the picture was written, so he enters again to have it loaded.
    MapManager::Instance().EnterMap({Start.x, 0, Start.y});
    Place<Monster>(3, u"Grey wolf", {20, 5});
    auto see = [this](UI::GUIPoint point)
    {
        // Frames are played first, so that the picture read below shows the present state and not
        // an earlier one.
        PlayFor(40);
        return Screen::Window.Shown.At(int(point.X), int(point.Y));
    };
    constexpr D3DCOLOR red = 0xFFFF0000, green = 0xFF00FF00, blue = 0xFF0000FF;
    EXPECT_TRUE(Near(see(FindPoint({0, 40})), red));
    EXPECT_TRUE(Near(see(FindPoint({30, 10})), green));
    EXPECT_TRUE(Near(see(FindPoint({-30, 10})), blue));
    EXPECT_FALSE(Near(see(FindPoint({20, 5})), green)) << "the wolf stands there";
    // 72 points each way are about 102 from the middle, to the south-west. A square map would show
    // blue there.
    const D3DCOLOR outside = see(GetMiddle() + UI::GUIPoint{-72, 72});
    EXPECT_FALSE(Near(outside, green) || Near(outside, blue)) << "the map is round";

    // The whole shore is blue, and the point looked at was green before, so the picture of the
    // meadow cannot pass for it.
    std::ranges::fill(land.Pixels, west);
    Folder.Write("Localization/zh_cn/Scene/MiniMap/Shore.dds", MakeDdsFile(land, DdsFormat::Dxt1));
    MapManager::Instance().LeaveMap(2);
    MapManager::Instance().EnterMap({Start.x, 0, Start.y});
    EXPECT_TRUE(Near(see(FindPoint({30, 10})), blue)) << "he is on the shore";

    // A white window exactly over the map has to hide the land, which is blue there by now.
    UI::GUIWindow& window = Interface.AddWindow(Interface.FindElementByID(MapPicture)->GetRect());
    window.SetTexture(&UI::GUIRenderManager::Instance().GetWhite());
    EXPECT_TRUE(Near(see(FindPoint({0, 40})), 0xFFFFFFFF));
}
