/*
 * Computes single notes of several instruments, and the echoes of a room. What is struck is a sum
 * of fading sine waves, which Strike adds to a buffer of the caller; strings are a short touch
 * that circles in a delay line; flute and bow add up overtones. Each Play function returns a new
 * buffer that has its own length, often longer than the note, and leaves it to the caller to place
 * and mix it. They take their small irregularities from the random numbers handed in, so the order
 * of the calls that share them decides how a note turns out.
 */
#include "practice/art/sound/Instruments.h"

#include "practice/land/Angles.h"

#include <algorithm>
#include <array>
#include <span>

// Each partial is a fading sine that needs no sine per sample: the next value follows from the
// last two. Ring must be above zero; it is the time in which a partial falls to a thousandth. What
// lies past the end of the sound is left out.
void Strike(Samples& sound, float start, float pitch, float loudness, const std::vector<Partial>& partials)
{
    for (const Partial& partial : partials)
    {
        float turn = TwoPi * pitch * partial.Ratio / Rate, fade = std::pow(0.001f, 1 / (partial.Ring * Rate));
        // Half a turn per sample, about 3.14, is the most that samples can hold. Partials close to
        // it or above are skipped, as they would come back as wrong, lower tones.
        if (turn > 2.8f)
        {
            continue;
        }
        // The recursion needs two values to start from: a sine at zero, which is 0, and one step
        // later.
        float now = loudness * partial.Loudness * std::sin(turn), before = 0;
        size_t first = size_t(start * Rate), last = std::min(sound.size(), first + size_t(partial.Ring * 1.2f * Rate));
        for (size_t i = first; i < last; ++i)
        {
            sound[i] += now;
            float next = 2 * fade * std::cos(turn) * now - fade * fade * before;
            before = now, now = next;
        }
    }
}

// --- Strings ---

struct StringKind
{
    float Ring;       // seconds that A3 sounds; higher strings are shorter
    float HighRing;   // seconds that its overtones at 3 kHz sound
    float Brightness; // Hz: what the finger excites
    float PluckedAt;  // where, as a part of the string
    float Body;       // how much the wood adds
    float After;      // seconds that it rings into the next note, before a hand stops it
    float Gain;
};

// What the finger does to the string, as the wooden body lets one hear it. The wood could as well answer to the whole
// note: the sum is the same, but this is far less work.
static Samples GetTouch(const Note& note, const StringKind& kind, PracticeRandom& random)
{
    constexpr std::array<std::array<float, 3>, 6> Wood = {{{118, 7, 0.7f},
                                                           {214, 9, 0.9f},
                                                           {391, 10, 0.7f},
                                                           {655, 12, 0.5f},
                                                           {1130, 10, 0.3f},
                                                           {3600, 0.8f, 0.8f}}}; // Hz, sharpness, part
    Samples touch(Rate / 10);
    // A shorter push holds more high overtones. The divisor grows from 0.4 for the softest note to
    // 1.2 at loudness 1, so loud notes are brighter. Four samples are the least that still give a
    // rounded push.
    int width = std::max(4, int(Rate / kind.Brightness / (0.4f + 0.8f * note.Loudness)));
    // The distance to the plucked place in samples. Overtones that have a node there are missing:
    // with 0.17 for the lute the sixth is nearly gone, as 6 × 0.17 is about 1. The random part
    // keeps repeated notes from being identical.
    size_t back = size_t(Rate / note.Pitch * (kind.PluckedAt + random.Between(-0.01f, 0.01f)));
    for (int i = 0; i < width; ++i)
    {
        float push = (1 - std::cos(TwoPi * (i + 0.5f) / width)) / width * (1 + 0.2f * random.Between(-1, 1));
        touch[i] += push;
        touch[i + back] -= push; // the wave that went the other way and came back upside down
    }
    float pull = 0, weight = TwoPi * 1.7f * note.Pitch / Rate;
    for (float& sample : touch) // a string is heavy: the higher an overtone, the weaker
    {
        sample = pull += weight * (sample - pull);
    }
    // A copy, because `touch` changes in the loop below while each resonance has to hear the bare
    // string.
    Samples string = touch;
    for (auto [frequency, sharpness, part] : Wood)
    {
        Filter wood(frequency, sharpness);
        for (size_t i = 0; i < touch.size(); ++i)
        {
            wood.Feed(string[i]);
            touch[i] += part * kind.Body * wood.Band;
        }
    }
    // Fades the second half to nothing, so that the end of the touch does not send a click into
    // the delay line.
    for (size_t i = touch.size() / 2; i < touch.size(); ++i)
    {
        touch[i] *= 2 - 2 * float(i) / touch.size();
    }
    return touch;
}

