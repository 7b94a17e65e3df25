/*
 * Computes each sound effect of the table at the end as a buffer of samples, from filtered noise,
 * decaying tones and notes of the instruments. A maker starts with silence of a fixed length, and
 * the helpers then mix one layer after another into it, so whatever would run past that length is
 * cut. Makers that want echoes pass the finished mix through the room as their last step. Random
 * numbers come from fixed seeds, some of them shifted by the way, which keeps a sound the same
 * from run to run. GetEffects hands out the table, whose makers expect a way below the Ways of
 * their entry.
 */
#include "practice/art/sound/Effects.h"

#include "practice/art/sound/Score.h"
#include "practice/land/Angles.h"

#include <algorithm>
#include <array>

namespace
{
// The layers are added onto what is there, so the buffer has to begin at zero. A fraction of a
// sample is dropped from the length.
Samples MakeSilence(float seconds)
{
    return Samples(size_t(seconds * Rate));
}

// Mixes without making `sound` longer: what reaches past its end is left out, and a start behind
// the end adds nothing. The start must not be negative, as it becomes an unsigned index.
void Add(Samples& sound, float start, const Samples& more, float loudness)
{
    size_t first = size_t(start * Rate);
    for (size_t i = first; i < std::min(sound.size(), first + more.size()); ++i)
    {
        sound[i] += loudness * more[i - first];
    }
}

// The gap is both the step to the next note and the length each instrument is told to play. Most
// instruments ring on after that, so neighbouring notes overlap. Notes that should sound together
// need a call each, as the names within one call follow one another.
void AddNotes(Samples& sound, float start, float gap, std::initializer_list<const char*> names, Instrument play,
              float loudness)
{
    // Seeded by the number of names: two calls with equally many names draw from the same
    // sequence.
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
    // The start must lie within the sound, for the unsigned difference would wrap round otherwise.
    // If the end of the sound cuts the air short, the shape is squeezed into what is left, since
    // its time is a part of `count`.
    size_t first = size_t(start * Rate), count = std::min(sound.size() - first, size_t(length * Rate));
    for (size_t i = 0; i < count; ++i)
    {
        // Asked once for each sample and in order; a shape may therefore keep a state of its own,
        // as the one in MakeFireBurst does.
        auto [frequency, loudness] = shape(float(i) / count);
        air.Tune(frequency, sharpness);
        air.Feed(random.Between(-1, 1));
        // The last tenth fades to nothing, so a shape that is still loud at its end does not stop
        // with a click.
        sound[first + i] += loudness * air.Band * (1 - Smooth(0.9f, 1, float(i) / count));
    }
}

// Works on its own copy. The echoes are computed from the dry sound before anything is added to
// it, and only the left side is used, as an effect has one channel. They are as long as the sound,
// so silence at its end gives them time to fade.
Samples InRoom(Samples sound, float seconds, float loudness)
{
    Add(sound, 0, GetRoom(sound, seconds, false).Left, loudness);
    return sound;
}

// A body that is struck: it answers high, and low a moment later.
void AddThump(Samples& sound, float start, float high, float low, float ring, float loudness)
{
    float phase = 0;
    // After `ring` seconds the tone is down to a thousandth; the extra fifth lets it sink to about
    // 0.00025 before it is cut. The start must lie within the sound here too.
    const size_t first = size_t(start * Rate), count = std::min(sound.size() - first, size_t(1.2f * ring * Rate));
    for (size_t i = 0; i < count; ++i)
    {
        const float time = float(i) / Rate;
        // The phase is summed up step by step because the pitch moves; a sine of pitch times time
        // would jump. With 260 and 105 Hz, as in MakeSwordHit, the pitch is at about 162 Hz after
        // 0.018 seconds.
        phase += TwoPi * (low + (high - low) * std::exp(-time / 0.018f)) / Rate;
        sound[first + i] += loudness * Smooth(0, 0.002f, time) * std::pow(0.001f, time / ring) * std::sin(phase);
    }
}

// Short noises at any time from `start` on, so many of them, and fewer and fewer.
void AddGrains(Samples& sound, float start, float length, int count, uint32_t seed, float low, float high,
               float loudness)
{
    PracticeRandom random(seed);
    for (int grain = 0; grain < count; ++grain)
    {
        // Squaring crowds the grains at the beginning: half of them are expected in the first
        // quarter of the length, as 0.5 squared is 0.25.
        const float when = std::pow(random.Between(0, 1), 2.0f), pitch = random.Between(low, high);
        // Late grains are weaker as well: the factor falls from 1 at the start to 0.2 at the end.
        const float part = loudness * (1 - 0.8f * when) * random.Between(0.3f, 1);
        // Each grain has its own seed, or all of them would be the same piece of noise. A grain
        // may begin at the very end of `length`, so the sound needs 0.05 seconds more than that.
        AddAir(sound, start + length * when, 0.05f, 1.2f, seed + uint32_t(grain),
               [&](float t) {
                   return Air{pitch, part * Smooth(0, 0.2f, t) * std::exp(-4 * t)};
               });
    }
}

// What sounds often has several ways to do it, and each is a little higher or lower.
float GetPitchOf(uint32_t way)
{
    // Way 0 is the plain one, way 1 a tenth lower, way 2 nine hundredths higher. The index is not
    // checked, so an effect with more than three ways needs more entries here.
    constexpr std::array<float, 3> Pitches = {1, 0.9f, 1.09f};
    return Pitches[way];
}

// --- Blows. One hears them all evening: they are short and dull, and no note of them stays in the ear. ---

Samples MakeSwing(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.3f);
    AddAir(sound, 0, 0.3f, 1.8f, 40 + way,
           [&](float t)
           {
               // Swells until 0.55 of the time and sinks again. For way 0 the frequency goes from
               // 500 up to 1800 Hz and back, and squaring the loudness makes the swell narrower
               // than the glide.
               const float rush = Smooth(0, 0.55f, t) * (1 - Smooth(0.55f, 1, t));
               return Air{pitch * (500 + 1300 * rush), rush * rush};
           });
    return sound;
}

