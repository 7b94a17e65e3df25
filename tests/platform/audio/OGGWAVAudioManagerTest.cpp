/*
 * Plays WAV files written into a game folder and judges the manager by the samples that come out.
 * With the memory output a test pulls the sound itself through Listen, so it can skip stretches of
 * sound without waiting for them. The AudioThread tests install the speakers output and steer
 * OpenAL Soft to its wave or null backend through environment variables, which must be set before
 * Install. The wave backend writes card.wav, and the tests poll that file to learn what was
 * played.
 */
#include "platform/audio/OGGWAVAudioManager.h"
#include "practice/formats/WavFile.h"
#include "tests/GameFolder.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>

namespace
{
constexpr int32_t Rate = OGGWAVAudioManager::MemoryRate;

class AudioTest : public testing::Test
{
protected:
    AudioTest() { EXPECT_TRUE(Audio.Install(OGGWAVAudioManager::Output::Memory)); }

    // As long as `seconds`, at `level` all the time.
    void WriteLevel(const char* file, float seconds, float level)
    {
        // The level comes out a little lower than asked: 0.5 becomes 16383, heard as 16383 / 32768
        // = 0.49997. Comparisons with levels above zero therefore allow 0.001.
        std::vector<int16_t> samples(size_t(seconds * Rate), int16_t(level * 32767));
        Folder.Write(file, MakeWavFile(samples, Rate, 1));
    }

    // What sounds on the left side next.
    std::vector<float> Listen(float seconds)
    {
        std::vector<float> both(2 * size_t(seconds * Rate)), left;
        Audio.Render(both);
        for (size_t i = 0; i < both.size(); i += 2)
        {
            left.push_back(both[i]);
        }
        return left;
    }
    // The same once what has changed just now has faded in or out.
    float GetLevel()
    {
        // Each call moves the sound on by about 0.101 seconds, which counts against sounds that do
        // not repeat.
        Listen(0.1f);
        return Listen(0.001f)[0];
    }

    GameFolder Folder;
    OGGWAVAudioManager Audio;
};

float GetLargestStep(const std::vector<float>& samples)
{
    float largest = 0;
    for (size_t i = 1; i < samples.size(); ++i)
    {
        largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
    }
    return largest;
}
}

