#include "platform/audio/OGGWAVAudioManager.h"

#include "Lib_Base/Inc/Log.h"
#include "platform/Clock.h"
#include "platform/Files.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <algorithm>
#include <fcntl.h>
#include <unistd.h>
#include <utility>

namespace
{
constexpr size_t AllVoices = 250;     // OpenAL has 256 sources, and the music needs two
constexpr size_t AudibleVoices = 200; // the others have ended, or fade out

// Sounds are kept whole. Real ones are far below both, but a small file can hold hours of silence.
constexpr size_t LongestSound = 2 << 20; // frames: 44 seconds, of which the rest is never heard
constexpr size_t MostSoundFrames = 128 << 20;

// Sound libraries tell the standard error stream at length that there is no sound card.
class QuietErrors
{
public:
    QuietErrors() : Before(dup(STDERR_FILENO))
    {
        int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~QuietErrors()
    {
        dup2(Before, STDERR_FILENO);
        close(Before);
    }

private:
    int Before;
};

ALCdevice* OpenSpeakers()
{
    QuietErrors quiet;
    return alcOpenDevice(nullptr);
}

std::unique_ptr<AudioFile> OpenFile(const std::string& name)
{
    auto content = Files::Read(name);
    auto file = content ? AudioFile::Open(std::move(*content)) : nullptr;
    if (!file)
    {
        LogSys("%s is %s", name.c_str(), content ? "no sound file that can be played" : "missing");
    }
    return file;
}

std::vector<AudioFrame> ReadWhole(AudioFile& file)
{
    constexpr size_t piece = 1 << 15;
    std::vector<AudioFrame> frames;
    size_t count = 0;
    while (count == frames.size() && count < LongestSound)
    {
        frames.resize(count + piece);
        count += file.Read(std::span(frames).subspan(count));
    }
    frames.resize(count);
    return frames;
}
}

OGGWAVAudioManager::~OGGWAVAudioManager()
{
    if (Device && Target == Output::Speakers)
    {
        alListenerf(AL_GAIN, 0);
        std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until all has faded out
    }
    Uninstall();
}

bool OGGWAVAudioManager::Install(Output output)
{
    constexpr ALCint memoryFormat[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, MemoryRate, 0};
    // Without it, a sound card that takes larger numbers than it can play cuts them off.
    constexpr ALCint speakerFormat[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
    const bool isMemory = output == Output::Memory;
    ALCdevice* device = isMemory ? alcLoopbackOpenDeviceSOFT(nullptr) : OpenSpeakers();
    ALCcontext* context = device ? alcCreateContext(device, isMemory ? memoryFormat : speakerFormat) : nullptr;
    if (!context)
    {
        LogSys("no sound card: the game is silent");
        alcCloseDevice(device);
        return false;
    }
    Uninstall();
    Target = output;
    Device = device;
    Context = context;
    alcMakeContextCurrent(Context);
    for (size_t i = 0; i < AllVoices; ++i)
    {
        Voices.push_back({MakeAudioSource()});
    }
    return true;
}

// All that OpenAL has of this object ends. The sounds are read again when they are next played.
void OGGWAVAudioManager::Uninstall()
{
    if (!Device)
    {
        return;
    }
    Playing.reset();
    Ended.reset();
    Voices.clear();
    for (auto& [number, sound] : Sounds)
    {
        sound = {sound.File};
    }
    SoundFrames = 0;
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(Context);
    alcCloseDevice(Device);
}

// The search may take a moment, so not every sound of a fight begins one.
void OGGWAVAudioManager::ReplaceSoundCard()
{
    constexpr uint64_t pause = 10'000;
    const uint64_t now = Clock::Milliseconds();
    if (HasSoundCard() || now < NextSearch)
    {
        return;
    }
    NextSearch = now + pause;
    if (Install(Target) && !Repeated.empty())
    {
        PlayMusic(std::string(Repeated), true);
    }
}

bool OGGWAVAudioManager::PlayMusic(const std::string& name, bool loop)
{
    StopMusic();
    if (!HasSoundCard())
    {
        Install(Target); // perhaps it is back, or there is another one
    }
    auto file = OpenFile(name);
    if (!file)
    {
        return false;
    }
    Playing = std::make_unique<Music>(std::move(file), loop, MusicVolume);
    Repeated = loop ? name : "";
    if (Target == Output::Speakers)
    {
        Playing->FeedInBackground();
    }
    return true;
}

void OGGWAVAudioManager::StopMusic()
{
    Repeated.clear();
    if (Playing)
    {
        Playing->FadeOut();
        Ended = std::move(Playing);
    }
}

void OGGWAVAudioManager::SetMusicVolume(float volume)
{
    MusicVolume = volume;
    if (Playing)
    {
        Playing->SetVolume(volume);
    }
}

void OGGWAVAudioManager::LoadSound(uint32_t number, const std::string& file)
{
    Sound& sound = Sounds[number];
    for (Voice& voice : Voices)
    {
        if (sound.Buffer != 0 && voice.Number == number)
        {
            alSourceStop(voice.Source);
            alSourcei(voice.Source, AL_BUFFER, 0);
        }
    }
    alDeleteBuffers(1, &sound.Buffer);
    SoundFrames -= sound.Frames;
    sound = {file};
}

void OGGWAVAudioManager::PlaySound(uint32_t number, float volume, bool loop)
{
    ReplaceSoundCard();
    StopSound(number);
    Sound& sound = Sounds[number];
    if (!std::exchange(sound.WasRead, true) && !sound.File.empty())
    {
        ReadSound(sound);
    }
    Voice* voice = sound.Frames != 0 ? TakeVoice() : nullptr;
    if (!voice)
    {
        return;
    }
    voice->Number = number;
    voice->Loop = loop;
    voice->Audible = true;
    alSourceStop(voice->Source);
    alSourcei(voice->Source, AL_BUFFER, ALint(sound.Buffer));
    alSourcei(voice->Source, AL_LOOPING, loop);
    alSourcef(voice->Source, AL_GAIN, volume);
    alSourcePlay(voice->Source);
}

void OGGWAVAudioManager::ReadSound(Sound& sound)
{
    auto file = OpenFile(sound.File);
    if (!file)
    {
        return;
    }
    std::vector<AudioFrame> frames = ReadWhole(*file);
    if (SoundFrames + frames.size() > MostSoundFrames)
    {
        LogSys("no memory is left for %s", sound.File.c_str());
        return;
    }
    sound.Frames = frames.size();
    SoundFrames += frames.size();
    alGenBuffers(1, &sound.Buffer);
    alBufferData(sound.Buffer, AL_FORMAT_STEREO16, frames.data(), ALsizei(frames.size() * sizeof(AudioFrame)),
                 file->GetRate());
}

void OGGWAVAudioManager::StopSound(uint32_t number)
{
    for (Voice& voice : Voices)
    {
        if (voice.Audible && voice.Number == number)
        {
            Silence(voice);
            return;
        }
    }
}

// A source that stops clicks. With its volume at 0, it fades out first and then plays to its end unheard.
void OGGWAVAudioManager::Silence(Voice& voice)
{
    voice.Audible = false;
    alSourcef(voice.Source, AL_GAIN, 0);
    alSourcei(voice.Source, AL_LOOPING, AL_FALSE);
    MoveToEnd(voice);
}

OGGWAVAudioManager::Voice* OGGWAVAudioManager::TakeVoice()
{
    for (Voice& voice : Voices)
    {
        ALint state = AL_STOPPED;
        alGetSourcei(voice.Source, AL_SOURCE_STATE, &state);
        voice.Audible = voice.Audible && state == AL_PLAYING;
    }
    if (std::ranges::count(Voices, true, &Voice::Audible) >= ptrdiff_t(AudibleVoices))
    {
        auto oldest = std::ranges::find_if(Voices, [](const Voice& voice) { return voice.Audible && !voice.Loop; });
        if (oldest == Voices.end())
        {
            return nullptr;
        }
        Silence(*oldest);
    }
    return &MoveToEnd(*std::ranges::find(Voices, false, &Voice::Audible));
}

OGGWAVAudioManager::Voice& OGGWAVAudioManager::MoveToEnd(Voice& voice)
{
    std::rotate(&voice, &voice + 1, Voices.data() + Voices.size());
    return Voices.back();
}

void OGGWAVAudioManager::Render(std::span<float> samples)
{
    while (!samples.empty())
    {
        if (Playing)
        {
            Playing->Feed();
        }
        size_t second = std::min<size_t>(samples.size(), 2 * MemoryRate); // as far as the music surely goes
        alcRenderSamplesSOFT(Device, samples.data(), ALCsizei(second / 2));
        samples = samples.subspan(second);
    }
}
