/*
 * Plays the activity list as a player meets it: the server's clock is set, the map's button
 * clicked, and the rows compared as one line of text. The helpers turn the list into strings, so
 * that a single comparison covers order, colour and content. The order of steps matters: the clock
 * has to be set before the panel opens, and the panel opens after the server's answer. The last
 * test leaves the panel aside and asks the practice server itself to let the hero in.
 */
#include "core/message/LongestAnswer.h"
#include "gui/layout/UILoader.h"
#include "gui/widget/GUIListBox.h"
#include "Lib_Base/Inc/TimeTools.h"
#include "logic/activity/ActivitiesManager.h"
#include "logic/bag/BagManage.h"
#include "practice/land/CavePlaces.h"
#include "practice/server/Fighters.h"
#include "practice/server/Guides.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/WorkGame.h"
#include "UILogic/activity/ActivityPanelUI.h"

namespace
{
constexpr int32_t MapButton = 900508, StarHeader = 363001, TimeHeader = 363002, LevelHeader = 363004, Giver = 363006,
                  SoonBox = 363020, Rows = 363030;

class ActivityPanelUITest : public SteppingScreen, public WorkGame
{
protected:
    // The last argument replaces a zone that is already set, so the hours below do not depend on
    // the machine's own.
    ActivityPanelUITest() { setenv("TZ", "UTC0", 1); }
    // The server's time outlives a test, so the pretended date is taken back for whatever runs
    // next.
    ~ActivityPanelUITest() override { TimeTools::SetServerTime(TimeTools::Now()); }

    UI::GUIListBox& GetRows() { return *UI::As<UI::GUIListBox>(Interface.FindElementByID(Rows)); }
    // Their numbers, and what stands in that column: the stars have the first five.
    std::string ListRows(size_t column)
    {
        PlayFor(60);
        std::string text;
        for (int32_t row = 0; row < GetRows().GetListCount(); ++row)
        {
            const UI::GUIListItem& item = *GetRows().GetListItem(row);
            text += Format("%s%d %s", row == 0 ? "" : ", ", item.GetID(),
                           WideToUtf8(item.GetChildren()[column]->GetText()).c_str());
        }
        return text;
    }
    std::string ListStars()
    {
        // A lit star is known by its piece of the texture, so the texts in the same row drop out
        // of the count.
        const UI::GUIRect lit = UILoader::Instance().GetTemplate("T_ActivityStar1_").GetSource();
        std::string stars;
        for (int32_t row = 0; row < GetRows().GetListCount(); ++row)
        {
            const auto isLit = [=](const UI::IGUIElement* star) { return star->GetTextureRect() == lit; };
            stars += Format(" %u", uint32_t(std::ranges::count_if(GetRows().GetListItem(row)->GetChildren(), isLit)));
        }
        return stars;
    }
    void Open(const char* time)
    {
        TimeTools::SetServerTime(TimeTools::ParseDateTimeText(time));
        Click(Widget(MapButton));
        PlayUntil([] { return ActivityPanelUI::Instance().IsShown(); });
    }
    std::string Sort(int32_t header, size_t column)
    {
        // Half a second keeps this click apart from the one before.
        PlayFor(500);
        Click(Widget(header));
        return ListRows(column);
    }
};
}

