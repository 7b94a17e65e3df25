/*
 * Opens the windows of a guild's buildings, presses their buttons and compares what the widgets
 * then read with what the practice server has done. The fixture founds a guild and waits until its
 * hall stands at level 1 and the first resource has come. From there a test presses buttons by
 * widget id or gives orders straight to the BuildingManager. Answers come only while the game is
 * played, so an expectation right after an order is about what the client shows at once, and one
 * after PlayUntil is about what the server has granted.
 */
#include "logic/guild/ConsortiaManager.h"
#include "practice/server/things/Things.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/guild/BuildingWindowRegistry.h"
#include "UILogic/guild/ConsortiaMainUI.h"

namespace
{
constexpr int32_t SiteButton = 390060, Shrines = 390101, Training = 390109, StorePicture = 390108, FirstLook = 390252;
constexpr int32_t StoreWindow = 391401, StoreLevel = 391404, BuildStore = 391408, FirstStock = 391410,
                  TrainingWindow = 391301, BuildTraining = 391308;
constexpr int32_t ShrineWindow = 391800, BuildShrine = 391804, ChooseKeeper = 391806, StepDown = 391807,
                  KeeperName = 391813, ShrineCost = 391815, Candidates = 391858, Assign = 391856;
constexpr int32_t Site = 392599, Hurry = 392600, OpenSecond = 392601, Stop = 392605, Name = 392613, Time = 392617,
                  Level = 392690, Help = 392520, FirstHelp = 392580;
constexpr uint32_t Hourglass = 8150, Hammer = 8151, Bun = 8003;

// The player has founded a guild, and looks at its village.
class BuildingWindowsTest : public SteppingScreen, public WorkGame
{
protected:
    BuildingWindowsTest()
    {
        GrowUp();
        EXPECT_TRUE(ConsortiaManager::Instance().CreateConsortia(u"Cats", Keeper));
        // Both are awaited, or a test could order a building before the client has heard of its
        // hall and of its resources.
        PlayUntil([] { return GetLevel(BuildingKind::Hall) == 1 && GetGuild().GetResources()[0] != 0; });
        PlayFor(60);
        PressKey(VK_RETURN); // it is founded
        ConsortiaMainUI::Instance().Show();
        PlayFor(60);
    }

    static uint8_t GetLevel(BuildingKind kind) { return GetGuild().GetBuildingManager().GetLevel({kind}); }
    // Where another window covers it, too.
    void Press(UI::IGUIElement& button)
    {
        // The event is handed to the button itself and not to a point on the screen, so a window
        // on top cannot catch it. A failed ASSERT leaves just this function: the test goes on
        // without the press.
        ASSERT_TRUE(button.IsOnScreen());
        button.OnEvent({.Element = &button, .Notice = UI::GUINotice::Clicked});
        PlayFor(60);
    }
    void Press(int32_t id) { Press(Widget(id)); }
    void PressInHelp(const char* button) { Press(*Widget(FirstHelp).FindChild(button)); }
    // ReadAll puts a space between two texts, so an empty place still leaves its separator.
    // "Storehouse  Training ground " has its second and fourth place empty: one building is on the
    // first site and one waits. Four empty places read as three spaces.
    std::u16string ReadSites() // what is built on them and waits
    {
        return ReadAll({Name, Name + 1, Name + 2, Name + 3});
    }
};
}

TEST_F(BuildingWindowsTest, AStorehouseGrowsWhileHeLooks)
{
    // Both places in the bag must be empty at the end, so opening the second site and hurrying
    // have to use up the hammer and the five hourglasses between them.
    Carry({Make(Hourglass, 5), Make(Hammer)});
    Press(StorePicture);
    EXPECT_EQ(ReadAll({StoreLevel, FirstStock}), u"0/2 ");
    Press(BuildStore);
    EXPECT_FALSE(Widget(BuildStore).IsEnable()) << "it is ordered";
    Press(Training);
    EXPECT_FALSE(Widget(StoreWindow).IsVisible());
    Press(BuildTraining);
    Press(SiteButton);
    EXPECT_EQ(ReadSites(), u"Storehouse  Training ground ");
    EXPECT_EQ(Read(Level), u"0->1");
    const std::u16string time = Read(Time);
    PlayFor(1000);
    EXPECT_NE(Read(Time), time);

    Press(OpenSecond);
    PressInHelp("UseItemBtn");
    PlayFor(200);
    EXPECT_EQ(ReadSites(), u"Storehouse Training ground  ");
    Press(Hurry);
    PressInHelp("MostBtn");
    PressInHelp("UseItemBtn");
    PlayUntil([] { return GetLevel(BuildingKind::Storage) == 1 && GetLevel(BuildingKind::TrainingGround) == 1; });
    PlayFor(60);
    EXPECT_EQ(ReadSites(), u"   ");
    EXPECT_EQ(Describe(Bag(0)) + Describe(Bag(1)), "");
    Press(StorePicture);
    EXPECT_EQ(ReadAll({StoreLevel, FirstStock}), u"1/2 800");
}