// Four layers at nearly the same moment: a thump for the weight, falling noise for the body, a
// brief bright noise, and a short ring whose uneven ratios sound like metal. The seeds of the two
// noises lie three apart, so none of the three ways shares its noise with another way or layer.
Samples MakeSwordHit(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.32f);
    AddThump(sound, 0, 260 * pitch, 105 * pitch, 0.27f, 0.7f);
    AddAir(sound, 0, 0.22f, 0.7f, 43 + way,
           [&](float t) {
               return Air{pitch * (1300 - 800 * t), 1.5f * std::exp(-7 * t)};
           });
    AddAir(sound, 0, 0.07f, 1.2f, 46 + way, // the edge
           [&](float t) {
               return Air{pitch * (5200 - 3000 * t), 0.7f * std::exp(-5 * t)};
           });
    Strike(sound, 0.003f, 1510 * pitch, 0.1f, {{1, 0.6f, 0.16f}, {1.53f, 0.5f, 0.2f}, {2.37f, 0.4f, 0.12f}});
    return sound;
}

// The same for any weapon: one hears that it counted.
Samples MakeCriticalHit(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.6f);
    // The whole sword hit of the same way lies underneath, so a change to MakeSwordHit is heard
    // here too. It lasts 0.32 of the 0.6 seconds, and the deeper thump and longer ring carry the
    // rest.
    Add(sound, 0, MakeSwordHit(way), 0.7f);
    AddThump(sound, 0, 330 * pitch, 72 * pitch, 0.5f, 0.9f);
    AddAir(sound, 0, 0.5f, 0.7f, 49, [&](float t) { return Air{pitch * (900 - 600 * t), 1.1f * std::exp(-5 * t)}; });
    Strike(sound, 0.003f, 980 * pitch, 0.14f, {{1, 0.6f, 0.4f}, {1.51f, 0.5f, 0.45f}, {2.43f, 0.4f, 0.25f}});
    return sound;
}

