#pragma once

#include "platform/audio/AudioFile.h"

#include <AL/al.h>
#include <array>
#include <thread>

// False once the sound card has gone: what should play then ends at once.
bool HasSoundCard();

// One that plays stereo as it is.
ALuint MakeAudioSource();

// One piece of music that plays until it ends or this object does. Of its file, only the next two seconds are decoded.
class Music
{
public:
    // Silent until it is fed.
    Music(std::unique_ptr<AudioFile> file, bool loop, float volume);
    ~Music();
    Music(const Music&) = delete;
    Music& operator=(const Music&) = delete;

    // Keeps itself fed from now on, whatever the game does, as long as there is a sound card.
    void FeedInBackground();

    // Decodes what is due, unless it is told to stop.
    void Feed(const std::stop_token& stop = {});

    void SetVolume(float volume) { alSourcef(Source, AL_GAIN, volume); }

    // It falls silent at once, but without a click, and is fed no more.
    void FadeOut();

private:
    size_t Decode(std::span<AudioFrame> piece);

    std::unique_ptr<AudioFile> File;
    bool Loop;
    ALuint Source = MakeAudioSource();
    std::array<ALuint, 16> Buffers{}; // an eighth of a second each
    std::vector<ALuint> Free;         // those that wait for music
    std::jthread Feeder;
};
