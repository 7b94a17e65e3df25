#include "practice/art/sound/Effects.h"

#include "practice/art/sound/Score.h"
#include "practice/land/Angles.h"

#include <algorithm>
#include <array>

namespace
{
Samples MakeSilence(float seconds)
{
    return Samples(size_t(seconds * Rate));
}

void Add(Samples& sound, float start, const Samples& more, float loudness)
{
    size_t first = size_t(start * Rate);
    for (size_t i = first; i < std::min(sound.size(), first + more.size()); ++i)
    {
        sound[i] += loudness * more[i - first];
    }
}

void AddNotes(Samples& sound, float start, float gap, std::initializer_list<const char*> names, Instrument play,
              float loudness)
{
    PracticeRandom random(uint32_t(names.size()));
    for (const char* name : names)
    {
        Add(sound, start, play({GetPitch(name), gap, 0.8f}, random), loudness);
        start += gap;
    }
}

// Rushing air. The shape tells for each moment from 0 to 1 which frequency stands out, and how loud it is.
struct Air
{
    float Frequency, Loudness;
};
template <typename Shape>
void AddAir(Samples& sound, float start, float length, float sharpness, uint32_t seed, Shape shape)
{
    PracticeRandom random(seed);
    Filter air(1000, sharpness);
    size_t first = size_t(start * Rate), count = std::min(sound.size() - first, size_t(length * Rate));
    for (size_t i = 0; i < count; ++i)
    {
        auto [frequency, loudness] = shape(float(i) / count);
        air.Tune(frequency, sharpness);
        air.Feed(random.Between(-1, 1));
        sound[first + i] += loudness * air.Band * (1 - Smooth(0.9f, 1, float(i) / count));
    }
}

Samples InRoom(Samples sound, float seconds, float loudness)
{
    Add(sound, 0, GetRoom(sound, seconds, false).Left, loudness);
    return sound;
}

// --- Fighting ---

Samples MakeSwordHit()
{
    Samples sound = MakeSilence(0.6f);
    AddAir(sound, 0, 0.12f, 0.7f, 1, [](float t) { return Air{3200 - 2200 * t, 1.6f * std::exp(-t * 9)}; });
    Strike(sound, 0, 190, 0.55f, {{1, 1, 0.16f}, {1.6f, 0.6f, 0.12f}, {2.7f, 0.4f, 0.08f}});
    Strike(sound, 0.002f, 1370, 0.45f,
           {{1, 0.6f, 0.4f},
            {1.47f, 0.5f, 0.5f},
            {2.09f, 0.6f, 0.35f},
            {2.56f, 0.4f, 0.3f},
            {3.39f, 0.3f, 0.2f},
            {4.6f, 0.2f, 0.12f}});
    return sound;
}

Samples MakeMissileFlight()
{
    Samples sound = MakeSilence(0.8f);
    auto pass = [](float t) { return Smooth(0, 0.12f, t) * std::exp(-3.2f * t); };
    AddAir(sound, 0, 0.8f, 1.6f, 2, [&](float t) { return Air{2600 - 1900 * Smooth(0.05f, 0.9f, t), 1.5f * pass(t)}; });
    AddAir(sound, 0, 0.8f, 25, 3, [&](float t) { return Air{1250 - 500 * Smooth(0.1f, 0.8f, t), 3 * pass(t)}; });
    return sound;
}

Samples MakeFireBurst()
{
    Samples sound = MakeSilence(1.3f);
    Strike(sound, 0, 110, 0.5f, {{1, 1, 0.5f}, {1.6f, 0.7f, 0.35f}, {2.3f, 0.5f, 0.25f}, {3.4f, 0.3f, 0.15f}});
    PracticeRandom random(4);
    float flicker = 1, aim = 1;
    AddAir(sound, 0, 1.3f, 0.6f, 5,
           [&](float t)
           {
               if (random.Between(0, 1) < 0.003f)
               {
                   aim = random.Between(0.5f, 1.4f);
               }
               flicker += 0.004f * (aim - flicker);
               return Air{300 + 1000 * std::exp(-3 * t), 2.2f * flicker * Smooth(0, 0.012f, t) * std::exp(-2.8f * t)};
           });
    for (int crack = 0; crack < 40; ++crack)
    {
        float start = 1.2f * std::pow(random.Between(0.1f, 1), 2.0f), pitch = random.Between(1300, 4500);
        Strike(sound, start, pitch, random.Between(0.1f, 0.5f) * (1.3f - start),
               {{1, 1, 0.012f}, {1.7f, 0.6f, 0.008f}});
    }
    return sound;
}

Samples MakeHealing()
{
    Samples sound = MakeSilence(2.2f);
    AddNotes(sound, 0, 0.085f, {"D5", "F#5", "A5", "B5", "D6", "F#6"}, PlayBell, 0.5f);
    AddNotes(sound, 0, 0.085f, {"D4", "F#4", "A4", "D5"}, PlayZither, 0.35f);
    AddAir(sound, 0, 1.4f, 3, 6, [](float t) { return Air{1800 + 2800 * t, 0.12f * Smooth(0, 0.3f, t) * (1 - t)}; });
    return InRoom(sound, 1.6f, 0.5f);
}

// Low voices between "o" and "a". Whatever sounds here fits a whole number of times into the loop, so it has no seam.
Samples MakeChantLoop()
{
    constexpr float Length = 3;
    Samples sound = MakeSilence(Length);
    auto vowel = [](float frequency, float open)
    {
        auto peak = [&](float middle, float width) { return std::exp(-std::pow((frequency - middle) / width, 2.0f)); };
        return peak(420 + 240 * open, 130) + 0.6f * peak(820 + 300 * open, 160) + 0.12f * peak(2600, 350) + 0.04f;
    };
    PracticeRandom random(10);
    for (auto [name, loudness] : {std::pair("D3", 1.0f), std::pair("A3", 0.7f), std::pair("D4", 0.35f)})
    {
        for (int singer = -1; singer <= 1; ++singer)
        {
            int turns = int(std::lround(GetPitch(name) * Length)) + singer;
            for (int k = 1; k * turns < 3400 * Length; ++k)
            {
                float begin = random.Between(0, 1), part = 0;
                for (size_t i = 0; i < sound.size(); ++i)
                {
                    float t = float(i) / sound.size();
                    if (i % 32 == 0)
                    {
                        part = loudness / std::sqrt(float(k)) *
                               vowel(k * turns / Length, 0.5f - 0.5f * std::cos(TwoPi * t));
                    }
                    float phase = float(i * k * turns % sound.size()) / sound.size() + begin;
                    sound[i] += part * std::sin(TwoPi * phase + 0.05f * k * std::sin(TwoPi * (15 + singer) * t));
                }
            }
        }
    }
    return sound;
}

// --- On the way ---

Samples MakeFootstep()
{
    Samples sound = MakeSilence(0.26f);
    AddAir(sound, 0, 0.07f, 0.9f, 7,
           [](float t) {
               return Air{420 - 200 * t, 1.8f * Smooth(0, 0.06f, t) * std::exp(-5 * t)};
           });
    PracticeRandom random(8);
    for (int blade = 0; blade < 14; ++blade) // each blade of grass brushes by
    {
        float start = random.Between(0, 0.15f), pitch = random.Between(900, 3000),
              loudness = random.Between(0.2f, 0.7f);
        AddAir(sound, start, 0.05f, 1.2f, 9 + blade,
               [&](float t) {
                   return Air{pitch, loudness * (1 - 4 * start) * Smooth(0, 0.2f, t) * std::exp(-4 * t)};
               });
    }
    return sound;
}

Samples MakePickedUp()
{
    Samples sound = MakeSilence(0.5f);
    AddAir(sound, 0, 0.09f, 1, 30,
           [](float t) {
               return Air{900 + 1400 * t, 0.35f * Smooth(0, 0.1f, t) * std::exp(-4 * t)};
           });
    AddNotes(sound, 0.01f, 0.065f, {"D5", "A5"}, PlayLute, 0.7f);
    return sound;
}

Samples MakeCoin()
{
    Samples sound = MakeSilence(0.6f);
    const std::vector<Partial> Silver = {
        {1, 0.5f, 0.4f}, {1.008f, 0.3f, 0.35f}, {1.73f, 0.5f, 0.3f}, {2.43f, 0.35f, 0.2f}, {3.2f, 0.2f, 0.1f}};
    Strike(sound, 0, 2350, 0.5f, Silver);
    Strike(sound, 0.075f, 2790, 0.42f, Silver);
    Strike(sound, 0.17f, 2480, 0.2f, Silver);
    return sound;
}

Samples MakeWolfGrowl()
{
    Samples sound = MakeSilence(1.25f);
    PracticeRandom random(31);
    std::array<Filter, 4> throat = {Filter(430, 4), Filter(980, 6), Filter(1900, 7), Filter(3100, 6)};
    constexpr std::array<float, 4> Parts = {1, 0.8f, 0.45f, 0.25f};
    float phase = 0, pitch = 80, force = 1;
    for (size_t i = 0; i < sound.size(); ++i)
    {
        float t = float(i) / sound.size(), snarl = Smooth(0.15f, 0.45f, t) * (1 - Smooth(0.6f, 0.95f, t));
        phase += pitch / Rate;
        if (phase >= 1) // the folds never close twice alike: that is what makes it rough
        {
            phase -= 1;
            pitch = (72 + 34 * snarl) * random.Between(0.9f, 1.1f);
            force = (force > 0.8f ? 0.55f : 1) * random.Between(0.85f, 1.15f);
        }
        if (i % 32 == 0)
        {
            throat[0].Tune(380 + 220 * snarl, 4);
            throat[1].Tune(900 + 350 * snarl, 6);
        }
        float pulse = force * std::exp(-phase * 14) * (1 + 0.6f * random.Between(-1, 1)) - force / 14;
        for (int k = 0; k < 4; ++k)
        {
            throat[k].Feed(pulse);
            sound[i] +=
                Parts[k] * throat[k].Band * Smooth(0, 0.05f, t) * (0.6f + 0.4f * snarl) * (1 - Smooth(0.7f, 1, t));
        }
    }
    return sound;
}

Samples MakeDeath()
{
    Samples sound = MakeSilence(3.2f);
    Strike(sound, 0, 98, 0.5f,
           {{1, 1, 2.6f},
            {1.52f, 0.6f, 2.2f},
            {2.03f, 0.5f, 1.9f},
            {2.71f, 0.45f, 1.5f},
            {3.47f, 0.35f, 1.1f},
            {4.61f, 0.25f, 0.8f},
            {6.1f, 0.15f, 0.5f}}); // a gong
    AddNotes(sound, 0.05f, 0.27f, {"E5", "D5", "B4", "G4", "E4"}, PlayZither, 0.9f);
    return InRoom(sound, 2, 0.45f);
}

// --- Windows and quests: the meadow's first notes ask, and come home ---

Samples MakeClick()
{
    Samples sound = MakeSilence(0.09f);
    Strike(sound, 0, 1180, 0.6f, {{1, 0.7f, 0.06f}, {2.31f, 0.45f, 0.035f}, {3.9f, 0.2f, 0.015f}});
    return sound;
}

Samples MakeWindowOpen()
{
    Samples sound = MakeSilence(0.55f);
    AddAir(sound, 0, 0.22f, 1.1f, 32,
           [](float t) {
               return Air{800 + 2600 * t, 0.35f * Smooth(0, 0.25f, t) * (1 - t)};
           });
    AddNotes(sound, 0.02f, 0.07f, {"A4", "E5"}, PlayLute, 0.4f);
    return sound;
}

Samples MakeQuestTaken()
{
    Samples sound = MakeSilence(1.8f);
    AddNotes(sound, 0, 0.15f, {"D5", "E5", "G5"}, PlayZither, 0.8f);
    AddNotes(sound, 0.45f, 0.5f, {"A5"}, PlayZither, 0.8f);
    AddNotes(sound, 0.45f, 0.5f, {"D4"}, PlayZither, 0.6f);
    AddNotes(sound, 0, 0.45f, {"A4", "A4"}, PlayFrameDrum, 0.35f);
    return InRoom(sound, 1.3f, 0.4f);
}

Samples MakeQuestDone()
{
    Samples sound = MakeSilence(2.8f);
    AddNotes(sound, 0, 0.13f, {"D5", "E5", "G5", "E5", "A5"}, PlayZither, 0.7f);
    for (const char* name : {"G3", "D4", "B4", "G5"})
    {
        AddNotes(sound, 0.66f, 0.8f, {name}, PlayZither, 0.6f);
    }
    AddNotes(sound, 0.66f, 0.09f, {"G5", "B5", "D6", "G6"}, PlayBell, 0.3f);
    AddNotes(sound, 0, 0.66f, {"A4", "A4"}, PlayFrameDrum, 0.45f);
    return InRoom(sound, 1.5f, 0.4f);
}

constexpr Effect Effects[] = {
    {"click", MakeClick, -39}, // number 0, which effects and skills cannot play
    {"sword-hit", MakeSwordHit, -22},
    {"missile-flight", MakeMissileFlight, -23},
    {"fire-burst", MakeFireBurst, -19},
    {"healing", MakeHealing, -20},
    {"chant", MakeChantLoop, -25, true},
    {"footstep", MakeFootstep, -36},
    {"picked-up", MakePickedUp, -25},
    {"coin", MakeCoin, -26},
    {"wolf-growl", MakeWolfGrowl, -20},
    {"death", MakeDeath, -18},
    {"window-open", MakeWindowOpen, -28},
    {"quest-taken", MakeQuestTaken, -19},
    {"quest-done", MakeQuestDone, -18},
};
}

std::span<const Effect> GetEffects()
{
    return Effects;
}