// The string is a bass note cut short: 0.06 seconds of length and the 0.12 that PlayBass lets it
// ring on. A click marks the release, and 0.02 seconds later the arrow's hiss sinks from 2900 to
// 1200 Hz (way 0).
Samples MakeBowShot(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.6f);
    PracticeRandom random(50 + way);
    Add(sound, 0, PlayBass({92 * pitch, 0.06f, 1}, random), 0.7f);
    AddAir(sound, 0, 0.04f, 0.8f, 51, [&](float t) { return Air{2300 * pitch, 0.8f * std::exp(-6 * t)}; });
    AddAir(sound, 0.02f, 0.5f, 2.2f, 52 + way,
           [&](float t) {
               return Air{pitch * (2900 - 1700 * Smooth(0, 0.9f, t)), 0.5f * Smooth(0, 0.12f, t) * std::exp(-4 * t)};
           });
    return sound;
}

Samples MakeArrowHit(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.3f);
    AddThump(sound, 0, 420 * pitch, 150 * pitch, 0.18f, 0.6f);
    AddAir(sound, 0, 0.1f, 0.8f, 56 + way, [&](float t) { return Air{2000 * pitch, 1.2f * std::exp(-6 * t)}; });
    // For way 0 these are 330, 891 and 1716 Hz. None rings longer than 0.12 seconds, which makes
    // it sound like wood rather than metal.
    Strike(sound, 0.002f, 330 * pitch, 0.2f, {{1, 0.8f, 0.12f}, {2.7f, 0.5f, 0.08f}, {5.2f, 0.2f, 0.05f}}); // its shaft
    return sound;
}

// Teeth, and who feels them.
Samples MakeBite(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.28f);
    AddThump(sound, 0.03f, 330 * pitch, 140 * pitch, 0.2f, 0.6f);
    // Both snaps use the same seed and are the same noise twice. The second falls together with
    // the thump and the softer noise below, which also start at 0.03.
    for (float snap : {0.0f, 0.03f})
    {
        AddAir(sound, snap, 0.03f, 1.5f, 60 + way, [&](float t) { return Air{pitch * 1700, 0.9f * std::exp(-5 * t)}; });
    }
    AddAir(sound, 0.03f, 0.16f, 0.8f, 63 + way,
           [&](float t) {
               return Air{pitch * (800 - 300 * t), 1.5f * std::exp(-5 * t)};
           });
    return sound;
}

Samples MakeFall(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.7f);
    AddThump(sound, 0, 240 * pitch, 92 * pitch, 0.24f, 0.6f);
    // The body comes down a second time, at half the loudness.
    AddThump(sound, 0.13f, 210 * pitch, 105 * pitch, 0.16f, 0.3f);
    AddAir(sound, 0, 0.22f, 0.7f, 66 + way,
           [&](float t) {
               return Air{pitch * (560 - 250 * t), 1.8f * std::exp(-5 * t)};
           });
    AddGrains(sound, 0.02f, 0.4f, 40, 120 + way, 900, 3200, 0.9f); // the grass
    return sound;
}

// --- Spells ---

// Low voices between "o" and "a", which call until the spell is there.
Samples MakeChant(uint32_t)
{
    constexpr float length = 2.3f;
    Samples sound = MakeSilence(length);
    PracticeRandom random(10);
    // Each of the three notes is sung by three voices slightly out of tune. At D3, about 147 Hz,
    // 0.003 is 0.44 Hz, so two voices drift against each other about once in two seconds and sound
    // like several people.
    for (auto [name, loudness] : {std::pair("D3", 1.0f), std::pair("A3", 0.7f), std::pair("D4", 0.35f)})
    {
        for (float detuned : {0.997f, 1.0f, 1.0035f})
        {
            const float pitch = GetPitch(name) * detuned, begin = random.Between(0, TwoPi);
            float phase = begin;
            for (size_t i = 0; i < sound.size(); ++i)
            {
                // The pitch sways by 0.4 percent, 4.8 times a second. As `begin` differs for each
                // voice, they do not sway in step.
                phase += TwoPi * pitch * (1 + 0.004f * std::sin(TwoPi * 4.8f * float(i) / Rate + begin)) / Rate;
                // A sawtooth from -0.5 to 0.5: it holds all overtones, which the mouth below needs
                // to have something to pick from.
                sound[i] += loudness * (std::fmod(phase, TwoPi) / TwoPi - 0.5f);
            }
        }
    }
    constexpr std::array<std::array<float, 3>, 3> Mouth = {{{420, 3.5f, 1}, {820, 5, 0.6f}, {2600, 7, 0.1f}}};
    // A second buffer, because each formant has to hear the unfiltered voices and not what the one
    // before it made.
    Samples sung = MakeSilence(length);
    for (auto [frequency, sharpness, part] : Mouth)
    {
        Filter formant(frequency, sharpness);
        for (size_t i = 0; i < sound.size(); ++i)
        {
            const float time = float(i) / Rate;
            // The glide is slow enough to be followed in steps of 64 samples. The first sample is
            // one of them, so the filter is tuned before it is fed.
            if (i % 64 == 0)
            {
                // Between 0.4 and 2 seconds all three resonances rise by half, the lowest from 420
                // to 630 Hz: the mouth opens.
                formant.Tune(frequency * (1 + 0.5f * Smooth(0.4f, 2, time)), sharpness);
            }
            formant.Feed(sound[i]);
            // Grows from a quarter to full strength within 1.8 seconds, and is gone at `length`,
            // so the voices themselves end in silence.
            sung[i] += part * formant.Band * (0.25f + 0.75f * Smooth(0, 1.8f, time)) * Smooth(0, 0.25f, time) *
                       (1 - Smooth(1.9f, length, time));
        }
    }
    return InRoom(sung, 1.2f, 0.4f);
}

