#pragma once

#include "practice/land/Random.h"

#include <glm/common.hpp>
#include <string>
#include <vector>

constexpr int Rate = 32'000; // samples a second: nothing here sounds above 16 kHz

using Samples = std::vector<float>; // one channel

struct Stereo
{
    Samples Left, Right;
};

// Splits a sound into what lies below, around and above a frequency. It stays tame while that frequency moves.
class Filter
{
public:
    Filter(float frequency, float sharpness) { Tune(frequency, sharpness); }

    void Tune(float frequency, float sharpness);
    void Feed(float sample);

    float Low = 0, Band = 0, High = 0; // Band is as loud as the input at that frequency

private:
    float Step, Damping, Scale, First = 0, Second = 0;
};

inline float FromDecibels(float decibels)
{
    return std::pow(10.0f, decibels / 20);
}

// From 0 to 1 while x goes from low to high, without corners.
inline float Smooth(float low, float high, float x)
{
    return glm::smoothstep(low, high, x);
}

// Removes what is too low to hear, and makes a tune as loud as people find it on the whole (LUFS), or a short sound at
// its loudest. Short peaks are rounded off below 0.7 (-3 dB). What is a loop stays one.
void LevelTune(Stereo& tune, float loudness);
void LevelSound(Samples& sound, float loudness);

int16_t ToSample(float value);

// The bytes of an OGG file.
std::string MakeOggFile(const Stereo& sound, float quality);