TEST_F(AudioTest, MusicRepeatsWithoutASeam)
{
    std::vector<int16_t> wave(size_t(Rate * 0.7f));
    for (size_t i = 0; i < wave.size(); ++i)
    {
        wave[i] = int16_t(10'000 * std::sin(i * 2 * M_PI * 70 / double(wave.size())));
    }
    Folder.Write("wave.wav", MakeWavFile(wave, Rate, 1));
    ASSERT_TRUE(Audio.PlayMusic("wave.wav", true));
    // Five seconds hold the 0.7 second file seven times and a bit. A sample lost or added at a
    // joint would shift what follows by more than the 0.0001 allowed.
    std::vector<float> heard = Listen(5);
    for (size_t i = 0; i < heard.size(); ++i)
    {
        ASSERT_NEAR(heard[i], wave[i % wave.size()] / 32768.0f, 0.0001f) << i;
    }
    ASSERT_TRUE(Audio.PlayMusic("wave.wav", false));
    Listen(0.75f);
    EXPECT_EQ(GetLevel(), 0);
}

TEST_F(AudioTest, VolumesAndStopsTakeEffectAtOnceWithoutAClick)
{
    WriteLevel("music.wav", 3, 0.5f);
    WriteLevel("sound.wav", 3, 0.25f);
    Audio.SetMusicVolume(0.5f); // before there is any
    Audio.PlayMusic("music.wav", true);
    EXPECT_NEAR(GetLevel(), 0.25f, 0.001f);
    Audio.LoadSound(7, "sound.wav");
    Audio.PlaySound(7, 0.5f, true);
    EXPECT_NEAR(GetLevel(), 0.375f, 0.001f);

    // Each change builds on the one before. Music at 0.5 and the sound at 0.25 × 0.5 = 0.125 give
    // 0.625, then the sound goes and leaves 0.5, then nothing is left.
    const std::pair<std::function<void()>, float> changes[] = {
        {[&] { Audio.SetMusicVolume(1); }, 0.625f},
        {[&] { Audio.StopSound(7); }, 0.5f},
        {[&] { Audio.StopMusic(); }, 0},
    };
    for (const auto& [change, level] : changes)
    {
        std::vector<float> heard = Listen(0.01f);
        change();
        heard = Listen(0.1f);
        // The files are constant, so a step can only come from the change. The levels move by
        // 0.25, 0.125 and 0.5, and a fade must spread this over many samples.
        EXPECT_LT(GetLargestStep(heard), 0.01f) << level;
        EXPECT_NEAR(heard.back(), level, 0.001f);
    }
}

TEST_F(AudioTest, ASoundMakesRoomForNewOnesUnlessItIsALoop)
{
    WriteLevel("loop.wav", 0.2f, 0.5f);
    WriteLevel("tone.wav", 0.5f, 0.25f);
    WriteLevel("silence.wav", 0.5f, 0);
    auto play = [&](uint32_t number, const char* file)
    {
        Audio.LoadSound(number, file);
        Audio.PlaySound(number, 1, file == std::string("loop.wav"));
    };
    play(0, "loop.wav");
    play(1, "tone.wav");
    for (uint32_t i = 2; i < 200; ++i)
    {
        play(i, "silence.wav");
    }
    EXPECT_NEAR(GetLevel(), 0.75f, 0.001f);
    // One sound more than the 200 before takes the place of the tone, the oldest that does not
    // loop. Only about 0.2 of its 0.5 seconds have passed by the next check, so it did not end by
    // itself.
    play(200, "silence.wav");
    EXPECT_NEAR(GetLevel(), 0.5f, 0.001f);
    for (uint32_t i = 201; i < 300; ++i)
    {
        play(i, "silence.wav");
    }
    play(300, "tone.wav");
    EXPECT_NEAR(GetLevel(), 0.75f, 0.001f);
    Listen(0.5f);
    EXPECT_NEAR(GetLevel(), 0.5f, 0.001f);
}

TEST_F(AudioTest, WhatCannotBePlayedIsSilentAndLogged)
{
    Folder.Write("damaged.ogg", "OggS and nothing else");
    WriteLevel("music.wav", 1, 0.5f);
    for (const char* file : {"damaged.ogg", "missing.wav", "../music.wav"})
    {
        // Music plays before each attempt, so the silence at the end shows that a failed PlayMusic
        // also ends the old music.
        Audio.PlayMusic("music.wav", true);
        testing::internal::CaptureStderr();
        EXPECT_FALSE(Audio.PlayMusic(file, true));
        Audio.LoadSound(1, file);
        Audio.PlaySound(1, 1, true);
        Audio.PlaySound(1, 1, true);
        std::string log = testing::internal::GetCapturedStderr();
        // One line is for the music and one for the sound; playing the sound twice must not add
        // another.
        EXPECT_EQ(std::ranges::count(log, '\n'), 2) << log; // once for each
        EXPECT_EQ(GetLevel(), 0) << file;
    }
}

TEST_F(AudioTest, SoundsAndVolumesPassToAnotherSoundCard)
{
    WriteLevel("tone.wav", 1, 0.5f);
    Audio.SetMusicVolume(0.5f);
    Audio.LoadSound(1, "tone.wav");
    Audio.PlaySound(1, 1, true);
    EXPECT_NEAR(GetLevel(), 0.5f, 0.001f);
    // The new output starts silent, but the loaded sound and the volume stay: 0.5 for the sound
    // and 0.5 × 0.5 for the music make 0.75 without another LoadSound.
    ASSERT_TRUE(Audio.Install(OGGWAVAudioManager::Output::Memory));
    EXPECT_EQ(GetLevel(), 0);
    Audio.PlaySound(1, 1, true);
    Audio.PlayMusic("tone.wav", true);
    EXPECT_NEAR(GetLevel(), 0.75f, 0.001f);
}

TEST(AudioThread, PlaysAgainWhenTheSoundCardIsBack)
{
    GameFolder folder;
    folder.Write("sound.conf", "[wave]\nfile = card.wav\n");
    setenv("ALSOFT_CONF", "sound.conf", 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    folder.Write("music.wav", MakeWavFile(std::vector<int16_t>(10, 1000), Rate, 1));
    const auto isHeard = []
    {
        std::ifstream card("card.wav", std::ios::binary);
        constexpr size_t head = 100;
        const std::string sound(std::istreambuf_iterator<char>(card), {});
        return sound.find_first_not_of('\0', head) != std::string::npos;
    };
    OGGWAVAudioManager audio;
    // Either call has to open the sound card again. Sound 1 was never loaded, so in the second
    // round what is heard is the music started before the loss.
    const std::function<void()> next[] = {[&] { EXPECT_TRUE(audio.PlayMusic("music.wav", true)); },
                                          [&] { audio.PlaySound(1, 1, false); }};
    for (const auto& play : next)
    {
        std::filesystem::remove("card.wav");
        std::filesystem::create_symlink("/dev/full", "card.wav"); // fails at the first samples
        ASSERT_TRUE(audio.Install(OGGWAVAudioManager::Output::Speakers));
        EXPECT_TRUE(audio.PlayMusic("music.wav", true));
        // There is no time limit here or below, so a loss that goes unnoticed shows as a test that
        // hangs.
        while (HasSoundCard())
        {
            std::this_thread::yield();
        }
        std::filesystem::remove("card.wav");
        play();
        EXPECT_TRUE(HasSoundCard());
        while (!isHeard())
        {
            std::this_thread::yield();
        }
    }
}

TEST(AudioThread, SoundsThatAreTooLoudTogetherAreNotCutOff)
{
    GameFolder folder;
    // Float samples can exceed 1 in the file, while 16 bits would hide it. Five sounds of 30000 /
    // 32768 = 0.92 add up to 4.6, which must come out with a peak between 0.8 and 1.001.
    folder.Write("sound.conf", "[general]\nsample-type = float32\n[wave]\nfile = card.wav\n");
    folder.Write("loud.wav", MakeWavFile(std::vector<int16_t>(Rate, 30'000), Rate, 1));
    setenv("ALSOFT_CONF", "sound.conf", 1);
    setenv("ALSOFT_DRIVERS", "wave", 1);
    OGGWAVAudioManager audio;
    ASSERT_TRUE(audio.Install(OGGWAVAudioManager::Output::Speakers));
    for (uint32_t i = 0; i < 5; ++i)
    {
        audio.LoadSound(i, "loud.wav");
        audio.PlaySound(i, 1, true);
    }
    constexpr size_t head = 68, size = 25'000;
    while (std::filesystem::file_size("card.wav") < head + size * sizeof(float))
    {
        std::this_thread::yield();
    }
    std::vector<float> heard(size);
    std::ifstream("card.wav", std::ios::binary)
        .seekg(head)
        .read(reinterpret_cast<char*>(heard.data()), size * sizeof(float));
    EXPECT_GT(std::ranges::max(heard), 0.8f);
    EXPECT_LT(std::ranges::max(heard), 1.001f);
}

TEST(AudioThread, EndsWithItsMusicAndWithTheGame)
{
    setenv("ALSOFT_DRIVERS", "null", 1); // a sound card that nobody hears
    GameFolder folder;
    folder.Write("music.wav", MakeWavFile(std::vector<int16_t>(10), Rate, 1));
    OGGWAVAudioManager audio;
    ASSERT_TRUE(audio.Install(OGGWAVAudioManager::Output::Speakers));
    for (int i = 0; i < 3; ++i)
    {
        // Each later call replaces music that is still looping, and the manager is destroyed in
        // the middle of the last.
        EXPECT_TRUE(audio.PlayMusic("music.wav", true));
    }
}