Samples MakeFireFlight(uint32_t)
{
    Samples sound = MakeSilence(0.75f);
    // Shared by both streams of air, so that they come and go as one: a quick rise, then a fall to
    // about a twentieth at the end.
    auto pass = [](float t) { return Smooth(0, 0.1f, t) * std::exp(-3 * t); };
    AddThump(sound, 0, 170, 70, 0.2f, 0.4f);
    AddAir(sound, 0, 0.75f, 0.9f, 2, [&](float t) { return Air{900 - 450 * t, 1.3f * pass(t)}; });
    AddAir(sound, 0, 0.75f, 1.6f, 3, [&](float t) { return Air{2300 - 1400 * t, 0.7f * pass(t)}; });
    AddGrains(sound, 0.03f, 0.6f, 22, 70, 1500, 4500, 0.5f);
    return sound;
}

// A smaller fire than MakeFireBurst: a brief thump, one burst of sinking noise and twelve
// crackles, all done within 0.4 seconds.
Samples MakeFlameHit(uint32_t way)
{
    const float pitch = GetPitchOf(way);
    Samples sound = MakeSilence(0.4f);
    AddThump(sound, 0, 300 * pitch, 130 * pitch, 0.12f, 0.5f);
    AddAir(sound, 0, 0.35f, 0.7f, 84 + way,
           [&](float t) {
               return Air{pitch * (1100 - 600 * t), 1.3f * Smooth(0, 0.03f, t) * std::exp(-6 * t)};
           });
    AddGrains(sound, 0.02f, 0.3f, 12, 87 + way, 1500, 4000, 0.5f);
    return sound;
}

Samples MakeFireBurst(uint32_t)
{
    Samples sound = MakeSilence(1.2f);
    AddThump(sound, 0, 210, 55, 0.45f, 1);
    PracticeRandom random(4);
    float flicker = 1, aim = 1;
    AddAir(sound, 0, 1.2f, 0.6f, 5,
           [&](float t)
           {
               // This runs once per sample, so a new aim comes about every 333 samples on average,
               // and `flicker` goes 0.004 of the way to it each time. Both are counted in samples:
               // another Rate would change the speed of the flicker.
               if (random.Between(0, 1) < 0.003f)
               {
                   aim = random.Between(0.5f, 1.4f);
               }
               flicker += 0.004f * (aim - flicker);
               return Air{260 + 900 * std::exp(-4 * t), 2 * flicker * Smooth(0, 0.012f, t) * std::exp(-3.4f * t)};
           });
    AddGrains(sound, 0.05f, 0.9f, 40, 71, 1300, 4200, 0.6f);
    return sound;
}

