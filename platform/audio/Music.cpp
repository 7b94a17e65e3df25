#include "platform/audio/Music.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/crash/CrashHandler.h"

#include <AL/alext.h>
#include <system_error>

bool HasSoundCard()
{
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(alcGetContextsDevice(alcGetCurrentContext()), ALC_CONNECTED, 1, &connected);
    return connected;
}

ALuint MakeAudioSource()
{
    ALuint source = 0;
    alGenSources(1, &source);
    alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE); // nothing between the file and the ears
    alSourcei(source, AL_SOURCE_RESAMPLER_SOFT, alGetInteger(AL_NUM_RESAMPLERS_SOFT) - 1); // the best is the last
    return source;
}

Music::Music(std::unique_ptr<AudioFile> file, bool loop, float volume) : File(std::move(file)), Loop(loop)
{
    alGenBuffers(ALsizei(Buffers.size()), Buffers.data());
    Free.assign(Buffers.begin(), Buffers.end());
    SetVolume(volume);
}

Music::~Music()
{
    Feeder = {};
    alDeleteSources(1, &Source); // which lets go of the buffers
    alDeleteBuffers(ALsizei(Buffers.size()), Buffers.data());
}

void Music::FeedInBackground()
{
    try
    {
        Feeder = std::jthread(
            [this](const std::stop_token& stop)
            {
                CrashStack stack;
                while (!stop.stop_requested() && HasSoundCard())
                {
                    Feed(stop);
                    std::this_thread::sleep_for(std::chrono::milliseconds(50)); // not on the game's clock
                }
            });
    }
    catch (const std::system_error& error)
    {
        LogSys("no music without a thread: %s", error.what());
    }
}

void Music::Feed(const std::stop_token& stop)
{
    ALint played = 0;
    alGetSourcei(Source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played)
    {
        alSourceUnqueueBuffers(Source, 1, &Free.emplace_back());
    }
    std::vector<AudioFrame> piece(size_t(File->GetRate() / 8));
    while (!Free.empty() && !stop.stop_requested())
    {
        size_t count = Decode(piece);
        if (count == 0)
        {
            return;
        }
        alBufferData(Free.back(), AL_FORMAT_STEREO16, piece.data(), ALsizei(count * sizeof(AudioFrame)),
                     File->GetRate());
        alSourceQueueBuffers(Source, 1, &Free.back());
        Free.pop_back();
        ALint state = AL_PLAYING;
        alGetSourcei(Source, AL_SOURCE_STATE, &state);
        if (state != AL_PLAYING) // at the beginning, and when the machine was too busy
        {
            alSourcePlay(Source);
        }
    }
}

// A loop that is shorter than the piece comes once in it, so that the shortest of all is no work without end.
size_t Music::Decode(std::span<AudioFrame> piece)
{
    size_t count = File->Read(piece);
    if (Loop && count < piece.size())
    {
        File->Rewind();
        count += File->Read(piece.subspan(count));
    }
    return count;
}

void Music::FadeOut()
{
    Feeder.request_stop();
    SetVolume(0);
}
