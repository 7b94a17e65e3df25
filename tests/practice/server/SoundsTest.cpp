/*
 * Plays sounds in the practice world and renders the audio itself to hear them: each must rise
 * above silence and be over after the longest time allowed.
 */
#include "practice/server/Field.h"
#include "practice/server/Fighters.h"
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
    const auto expectSound = [&]
    {
        // Rendering uses the samples up, so each try hears the next 1000, until one is louder than
        // 0.001.
        PlayUntil([&] { return listen(1000) > 0.001f; });
        constexpr size_t longest = 8 * OGGWAVAudioManager::MemoryRate;
        listen(longest); // until it is over
        EXPECT_EQ(listen(1000), 0);
    };
    listen(1000); // the music fades out
    for (PracticeSound sound : {Bite, Growl, Fall, Chant, Level, QuestTaken, QuestDone, PickedUp, Coins, Swallow})
    {
        SCOPED_TRACE(int(sound));
        PlaySound(*World, sound);
        expectSound();
    }
    // Here no sound is asked for; the blow itself must cause one.
    World->Get<PracticeFighters>().Hurt(World->GetPlayerId(), 1000);
    expectSound();
}
