/*
 * Keeps volume and muting for four channels, stores them in a file, and passes music and effects
 * on to the player with those settings. A new music volume is applied at once unless muted, while
 * an effect takes its volume at the moment it starts. Music that could not start is remembered by
 * name for another try.
 */
#include "Show/sound/SystemSoundManager.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/ByteReader.h"
#include "Lib_Base/Inc/ByteWriter.h"
#include "platform/Files.h"
#include "Show/sound/BGMPlayer.h"
#include "Show/sound/SoundConfig.h"

static std::string GetSettingsFile()
{
    return ClientConfig::Instance().GetUserSettingsPath() + "Sound.dat";
}

void SystemSoundManager::Load()
{
    auto content = Files::Read(GetSettingsFile());
    if (!content)
    {
        return;
    }
    ByteReader reader(*content);
    for (Channel* channel : Channels)
    {
        float stored = reader.Read<float>();
        if (stored >= 0.5f && stored <= 1)
        {
            channel->Stored = stored;
        }
        channel->Muted = reader.Read<bool>();
        // Save writes the flag as four bytes and only the first is read here, so three are
        // skipped.
        reader.Skip(3);
    }
    ApplyMusicVolume();
}

void SystemSoundManager::Save() const
{
    ByteWriter writer;
    for (const Channel* channel : Channels)
    {
        writer.Write(channel->Stored);
        writer.Write(uint32_t(channel->Muted));
    }
    WriteSettings(GetSettingsFile(), writer.GetData());
}

void SystemSoundManager::PlayLoginMusic()
{
    Play(SoundConfig::Instance().GetLoginMusic());
}

void SystemSoundManager::OnMapEntered(int32_t map)
{
    if (map != std::exchange(Map, map))
    {
        BGMPlayer::Instance().StopMusic();
        Play(SoundConfig::Instance().GetMapMusic(map));
    }
}

void SystemSoundManager::Play(const std::string& music)
{
    MissedMusic.clear();
    if (!music.empty())
    {
        ApplyMusicVolume(); // first, or the music begins too loud
        MissedMusic = BGMPlayer::Instance().PlayMusic(music, true) ? "" : music;
    }
}

void SystemSoundManager::PlayMissedMusic()
{
    // A copy, because Play empties MissedMusic before it looks at its argument.
    Play(std::string(MissedMusic));
}

bool SystemSoundManager::PlaySound(uint32_t number) const
{
    return !Sound3.Muted && BGMPlayer::Instance().PlaySound(number, Sound3.Stored, false);
}

bool SystemSoundManager::SetMusicVolume(float volume)
{
    // While muted, the new volume is only stored, and that counts as success.
    return Music.SetVolume(volume) && (Music.Muted || ApplyMusicVolume());
}

void SystemSoundManager::SetMusicMuted(bool muted)
{
    Music.Muted = muted;
    ApplyMusicVolume();
}

void SystemSoundManager::SetSound3Muted(bool muted)
{
    Sound3.Muted = muted;
    // Effects that are already playing are stopped; unmuting starts none of them again.
    for (uint32_t i = 0; muted && i < BGMPlayer::MostSounds; ++i)
    {
        BGMPlayer::Instance().StopSound(i);
    }
}

bool SystemSoundManager::ApplyMusicVolume() const
{
    return BGMPlayer::Instance().SetMusicVolume(Music.Muted ? 0 : Music.Stored);
}

bool SystemSoundManager::Channel::SetVolume(float volume)
{
    constexpr float rounding = 0.00001f;
    // Negated, so that NaN is refused too.
    if (!(volume >= -rounding && volume <= 1 + rounding))
    {
        return false;
    }
    // Only the upper half is used: 0 is stored as 0.5, 0.5 as 0.75 and 1 as 1.
    Stored = std::clamp(volume, 0.0f, 1.0f) / 2 + 0.5f;
    return true;
}
