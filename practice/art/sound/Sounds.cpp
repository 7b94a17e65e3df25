#include "practice/art/sound/Sounds.h"

#include "practice/art/sound/Effects.h"
#include "practice/art/sound/Tunes.h"
#include "practice/folder/Content.h"
#include "practice/formats/WavFile.h"

#include <algorithm>
#include <future>

namespace
{
std::string MakeTune(const Tune& tune)
{
    Stereo music = Play(tune);
    LevelTune(music, -20);
    return MakeOggFile(music, 0.3f);
}

std::string MakeEffect(const Effect& effect)
{
    Samples sound = effect.Make();
    if (!effect.Loop)
    {
        float end = float(sound.size());
        for (size_t i = 0; i < sound.size(); ++i)
        {
            sound[i] *= Smooth(0, 0.001f * Rate, float(i)) * Smooth(end, 0.8f * end, float(i));
        }
    }
    LevelSound(sound, effect.Loudness, effect.Loop);
    std::vector<int16_t> samples(sound.size());
    std::ranges::transform(sound, samples.begin(), ToSample);
    return MakeWavFile(samples, Rate, 1);
}
}

void WriteSounds(const std::filesystem::path& gameFolder, const std::filesystem::path& served)
{
    // Each tune takes as long as all the rest.
    auto login = std::async(std::launch::async, MakeTune, GetMorningByTheWater());
    auto meadow = std::async(std::launch::async, MakeTune, GetOverTheMeadow());
    auto shore = std::async(std::launch::async, MakeTune, GetAcrossTheLake());
    std::string list;
    std::span<const Effect> effects = GetEffects();
    for (const Effect& effect : effects)
    {
        std::string number = std::to_string(&effect - effects.data());
        list += std::string(3 - number.size(), '0') + number + "=" + effect.Name + ".wav\n";
        WriteContent(gameFolder / "Mod/Sound" / (std::string(effect.Name) + ".wav"), MakeEffect(effect));
    }
    WriteContent(gameFolder / "Mod/Sound/SoundFiles.ini",
                 "[FileNum]\nNum=" + std::to_string(effects.size()) + "\n[SoundFiles]\n" + list);
    WriteContent(gameFolder / "Mod/BGM/login.ogg", login.get());
    WriteContent(gameFolder / "Mod/BGM/meadow.ogg", meadow.get());
    WriteContent(served / "Mod/BGM/shore.ogg", shore.get());
}
