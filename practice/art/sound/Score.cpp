/*
 * Plays a written tune into a stereo loop. Text is split into words, and each line becomes one
 * sign per eighth note; signs with a pitch are resolved to keys and then to hertz, and the
 * player's instrument renders each note into samples. These are added to two shared buffers, a dry
 * stereo one and a mono one for the room, whose echo joins the dry sound once everything has been
 * played. The buffers get their full length first, because notes that run past the end wrap round
 * to the beginning.
 */
#include "practice/art/sound/Score.h"

#include "practice/land/Angles.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

static std::vector<std::string> Split(const std::string& text, char separator = ' ')
{
    std::vector<std::string> words;
    std::istringstream stream(text);
    for (std::string word; std::getline(stream, word, separator);)
    {
        if (!word.empty() && word != "|")
        {
            words.push_back(word);
        }
    }
    return words;
}

// A sign for each eighth note.
static std::vector<std::string> SplitNotes(const std::string& notes)
{
    std::vector<std::string> signs;
    for (const std::string& word : Split(notes))
    {
        if (word != "=")
        {
            signs.push_back(word);
            continue;
        }
        // Fills the bar: after one sign, (1 + 7) / 8 * 8 = 8, so seven are added. Silence stays
        // silence, and anything else is held. A line cannot open with =, as it needs a sign before
        // it.
        std::string rest = signs.back() == "-" ? "-" : ".";
        signs.resize((signs.size() + 7) / 8 * 8, rest);
    }
    if (signs.size() % 8 != 0)
    {
        throw std::runtime_error("not a whole number of bars: " + notes);
    }
    return signs;
}

// The semitones above the C of its octave.
static int GetSemitone(const std::string& name)
{
    // Counted from A, as the letters are, while the octave begins at C: so A is 9 and C is 0.
    constexpr int Semitones[] = {9, 11, 0, 2, 4, 5, 7};
    if (name.empty() || name[0] < 'A' || name[0] > 'G')
    {
        throw std::runtime_error("no such note: " + name);
    }
    return Semitones[name[0] - 'A'] + (name.size() > 1 && name[1] == '#');
}

static int GetKey(const std::string& name)
{
    // The last character is the octave. F#4 is 6 + 12 * 5 = 66, and A4 is 69, the key that sounds
    // at 440 Hz.
    return GetSemitone(name) + 12 * (name.back() - '0' + 1);
}
static float GetPitchOfKey(int key)
{
    return 440 * std::exp2((key - 69) / 12.0f);
}
float GetPitch(const std::string& name)
{
    return GetPitchOfKey(GetKey(name));
}

namespace
{
class Performance
{
public:
    explicit Performance(const Tune& tune) : Music(tune), StepLength(30 / tune.Tempo)
    {
        size_t bars = 0;
        for (const Section& section : tune.Sections)
        {
            bars += Split(section.Chords).size();
        }
        // 28 bars at 66 quarters a minute are 224 steps of 30 / 66 s, about 102 s.
        size_t size = size_t(bars * 8 * StepLength * Rate);
        Dry = {Samples(size), Samples(size)};
        Far.resize(size);
    }

    Stereo Play()
    {
        int step = 0;
        for (const Section& section : Music.Sections)
        {
            std::vector<std::string> chords = Split(section.Chords);
            for (const Line& line : section.Lines)
            {
                PlayLine(line, chords, step);
            }
            step += int(chords.size()) * 8;
        }
        Stereo room = GetRoom(Far, Music.Room, true);
        for (size_t i = 0; i < Far.size(); ++i)
        {
            Dry.Left[i] += room.Left[i];
            Dry.Right[i] += room.Right[i];
        }
        return std::move(Dry);
    }

private:
    // A moment late, so that the end of the loop meets its beginning before the first stroke and not in it.
    float GetTime(float step) const { return 0.04f + step * StepLength - Music.Breath * std::sin(TwoPi * step / 32); }

    std::string GetChordNote(const std::string& chord, int number) const
    {
        for (const Chord& known : Music.Chords)
        {
            if (chord == known.Name)
            {
                return Split(known.Notes).at(number);
            }
        }
        throw std::runtime_error("no such chord: " + chord);
    }

