#include "practice/server/Sounds.h"
#include "Show/sound/BGMPlayer.h"
#include "tests/session/PracticeGame.h"

#include <algorithm>

using SoundsTest = PracticeGame;

TEST_F(SoundsTest, TheHeroHearsWhatHappensToHim)
{
    const auto listen = [](size_t samples)
    {
        std::vector<float> heard(samples);
        BGMPlayer::Instance().GetAudio()->Render(heard);
        return std::ranges::max(heard);
    };
    EnterWorld();
    BGMPlayer::Instance().StopMusic();
    using enum PracticeSound;
    for (PracticeSound sound : {Bite, Growl, Fall, Death, Chant, Level, QuestTaken, QuestDone, PickedUp, Coins})
    {
        SCOPED_TRACE(int(sound));
        constexpr size_t longest = 8 * OGGWAVAudioManager::MemoryRate;
        listen(longest); // until the one before is over
        EXPECT_EQ(listen(1000), 0);
        PlaySound(*World, sound);
        PlayUntil([&] { return listen(1000) > 0.001f; });
    }
}