// The touch runs round in a delay line as long as one period, and loses a little of its height and edge each time
// (Karplus and Strong).
static Samples Pluck(const Note& note, const StringKind& kind, PracticeRandom& random)
{
    // A3 has 220 Hz and rings for kind.Ring; two octaves higher it is half of that.
    float period = Rate / note.Pitch, ring = kind.Ring * std::sqrt(220 / note.Pitch);
    // The loss for one round, of which there are `pitch` each second. A3 on the zither makes 220 ×
    // 9 = 1980 rounds until it is down to a thousandth, so it keeps about 0.9965 each time.
    float keep = std::pow(0.001f, 1 / (note.Pitch * ring));
    float high = 2 - 2 * std::cos(TwoPi * 3000 / Rate);
    // How much the blend of two neighbouring samples must take away for overtones at 3 kHz to fade
    // within HighRing. The limit of 0.25 keeps the root below real; there the blend is an even
    // half.
    float soften = std::min(0.25f, (1 - std::pow(0.001f, 2 / (note.Pitch * kind.HighRing))) / high);
    // Solves blend × (1 - blend) = soften, and takes the smaller solution.
    float blend = 0.5f - std::sqrt(0.25f - soften);
    float wobble = random.Between(4.6f, 5.4f), depth = 9 * Smooth(0.7f, 1.5f, note.Length);
    // Low notes are raised to balance them with high ones: an octave down gives a factor of about
    // 1.74.
    float gain = kind.Gain * note.Loudness * std::pow(period, 0.8f);

    constexpr int Mask = 2047;
    // The period and the samples read around it must fit into these 2048, which sets a lowest
    // pitch. The mask also wraps indices below zero, so the first rounds read the zeros it starts
    // with.
    std::array<float, Mask + 1> line{};
    std::array<float, 4> curve{}; // through four samples, to read between them
    Samples sound = GetTouch(note, kind, random);
    // The buffer is input and output at once: the touch, then zeros, each read before the result
    // is written over it.
    sound.resize(size_t(std::min({ring * 0.75f, 3.5f, note.Length + kind.After}) * Rate));
    float before = 0, fade = 0;
    int whole = 0;
    for (int i = 0; i < int(sound.size()); ++i)
    {
        if (i % 16 == 0) // the left hand
        {
            float time = float(i) / Rate;
            float cents = depth * Smooth(0.25f, 0.8f, time) * std::sin(TwoPi * wobble * time);
            if (note.Slid)
            {
                // A slid note starts two semitones, 200 cents, too low and arrives after 0.19
                // seconds.
                cents -= 200 * (1 - Smooth(0.06f, 0.19f, time));
            }
            // The blend delays the wave by about `blend` samples itself; without taking that off,
            // the string would be flat.
            float delay = period * std::exp2(-cents / 1200) - blend;
            // One less than the whole part, so that `d` lies between 1 and 2, in the middle of the
            // four samples, where the curve fits best. A delay of 200.4 gives 199 and 1.4, and
            // reads the samples 199 to 202 steps back.
            whole = int(delay) - 1;
            float d = delay - whole;
            curve = {(1 - d) * (d - 2) * (d - 3) / 6, d * (d - 2) * (d - 3) / 2, d * (1 - d) * (d - 3) / 2,
                     d * (d - 1) * (d - 2) / 6};
            fade = gain * (1 - Smooth(0.6f, 1, float(i) / sound.size()));
        }
        float travelled = 0;
        for (int k = 0; k < 4; ++k)
        {
            travelled += curve[k] * line[(i - whole - k) & Mask];
        }
        float now = sound[i] + keep * ((1 - blend) * travelled + blend * before);
        before = travelled;
        line[i & Mask] = now;
        // Gain and fade touch only what is heard. The line above keeps the plain value, or they
        // would be applied again in each round.
        sound[i] = fade * now;
    }
    return sound;
}