    void PlayLine(const Line& line, const std::vector<std::string>& chords, int start)
    {
        std::vector<std::string> words = SplitNotes(line.Notes);
        int steps = int(chords.size()) * 8;
        std::string before = "-";
        for (int step = 0; step < steps; ++step)
        {
            std::string word = words[step % words.size()];
            if (word == ".")
            {
                continue;
            }
            int end = step + 1;
            // Looks ahead for how long the note is held, even into the next repeat of a short
            // pattern, but not beyond the section.
            while (end < steps && words[end % words.size()] == ".")
            {
                ++end;
            }
            if (word != "-")
            {
                PlayWord(line, word, chords[step / 8], start + step, start + end, before);
            }
            before = word;
        }
    }

    void PlayWord(const Line& line, std::string word, const std::string& chord, int step, int end,
                  const std::string& before)
    {
        constexpr float Accents[] = {1, 0.8f, 0.88f, 0.8f, 0.94f, 0.8f, 0.88f, 0.82f};
        float time = GetTime(step) + Chance.Between(-0.006f, 0.006f);
        Note note = {0, GetTime(end) - GetTime(step), 0.75f * Accents[step % 8] * Chance.Between(0.92f, 1.06f)};
        note.Loudness *= 0.95f + 0.07f * std::sin(TwoPi * (step % 32) / 64); // each four bars are a wave
        if (word == "x" || word == "o")
        {
            note.Loudness = (word == "x" ? 0.8f : 0.45f) * Chance.Between(0.9f, 1.1f);
            Add(line, note, time);
            return;
        }
        bool run = word[0] == '/';
        note.Slid = word[0] == '~';
        // A new breath comes after silence, for a repeated sign and at the start of a bar.
        note.Tied = before != "-" && before != word && step % 8 != 0;
        if (run || note.Slid)
        {
            word.erase(0, 1);
        }
        for (const std::string& name : Split(word, '+'))
        {
            int key = GetKey(std::isdigit(name[0]) ? GetChordNote(chord, name[0] - '0') : name);
            note.Pitch = GetPitchOfKey(key);
            Add(line, note, time);
            time += 0.012f; // fingers are never quite together
            if (run)
            {
                AddRun(line, note, key, time);
            }
        }
    }

    void AddRun(const Line& line, Note note, int key, float time)
    {
        note.Loudness *= 0.6f; // together they are loud enough
        // Walks down from the key until six notes of the scale are found: below A4 in D E F# A B
        // they are F#4 E4 D4 B3 A3 F#3. The scale must not be empty, or the count would never
        // rise.
        for (int count = 0; count < 6;)
        {
            --key;
            for (const std::string& name : Split(Music.Scale))
            {
                if (GetSemitone(name) == key % 12)
                {
                    ++count;
                    note.Loudness *= 0.86f;
                    note.Pitch = GetPitchOfKey(key);
                    // The farthest note sounds first: the sixth is 0.372 + 0.108 = 0.48 s early,
                    // the nearest 0.065 s, and the gaps shrink towards the note.
                    Add(line, note, time - count * 0.062f - count * count * 0.003f);
                }
            }
        }
    }

    void Add(const Line& line, const Note& note, float time)
    {
        Samples sound = line.By.Play(note, Chance);
        // Place -1 gives angle 0 and only the left side, 0 gives both sides 0.71, and 1 only the
        // right; the power stays the same.
        float loudness = FromDecibels(line.By.Loudness + line.Louder), angle = (line.By.Place + 1) * TwoPi / 8;
        float left = loudness * std::cos(angle), right = loudness * std::sin(angle), far = loudness * line.By.Distance;
        // A run at the start of the tune can begin before zero. Adding the size keeps the index
        // positive and puts those notes at the end of the loop.
        size_t size = Far.size(), at = size_t(int64_t(time * Rate) + int64_t(size)) % size;
        for (float sample : sound)
        {
            Dry.Left[at] += left * sample;
            Dry.Right[at] += right * sample;
            Far[at] += far * sample;
            if (++at == size)
            {
                at = 0;
            }
        }
    }

    const Tune& Music;
    float StepLength;
    Stereo Dry;
    Samples Far;
    PracticeRandom Chance{1};
};
}

Stereo Play(const Tune& tune)
{
    return Performance(tune).Play();
}