Samples MakeIce(uint32_t)
{
    Samples sound = MakeSilence(1.1f);
    AddThump(sound, 0, 240, 110, 0.12f, 0.5f);
    AddGrains(sound, 0, 0.2f, 26, 73, 1800, 5200, 0.8f);
    PracticeRandom random(74);
    for (int shard = 0; shard < 16; ++shard)
    {
        // Squared, so that most shards break early. The latest starts at 0.75 seconds, and Strike
        // cuts its ring where the sound ends.
        const float start = 0.75f * std::pow(random.Between(0, 1), 2.0f), ring = random.Between(0.12f, 0.35f);
        // Late shards are quieter, down to a quarter at 0.75 seconds, and the higher parts of each
        // shard die sooner.
        Strike(sound, start, random.Between(1500, 3900), 0.16f * random.Between(0.4f, 1) * (1 - start),
               {{1, 0.8f, ring}, {1.58f, 0.5f, 0.7f * ring}, {2.24f, 0.3f, 0.5f * ring}});
    }
    return sound;
}

Samples MakeHealing(uint32_t)
{
    Samples sound = MakeSilence(2);
    AddNotes(sound, 0, 0.085f, {"D5", "F#5", "A5", "B5", "D6", "F#6"}, PlayBell, 0.45f);
    // Begins together with the bells and with the same gap, so the strings climb beside the first
    // four of them and the last two bells stand alone.
    AddNotes(sound, 0, 0.085f, {"D4", "F#4", "A4", "D5"}, PlayZither, 0.4f);
    AddAir(sound, 0, 1.3f, 3, 6, [](float t) { return Air{1500 + 2000 * t, 0.1f * Smooth(0, 0.3f, t) * (1 - t)}; });
    return InRoom(sound, 1.4f, 0.45f);
}

Samples MakeShield(uint32_t)
{
    Samples sound = MakeSilence(1.4f);
    // The second part lies 0.006 above the first, which is 1.76 Hz at 294 Hz: the two beat slowly
    // against each other.
    Strike(sound, 0.05f, 294, 0.35f,
           {{1, 1, 1.2f}, {1.006f, 0.6f, 1.1f}, {2.71f, 0.45f, 0.8f}, {5.1f, 0.2f, 0.4f}}); // a bowl
    AddAir(sound, 0, 0.5f, 1.6f, 76, [](float t) { return Air{500 + 1400 * t, 0.7f * Smooth(0, 0.35f, t) * (1 - t)}; });
    return InRoom(sound, 1, 0.35f);
}

Samples MakeVenom(uint32_t)
{
    Samples sound = MakeSilence(0.9f);
    AddAir(sound, 0, 0.6f, 1.1f, 77,
           [](float t) {
               return Air{3600 - 1800 * t, 0.5f * Smooth(0, 0.15f, t) * std::exp(-3 * t)};
           });
    PracticeRandom random(78);
    for (int bubble = 0; bubble < 14; ++bubble) // each rises in pitch before it bursts
    {
        // Nothing checks the end in the loop below. The latest bubble ends at 0.75 + 0.06 = 0.81
        // seconds, inside the 0.9 of the sound; a later start or longer bubble needs a longer
        // sound.
        const float start = random.Between(0.05f, 0.75f), pitch = random.Between(260, 700), length = 0.06f;
        float phase = 0;
        for (size_t i = 0, first = size_t(start * Rate); i < size_t(length * Rate); ++i)
        {
            const float t = float(i) / (length * Rate);
            // The pitch climbs to 1.9 times its beginning, and mostly towards the end, as `t` is
            // squared.
            phase += TwoPi * pitch * (1 + 0.9f * t * t) / Rate;
            sound[first + i] += 0.5f * (1 - start) * Smooth(0, 0.15f, t) * (1 - t) * std::sin(phase);
        }
    }
    return sound;
}

// Who goes elsewhere at once, or turns into something.
Samples MakeChange(uint32_t)
{
    Samples sound = MakeSilence(1.3f);
    AddAir(sound, 0, 0.8f, 2.5f, 79,
           [](float t) {
               // The opposite of a blow: it swells for more than half of its time, while the
               // frequency runs from 400 to 3000 Hz, and then breaks off quickly.
               return Air{400 + 2600 * t * t, 1.1f * Smooth(0, 0.6f, t) * (1 - Smooth(0.75f, 1, t))};
           });
    AddNotes(sound, 0.1f, 0.1f, {"D5", "G5", "A5", "D6"}, PlayBell, 0.3f);
    return InRoom(sound, 1, 0.5f);
}

