/*
 * Sculpts heads, hair and beards, and paints the faces, with nearly all places counted from the
 * middle of the head. MakeHead gives the skull a Paint that hands each point to PaintFace, which
 * lays blush, marks, eyes, brows and mouth over each other in that order. Beards are added to the
 * head as further lumps. MakeHair puts its cap into the first lump of a new Part, and AddLock
 * relies on finding it there.
 */
#include "practice/art/people/Head.h"

#include "practice/land/Random.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Middle = Body::HeadMiddle;

// 1 inside, 0 outside.
float Fill(float distance, float soft)
{
    // A ramp as wide as `soft`, centred on the edge: at distance 0 it gives 0.5, and with 0.005 it
    // is full from -0.0025 inwards and gone from 0.0025 outwards. `soft` must not be 0.
    return std::clamp(0.5f - distance / soft, 0.0f, 1.0f);
}

// What is painted on the skin, or grows there: seen from afar, too.
template <typename Paint>
void PaintMark(const Face& face, const glm::vec3& at, Paint paint)
{
    // Folding x paints both halves of the face alike; `side` remembers which half it is, for what
    // is on one alone.
    const float side = at.x < 0 ? -1.0f : 1.0f, x = std::abs(at.x), y = at.y;
    switch (face.Sign)
    {
    case Face::Mark::None: break;
    case Face::Mark::Freckles:
        for (int i = 0; i < 11; ++i)
        {
            // As 4 and 11 share no divisor, i * 4 % 11 takes each value from 0 to 10 once. The
            // freckles so step outwards evenly but jump in height: the second is at -0.0632, the
            // fourth at -0.0458.
            const glm::vec2 place(0.045f + 0.0095f * float(i), -0.040f - 0.0058f * float(i * 4 % 11));
            paint({0.66f, 0.34f, 0.22f}, 0.8f * Fill(glm::distance(glm::vec2(x, y), place) - 0.0065f, 0.005f));
        }
        break;
    case Face::Mark::Scar:
        if (side > 0)
        {
            // Distance to a slanting line, then to its ends; the larger of the two bounds the
            // scar. The pale, narrow stroke must follow the dark, wide one, or it would be
            // covered.
            const float along = std::abs(x - 0.115f + (y + 0.02f) * 0.32f);
            const float beyond = std::abs(y + 0.012f) - 0.092f;
            paint({0.62f, 0.26f, 0.22f}, 0.9f * Fill(std::max(along - 0.0085f, beyond), 0.005f));
            paint({0.98f, 0.76f, 0.70f}, 0.9f * Fill(std::max(along - 0.0035f, beyond), 0.004f));
        }
        break;
    case Face::Mark::Strokes:
        for (float height : {-0.058f, -0.088f})
        {
            const float across = std::abs(y - height - (x - 0.11f) * 0.22f) - 0.0085f;
            paint({0.78f, 0.13f, 0.10f}, 0.95f * Fill(std::max(across, std::abs(x - 0.118f) - 0.046f), 0.005f));
        }
        break;
    case Face::Mark::Shadow:
        // This case declares a variable without braces, which compiles only while it is the last:
        // a label after it would jump over the initialisation.
        const glm::vec2 lid((x - 0.092f) / 0.062f, (y - 0.022f) / 0.036f);
        // The ellipse has radius 1, so 0.04 brings its distance back to about the scale of the
        // face before Fill softens it.
        paint({0.16f, 0.50f, 0.52f}, 0.85f * Fill((glm::length(lid) - 1) * 0.04f, 0.014f));
        break;
    }
}