Samples PlayZither(const Note& note, PracticeRandom& random)
{
    return Pluck(note, {9, 1.6f, 7500, 0.13f, 1, 1, 0.31f}, random);
}

Samples PlayLute(const Note& note, PracticeRandom& random)
{
    return Pluck(note, {3.6f, 0.9f, 8000, 0.17f, 1.3f, 0.5f, 0.39f}, random);
}

// The dullest and shortest string: a soft push far from its end, overtones gone after 0.4 seconds,
// and a hand that stops it 0.12 seconds after the note.
Samples PlayBass(const Note& note, PracticeRandom& random)
{
    return Pluck(note, {4, 0.4f, 1800, 0.27f, 1, 0.12f, 0.33f}, random);
}

// --- Wind and bow ---

// Adds sine waves at once, twice, three times … the pitch; each is made of the two below it.
static float AddHarmonics(float phase, std::span<const float> loudness)
{
    float twice = 2 * std::cos(phase), now = std::sin(phase), before = 0, sum = 0;
    for (float part : loudness)
    {
        sum += part * now;
        float next = twice * now - before;
        before = now, now = next;
    }
    return sum;
}

Samples PlayFlute(const Note& note, PracticeRandom& random)
{
    // A tied note goes on from the one before: it starts faster, and has neither the rise from 30
    // cents below nor the puff of breath.
    float attack = note.Tied ? 0.03f : 0.09f, release = 0.07f;
    Samples sound(size_t((note.Length + release) * Rate));
    Filter breath(note.Pitch * 2, 2), edge(3200, 0.8f);
    float phase = 0, wobble = random.Between(4.7f, 5.3f), high = Smooth(500, 1100, note.Pitch);
    float drift = random.Between(-3, 3), step = 0, vibrato = 0;
    for (size_t i = 0; i < sound.size(); ++i)
    {
        float time = float(i) / Rate;
        if (i % 16 == 0)
        {
            vibrato = Smooth(0.35f, 1.1f, time) * std::sin(TwoPi * wobble * (time - 0.35f));
            float cents = drift + 13 * vibrato - (note.Tied ? 0 : 30 * std::exp(-time / 0.035f));
            if (note.Slid)
            {
                cents -= 200 * (1 - Smooth(0.03f, 0.13f, time));
            }
            step = TwoPi * note.Pitch * std::exp2(cents / 1200) / Rate;
        }
        phase += step;
        if (phase > TwoPi)
        {
            phase -= TwoPi;
        }
        float swell = 0.82f + 0.18f * Smooth(0, 0.5f, time) - 0.15f * Smooth(0.5f, 1, time / note.Length);
        // The fade begins 0.01 seconds before the note ends and takes up the release that the
        // buffer has in addition, so it ends in silence.
        float air = Smooth(0, attack, time) * (1 - Smooth(note.Length - 0.01f, note.Length + release, time)) * swell *
                    (1 + 0.10f * vibrato);
        float blown = air * note.Loudness;
        // Blown harder, the tone gets brighter and not just louder: at half the breath, the parts
        // with a square have a quarter of their share.
        std::array<float, 6> harmonics = {1,
                                          0.42f * blown * (1 - 0.4f * high),
                                          0.30f * blown * (1 - 0.6f * high),
                                          0.12f * blown * blown,
                                          0.07f * blown * blown * (1 - high),
                                          0.03f * blown * blown};
        float noise = random.Between(-1, 1);
        breath.Feed(noise);
        edge.Feed(noise);
        float chiff = note.Tied ? 0 : 0.25f * std::exp(-time / 0.03f) * Smooth(0, 0.01f, time);
        sound[i] =
            note.Loudness * (0.27f * air * AddHarmonics(phase, harmonics) +
                             (0.025f * air + 0.2f * chiff) * breath.Band + (0.016f * air + 0.1f * chiff) * edge.Band);
    }
    return sound;
}