// --- On the way ---

Samples MakePickedUp(uint32_t)
{
    Samples sound = MakeSilence(0.7f);
    AddAir(sound, 0, 0.09f, 1, 30,
           [](float t) {
               return Air{900 + 1400 * t, 0.35f * Smooth(0, 0.1f, t) * std::exp(-4 * t)};
           });
    // PlayLute rings 0.5 seconds past the 0.065 of the note, so the second one ends at about 0.64
    // seconds, just within the sound.
    AddNotes(sound, 0.01f, 0.065f, {"D5", "A5"}, PlayLute, 0.7f);
    return sound;
}

// What he eats or drinks.
Samples MakeSwallow(uint32_t)
{
    Samples sound = MakeSilence(0.55f);
    for (float gulp : {0.0f, 0.17f, 0.34f})
    {
        AddThump(sound, gulp, 420, 230, 0.13f, 0.5f);
        // The same seed for each gulp: the three are alike but for their time.
        AddAir(sound, gulp, 0.1f, 3, 136,
               [](float t) {
                   return Air{500 + 300 * t, 0.4f * Smooth(0, 0.2f, t) * (1 - t)};
               });
    }
    return sound;
}

Samples MakeCoin(uint32_t)
{
    Samples sound = MakeSilence(0.6f);
    // The first two parts lie 0.008 apart, about 19 Hz for the first strike, and their quick
    // beating gives the shimmer.
    const std::vector<Partial> Silver = {
        {1, 0.5f, 0.4f}, {1.008f, 0.3f, 0.35f}, {1.73f, 0.5f, 0.3f}, {2.43f, 0.35f, 0.2f}, {3.2f, 0.2f, 0.1f}};
    Strike(sound, 0, 2350, 0.5f, Silver);
    Strike(sound, 0.075f, 2790, 0.42f, Silver);
    Strike(sound, 0.17f, 2480, 0.2f, Silver);
    return sound;
}

