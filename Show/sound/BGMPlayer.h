#pragma once

#include "Lib_Base/Inc/Singleton.h"
#include "platform/audio/OGGWAVAudioManager.h"

// The music and sounds of the game folder. When "config.ini" switches them off, and without a sound card, nothing plays
// and every operation answers false. Logic thread only.
class BGMPlayer final : public Singleton<BGMPlayer>
{
public:
    static constexpr uint32_t MostSounds = 999;

    // Plays into memory in a game without a display.
    BGMPlayer();

    // A file of "Mod/BGM". Without it, no music plays.
    bool PlayMusic(const std::string& name, bool loop);
    bool StopMusic();
    // From 0 to 1.
    bool SetMusicVolume(float volume);

    // The sounds that "Mod/Sound/SoundFiles.ini" numbers, in place of those before.
    void LoadSoundList();
    // True also for a number without a sound.
    bool PlaySound(uint32_t number, float volume, bool loop);
    bool StopSound(uint32_t number);

    // Null when nothing plays.
    OGGWAVAudioManager* GetAudio() { return Audio.get(); }

private:
    std::unique_ptr<OGGWAVAudioManager> Audio;
};
