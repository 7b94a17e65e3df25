#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Singleton.h"

#include <gtest/gtest.h>

namespace
{
// Each test is a game of its own, and fails when it asks for what has ended.
class SingletonCheck : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo&) override
    {
        ClientConfig::Destroy(); // the size of the picture and the host's parameters are those of the last game
        AnySingleton::StartNextGame();
    }
    void OnTestEnd(const testing::TestInfo&) override
    {
        const char* call = AnySingleton::TakeLateCall();
        EXPECT_FALSE(call) << call << " was called after its end";
    }
};
}

int main(int argc, char** argv)
{
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("ALSOFT_DRIVERS", "null", 0); // they play no music to whoever runs them
    testing::InitGoogleTest(&argc, argv);
    if (!GTEST_FLAG_GET(shuffle) && GTEST_FLAG_GET(random_seed) == 0)
    {
        GTEST_FLAG_SET(random_seed, 1); // the same game each time; --gtest_shuffle plays others, and tells their seed
    }
    testing::UnitTest::GetInstance()->listeners().Append(new SingletonCheck);
    return RUN_ALL_TESTS();
}