Samples MakeWolfGrowl(uint32_t way)
{
    const float size = GetPitchOf(way);
    Samples sound = MakeSilence(1);
    PracticeRandom random(31 + way);
    // Four resonances that hear the same pulses. The loop moves the lower two with the snarl and
    // the size of the animal; the upper two stay where they are.
    std::array<Filter, 4> throat = {Filter(430, 4), Filter(980, 6), Filter(1900, 7), Filter(3100, 6)};
    constexpr std::array<float, 4> Parts = {1, 0.8f, 0.45f, 0.25f};
    float phase = 0, pitch = 80 * size, force = 1;
    for (size_t i = 0; i < sound.size(); ++i)
    {
        float t = float(i) / sound.size(), snarl = Smooth(0.15f, 0.45f, t) * (1 - Smooth(0.6f, 0.95f, t));
        // Counted in whole turns, not in radians. Taking off 1 below keeps the fraction, so the
        // period is not rounded to whole samples.
        phase += pitch / Rate;
        if (phase >= 1) // the folds never close twice alike: that is what makes it rough
        {
            phase -= 1;
            pitch = size * (72 + 34 * snarl) * random.Between(0.9f, 1.1f);
            // Strong and weak pulses take turns: a strong one is at least 0.85, so a weak one of
            // at most about 0.63 follows, and after that a strong one again. The bound of 0.8 has
            // to stay between the two ranges.
            force = (force > 0.8f ? 0.55f : 1) * random.Between(0.85f, 1.15f);
        }
        if (i % 32 == 0)
        {
            throat[0].Tune(size * (380 + 220 * snarl), 4);
            throat[1].Tune(size * (900 + 350 * snarl), 6);
        }
        // Each turn is a sharp push that dies away. Its mean over a turn is about a fourteenth of
        // `force`, which is taken off so that the pulses do not shift the signal to one side.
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

Samples MakeDeath(uint32_t)
{
    Samples sound = MakeSilence(3.2f);
    // The lowest part is cut after 1.2 times its 2.6 seconds, at 3.12, so the gong just fits into
    // the sound.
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

// --- Quests and levels: the meadow's first notes ask, and come home ---

Samples MakeQuestTaken(uint32_t)
{
    Samples sound = MakeSilence(1.8f);
    // Three steps of 0.15 seconds lead to 0.45, where the high and the low string and the second
    // beat of the drum fall together.
    AddNotes(sound, 0, 0.15f, {"D5", "E5", "G5"}, PlayZither, 0.8f);
    AddNotes(sound, 0.45f, 0.5f, {"A5"}, PlayZither, 0.8f);
    AddNotes(sound, 0.45f, 0.5f, {"D4"}, PlayZither, 0.6f);
    // The names only count the beats, as PlayFrameDrum does not look at the pitch.
    AddNotes(sound, 0, 0.45f, {"A4", "A4"}, PlayFrameDrum, 0.35f);
    return InRoom(sound, 1.3f, 0.4f);
}

Samples MakeQuestDone(uint32_t)
{
    Samples sound = MakeSilence(2.8f);
    AddNotes(sound, 0, 0.13f, {"D5", "E5", "G5", "E5", "A5"}, PlayZither, 0.7f);
    // A call for each name puts all four notes at 0.66 seconds as a chord. The five notes before
    // it are 0.13 apart, so it comes where a sixth would.
    for (const char* name : {"G3", "D4", "B4", "G5"})
    {
        AddNotes(sound, 0.66f, 0.8f, {name}, PlayZither, 0.6f);
    }
    AddNotes(sound, 0.66f, 0.09f, {"G5", "B5", "D6", "G6"}, PlayBell, 0.3f);
    AddNotes(sound, 0, 0.66f, {"A4", "A4"}, PlayFrameDrum, 0.45f);
    return InRoom(sound, 1.5f, 0.4f);
}

// Goes together with the one above, as a quest often brings it.
Samples MakeNewLevel(uint32_t)
{
    Samples sound = MakeSilence(3);
    // Keeps the steps of 0.13 and the chord at 0.66 seconds of MakeQuestDone, so that both fit
    // when heard at once; moving one means moving the other. The drum's third beat, after two gaps
    // of 0.33, falls on the chord too.
    AddNotes(sound, 0, 0.13f, {"G4", "B4", "D5", "G5", "D5"}, PlayZither, 0.6f);
    for (const char* name : {"G3", "D4", "G4", "D5", "B5"})
    {
        AddNotes(sound, 0.66f, 0.9f, {name}, PlayZither, 0.5f);
    }
    AddNotes(sound, 0.66f, 0.09f, {"D6", "G6", "B6"}, PlayBell, 0.3f);
    AddNotes(sound, 0, 0.33f, {"A4", "A4", "A4"}, PlayFrameDrum, 0.5f);
    return InRoom(sound, 1.6f, 0.4f);
}

// What comes with every blow is about as loud as the music, and what comes seldom stands out. New ones come last, or
// SkillManifest.xml plays others than it means.
constexpr Effect Effects[] = {
    {"swing", MakeSwing, -28, 3},
    {"sword-hit", MakeSwordHit, -24, 3},
    {"bow-shot", MakeBowShot, -25, 2},
    {"arrow-hit", MakeArrowHit, -25, 2},
    {"bite", MakeBite, -27, 3},
    {"fall", MakeFall, -24, 2},
    {"chant", MakeChant, -25},
    {"fire-flight", MakeFireFlight, -26},
    {"flame-hit", MakeFlameHit, -25, 2},
    {"fire-burst", MakeFireBurst, -21},
    {"ice", MakeIce, -23},
    {"healing", MakeHealing, -23},
    {"shield", MakeShield, -24},
    {"venom", MakeVenom, -24},
    {"change", MakeChange, -24},
    {"growl", MakeWolfGrowl, -23, 3},
    {"picked-up", MakePickedUp, -25},
    {"coin", MakeCoin, -26},
    {"quest-taken", MakeQuestTaken, -21},
    {"quest-done", MakeQuestDone, -20},
    {"new-level", MakeNewLevel, -19},
    {"death", MakeDeath, -20},
    {"critical-hit", MakeCriticalHit, -20, 3},
    {"swallow", MakeSwallow, -26},
};
}

// A view of a constant table that lives as long as the program, so nobody has to free it. Entries
// that name no Ways have one, and their makers ignore the argument.
std::span<const Effect> GetEffects()
{
    return Effects;
}
