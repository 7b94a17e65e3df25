/*
 * Plays music by file name and sounds by number through one audio manager, which is kept only when
 * the settings switch sound on and its installation succeeds. Otherwise Audio stays null for good,
 * and each call returns early or reports false. LoadSoundList ties the numbers that PlaySound and
 * StopSound take to files.
 */
#include "Show/sound/BGMPlayer.h"

#include "core/config/ClientConfig.h"
#include "Lib_Base/Inc/Format.h"
#include "Lib_Base/Inc/Ini.h"
#include "Lib_Base/Inc/Log.h"
#include "Lib_Base/Inc/Output.h"
#include "platform/Window.h"

#include <cstdlib>

static const std::string MusicFolder = "./Mod/BGM/", SoundFolder = "./Mod/Sound/";

BGMPlayer::BGMPlayer()
{
    if (ClientConfig::Instance().GetDisplay().Sound != 1)
    {
        return;
    }
    using enum OGGWAVAudioManager::Output;
    const Window* window = GameWindow::Get();
    auto audio = std::make_unique<OGGWAVAudioManager>();
    if (audio->Install(window && window->FrameMilliseconds() == 0 ? Speakers : Memory))
    {
        Audio = std::move(audio);
        std::atexit(Destroy); // a process that ends while music is fed is aborted by OpenAL
    }
}

bool BGMPlayer::PlayMusic(const std::string& name, bool loop)
{
    if (!Audio)
    {
        return false;
    }
    std::string path = MusicFolder + name;
    bool isPlaying = Audio->PlayMusic(path, loop);
    PrintLine(isPlaying ? "成功播放：%s" : "播放：%s 失败！", path.c_str());
    return isPlaying;
}

bool BGMPlayer::StopMusic()
{
    if (Audio)
    {
        Audio->StopMusic();
    }
    // Tells whether there is audio at all, not whether music was playing.
    return Audio != nullptr;
}

bool BGMPlayer::SetMusicVolume(float volume)
{
    if (Audio)
    {
        Audio->SetMusicVolume(volume);
    }
    return Audio != nullptr;
}

void BGMPlayer::LoadSoundList()
{
    if (!Audio)
    {
        return;
    }
    sbase::CIni list(SoundFolder + "SoundFiles.ini", false);
    int32_t count = list.GetInt("FileNum", "Num");
    if (count > int32_t(MostSounds))
    {
        LogSys("SoundFiles.ini has %d sounds; only the first %u are there", count, MostSounds);
    }
    for (uint32_t i = 0; i < MostSounds; ++i)
    {
        // Each number is loaded, also those past the count: with a Num of 2, "000" and "001" are
        // looked up and the rest count as "NULL". The comparison is signed, so a negative count
        // leaves them all without a file.
        std::string name = int32_t(i) < count ? list.GetString("SoundFiles", Format("%03u", i)) : "NULL";
        Audio->LoadSound(i, name == "NULL" ? "" : SoundFolder + name);
    }
}

bool BGMPlayer::PlaySound(uint32_t number, float volume, bool loop)
{
    if (!Audio || number >= MostSounds)
    {
        return false;
    }
    Audio->PlaySound(number, volume, loop);
    // Says only that there is audio and the number is in range; whether a file was loaded for it
    // is not checked here.
    return true;
}

bool BGMPlayer::StopSound(uint32_t number)
{
    if (!Audio || number >= MostSounds)
    {
        return false;
    }
    Audio->StopSound(number);
    return true;
}
