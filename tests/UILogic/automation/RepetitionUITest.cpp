/*
 * Tells the client how long a team's instance still runs and reads what the window and the
 * messages make of it. The second test goes the other way and catches the request that a team
 * leader sends to the server.
 */
#include "logic/automation/RepetitionLogic.h"
#include "tests/logic/team/TellTeam.h"
#include "tests/records/TellGame.h"
#include "tests/SteppingScreen.h"
#include "tests/UILogic/service/ServiceGame.h"
#include "UILogic/automation/RepetitionUI.h"

namespace
{
class RepetitionUITest : public SteppingScreen, public ServiceGame
{
protected:
    static void TellTime(uint8_t code, uint32_t seconds)
    {
        TellGame(RepetitionSync{RepetitionSync::State(code), seconds});
    }
    static bool IsShown() { return RepetitionUI::Instance().IsShown(); }
};
}

TEST_F(RepetitionUITest, TheTimeRunsOutBeforeHisEyes)
{
    constexpr uint8_t over = 0, runs = 2;
    const auto read = [this] { return Widget("RemainTimeText").GetText(); };
    PlayFor(1000);
    // Throws away earlier messages, so that the checks below see just the new ones.
    TakeTold();
    TellTime(runs, 125);
    EXPECT_EQ(read(), u"|cff00ff00Time left: 2 min 5 s");
    // 125 s less 62 leaves 63, still above the last minute.
    PlayFor(62'000);
    EXPECT_TRUE(TakeTold().empty()) << "before the last minute";
    PlayFor(5000);
    EXPECT_EQ(TakeTold(), u"|cffff0000Time left: 60");
    // 58 s are left by now, and the beginning "0 min 5" fits anything from 50 to 59.
    EXPECT_TRUE(read().starts_with(u"|cffff0000Time left: 0 min 5"));
    TellGame(RepetitionProgress{1, 3});
    PlayFor(10'000);
    EXPECT_TRUE(Widget("ProgressText").GetText().ends_with(u"1/3")) << "as long as he is there";
    EXPECT_FALSE(Widget("ActivateBn").IsVisible()) << "he leads no team";
    TellTime(over, 0);
    EXPECT_FALSE(IsShown());
    TakeTold();
    PlayFor(10'000);
    EXPECT_TRUE(TakeTold().empty());

    TellTime(runs, 7);
    EXPECT_TRUE(IsShown());
    // Longer than the 7 s left: it warns at 5 and at 0, and the window closes without word from
    // the server.
    PlayFor(9000);
    EXPECT_EQ(TakeTold(), u"|cffff0000Time left: 5|cffff0000Time left: 0");
    EXPECT_FALSE(IsShown());
}

TEST_F(RepetitionUITest, TheLeaderBeginsItForHisTeam)
{
    constexpr uint32_t team = 77;
    std::vector<std::byte> wish;
    Server.SetKnownIds({}); // the team is none of the server's
    Server.On<RepetitionRequest>([&](const RepetitionRequest& request) { wish = WriteRecord(request); });
    const uint32_t leader = GetHero().GetRoleId();
    TellTeam(team, leader, {{leader}});
    RepetitionLogic::Instance().RequestActivate();
    PlayUntil(
        [&]
        {
            // Holds the server while the wish is read, since its handler writes to it.
            const auto pause = Server.Pause();
            return !wish.empty();
        });
    EXPECT_EQ(wish, WriteRecord(RepetitionRequest{leader, team}));
}
