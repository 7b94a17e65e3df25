#pragma once

#include "practice/art/sound/Instruments.h"

#include <string>

// An instrument of the band: how loud it is (dB), its place (-1 left, 1 right) and how far back in the room it stands
// (0 to 1).
struct Player
{
    Instrument Play;
    float Loudness, Place, Distance;
};

// What a player does in a section, an eighth note after the other:
//   F#4   a note; G3+B3 two at once; 0 to 5 a note of the bar's chord, counted from the bass
//   .     the note goes on          -     silence          |   nothing, for the eye
//   ~F#4  slides up to it           /F#4  a quick run over the strings below it
//   =     the same until the bar ends
//   x o   a loud and a soft stroke of a drum
// What is shorter than the section starts again.
struct Line
{
    Player By;
    float Louder; // dB
    const char* Notes;
};

struct Section
{
    const char* Chords; // one for each bar
    std::vector<Line> Lines;
};

struct Chord
{
    const char* Name;
    const char* Notes; // six, from the bass up
};

struct Tune
{
    float Tempo;  // quarters a minute, four in a bar
    float Breath; // seconds by which each four bars hurry a little and then linger
    float Room;   // seconds that the room echoes
    const char* Scale;
    std::vector<Chord> Chords;
    std::vector<Section> Sections;
};

// The tune as a loop: what still rings at its end sounds on at its beginning.
Stereo Play(const Tune& tune);

float GetPitch(const std::string& name); // of "F#4", in Hz
