/*
 * Holds four tunes as data: the band's players, then for each tune its sections, chords, scale,
 * tempo, breath and room. Short patterns are local pointers to literals, so they outlive the
 * function that returns the tune. Nothing is checked here: an unknown chord, a wrong note name or
 * a line that does not fill whole bars is found only when the tune is played. Digits follow the
 * chord of the bar, while written notes stay put and have to be changed with the chords.
 */
#include "practice/art/sound/Tunes.h"

//                             dB   place  distance
constexpr Player Zither = {PlayZither, 0, -0.25f, 0.25f};
constexpr Player Ripples = {PlayZither, -8, 0.35f, 0.3f}; // a second zither accompanies
constexpr Player Lute = {PlayLute, -8, 0.35f, 0.2f};
constexpr Player Bass = {PlayBass, -3, 0, 0.1f};
constexpr Player Flute = {PlayFlute, -0.5f, 0.15f, 0.5f};
constexpr Player Bowed = {PlayBowed, -14, -0.1f, 0.6f};
constexpr Player Bell = {PlayBell, -13, -0.45f, 0.7f};
constexpr Player Drum = {PlayFrameDrum, -6, -0.1f, 0.3f};
constexpr Player Shaker = {PlayShaker, -5, 0.5f, 0.25f};

// Each eighth has its column.
// clang-format off

// Three notes rise, a little late, and fall back (bars 1 and 2); then the same wave comes from above (5 and 6).
Tune GetMorningByTheWater()
{
    // Two fixed notes for each of eight bars, matched to D Bm G A Bm G Em D; it belongs only under
    // these chords.
    const char* hum = "F#3+A3 = F#3+B3 = G3+B3 = E3+A3 = F#3+B3 = G3+B3 = G3+B3 = F#3+A3 =";

    Section still = {"D D", {
        {Ripples, 0, "0   .   2   3   4   .   5   .   | 0   .   2   3   5   .   4   . "},
        {Bell, 0, "- =                             | -   -   -   -   A5  .   .   B5 "}}};
    // The ripples' two bars are played four times and the bass's single bar eight times, each time
    // on the bass note of the new chord: D2 B2 G2 A2 and so on.
    Section first = {"D Bm G A Bm G Em D", {
        {Zither, 0,
         "/A4 .   .   B4  D5  .   .   .   | E5  .   D5  .   B4  .   .   . "
         "A4  .   .   B4  D5  .   ~F#5 .  | E5  .   .   .   .   .   -   - "
         "F#5 .   .   E5  D5  .   .   .   | B4  .   D5  .   ~A4 .   .   . "
         "B4  .   .   A4  F#4 .   E4  .   | D4  .   .   .   .   .   -   - "},
        {Ripples, -2, "0   -   2   3   4   -   3   2   | 0   -   2   3   4   3   2   - "},
        {Bass, 0, "0 ="},
        {Bowed, 0, hum}}};
    // The slash chords make the bass walk: B2 A2 G2 F#2 down to E2, then F#2 G2 A2 up again. The
    // chords differ from those of hum, so the bowed strings have their own notes. The zither
    // speaks in bars 4 and 8, where the flute holds one note.
    Section high = {"Bm D/A G D/F# Em D/F# G A", {
        {Flute, 0,
         "B4  .   .   D5  ~F#5 .  .   .   | A5  .   F#5 .   E5  .   .   . "
         "F#5 .   .   E5  D5  .   B4  .   | A4  .   .   .   .   .   -   - "
         "B4  .   .   D5  E5  .   .   .   | F#5 .   A5  .   ~B5 .   .   . "
         "A5  .   .   F#5 E5  .   D5  .   | E5  .   .   .   .   .   -   - "},
        {Zither, -5,
         "- = - = - =                     | -   -   -   -   F#4 A4  D5  E5 "
         "- = - = - =                     | -   -   -   -   B4  A4  E4  . "},
        {Ripples, 0, "0   2   3   4   5   4   3   2   | 0   2   3   5   4   3   2   3 "},
        {Bass, 0, "0 ="},
        {Bowed, 1, "F#3+D4 = F#3+D4 = G3+B3 = F#3+A3 = G3+B3 = F#3+A3 = G3+B3 = E3+A3 ="}}};
    // The chords of the first section again, which lets hum return. The flute now has the melody,
    // slightly changed, and the zither fills in around its long notes.
    Section again = {"D Bm G A Bm G Em D", {
        {Flute, 0,
         "A4  .   .   B4  D5  .   .   E5  | ~F#5 .  E5  D5  B4  .   .   . "
         "A4  .   .   B4  D5  .   F#5 .   | ~E5 .   .   .   .   .   -   - "
         "F#5 .   .   E5  D5  .   .   .   | B4  .   D5  .   A4  .   .   . "
         "B4  .   .   A4  B4  .   E5  .   | D5  .   .   .   .   .   -   - "},
        {Zither, -4,
         "/D4 .   .   .   -   -   F#4 A4  | B4  .   .   .   -   -   A4  . "
         "D4  .   .   .   -   -   -   -   | -   -   A4  B4  E5  .   D5  . "
         "B4  .   .   .   -   -   A4  F#4 | D4  .   .   .   -   -   -   - "
         "G4  .   .   .   -   -   -   -   | /D5 .   .   .   .   .   -   - "},
        {Ripples, -1, "0   2   3   4   5   4   3   2   | 0   2   3   5   4   3   2   3 "},
        {Bass, 0, "0   .   .   .   .   .   .   .   | 0   .   .   .   .   .   1   . "},
        {Bell, 0,
         "- = - = - =                     | -   -   -   -   E6  .   .   . "
         "- = - = - =                     | -   -   -   -   A5  .   .   B5 "},
        {Bowed, 0, hum}}};
    Section ebb = {"D D", {
        {Ripples, 0, "0   .   2   3   4   .   5   .   | 0   .   .   .   .   .   .   . "},
        {Bell, 0, "D6  .   .   .   -   -   -   -   | - ="}}};
    // The breath moves a stroke by at most 0.05 s: earliest after one bar, latest after three. The
    // sixth note of a chord need not be the highest: in Bm and A it lies below the fifth.
    return {66, 0.05f, 2.2f, "D E F# A B",
            {{"D", "D2 A2 D3 F#3 A3 E4"},
             {"Bm", "B2 F#3 A3 D4 F#4 E4"},
             {"G", "G2 D3 G3 B3 D4 A4"},
             {"A", "A2 E3 A3 B3 E4 D4"},
             {"Em", "E2 B2 G3 B3 D4 E4"},
             {"D/A", "A2 D3 F#3 A3 D4 E4"},
             {"D/F#", "F#2 D3 F#3 A3 D4 E4"}},
            {still, first, high, again, ebb}};
}