Samples PlayBowed(const Note& note, PracticeRandom& random)
{
    constexpr float Attack = 0.7f, Release = 0.9f;
    // One turn of the wave, made at the first call and kept. Entry 1024 repeats entry 0, so that
    // reading between the last step and the next needs no special case.
    static const std::array<float, 1025> Wave = []
    {
        std::array<float, 1025> wave{};
        for (int i = 0; i <= 1024; ++i)
        {
            wave[i] = AddHarmonics(TwoPi * i / 1024, std::array{1.0f, 0.5f, 0.3f, 0.16f, 0.1f, 0.06f, 0.04f, 0.02f});
        }
        return wave;
    }();
    Samples sound(size_t((note.Length + Release) * Rate));
    // Three players a few cents apart, each with a phase and a wobble of their own, sound like a
    // group.
    for (float cents : {-6.0f, 1.0f, 7.0f})
    {
        float phase = random.Between(0, 1024), wobble = random.Between(4, 5.5f), step = 0, loudness = 0;
        for (size_t i = 0; i < sound.size(); ++i)
        {
            if (i % 16 == 0)
            {
                float time = float(i) / Rate;
                step = 1024 * note.Pitch * std::exp2((cents + 5 * std::sin(TwoPi * wobble * time)) / 1200) / Rate;
                loudness = 0.13f * note.Loudness * Smooth(0, Attack, time) *
                           (1 - Smooth(note.Length - 0.1f, note.Length + Release, time));
            }
            phase += step;
            // Comes before the table is read, so `whole` is at most 1023 and `whole + 1` still
            // exists.
            if (phase >= 1024)
            {
                phase -= 1024;
            }
            int whole = int(phase);
            sound[i] += loudness * (Wave[whole] + (phase - whole) * (Wave[whole + 1] - Wave[whole]));
        }
    }
    return sound;
}

// --- What one strikes ---

Samples PlayBell(const Note& note, PracticeRandom&)
{
    // Always three seconds, whatever the length of the note.
    Samples sound(Rate * 3);
    // Enters the upper partials on top of the loudness of the whole: at half the loudness they
    // drop to a quarter, and a soft bell is duller.
    float bright = note.Loudness;
    const std::vector<Partial> partials = {{1, 0.6f, 2.6f},
                                           {1.003f, 0.3f, 2.2f},
                                           {2.756f, 0.22f * bright, 0.9f},
                                           {5.404f, 0.12f * bright, 0.35f},
                                           {8.93f, 0.05f * bright, 0.12f}}; // a free bar
    Strike(sound, 0, note.Pitch, 0.5f * note.Loudness, partials);
    return sound;
}

