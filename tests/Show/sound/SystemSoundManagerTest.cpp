/*
 * Plays music and sounds through SystemSoundManager and BGMPlayer and measures what comes out. The
 * fixture writes the configuration and wave files of constant level, then has the configuration
 * read; the tests change maps, volumes or muting and render audio with GetLevel, so that a
 * percentage tells which files sound and how loud. The manager is a singleton, so the test of the
 * settings file destroys it and loads a new one.
 */
#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Files.h"
#include "practice/formats/WavFile.h"
#include "Show/sound/BGMPlayer.h"
#include "Show/sound/SoundConfig.h"
#include "Show/sound/SystemSoundManager.h"
#include "tests/GameFolder.h"

#include <cmath>
#include <gtest/gtest.h>

namespace
{
class SoundTest : public testing::Test
{
protected:
    // Each file sounds at a level of its own, in percent.
    SoundTest()
    {
        Folder.Write("config.ini", "[SYSTEM]\nSOUND=1\nLocals=en\n");
        // Map 6 is listed twice, with 30 and 50; the later entry wins.
        Folder.Write("Localization/en/Settings/Sys/Sound/BGM.xml",
                     "<BGM><Login Music='10.wav'/><Main><Map ID='5' Music='20.wav'/><Map ID='6' Music='30.wav'/>"
                     "<Map Music='40.wav'/><Map ID='6' Music='50.wav'/><Map ID='7' Music='missing.ogg'/></Main></BGM>");
        Folder.Write("Mod/Sound/SoundFiles.ini", "[FileNum]\nNum=1200\n[SoundFiles]\n000=4.wav\n002=8.wav\n");
        for (const char* file : {"BGM/10.wav", "BGM/20.wav", "BGM/50.wav", "Sound/4.wav", "Sound/8.wav"})
        {
            // "BGM/10.wav" gives 10 and samples of 3276, a tenth of the full 32767.
            std::vector<int16_t> samples(3200, int16_t(std::atoi(std::strchr(file, '/') + 1) * 327.67f));
            Folder.Write(std::string("Mod/") + file, MakeWavFile(samples, 32'000, 1));
        }
        ClientConfig::Instance().Reload();
        SoundConfig::Instance().SetUp();
    }

    // In percent, when all changes have faded in.
    float GetLevel()
    {
        std::array<float, 2 * 3000> samples;
        BGMPlayer::Instance().GetAudio()->Render(samples);
        // Rounding to tenths of a percent hides what the whole-number samples lose: 9.998 becomes
        // 10.
        return std::round(samples.back() * 1000) / 10;
    }

    void WriteSettings(std::initializer_list<float> volumes, bool muted)
    {
        ByteWriter writer;
        for (float volume : volumes)
        {
            writer.Write(volume);
            // The flag sits in the lowest byte. The other three are filled, so a reader that took
            // the whole word would find even an unmuted flag set.
            writer.Write(uint32_t(muted) | 0xABCDEF00);
        }
        Folder.Write(SettingsFile, {reinterpret_cast<const char*>(writer.GetData().data()), writer.GetSize()});
    }

    static constexpr char SettingsFile[] = "Localization/en/Settings/User/Sound.dat";
    GameFolder Folder;
    // Bound before the constructor body runs and never bound again: after
    // SystemSoundManager::Destroy a test must go on with the new Instance.
    SystemSoundManager& Sound = SystemSoundManager::Instance();
};
}

TEST_F(SoundTest, EachMapHasItsMusic)
{
    Sound.SetMusicVolume(1);
    Sound.PlayLoginMusic();
    EXPECT_EQ(GetLevel(), 10);
    // Maps 8 and 7 have no music to play, and entering them silences what the map before had.
    const std::pair<int32_t, float> maps[] = {{5, 20}, {6, 50}, {8, 0}, {5, 20}, {7, 0}, {0, 0}};
    for (auto [map, level] : maps)
    {
        Sound.OnMapEntered(map);
        EXPECT_EQ(GetLevel(), level) << map;
    }
    Sound.OnMapEntered(5);
    // The manager is not told of this stop, so the silence after entering map 5 again shows that
    // it leaves the same map's music alone.
    BGMPlayer::Instance().StopMusic();
    Sound.OnMapEntered(5); // does not begin anew
    EXPECT_EQ(GetLevel(), 0);
}

TEST_F(SoundTest, WhatThePlayerSetsHoldsAtOnce)
{
    Sound.PlayLoginMusic();
    // The gain is 0.5 + volume / 2: the initial volume 0.5 gives 10 * 0.75 = 7.5, and volume 0
    // still leaves half. Silence takes muting.
    EXPECT_EQ(GetLevel(), 7.5f);
    Sound.SetMusicVolume(0);
    EXPECT_EQ(GetLevel(), 5);
    Sound.SetMusicMuted(true);
    Sound.SetMusicVolume(1);
    EXPECT_EQ(GetLevel(), 0);
    Sound.PlayLoginMusic();
    EXPECT_EQ(GetLevel(), 0);
    Sound.SetMusicMuted(false);
    EXPECT_EQ(GetLevel(), 10);

    BGMPlayer::Instance().LoadSoundList();
    Sound.SetSound3Volume(1);
    EXPECT_TRUE(Sound.PlaySound(1)); // has none
    EXPECT_TRUE(Sound.PlaySound(2));
    // Music at 10 and 8.wav at 8 add up.
    EXPECT_EQ(GetLevel(), 18);
    // Refused, though the ini file gives Num as 1200.
    EXPECT_FALSE(Sound.PlaySound(999));
    Sound.PlaySound(0);
    Sound.SetSound3Muted(true);
    EXPECT_FALSE(Sound.PlaySound(0));
    // Sound 0 had begun before the muting and is cut off too; more than 10 would mean that it went
    // on.
    EXPECT_EQ(GetLevel(), 10);
}

TEST_F(SoundTest, VolumesOutsideTheRangeAreRefused)
{
    for (float wrong : {1.0001f, -0.0001f, NAN, INFINITY})
    {
        // The || stops at the first true, so the four setters are tried as long as each one
        // refuses.
        EXPECT_FALSE(Sound.SetMusicVolume(wrong) || Sound.SetSoundVolume(wrong) || Sound.SetSound3Volume(wrong) ||
                     Sound.SetSound4Volume(wrong))
            << wrong;
    }
    // Four untouched volumes of 0.5. A NAN let in would make the sum NAN and fail the comparison.
    EXPECT_EQ(Sound.GetMusicVolume() + Sound.GetSoundVolume() + Sound.GetSound3Volume() + Sound.GetSound4Volume(), 2);
    EXPECT_TRUE(Sound.SetMusicVolume(1.000001f)); // counted up in steps
    EXPECT_EQ(Sound.GetMusicVolume(), 1);
}

TEST_F(SoundTest, SettingsAreKeptUnlessTheyCannotBe)
{
    Sound.SetMusicVolume(0.25f);
    Sound.SetSound4Volume(1);
    Sound.SetSoundMuted(true);
    Sound.Release();
    SystemSoundManager::Destroy();
    // Four pairs of volume and flag, at 4 + 4 bytes.
    EXPECT_EQ(Files::Read(SettingsFile)->size(), 32u);
    auto load = []() -> SystemSoundManager&
    {
        SystemSoundManager::Destroy();
        SystemSoundManager::BeginAnew().Load();
        return SystemSoundManager::Instance();
    };
    auto getVolumes = [](const SystemSoundManager& sound)
    {
        return std::vector{sound.GetMusicVolume(), sound.GetSoundVolume(), sound.GetSound3Volume(),
                           sound.GetSound4Volume()};
    };
    SystemSoundManager& kept = load();
    EXPECT_EQ(getVolumes(kept), (std::vector{0.25f, 0.5f, 0.5f, 1.0f}));
    EXPECT_TRUE(kept.IsSoundMuted() && !kept.IsMusicMuted());

    // The file holds the gain: 0.625 is read as 0.25, since 0.5 + 0.25 / 2 = 0.625. So 0.4 and 1.5
    // lie outside 0.5 to 1 and, like NAN, leave the initial 0.5.
    WriteSettings({0.4f, NAN, 1.5f, 0.625f}, true);
    EXPECT_EQ(getVolumes(load()), (std::vector{0.5f, 0.5f, 0.5f, 0.25f}));
    WriteSettings({0.625f, 0.625f}, false); // cut short
    // The two pairs that are there count; the other volumes stay at 0.5.
    EXPECT_EQ(getVolumes(load()), (std::vector{0.25f, 0.25f, 0.5f, 0.5f}));
}

TEST_F(SoundTest, SwitchedOffEverythingIsSilent)
{
    Folder.Write("config.ini", "[SYSTEM]\nSOUND=0\nLocals=en\n");
    // The fixture has already read SOUND=1, so the file must be read again.
    ClientConfig::Instance().Reload();
    BGMPlayer& player = BGMPlayer::Instance();
    EXPECT_EQ(player.GetAudio(), nullptr);
    player.LoadSoundList();
    EXPECT_FALSE(player.PlayMusic("10.wav", true) || player.StopMusic() || player.SetMusicVolume(1) ||
                 player.PlaySound(0, 1, false) || player.StopSound(0));
}