TEST_F(ActivityPanelUITest, TheListTellsWhatIsOn)
{
    Open("2009-1-3 12:0:0"); // a Saturday
    // At 12:00 the market (9:05-21:30) and the wolves (all day) are on and come first in white;
    // the watch (20:00-1:00) is grey and last.
    EXPECT_EQ(ListRows(6), "3 |cffffffffMarket day, 1 |cffffffffWolves at the wall, 2 |cff888888The night watch");
    EXPECT_EQ(ListStars(), " 3 2 4");
    EXPECT_EQ(ListRows(8), "3 |cffffffffNo limit, 1 |cffffffffNo limit, 2 |cff8888880/3");
    // Pairs of activity and times done: 2 reaches its limit of 3 and turns green, 1 has no limit
    // and shows its bare count, 3 is not named and stays as it was.
    TellGame(ActivityCounts{{{1, 1}, {2, 3}}});
    // Most stars first, 4 3 2, although the leading activity is not on.
    EXPECT_EQ(Sort(StarHeader, 8), "2 |cff888888|cff00ff003/3, 3 |cffffffffNo limit, 1 |cffffffff1");
    EXPECT_EQ(Sort(TimeHeader, 5), "1 |cffffffffAll day, 2 |cff88888820:00-1:00, 3 |cffffffff9:05-21:30");
    // A second click on the same header turns 1, 2, 3 round. The column read here is the level,
    // but the order is still by time.
    EXPECT_EQ(Sort(TimeHeader, 7), "3 |cffffffff≥5, 2 |cff888888≥5, 1 |cffffffff≥1");
    // The box drops the watch, which is not on at noon, and keeps the order of the others.
    Click(Widget(SoonBox));
    EXPECT_EQ(ListRows(7), "3 |cffffffff≥5, 1 |cffffffff≥1");
    Click(Widget(MapButton));
    EXPECT_FALSE(ActivityPanelUI::Instance().IsShown());
}

TEST_F(ActivityPanelUITest, NoLateAnswerOpensIt)
{
    Keep(ActivityRequest::Identifier);
    Click(Widget(MapButton));
    TakeKept();
    // By now the click has waited 100 ms longer than an answer may take, so the counts that follow
    // must not open the panel.
    PlayFor(LongestAnswer + 100);
    TellGame(ActivityCounts());
    EXPECT_FALSE(ActivityPanelUI::Instance().IsShown());
}

TEST_F(ActivityPanelUITest, ASecondClickLeadsToTheGiver)
{
    Open("2009-1-3 0:30:0");
    EXPECT_EQ(ListRows(7), "2 |cffffffff≥5, 1 |cffffffff≥1, 3 |cff888888≥5") << "it began on Friday";
    const glm::vec2 place = GetHero().GetGroundPosition();
    // The first click on a row picks it and shows its giver; the hero stays where he is until the
    // same row is clicked again.
    Click(*GetRows().GetListItem(1));
    PlayFor(1000);
    EXPECT_EQ(Read(Giver), u"|cff8fd0f5Keeper Lan");
    EXPECT_EQ(GetHero().GetGroundPosition(), place);
    Click(*GetRows().GetListItem(1));
    PlayFor(10'000);
    EXPECT_LT(glm::distance(GetHero().GetGroundPosition(), {6, 8}), 1);
    Click(*GetRows().GetListItem(0));
    PlayFor(60);
    // A click on the giver's name leads to him too. The 5 points reach from the widget's corner
    // into the text.
    ClickAt(Widget(Giver).GetRect().GetPosition() + UI::GUIPoint{5, 5});
    PlayFor(10'000);
    EXPECT_LT(glm::distance(GetHero().GetGroundPosition(), {12, -13}), 1);
}

// The server's year begins at midnight, on a Saturday.
TEST_F(ActivityPanelUITest, TheNightWatchIsThereAtItsTime)
{
    constexpr uint32_t menu = 3, watch = 34, largerBag = 8130;
    const auto askForIt = [&](const char* zone)
    {
        // In this notation UTC-12 lies 12 hours ahead of UTC: the server's midnight becomes noon,
        // outside 20:00-1:00, while UTC0 leaves it at 0:00, inside.
        setenv("TZ", zone, 1);
        tzset();
        GoTo(MeadowPlaces::Trainer - glm::vec2(3, 0));
        SendRecord(MenuRequest{.Npc = Trainer, .Function = menu, .Path = {menu, watch}});
        PlayFor(5000);
        return GetHero().GetGroundPosition() == CavePlaces::Arrival;
    };
    EXPECT_FALSE(askForIt("UTC-12"));
    // The fight below needs the cave, so a refusal ends the test here.
    ASSERT_TRUE(askForIt("UTC0"));
    for (uint32_t wolf = 3201; wolf <= 3206; ++wolf) // in two packs
    {
        World->Get<PracticeFighters>().Hurt(wolf, 1000);
    }
    PlayUntil([=] { return BagManage::Instance().CountThings(largerBag) == 1; });
    EXPECT_EQ(World->Get<PracticeGuides>().CountToday(PracticeActivity::NightWatch), 1);
}
