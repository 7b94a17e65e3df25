#pragma once

#include "practice/art/sound/Sound.h"

#include <vector>

struct Note
{
    float Pitch;       // Hz
    float Length;      // seconds until the next note or rest
    float Loudness;    // about 0.3 to 1; louder is brighter, too
    bool Tied = false; // follows the note before in the same breath
    bool Slid = false; // comes up from a whole tone below
};

using Instrument = Samples (*)(const Note& note, PracticeRandom& random);

Samples PlayZither(const Note& note, PracticeRandom& random);    // long silk strings over a wooden body
Samples PlayLute(const Note& note, PracticeRandom& random);      // shorter and brighter
Samples PlayBass(const Note& note, PracticeRandom& random);      // a low, soft string
Samples PlayFlute(const Note& note, PracticeRandom& random);     // bamboo, with breath
Samples PlayBowed(const Note& note, PracticeRandom& random);     // several players, far behind
Samples PlayBell(const Note& note, PracticeRandom& random);      // small and bright
Samples PlayFrameDrum(const Note& note, PracticeRandom& random); // the pitch only moves it a little
Samples PlayShaker(const Note& note, PracticeRandom& random);

// What rings after a stroke: how high above the pitch, how loud, and how many seconds until it has gone (-60 dB).
struct Partial
{
    float Ratio, Loudness, Ring;
};
void Strike(Samples& sound, float start, float pitch, float loudness, const std::vector<Partial>& partials);

// The room that all of them play in: it answers with soft echoes that last that long.
Stereo GetRoom(const Samples& sound, float seconds, bool loop);