// A skipping bar (3 + 3 + 2 eighths) is answered a third lower; the strings sing it first, then the flute.
Tune GetOverTheMeadow()
{
    // Digits, unlike the hum of the tune before, so one bar fits each chord: B3+D4 in G, G3+B3 in
    // Em.
    const char* hum = "3+4 =";
    const char* skip = "0   -   3   4   -   3   5   4   | 0   -   3   4   -   5   4   3 ";
    // Strokes on the first, fourth and seventh eighths mark the 3 + 3 + 2; in the second bar the
    // last one is left out.
    const char* walk = "0   .   .   1   .   .   0   .   | 0   .   .   1   .   .   .   . ";
    const char* beat = "x   -   -   o   -   -   o   -   | x   -   -   o   -   -   o   o ";
    const char* seeds = "-   -   o   -   -   -   o   o ";

    // Opens and closes the tune. It ends on D, which leads home to the G that follows, both inside
    // the tune and across the loop.
    Section path = {"G C G D", {
        {Lute, 0, skip},
        {Bass, 0, walk},
        {Shaker, -3, seeds}}};
    Section strings = {"G Em C D Em C Am G", {
        {Zither, -1.5f,
         "D5  .   E5  G5  .   E5  D5  .   | B4  .   D5  .   ~A4 .   .   . "
         "B4  .   D5  E5  .   D5  B4  .   | A4  .   .   .   -   -   D4  E4 "
         "G4  .   A4  B4  .   A4  G4  .   | E5  .   D5  .   ~B4 .   .   . "
         "A4  .   B4  D5  .   B4  A4  .   | G4  .   .   .   .   .   -   - "},
        {Lute, -2, skip},
        {Bass, 0, walk},
        {Drum, -2, beat},
        {Shaker, 0, seeds}}};
    // Same chords as the strings section, whose melody the flute varies. The zither answers where
    // the flute holds a note, as in bars 4 and 8.
    Section flute = {"G Em C D Em C Am G", {
        {Flute, 0,
         "D5  .   E5  G5  .   E5  D5  .   | B4  .   D5  .   ~A4 .   .   . "
         "B4  .   D5  E5  .   G5  E5  D5  | ~A5 .   .   .   .   .   -   - "
         "G5  .   E5  D5  .   E5  G5  .   | E5  .   D5  .   B4  .   .   . "
         "A4  .   B4  D5  .   B4  A4  .   | G4  .   .   .   .   .   -   - "},
        {Zither, -4,
         "- =                             | -   -   -   -   -   -   E4  G4 "
         "D4  .   .   .   -   -   -   -   | -   -   D5  E5  G5  .   E5  . "
         "B4  .   .   .   -   -   -   -   | -   -   -   -   -   -   G4  A4 "
         "E4  .   .   .   -   -   -   -   | -   -   D5  B4  G4  .   -   - "},
        {Lute, -2, skip},
        {Bass, 0, walk},
        {Drum, 0, beat},
        {Shaker, 0, seeds},
        {Bowed, -3, hum}}};
    // Drum and shaker are silent and the bass holds whole bars. The zither leads for four bars,
    // then the flute takes over and the zither adds a few notes.
    Section shade = {"Em C G D Em G C D", {
        {Zither, 0,
         "E4  .   .   G4  A4  .   .   .   | B4  .   A4  .   G4  .   E4  . "
         "D4  .   .   E4  ~G4 .   .   .   | A4  .   .   .   .   .   -   - "
         "- =                             | -   -   -   -   -   -   B4  A4 "
         "G4  .   .   .   -   -   -   -   | -   -   -   -   A4  B4  D5  E5 "},
        {Flute, -1,
         "- = - = - = - = "
         "B4  .   .   D5  ~E5 .   .   .   | D5  .   B4  .   A4  .   G4  . "
         "A4  .   .   B4  D5  .   .   .   | A4  .   .   .   -   -   -   - "},
        {Lute, 0, "0   -   3   4   5   4   3   - "},
        {Bass, 0, "0 ="},
        {Bowed, 0, hum}}};
    // The bell plays in the odd bars and the zither answers in the even ones, so a change to one
    // has to leave room for the other. The 4 lifts the bell from -13 to -9 dB.
    Section rest = {"C G Am Em C G Am D", {
        {Bell, 4,
         "D5  .   E5  G5  .   .   .   .   | - = "
         "B4  .   D5  E5  .   .   .   .   | - = "
         "D5  .   E5  G5  .   .   .   .   | - = "
         "E5  .   D5  A4  .   .   .   .   | - ="},
        {Zither, -4,
         "- =                             | -   -   D4  .   E4  G4  .   . "
         "- =                             | -   -   B4  .   A4  G4  .   . "
         "- =                             | -   -   D4  .   E4  G4  .   . "
         "- =                             | -   -   /A4 .   .   .   .   . "},
        {Lute, -2, "0   .   2   .   4   .   3   . "},
        {Bowed, 1, hum}}};
    // C4+G4 reaches into the next column but is still one sign, so the bar counts eight.
    Section hill = {"C G Am D C Em Am G", {
        {Flute, 0,
         "~E5 .   .   D5  E5  .   G5  .   | D5  .   .   .   B4  .   D5  . "
         "E5  .   .   D5  B4  .   A4  .   | D5  .   .   .   .   .   -   - "
         "E5  .   .   G5  ~A5 .   G5  .   | B5  .   A5  G5  .   E5  D5  . "
         "E5  .   .   D5  B4  .   A4  .   | G4  .   .   .   .   .   -   - "},
        {Zither, -5,
         "C4+G4 . .   .   -   -   -   -   | B3+G4 . .   .   -   -   -   - "
         "A3+E4 . .   .   -   -   -   -   | -   -   A4  D5  E5  .   D5  . "
         "C4+G4 . .   .   -   -   -   -   | B3+G4 . .   .   -   -   -   - "
         "A3+E4 . .   .   -   -   -   -   | -   -   /G5 .   .   .   -   - "},
        {Lute, -1, skip},
        {Bass, 0, walk},
        {Drum, 1, beat},
        {Shaker, 1, seeds},
        {Bowed, -1, hum}}};
    // Sections are copied in, so strings, flute and path can come twice. 64 bars at 96 quarters a
    // minute last 64 * 8 * 30 / 96 = 160 s.
    return {96, 0.015f, 1.5f, "G A B D E",
            {{"G", "G2 D3 G3 B3 D4 A4"},
             {"Em", "E2 B2 E3 G3 B3 D4"},
             {"C", "C3 G3 C4 D4 G4 E4"},
             {"D", "D3 A3 D4 E4 A4 G4"},
             {"Am", "A2 E3 G3 A3 E4 D4"}},
            {path, strings, flute, shade, strings, rest, hill, flute, path}};
}

