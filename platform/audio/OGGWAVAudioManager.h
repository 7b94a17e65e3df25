#pragma once

#include "platform/audio/Music.h"

#include <AL/alc.h>
#include <map>
#include <string>

// Plays one piece of music, and numbered sounds with it. Their files may be damaged or hostile: then there is a line in
// the log, and silence. All but Install() asks for one that was successful.
class OGGWAVAudioManager
{
public:
    enum class Output
    {
        Speakers,
        Memory // nothing sounds, and time stands still but in Render()
    };

    OGGWAVAudioManager() = default;
    ~OGGWAVAudioManager();
    OGGWAVAudioManager(const OGGWAVAudioManager&) = delete;
    OGGWAVAudioManager& operator=(const OGGWAVAudioManager&) = delete;

    // False when there is no sound card. When it goes later, the next sound or music looks for another one, where the
    // music that repeats begins again.
    bool Install(Output output);

    // Takes the place of the music before, which ends in any case.
    bool PlayMusic(const std::string& file, bool loop);
    void StopMusic();
    // From 0 to 1, also for the music to come.
    void SetMusicVolume(float volume);

    // The file is read when the sound is first played. Ends the sound that has had the number; an empty name leaves
    // none.
    void LoadSound(uint32_t number, const std::string& file);
    // A sound that still plays starts again. When too many play, the oldest makes room, unless it is a loop.
    void PlaySound(uint32_t number, float volume, bool loop);
    void StopSound(uint32_t number);

    // What sounds next in Output::Memory: left and right in turn, so many times a second.
    static constexpr int32_t MemoryRate = 32'000;
    void Render(std::span<float> samples);

private:
    struct Sound
    {
        std::string File; // empty for none
        bool WasRead = false;
        ALuint Buffer = 0;
        size_t Frames = 0; // 0 when there is nothing to hear
    };
    // Where a sound plays, or has played. Those that started or were silenced last are at the end.
    struct Voice
    {
        ALuint Source;
        uint32_t Number = 0;
        bool Loop = false;
        bool Audible = false;
    };

    void Uninstall();
    void ReplaceSoundCard();
    void ReadSound(Sound& sound);
    void Silence(Voice& voice);
    // Null when too many loops play.
    Voice* TakeVoice();
    Voice& MoveToEnd(Voice& voice);

    Output Target = Output::Speakers;
    ALCdevice* Device = nullptr;
    ALCcontext* Context = nullptr;
    uint64_t NextSearch = 0; // for another sound card
    float MusicVolume = 1;
    std::string Repeated; // the music that plays, if it does so for ever
    std::unique_ptr<Music> Playing;
    std::unique_ptr<Music> Ended; // fades out
    std::map<uint32_t, Sound> Sounds;
    size_t SoundFrames = 0; // of all
    std::vector<Voice> Voices;
};
