/*
 * Plays the logo state under a listener for finished effects, and checks that the log names no
 * missing file, that two effects end in the expected order, and that an object is gone once the
 * state is left.
 */
#include "game/StateMachineManager.h"
#include "Show/GraphicsManager.h"
#include "tests/session/PracticeGame.h"

using LoginFiguresTest = PracticeGame;

// Their table is edited by hand.
TEST_F(LoginFiguresTest, NobodyIsMissingAndTheMissileHits)
{
    struct Ends : ShowLayerEvent
    {
        void OnEffectFinished(uint32_t, uint32_t source) override { Sources.push_back(source); }
        std::vector<uint32_t> Sources;
    } ends;
    ShowLayerEventList::Instance().Add(&ends);
    testing::internal::CaptureStderr();
    Machine.SetState(&Machine.GetLogoState());
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_EQ(log.find("/Mod/"), std::string::npos) << "a file is missing: " << log;
    PlayUntil([&] { return ends.Sources.size() == 2; });

    // Numbers are counted down from NoObject: NoObject - 1, then - 2, then - 3.
    constexpr uint32_t warrior = ShowLayerEvent::NoObject - 1, mage = warrior - 1, monster = mage - 1;
    EXPECT_EQ(ends.Sources, (std::vector{mage, monster})) << "the flight, and what it ends in";
    Machine.SetState(nullptr);
    EXPECT_FALSE(GraphicsManager::Instance().FindObject(warrior));
}