// Somebody rows: a long pull, and the boat glides (bar 1). In the middle the lake opens, and the minor key with it.
Tune GetAcrossTheLake()
{
    const char* hum = "3+4 =";
    const char* pull = "0   -   2   3   5   -   3   2 ";
    // The second note comes on the sixth eighth, together with the soft stroke of the oars; the
    // foam falls on either side of it, on the fifth and seventh.
    const char* keel = "0   .   .   .   .   1   .   . ";
    const char* oars = "x   -   -   -   -   o   -   - ";
    const char* foam = "-   -   -   -   o   -   o   - ";

    Section jetty = {"Am F Am G", {
        {Lute, 0, pull},
        {Bass, -2, keel},
        {Bell, 0,
         "- = - =                         | E6  .   .   .   .   .   .   . | - ="}}};
    Section song = {"Am F C G Am F Dm Am", {
        {Flute, 0,
         "E5  .   .   D5  E5  .   G5  .   | ~E5 .   D5  C5  A4  .   .   . "
         "C5  .   .   D5  E5  .   D5  .   | ~D5 .   .   .   .   .   -   - "
         "E5  .   .   G5  A5  .   G5  .   | E5  .   C5  .   ~D5 .   C5  A4 "
         "D5  .   .   E5  D5  .   C5  .   | A4  .   .   .   .   .   -   - "},
        {Lute, -1, pull},
        {Bass, 0, keel},
        {Drum, -3, oars},
        {Bowed, -2, hum}}};
    // The chords of the song stay while the zither takes the lead. The flute, 5 dB softer, comes
    // in only for the second half of bars 4 and 8.
    Section answer = {"Am F C G Am F Dm Am", {
        {Zither, 0,
         "A4  .   .   C5  E5  .   .   .   | C5  .   A4  .   G4  .   A4  . "
         "/G4 .   .   A4  C5  .   .   .   | D5  .   .   .   -   -   G4  A4 "
         "C5  .   .   D5  E5  .   D5  C5  | A4  .   C5  .   ~D5 .   .   . "
         "F5  .   E5  .   D5  .   C5  D5  | /A4 .   .   .   .   .   -   - "},
        {Flute, -5,
         "- = - = - =                     | -   -   -   -   D5  .   E5  . "
         "- = - = - =                     | -   -   -   -   E5  .   .   . "},
        {Lute, -2, pull},
        {Bass, 0, keel},
        {Drum, -3, oars},
        {Shaker, -4, foam}}};
    // Begins on C instead of Am. The pairs of the zither are written out for their bars, C4+G4
    // over C, A3+E4 over Am and D4+A4 over Dm, so they have to change with the chords.
    Section open = {"C F C G Am F Dm G", {
        {Flute, 0,
         "G5  .   .   .   E5  .   G5  .   | ~A5 .   .   .   G5  .   .   . "
         "E5  .   .   D5  C5  .   D5  .   | ~D5 .   .   .   .   .   -   - "
         "C5  .   .   D5  E5  .   .   .   | A5  .   .   G5  E5  .   C5  . "
         "D5  .   E5  .   ~G5 .   E5  .   | D5  .   .   .   .   .   -   - "},
        {Zither, -4,
         "C4+G4 . .   .   -   -   E4  G4  | A4  .   .   .   -   -   -   - "
         "C4+G4 . .   .   -   -   -   -   | -   -   B4  .   A4  .   G4  . "
         "A3+E4 . .   .   -   -   A4  C5  | C5  .   .   .   -   -   -   - "
         "D4+A4 . .   .   -   -   -   -   | -   -   /D5 .   .   .   -   - "},
        {Ripples, -1, "0   2   3   4   5   4   3   2 "},
        {Bass, 1, "0 ="},
        {Drum, -1, oars},
        {Shaker, -2, foam},
        {Bowed, 2, hum}}};
    Section drift = {"Am F Am F", {
        {Ripples, 0, "0   .   2   .   3   .   5   .   | 0   .   2   .   4   .   .   . "},
        {Bell, 2, "E6  .   .   .   D6  .   .   .   | -   -   -   -   A5  .   .   . "},
        {Bowed, 0, hum}}};
    // 56 bars, about 172 s. The answer comes last, and its closing Am meets the Am of the jetty
    // when the loop starts again.
    return {78, 0.04f, 2.0f, "A C D E G",
            {{"Am", "A2 E3 A3 C4 E4 G4"},
             {"F", "F2 C3 F3 A3 C4 G4"},
             {"C", "C3 G3 C4 D4 G4 E4"},
             {"G", "G2 D3 G3 B3 D4 A4"},
             {"Dm", "D3 A3 D4 F4 A4 E4"}},
            {jetty, song, answer, open, drift, song, open, answer}};
}

