/*
 * Pulls the sound out of the player by hand while the game goes from login into the world,
 * compares it sample by sample with the login music, and then enters maps to hear it change and
 * fall silent.
 */
#include "core/config/ClientConfig.h"
#include "game/StateMachineManager.h"
#include "platform/Files.h"
#include "practice/server/World.h"
#include "Show/sound/BGMPlayer.h"
#include "Show/sound/SystemSoundManager.h"
#include "tests/session/PracticeGame.h"

using LoginMusicTest = PracticeGame;

TEST_F(LoginMusicTest, GoesOnUntilAMapBringsItsOwn)
{
    auto listen = [](size_t samples)
    {
        std::vector<float> heard(samples);
        BGMPlayer::Instance().GetAudio()->Render(heard);
        return heard;
    };
    ServeWorld(Server);
    ClientConfig::Instance().SetParameter(u"autoenter", u"1");
    LogIn();
    std::vector<float> heard;
    PlayUntil(
        [&]
        {
            std::ranges::copy(listen(200), std::back_inserter(heard));
            return Machine.GetCurrentState() == &Machine.GetMainState();
        });
    std::ranges::copy(listen(20'000), std::back_inserter(heard));
    // Left and right samples alternate, so a frame takes two floats and heard[2 * i] is the left
    // one of frame i.
    std::vector<AudioFrame> music(heard.size() / 2);
    AudioFile::Open(*Files::Read("Mod/BGM/login.ogg"))->Read(music);
    for (size_t i = 0; i < music.size(); ++i)
    {
        // The 16-bit sample is brought to the range of -1 to 1 and then lowered: 16384 gives 0.5
        // and then 0.375.
        ASSERT_NEAR(heard[2 * i], music[i].Left / 32768.0f * 0.75f, 0.0001f) << i;
    }

    SystemSoundManager::Instance().OnMapEntered(1);
    listen(10'000); // the one fades out, the other begins
    EXPECT_GT(std::ranges::max(listen(10'000)), 0.01f);
    SystemSoundManager::Instance().OnMapEntered(1000);
    listen(10'000);
    EXPECT_EQ(std::ranges::max(listen(10'000)), 0);

    EXPECT_TRUE(SystemSoundManager::Instance().PlaySound(1));
    EXPECT_GT(std::ranges::max(listen(10'000)), 0.01f);
}