// Eyes and brows are larger than life, since they are seen from afar. `at` counts from the middle of the head.
void PaintFace(const Face& face, const glm::vec3& at, Tone& tone)
{
    // The features are found by x and y alone, so without this they would appear on the back of
    // the head as well.
    if (at.z > -0.08f)
    {
        return;
    }
    // Each layer covers the earlier ones by its share and smooths the grain of the skin by as
    // much. The order of the calls below therefore matters: white, iris, pupil, glint.
    auto paint = [&](const glm::vec3& colour, float share)
    {
        tone.Colour = glm::mix(tone.Colour, colour, share);
        tone.Grain *= 1 - share;
    };
    float side = at.x < 0 ? -1.0f : 1.0f, x = std::abs(at.x), y = at.y;
    const glm::vec3 dark = face.Brows * 0.55f;

    glm::vec2 cheek((x - 0.105f) / 0.05f, (y + 0.078f) / 0.034f);
    // Strongest in the middle of the cheek and fading outwards. The cap of 0.9 keeps a large Blush
    // from passing a full share: a soft face reaches it at about 2.1.
    paint({0.95f, 0.47f, 0.40f},
          std::min((face.Soft ? 0.42f : 0.22f) * face.Blush, 0.9f) * std::exp(-glm::dot(cheek, cheek)));
    PaintMark(face, at, paint);

    // The eye: an almond, higher for soft faces.
    float high = (face.Soft ? 0.041f : 0.025f) * face.EyeSize, wide = (face.Soft ? 0.046f : 0.043f) * face.EyeSize;
    glm::vec2 eye(x - 0.082f, y + 0.012f - (x - 0.082f) * 0.12f);
    // Half the height of the opening, full in the middle and 0 at the corners. Beyond them it
    // turns negative, which makes `inside` positive, so nothing is painted there. The lower lid
    // has 0.72 of it: a soft eye of size 1 opens 0.041 up and about 0.030 down. EyeSize divides
    // here and must be above 0.
    float lid = high * face.EyeOpen * (1 - std::pow(std::abs(eye.x) / wide, 2.4f));
    float inside = std::max(eye.y - lid, -eye.y - lid * 0.72f);
    paint({0.97f, 0.95f, 0.92f}, Fill(inside, 0.006f));
    float tall = (face.Soft ? 0.036f : 0.028f) * face.EyeSize;
    glm::vec2 iris((eye.x + 0.003f) / (0.026f * face.EyeSize), (eye.y + 0.001f) / tall);
    float round = glm::length(iris);
    // Darker under the upper lid: 0.25 at the top of the iris, 0.55 in the middle, 1.3 at the
    // bottom.
    float bright = std::clamp(0.55f - iris.y * 0.75f, 0.25f, 1.3f);
    paint(glm::min(face.Eyes * bright * 1.35f, 1.0f), Fill((round - 1) * 0.026f, 0.006f) * Fill(inside, 0.006f));
    paint(face.Eyes * 0.22f, Fill((round - 0.48f) * 0.026f, 0.006f) * Fill(inside, 0.006f));
    // eye.x is folded, so the sign of the side undoes that: the glint sits 0.011 towards -x in
    // both eyes, as from one light. Without it the glints would mirror each other.
    paint(glm::vec3(1), Fill(glm::distance(eye, {-0.011f * side, 0.012f}) - 0.0075f, 0.004f));
    // Lashes above, longer at the outer corner, and a hint of them below.
    float lash = face.Soft ? 0.0085f : 0.006f;
    float reach = std::max(std::abs(eye.x) - wide * 1.12f, 0.0f);
    float above = std::abs(eye.y - std::max(lid, -0.002f) - lash * 0.3f) - lash * (0.65f + 9 * std::max(eye.x, 0.0f));
    paint(dark, Fill(std::max(above, reach), 0.005f));
    paint(dark, 0.4f * Fill(std::max(std::abs(eye.y + lid * 0.72f) - 0.002f, std::abs(eye.x) - wide * 0.7f), 0.004f));

    glm::vec2 brow(x - 0.085f, y - (face.Soft ? 0.064f : 0.050f) - face.BrowLift);
    // Bends the middle line of the brow: the tilt raises its outer end, and the square lets both
    // ends drop into an arch.
    brow.y -= brow.x * face.BrowTilt - brow.x * brow.x * 6;
    // Thins outwards: at the outer end, 0.047 from the middle, 0.44 of the thickness is left.
    float thick = face.BrowThick * (face.Soft ? 0.0055f : 0.0120f) * (1 - std::max(brow.x, 0.0f) * 12);
    paint(face.Brows, 0.95f * Fill(std::max(std::abs(brow.y) - thick, std::abs(brow.x) - 0.047f), 0.006f));

    // The line of the mouth is a parabola whose corners rise with the smile. A soft face with
    // Smile 1 has a half width of 0.044 and lifts the corners by 15 * 0.044 * 0.044, about 0.029;
    // without a smile it is 0.004.
    glm::vec2 mouth(x, y + 0.128f - x * x * ((face.Soft ? 6.0f : 2.0f) + 9 * face.Smile));
    float half = (face.Soft ? 0.026f : 0.035f) * (1 + 0.7f * face.Smile);
    paint(face.Lips,
          (face.Soft ? 0.75f : 0.35f) *
              Fill(std::hypot(mouth.x / half, (mouth.y + 0.004f) / (face.Soft ? 0.013f : 0.012f)) * 0.01f - 0.01f,
                   0.004f));
    // Last, so that the dark line between the lips lies over their colour.
    paint(face.Lips * 0.45f, 0.9f * Fill(std::max(std::abs(mouth.y) - 0.0026f, x - half), 0.004f));
}
}