// A heart beats, water drips, and what hunts comes nearer from section to section.
Tune GetBelowTheHill()
{
    // The first and the third note of the chord: an octave, E2+E3, in Em, but a seventh, B2+A3, in
    // B.
    const char* hum = "0+2 =";
    const char* heart = "x   o   -   -   -   -   -   -   | x   o   -   -   -   -   x   - ";
    const char* chase = "x   -   o   x   -   o   x   o   | x   -   o   x   -   x   o   o ";
    // Stays on the three lowest notes of the chord, E2 B2 E3 in Em.
    const char* prowl = "0   -   0   1   -   0   2   1   | 0   -   0   2   -   1   0   1 ";

    // Only the lower bowed note moves, from E2 to C2 in bar 3, while E3 stays. The first drop of
    // the bell comes late, on the fourth eighth of bar 2.
    Section dark = {"Em Em C Em", {
        {Bowed, 6, hum},
        {Drum, -1, heart},
        {Bell, 2,
         "- =                             | -   -   -   B5  .   .   .   . "
         "- =                             | E6  .   .   .   -   D6  .   . "}}};
    Section track = {"Em D C Em Em D Am B", {
        {Bass, 0, "0   .   .   .   .   .   0   1   | 0   .   .   .   .   .   .   . "},
        {Lute, -1, prowl},
        {Drum, -1, heart},
        {Bowed, 1, hum},
        {Zither, -4,
         "- = - =                         | -   -   G4  .   A4  .   B4  .   | /E4 .   .   .   .   .   -   - "
         "- = - =                         | -   -   E5  .   D5  .   A4  .   | B4  .   .   .   .   .   -   - "}}};
    // The chords of track with more motion: the drum has six strokes a bar instead of two or
    // three, each set 3 dB softer, and the shaker joins in. The zither now leads through all eight
    // bars.
    Section hunt = {"Em D C Em Em D Am B", {
        {Zither, -2,
         "E5  .   .   D5  B4  .   A4  B4  | A4  .   .   G4  ~A4 .   .   . "
         "G4  .   .   A4  B4  .   D5  .   | /B4 .   .   .   .   .   -   - "
         "E5  .   .   G5  E5  .   D5  B4  | D5  .   .   B4  ~A4 .   .   . "
         "A4  .   B4  D5  E5  .   D5  .   | B4  .   .   .   .   .   -   - "},
        {Lute, -1, prowl},
        {Bass, -1, "0   -   0   -   0   -   1   -   | 0   -   0   -   0   1   0   - "},
        {Drum, -4, chase},
        {Shaker, -2, "o   -   o   -   o   -   o   o "},
        {Bowed, 1, hum}}};
    // The smallest breath and the longest echo of the four tunes. 32 bars last about 83 s, and the
    // hunt ends on B, which pulls back to the Em of the dark section.
    return {92, 0.01f, 3.2f, "E G A B D",
            {{"Em", "E2 B2 E3 G3 B3 E4"},
             {"D", "D2 A2 D3 A3 D4 E4"},
             {"C", "C2 G2 E3 G3 B3 E4"},
             {"Am", "A2 E3 A3 B3 E4 G4"},
             {"B", "B2 E3 A3 B3 E4 A4"}},
            {dark, track, hunt, dark, hunt}};
}