TEST_F(BuildingWindowsTest, EachTellsWhatItsNextLevelTakesAndBuildsIt)
{
    BuildingManager& buildings = GetGuild().GetBuildingManager();
    const std::u16string grows = u"1/2, 300 200 50 200, 0 0 20", begins = u"0/2, 100 60 0 50, 0 0 20";
    const std::u16string needsHall = u"\n|cff00ff00Requires: Guild hall, level 1";
    using enum BuildingKind;
    const struct
    {
        BuildingKind Kind;
        int32_t Window, Cost;
    } windows[] = {{Hall, 391001, 391040},    {QuestBoard, 391101, 391130},
                   {Embassy, 391201, 391220}, {TrainingGround, TrainingWindow, 391320},
                   {WarDrum, 391351, 391370}, {BuildingKind::Storage, StoreWindow, 391415},
                   {Wood, 391601, 391620},    {Ore, 391651, 391670},
                   {Crystal, 391701, 391720}, {Food, 391751, 391770}};
    for (const auto& [kind, id, cost] : windows)
    {
        SCOPED_TRACE(id);
        BuildingWindowRegistry::Instance().OpenFor({kind});
        PlayFor(60);
        // The windows share one numbering, counted from the window's id: the level is at +3, three
        // more texts are at +4 to +6, the build button is at +7 and the requirement at +13. For
        // the storehouse, 391401 gives 391404 and 391408, the ids of StoreLevel and BuildStore.
        // The costs have an id of their own.
        EXPECT_EQ(Read(id + 3) + u", " + ReadAll({cost, cost + 1, cost + 2, cost + 3}) + u", " +
                      ReadAll({id + 4, id + 5, id + 6}),
                  kind == Hall ? grows : begins);
        EXPECT_EQ(Read(id + 13).ends_with(needsHall), kind != Hall);
        Press(id + 7);
        EXPECT_TRUE(buildings.IsOrdered({kind}));
        // The order is taken back, and the answer awaited, before the next window opens; otherwise
        // orders would pile up from one turn to the next.
        buildings.CancelOrder({kind});
        PlayUntil([&] { return !buildings.IsOrdered({kind}); });
    }
}

TEST_F(BuildingWindowsTest, AThingIsUsedUpByTheWorkAndFreeAgainWhenItIsRefused)
{
    constexpr BuildingId shrine{BuildingKind(102)};
    BuildingManager& buildings = GetGuild().GetBuildingManager();
    buildings.Upgrade({BuildingKind::Hall});
    buildings.Build(shrine.Kind);
    PlayUntil([&] { return buildings.GetLevel(shrine) == 1; });
    Carry({Make(Bun), Make(Bun)});
    buildings.Upgrade(shrine);
    buildings.Upgrade(shrine); // which the server refuses
    // Each of the two calls locks a bun at once, before the server has answered either.
    EXPECT_TRUE(FindThing(Bag(0))->IsLocked() && FindThing(Bag(1))->IsLocked());
    PlayFor(200);
    // Joined, the two places hold a single bun, and the next line finds it in the second. The
    // granted order has taken the first bun, and the refusal has unlocked the other.
    EXPECT_EQ(Describe(Bag(0)) + Describe(Bag(1)), "8003x1");
    EXPECT_FALSE(FindThing(Bag(1))->IsLocked());
}

