/*
 * Plays chants out in the whole interface and measures how wide the bar grows. See plays a frame
 * before it measures, so the waits in the tests are a little shorter than the time that they mean.
 * A chant ends through the game itself, through word from the server or because the player moves,
 * and Broken notes when the server is asked to break it.
 */
#include "logic/world/control/ObjectWalk.h"
#include "logic/world/object/GameObjectManager.h"
#include "practice/land/MeadowPlaces.h"
#include "practice/server/Field.h"
#include "records/SkillRecords.h"
#include "tests/records/TellGame.h"
#include "tests/UILogic/InterfaceGame.h"
#include "UILogic/hud/IntoneUI.h"

#include <atomic>

namespace
{
class IntoneUITest : public InterfaceGame
{
protected:
    IntoneUITest()
    {
        EnterWorld();
        PlayUntil([] { return GetHero().CanAct(); });
        Server.On<BreakChantRequest>([this](const BreakChantRequest& request) { Broken = request.Player; });
    }

    static Player& GetHero() { return GameObjectManager::Instance().GetMainPlayer(); }
    // How much of the bar is seen, in hundredths; nothing while there is none.
    std::optional<int> See()
    {
        PlayFor(FrameTime);
        const UI::IGUIElement& bar = *Interface.FindElementByID(121102);
        // The full bar is 220 wide, so dividing by 2.2 gives hundredths: a width of 55 gives 25.
        return bar.IsOnScreen() ? std::optional(int(std::lround(bar.GetLocalRect().GetWidth() / 2.2f))) : std::nullopt;
    }
    void Break(uint32_t id) { TellGame(ChantBreak{id}); }

    std::atomic<uint32_t> Broken = 0;
};
}

TEST_F(IntoneUITest, TheBarFillsUntilTheChantEnds)
{
    ObjectIntonate& chant = GetHero().GetIntonate();
    // Both ends must leave the bar hidden and the player idle, so the second pass can begin as the
    // first did.
    const std::function<void()> ends[] = {[&] { chant.Finish(); }, [&] { Break(GetHero().GetId()); }};
    for (const auto& end : ends)
    {
        EXPECT_EQ(See(), std::nullopt);
        chant.Start(1, 2);
        // With the frame that See plays, this is about a quarter of two seconds.
        PlayFor(480);
        EXPECT_EQ(See(), 25);
        EXPECT_EQ(GetHero().GetAction(), ObjectAction::Intonate);
        // A second start during a chant and a break for another id change nothing: after about
        // 1500 of 2000 ms the bar is at 75.
        chant.Start(1, 9);
        Break(GetHero().GetId() + 1);
        PlayFor(980);
        EXPECT_EQ(See(), 75);
        PlayFor(5000);
        EXPECT_EQ(See(), 100); // the server is late
        end();
        EXPECT_EQ(See(), std::nullopt);
        EXPECT_EQ(GetHero().GetAction(), ObjectAction::Idle);
        EXPECT_EQ(Broken, 0u);
    }
}

TEST_F(IntoneUITest, WhoWalksOffBreaksHisChant)
{
    ObjectIntonate& chant = GetHero().GetIntonate();
    const glm::vec2 ahead = MeadowPlaces::Arrival + glm::vec2(1, -1);
    ObjectWalk::Instance().WalkTo(ahead);
    PlayFor(60);
    chant.Start(1, 2); // that stops him
    PlayFor(1000);
    EXPECT_TRUE(chant.IsIntoning());
    ObjectWalk::Instance().WalkTo(ahead);
    PlayUntil([&] { return Broken == GetHero().GetId(); });
    EXPECT_EQ(See(), std::nullopt);
    EXPECT_EQ(GetHero().GetAction(), ObjectAction::Walk);

    // Cleared, so that the first break cannot satisfy the next wait.
    Broken = 0;
    PlayFor(1000);
    chant.Start(1, 9);
    World->MovePlayer(1, MeadowPlaces::Arrival); // he is elsewhere
    PlayUntil([&] { return Broken == GetHero().GetId(); });
    EXPECT_FALSE(chant.IsIntoning());
}