Samples PlayFrameDrum(const Note& note, PracticeRandom& random)
{
    Samples sound(Rate * 6 / 10);
    const std::vector<Partial> Skin = {{1, 0.8f, 0.45f},     {1.59f, 0.5f, 0.3f},   {2.14f, 0.35f, 0.22f},
                                       {2.65f, 0.2f, 0.16f}, {3.16f, 0.15f, 0.12f}, {4.15f, 0.1f, 0.08f}};
    // The pitch of the note is not used; the skin stays near 104 Hz and varies by up to 1.5
    // percent from beat to beat.
    Strike(sound, 0, 104 * random.Between(0.985f, 1.015f), 0.8f * note.Loudness, Skin);
    Filter hand(900 + 900 * note.Loudness, 0.8f);
    for (int i = 0; i < Rate / 20; ++i)
    {
        hand.Feed(random.Between(-1, 1));
        sound[i] += 0.35f * note.Loudness * hand.Band * Smooth(0, 60, float(i)) * std::exp(-i / (0.007f * Rate));
    }
    return sound;
}

Samples PlayShaker(const Note& note, PracticeRandom& random)
{
    // An eighth of a second, which is where the last factor below reaches zero.
    Samples sound(Rate / 8);
    Filter seeds(5600 * random.Between(0.95f, 1.05f), 1.6f);
    for (size_t i = 0; i < sound.size(); ++i)
    {
        float time = float(i) / Rate;
        seeds.Feed(random.Between(-1, 1));
        sound[i] = 1.5f * note.Loudness * seeds.Band * Smooth(0, 0.018f, time) * std::exp(-time / 0.022f) *
                   (1 - Smooth(0.1f, 0.125f, time));
    }
    return sound;
}

// --- Room ---

// Eight delay lines that feed each other (a feedback delay network); walls and air take the high notes first.
Stereo GetRoom(const Samples& sound, float seconds, bool loop)
{
    // No two lengths have a common divisor, so echoes of different lines rarely meet, which would
    // be heard as a tone. The longest must stay below the 4096 samples of a line.
    constexpr std::array<int, 8> Lengths = {811, 967, 1103, 1297, 1489, 1681, 1879, 2099};
    constexpr int Mask = 4095, Ahead = Rate / 50;
    std::array<std::array<float, Mask + 1>, 8> lines{};
    std::array<float, 8> keep, dull{};
    for (int k = 0; k < 8; ++k)
    {
        // A short line is passed more often and therefore loses less each time, so that all of
        // them fade to a thousandth in `seconds`.
        keep[k] = std::pow(0.001f, Lengths[k] / (seconds * Rate));
    }

    Filter lows(180, 0.6f), highs(6500, 0.6f);
    Stereo room{Samples(sound.size()), Samples(sound.size())};
    int size = int(sound.size()), before = loop ? std::min(size, int(2 * seconds * Rate)) : 0;
    for (int i = -before; i < size; ++i) // a loop begins in the echoes of its end
    {
        int source = i - Ahead;
        // In a loop, the time before the beginning is read from the end. The echoes start up to a
        // whole sound early and `Ahead` reaches back further still, so two lengths may have to be
        // added.
        lows.Feed(source >= 0 ? sound[source] : loop ? sound[source + size * (source < -size ? 2 : 1)] : 0);
        highs.Feed(lows.High);
        float sum = 0;
        std::array<float, 8> out;
        for (int k = 0; k < 8; ++k)
        {
            float echo = lines[k][(i - Lengths[k]) & Mask];
            dull[k] += 0.7f * (echo - dull[k]);
            out[k] = dull[k] * keep[k];
            sum += out[k];
        }
        for (int k = 0; k < 8; ++k)
        {
            // Taking off a quarter of the sum mixes the eight lines without adding or losing
            // energy, so only `keep` and the dulling make the room fade. Another number of lines
            // needs another divisor: half of that number.
            lines[k][i & Mask] = out[k] - sum / 4 + (k % 2 ? -0.5f : 0.5f) * highs.Low;
        }
        if (i >= 0)
        {
            // Even lines go left and odd ones right, with mixed signs, so the sides differ. Only
            // echoes are returned; the caller adds the dry sound.
            room.Left[i] = out[0] + out[2] - out[4] - out[6];
            room.Right[i] = out[1] - out[3] + out[5] - out[7];
        }
    }
    return room;
}
