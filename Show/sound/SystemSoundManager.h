#pragma once

#include "Lib_Base/Inc/GameManager.h"
#include "Lib_Base/Inc/Singleton.h"

#include <array>
#include <string>

// How loud the player wants music and sounds, and which music plays where he is. Volumes go from 0 to 1; at 0 one still
// hears something, and only muting silences. All of it holds at once, and is kept in "Sound.dat" of the player.
class SystemSoundManager final : public GameManager, public Singleton<SystemSoundManager>
{
public:
    // What cannot be read, or cannot be, leaves the volume of that channel as it is.
    void Load();
    void Save() const;
    void Release() override { Save(); }

    void PlayLoginMusic();
    // The music of that map, or silence. On the same map it goes on.
    void OnMapEntered(int32_t map);

    // What was to play, and was not there yet.
    void PlayMissedMusic();

    // An effect, once. False when those are muted, or nothing can be heard at all.
    bool PlaySound(uint32_t number) const;

    float GetMusicVolume() const { return Music.GetVolume(); }
    float GetSoundVolume() const { return Sound.GetVolume(); }
    float GetSound3Volume() const { return Sound3.GetVolume(); } // effects
    float GetSound4Volume() const { return Sound4.GetVolume(); }

    // False, and nothing changes, outside 0 to 1.
    bool SetMusicVolume(float volume);
    bool SetSoundVolume(float volume) { return Sound.SetVolume(volume); }
    bool SetSound3Volume(float volume) { return Sound3.SetVolume(volume); }
    bool SetSound4Volume(float volume) { return Sound4.SetVolume(volume); }

    bool IsMusicMuted() const { return Music.Muted; }
    bool IsSoundMuted() const { return Sound.Muted; }
    bool IsSound3Muted() const { return Sound3.Muted; }
    bool IsSound4Muted() const { return Sound4.Muted; }

    void SetMusicMuted(bool muted);
    void SetSoundMuted(bool muted) { Sound.Muted = muted; }
    void SetSound3Muted(bool muted);
    void SetSound4Muted(bool muted) { Sound4.Muted = muted; }

private:
    struct Channel
    {
        float GetVolume() const { return (Stored - 0.5f) * 2; }
        bool SetVolume(float volume);

        float Stored = 0.75f; // what plays, from 0.5 to 1
        bool Muted = false;
    };

    void Play(const std::string& music);
    bool ApplyMusicVolume() const;

    Channel Music, Sound, Sound3, Sound4;
    std::array<Channel*, 4> Channels = {&Music, &Sound, &Sound3, &Sound4}; // as the file has them
    int32_t Map = -1;
    std::string MissedMusic;
};