namespace
{
// One half of a moustache, which hangs down that far.
Lump MakeMoustache(const glm::vec3& colour, float thick, float hang)
{
    // `hang` counts down from the bend, so a negative one turns the tips up: the plain moustache
    // passes -0.035, the long one 0.150.
    const glm::vec3 from = Middle + glm::vec3(0.006f, -0.100f, -0.212f),
                    bend = Middle + glm::vec3(0.080f, -0.122f, -0.195f), end = bend + glm::vec3(0.040f, -hang, 0.020f);
    Sculpt half;
    half.Add(MakeLimb(from, bend, thick, thick * 0.85f), {colour, 0.3f, 0.8f});
    half.Add(MakeLimb(bend, end, thick * 0.85f, thick * 0.2f), {colour, 0.3f, 0.8f}, 0.01f);
    return {half, {from, end, thick, 9, 7, HangFrom(Bone::Head)}, true};
}

// On the chin alone.
Lump MakeGoatee(const glm::vec3& colour, float thick, float length)
{
    const glm::vec3 chin = Middle + glm::vec3(0, -0.178f, -0.135f), end = chin + glm::vec3(0, -length, -0.02f);
    Sculpt tuft;
    tuft.Add(MakeBall(chin, {thick, thick * 0.9f, thick * 0.7f}), {colour, 0.3f, 0.8f});
    tuft.Add(MakeLimb(chin, end, thick * 0.9f, thick * 0.15f), {colour, 0.3f, 0.8f}, 0.02f);
    tuft.Relief = [](const glm::vec3& point) { return 0.003f * std::sin(point.x * 120); };
    return {tuft, {chin + glm::vec3(0, 0.02f, 0), end, thick, 9, 9, HangFrom(Bone::Head)}};
}

// Appends to the lumps of a finished head, so the beard shares its name and texture.
void AddGrowth(Part& part, const Face& face)
{
    const glm::vec3 colour = face.Brows * 1.25f;
    switch (face.Growth)
    {
    case Face::Beard::None: break;
    case Face::Beard::Full: part.Lumps.push_back(MakeBeard(colour, 0.05f)); break;
    case Face::Beard::Moustache: part.Lumps.push_back(MakeMoustache(colour, 0.026f, -0.035f)); break;
    case Face::Beard::Goatee: part.Lumps.push_back(MakeGoatee(colour, 0.052f, 0.085f)); break;
    case Face::Beard::Long:
        part.Lumps.push_back(MakeMoustache(colour, 0.016f, 0.150f));
        part.Lumps.push_back(MakeGoatee(colour, 0.040f, 0.220f));
        break;
    }
}
}