TEST_F(BuildingWindowsTest, AShrineHasTheKeeperThatTheMasterChooses)
{
    Press(StorePicture);
    Press(Shrines);
    EXPECT_FALSE(Widget(StoreWindow).IsVisible());
    // The reference is held across a refresh that brings nothing new. It stays valid only if the
    // window keeps its widget instead of making another with the same id.
    const UI::ElementRef<> look(Widget(FirstLook));
    ConsortiaNoticeRegister::Instance().NotifyDataChanged();
    PlayFor(60);
    EXPECT_TRUE(look) << "he may be about to click it";
    Press(FirstLook);
    EXPECT_FALSE(Widget(ChooseKeeper).IsEnable());
    const auto readCost = [this] { return ReadAll({ShrineCost, ShrineCost + 1, ShrineCost + 2, ShrineCost + 3}); };
    EXPECT_EQ(readCost(), u"100 60 10 50");
    Press(BuildShrine);
    PlayUntil([] { return GetLevel(BuildingKind(102)) == 1; });
    PlayFor(60);
    EXPECT_EQ(readCost(), u"200 120 30 100");
    Press(ChooseKeeper);
    PlayFor(200);
    UI::As<UI::GUIListBox>(&Widget(Candidates))->ActiveList(0);
    Press(Assign);
    PlayFor(200);
    EXPECT_EQ(Read(KeeperName), GetHero().GetName());
    PressKey(VK_RETURN);
    Press(StepDown);
    PlayFor(200);
    EXPECT_EQ(Read(KeeperName), u"");
}

TEST_F(BuildingWindowsTest, OnlyWhatHeHasSeenIsUsedOrStopped)
{
    BuildingManager& buildings = GetGuild().GetBuildingManager();
    buildings.Upgrade({BuildingKind::Hall});
    PlayUntil([] { return GetLevel(BuildingKind::Hall) == 2; });
    Press(StorePicture);
    Press(BuildStore);
    Press(SiteButton);
    Carry({Make(Hourglass, 5)});
    Press(Hurry);
    // The help window was opened for five hourglasses, and now there are three. Pressing its
    // button must use none of them, since the choice was made for a stack that has changed.
    World->Get<PracticeThings>().Change(Bag(0), Make(Hourglass, 3));
    PlayUntil([this] { return Describe(Bag(0)) == "8150x3"; });
    UI::IGUIElement& use = *Widget(FirstHelp).FindChild("UseItemBtn");
    use.OnEvent({.Element = &use, .Notice = UI::GUINotice::Clicked});
    PlayFor(200);
    EXPECT_EQ(Describe(Bag(0)), "8150x3");

    Press(Stop);
    ASSERT_TRUE(GetMessageBox().IsVisible());
    PlayUntil([] { return GetLevel(BuildingKind::Storage) == 1; });
    // The question was about the work on level 1, which is done by now, while the same building is
    // at work on level 2. The late Return must not stop this new order, so the site still reads
    // 1->2.
    buildings.Upgrade({BuildingKind::Storage});
    PlayFor(200);
    PressKey(VK_RETURN);
    PlayFor(200);
    EXPECT_EQ(ReadSites() + Read(Level), u"Storehouse   1->2");
}

TEST_F(BuildingWindowsTest, TwoWishesBeforeTheFirstAnswerAreOneOrder)
{
    BuildingManager& buildings = GetGuild().GetBuildingManager();
    // Nothing is played between the rounds, so the second one is asked before any answer to the
    // first. The four calls must leave one hall and one storehouse, and no order may remain once
    // these are built.
    for (int32_t i = 0; i < 2; ++i)
    {
        buildings.Upgrade({BuildingKind::Hall});
        buildings.Build(BuildingKind::Storage);
    }
    Press(SiteButton);
    PlayFor(200);
    EXPECT_EQ(ReadSites(), u"Guild hall  Storehouse ");
    PlayUntil([] { return GetLevel(BuildingKind::Storage) == 1; });
    PlayFor(200);
    EXPECT_EQ(ReadSites(), u"   ");
}

TEST_F(BuildingWindowsTest, TheyEndWithTheGuild)
{
    Press(Training);
    Press(SiteButton);
    Press(Hurry);
    GetGuild().QuitConsortia();
    PlayUntil([] { return !GetGuild().HasConsortia(); });
    PlayFor(200);
    for (const int32_t window : {TrainingWindow, Site, Help})
    {
        EXPECT_FALSE(Widget(window).IsVisible()) << window;
    }
}
