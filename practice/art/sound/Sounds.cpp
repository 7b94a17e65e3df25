/*
 * Renders tunes and effects and writes them out with a numbered list of the effects. Tunes are
 * played, levelled and encoded as OGG on threads of their own, while the effects are made one
 * after the other on the calling thread as WAV. The tunes are collected at the end.
 */
#include "practice/art/sound/Sounds.h"

#include "Lib_Base/Inc/Format.h"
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
    LevelTune(music, -24);
    return MakeOggFile(music, 0.3f);
}

std::string MakeEffect(const Effect& effect, uint32_t way)
{
    Samples sound = effect.Make(way);
    float end = float(sound.size());
    for (size_t i = 0; i < sound.size(); ++i)
    {
        // Fades in over 32 samples and out over the last fifth, so neither end clicks; the
        // reversed bounds make the second curve fall.
        sound[i] *= Smooth(0, 0.001f * Rate, float(i)) * Smooth(end, 0.8f * end, float(i));
    }
    LevelSound(sound, effect.Loudness);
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
    auto cave = std::async(std::launch::async, MakeTune, GetBelowTheHill());
    std::string list = "000=NULL\n"; // skills cannot play it
    uint32_t count = 1;
    for (const Effect& effect : GetEffects())
    {
        for (uint32_t way = 0; way < effect.Ways; ++way, ++count)
        {
            // Ways are numbered from 1 in the name: three give -1, -2 and -3.
            const std::string file = effect.Name + (effect.Ways > 1 ? Format("-%u.wav", way + 1) : ".wav");
            list += Format("%03u=%s\n", count, file.c_str());
            WriteContent(gameFolder / "Mod/Sound" / file, MakeEffect(effect, way));
        }
    }
    // count has gone one past the last number, so it includes entry 000: three files give 4.
    WriteContent(gameFolder / "Mod/Sound/SoundFiles.ini", Format("[FileNum]\nNum=%u\n[SoundFiles]\n", count) + list);
    WriteContent(gameFolder / "Mod/BGM/login.ogg", login.get());
    WriteContent(gameFolder / "Mod/BGM/meadow.ogg", meadow.get());
    WriteContent(gameFolder / "Mod/BGM/cave.ogg", cave.get());
    WriteContent(served / "Mod/BGM/shore.ogg", shore.get());
}