Part MakeHead(const std::string& name, const Face& face)
{
    Tone skin = MakeSkin(face.Skin);
    Sculpt head;
    auto ball = [&](const glm::vec3& offset, const glm::vec3& radii, float melt)
    { head.Add(MakeBall(Middle + offset, radii), skin, melt); };
    float jaw = (face.Soft ? 0.122f : 0.153f) * face.Breadth, nose = (face.Soft ? 0.012f : 0.020f) * face.Nose,
          neck = face.Soft ? 0.062f : 0.094f;
    ball({0, 0.050f, 0.020f}, {0.195f, 0.205f, 0.205f}, 0);
    ball({0, -0.085f, -0.045f}, {jaw, 0.120f, 0.135f}, 0.10f);
    ball({0, face.Soft ? -0.175f : -0.183f, -0.095f}, {face.Soft ? 0.036f : 0.070f, 0.036f, 0.050f}, 0.08f);
    head.Add(MakeLimb(Middle + glm::vec3(0, 0, -0.178f), Middle + glm::vec3(0, -0.062f, -0.208f), 0.008f, nose), skin,
             0.035f);
    // The head is one lump that is not mirrored, so both eye sockets are cut here; the ear below
    // is made once and mirrored.
    for (float side : {-1.0f, 1.0f})
    {
        head.Cut(MakeBall(Middle + glm::vec3(side * 0.083f, -0.004f, -0.215f), {0.050f, 0.034f, 0.035f}), 0.04f);
    }
    // Copies the face, since the Paint lives on in the returned Part while the caller's Face may
    // be gone.
    head.Paint = [face](const glm::vec3& point, const glm::vec3&, Tone& tone)
    { PaintFace(face, point - Middle, tone); };

    Net net = CoverHead();
    net.FrontDetail = 0.6f; // the rest is mostly below hair

    Sculpt ear, throat;
    glm::vec3 lobe = Middle + glm::vec3(0.190f, -0.025f, 0.015f);
    ear.Add(MakeBall(lobe, {0.026f, 0.056f, 0.036f}, {0, 25, -8}), skin);
    ear.Cut(MakeBall(lobe + glm::vec3(0.026f, 0.006f, -0.006f), {0.014f, 0.036f, 0.020f}), 0.015f);
    throat.Add(MakeLimb({0, 1.80f, 0.03f}, {0, 2.12f, 0.02f}, neck, neck), skin);
    const Holds hold = HangFrom(Bone::Head);
    Part part{
        name,
        384,
        256,
        {{head, net},
         {ear,
          {lobe - glm::vec3(0, 0.02f, 0), lobe + glm::vec3(0, 0.02f, 0), 0.035f, 6, 6, hold, false, false, {1, 0, 0}},
          true},
         {throat,
          {{0, 1.84f, 0.03f},
           {0, 2.08f, 0.02f},
           neck,
           3,
           10,
           HangOnChain({{Bone::Chest, {0, 1.7f, 0}}, {Bone::Head, {0, 1.97f, 0}}}, 0.06f),
           true,
           true,
           {0, 0, -1},
           0.6f}}}};
    AddGrowth(part, face);
    return part;
}

