/*
 * Measures and sets loudness, with a filter that gives the low, middle and high part of a sound at
 * once. To level a sound, rumble is filtered out first, then the weighted power is measured, and
 * from it comes one gain for the whole sound, applied with soft rounding of peaks. Both sides of a
 * tune share that gain, which keeps the balance between them.
 */
#include "practice/art/sound/Sound.h"

#include "practice/land/Angles.h"

#include <algorithm>

void Filter::Tune(float frequency, float sharpness)
{
    // The limit, 14400 Hz, keeps the tangent away from half the rate, where it would grow without
    // bound.
    Step = std::tan(TwoPi / 2 * std::min(frequency, Rate * 0.45f) / Rate);
    Damping = 1 / sharpness;
    Scale = 1 / (1 + Step * (Step + Damping));
}

void Filter::Feed(float sample)
{
    // Solved at once from the two remembered states, so First and Second must still hold the
    // values of the sample before.
    High = (sample - (Damping + Step) * First - Second) * Scale;
    float band = Step * High + First;
    First = band + Step * High;
    Low = Step * band + Second;
    Second = Low + Step * band;
    Band = band * Damping;
}

namespace
{
// The power of each 0.4 seconds, a tenth after the other, as the ear weighs it (ITU-R BS.1770).
std::vector<double> MeasurePower(std::initializer_list<const Samples*> channels)
{
    constexpr size_t tenth = Rate / 10;
    std::vector<double> power((*channels.begin())->size() / tenth + 4);
    for (const Samples* channel : channels)
    {
        Filter head(1681.97f, 0.7072f), bass(38.14f, 0.5003f);
        for (size_t i = 0; i < channel->size(); ++i)
        {
            head.Feed((*channel)[i]);
            bass.Feed(head.Low + 1.2587f * head.Band + 1.5849f * head.High);
            power[i / tenth] += double(bass.High) * bass.High / (4 * tenth);
        }
    }
    // Works in place because the three tenths ahead are still unsummed when they are read.
    for (size_t i = 0; i + 3 < power.size(); ++i)
    {
        power[i] += power[i + 1] + power[i + 2] + power[i + 3];
    }
    return power;
}

double AverageAbove(const std::vector<double>& power, double limit)
{
    double sum = 0, count = 0;
    for (double block : power)
    {
        sum += block > limit ? block : 0;
        count += block > limit;
    }
    return sum / count;
}

void RemoveRumble(Samples& sound, bool loop)
{
    Filter rumble(35, 0.7f);
    // A loop has to last at least a second for this.
    for (size_t i = sound.size() - (loop ? Rate : 0); i < sound.size(); ++i) // as the end leaves it for the beginning
    {
        rumble.Feed(sound[i]);
    }
    for (float& sample : sound)
    {
        rumble.Feed(sample);
        sample = rumble.High;
    }
}

void Amplify(Samples& sound, float loudness, double power)
{
    constexpr float straight = 0.45f, rest = 0.25f; // from there on, peaks are rounded off
    float gain = FromDecibels(loudness + 0.691f) / float(std::sqrt(power));
    for (float& sample : sound)
    {
        float size = std::abs(sample * gain);
        // A sample of 0.7 after the gain becomes 0.45 + 0.25 * tanh(1) = 0.64; the curve never
        // passes 0.7.
        sample = std::copysign(size < straight ? size : straight + rest * std::tanh((size - straight) / rest), sample);
    }
}
}

void LevelTune(Stereo& tune, float loudness)
{
    RemoveRumble(tune.Left, true);
    RemoveRumble(tune.Right, true);
    std::vector<double> power = MeasurePower({&tune.Left, &tune.Right});
    double loud = AverageAbove(power, AverageAbove(power, 1e-7) / 10); // pauses do not count
    Amplify(tune.Left, loudness, loud);
    Amplify(tune.Right, loudness, loud);
}

void LevelSound(Samples& sound, float loudness)
{
    RemoveRumble(sound, false);
    Amplify(sound, loudness, std::ranges::max(MeasurePower({&sound, &sound}))); // it comes from both sides
}

int16_t ToSample(float value)
{
    return int16_t(std::lround(value * 32767));
}