Part MakeHair(const std::string& name, const Hair& hair)
{
    Tone tone{hair.Colour, 0.45f, 0.8f};
    Sculpt cap;
    glm::vec3 radii = glm::vec3(0.200f, 0.210f, 0.212f) + hair.Volume;
    cap.Add(MakeBall(Middle + glm::vec3(0, 0.052f, 0.024f), radii), tone);
    cap.Add(MakeBall(Middle + glm::vec3(0, -0.06f, 0.085f), {radii.x * 0.9f, 0.15f, 0.125f}), tone, 0.05f);
    // The ball is 0.215 high from its centre, so its top comes out right at Forehead over the
    // middle of the head: that is the hairline.
    cap.Cut(MakeBall(Middle + glm::vec3(0, hair.Forehead - 0.215f, -0.20f), {0.185f, 0.215f, 0.20f}), 0.02f);
    if (hair.Short)
    {
        for (float side : {-1.0f, 1.0f})
        {
            cap.Cut(MakeBall(Middle + glm::vec3(side * 0.215f, -0.05f, 0.005f), {0.075f, 0.085f, 0.060f}), 0.015f);
        }
        cap.Cut(MakeBall(Middle + glm::vec3(0, -0.22f, 0.12f), {0.30f, 0.11f, 0.20f}), 0.02f);
    }
    // Added after the cuts, or they would hollow it out as well. It fills the core of the cap and
    // is small enough to stay within the skull.
    cap.Add(MakeBall(Middle + glm::vec3(0, 0.02f, 0.02f), {0.14f, 0.14f, 0.14f}), tone);
    cap.Relief = Strand;
    Net net = CoverHead();
    net.Rows = 20;
    net.Columns = 28;
    net.FrontDetail = 0.2f;
    return {name, 256, 256, {{cap, net, false, true}}};
}

// Goes into the Sculpt of the cap itself, so the lock melts into it and lies under the same net.
// The part must come from MakeHair: the first lump is used unchecked.
void AddLock(Part& part, const glm::vec3& colour, const glm::vec3& from, const glm::vec3& to, float thick, float end)
{
    part.Lumps[0].Body.Add(MakeLimb(Middle + from, Middle + to, thick, end), {colour, 0.45f, 0.8f}, 0.012f);
}

Lump MakeBeard(const glm::vec3& colour, float length)
{
    const Tone tone{colour, 0.3f, 0.8f};
    Sculpt beard;
    beard.Add(MakeBall(Middle + glm::vec3(0, -0.165f, -0.085f), {0.150f, 0.105f, 0.130f}), tone);
    // Longer beards end thinner: 0.05 leaves a radius of 0.084, 0.10 leaves 0.068. From a length
    // of about 0.31 nothing would be left.
    beard.Add(MakeLimb(Middle + glm::vec3(0, -0.20f, -0.13f), Middle + glm::vec3(0, -0.20f - length, -0.15f), 0.100f,
                       0.100f - length * 0.32f),
              tone, 0.05f);
    for (float side : {-1.0f, 1.0f})
    {
        beard.Add(MakeLimb(Middle + glm::vec3(side * 0.150f, -0.02f, -0.05f),
                           Middle + glm::vec3(side * 0.10f, -0.17f, -0.12f), 0.035f, 0.06f),
                  tone, 0.03f);
        beard.Add(MakeLimb(Middle + glm::vec3(side * 0.012f, -0.093f, -0.205f),
                           Middle + glm::vec3(side * 0.105f, -0.145f, -0.175f), 0.026f, 0.010f),
                  {colour * 1.12f, 0.3f, 0.8f}, 0.006f);
    }
    // Cut last, so that it clears whiskers and chin alike from the face. It reaches down to
    // -0.072, which leaves the moustache at about -0.09 nearly whole.
    beard.Cut(MakeBall(Middle + glm::vec3(0, 0.02f, -0.20f), {0.125f, 0.092f, 0.13f}), 0.02f);
    beard.Relief = [](const glm::vec3& point) { return 0.0042f * std::sin(point.x * 95 + 2 * std::sin(point.y * 20)); };
    return {beard,
            {Middle + glm::vec3(0, -0.12f, -0.06f), Middle + glm::vec3(0, -0.12f - length, -0.12f), 0.12f, 16, 18,
             HangFrom(Bone::Head)}};
}
