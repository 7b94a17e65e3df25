/*
 * Builds a boar from rounded limbs and balls: functions sculpt its lumps, give them paint, and
 * cover them with nets that hang on bones. Much is placed relative to the plan's joints, but the
 * trunk and some ends have plain coordinates and must be adapted by hand when a joint moves.
 * MakeBoar makes the joints first, assembles the lumps into one part, then fills in the actions
 * and sets its own strike. The snout lies towards negative z; ears, tusks and legs are shaped at
 * positive x only.
 */
#include "practice/art/animals/Prowl.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
using namespace Beast;

// Claw is also a mark: the paint of the feet leaves surfaces of exactly this colour alone.
constexpr glm::vec3 Hide(0.50f, 0.36f, 0.29f), Bristle(0.74f, 0.38f, 0.17f), Snout(0.80f, 0.56f, 0.48f),
    Ivory(0.97f, 0.91f, 0.77f), Claw(0.20f, 0.16f, 0.16f);
constexpr float Axis = 0.76f;

const Plan Boar{.Rump = {0, 0.74f, 0.42f},
                .Back = {0, 0.80f, 0.10f},
                .Breast = {0, 0.82f, -0.22f},
                .Neck = {0, 0.86f, -0.46f},
                .Skull = {0, 0.82f, -0.68f},
                .Jaw = {0, 0.70f, -0.80f},
                .Tail = {0, 0.84f, 0.72f},
                .Brush = {0, 0.74f, 0.86f},
                .Front = {{{0.200f, 0.60f, -0.30f}, {0.200f, 0.32f, -0.27f}, {0.200f, 0.09f, -0.30f}}},
                .Hind = {{{0.180f, 0.62f, 0.42f}, {0.190f, 0.30f, 0.50f}, {0.190f, 0.09f, 0.45f}}},
                .Size = 1.12f};

void PaintHide(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    // One number picks among three tones. On top of the back it is about 0.8, which is dark; on a
    // flank at the height of Axis it is 0 to 0.15, which is plain; on the belly it falls far below
    // -0.25, which is pale. The narrow steps of 0.05 keep the borders crisp, and Tuft gives them
    // points.
    float high = normal.y * 0.5f + (point.y - Axis) * 0.9f + 0.15f * Tuft(point, 0.11f);
    tone.Colour = glm::mix(Hide * 1.45f, Hide, glm::smoothstep(-0.25f, -0.20f, high));
    tone.Colour = glm::mix(tone.Colour, Hide * 0.74f, glm::smoothstep(0.42f, 0.47f, high));
}

void PaintHead(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    PaintHide(point, normal, tone);
    // Counted from the skull joint. The middle of the stripe falls from -0.015 at z = -0.5 to
    // -0.155 at z = -0.1, and the tuft makes its end on the cheek jagged.
    glm::vec3 at = point - Boar.Skull;
    float side = std::abs(at.x), tuft = Tuft(point, 0.06f);
    // Pale stripes from the snout to the cheeks.
    if (std::abs(at.y + 0.085f + (at.z + 0.3f) * 0.35f) < 0.032f + 0.012f * tuft && at.z < -0.08f + 0.05f * tuft)
    {
        tone.Colour = Ivory * glm::vec3(0.90f, 0.80f, 0.72f);
    }
    // The flat end of the snout replaces the tone painted so far, so the stripes stop there. As
    // side has no sign, one test serves both nostrils.
    if (at.z < -0.545f)
    {
        bool isNostril = glm::length(glm::vec2(side - 0.040f, (at.y + 0.205f) * 0.75f)) < 0.021f && at.z < -0.56f;
        tone = {isNostril ? Claw : Snout, 0.2f, 0.4f};
        return;
    }
    if (at.z < -0.10f && at.z > -0.34f && side > 0.07f)
    {
        glm::vec2 eye(-(at.z + 0.205f), at.y - 0.045f);
        PaintEye(eye, 0.034f, {0.90f, 0.42f, 0.14f}, tone);
        // The line of the brow sinks towards the snout: it lies 0.0525 above the eye's middle at x
        // = -0.05 and 0.0075 at x = 0.05. It comes after PaintEye, so that it covers the top of
        // the eye.
        float brow = eye.y - 0.030f + eye.x * 0.45f; // an angry one
        if (std::abs(brow) < 0.013f && std::abs(eye.x) < 0.062f)
        {
            tone = {Hide * 0.42f, 0, 0.5f};
        }
    }
}

const Tone Coat{Hide, 0, 1.3f}, Mane{Bristle, 0, 1};

Lump MakeTrunk(const std::vector<Joint>& joints)
{
    Sculpt trunk;
    trunk.Add(MakeBall({0, 0.73f, 0.40f}, {0.285f, 0.305f, 0.31f}), Coat);
    trunk.Add(MakeBall({0, 0.74f, 0.10f}, {0.320f, 0.335f, 0.42f}), Coat, 0.12f);
    trunk.Add(MakeBall({0, 0.82f, -0.22f}, {0.350f, 0.415f, 0.38f}), Coat, 0.12f);
    trunk.Add(MakeLimb({0, 0.84f, -0.36f}, {0, 0.82f, -0.66f}, 0.33f, 0.235f), Coat, 0.10f);
    // Where the legs begin the trunk swells, so that they grow out of it.
    trunk.AddPair(MakeLimb({0.185f, 0.66f, -0.28f}, {0.195f, 0.50f, -0.29f}, 0.160f, 0.125f, {0.80f, 1, 1}), Coat,
                  0.12f);
    trunk.AddPair(MakeBall({0.170f, 0.58f, 0.41f}, {0.135f, 0.200f, 0.190f}, {-12, 0, 0}), Coat, 0.12f);
    // Full in front of z = 0.35, half at 0.45 and gone behind 0.55: the limits are swapped to turn
    // the step around, which keeps the rump smooth.
    trunk.Relief = [](const glm::vec3& point)
    { return Shag(point, Axis) * 0.6f * glm::smoothstep(0.55f, 0.35f, point.z); };
    trunk.Paint = PaintHide;
    return {trunk, CoverLying({0, 0.74f, 0.40f}, {0, 0.83f, -0.56f}, 0.34f, 18, 20,
                              Hang(joints, {Rump, Back, Breast, Neck, Skull}, 0.12f))};
}

std::vector<Lump> MakeHead()
{
    const Tone ivory{Ivory, 0.5f, 0.5f};
    const glm::vec3 middle = Boar.Skull, nose = middle + glm::vec3(0, -0.190f, -0.53f);
    // The palate's paint and the jaw take the same mouth, so that they agree on where it opens.
    // From hinge to chin it is (0, -0.138, -0.325), which makes the direction into the muzzle
    // about (0, 0.92, -0.39). Fang stays 0, as the tusks are a lump of their own.
    const Mouth mouth{Boar.Jaw, nose + glm::vec3(0, -0.068f, 0.085f), 0.110f};
    Sculpt head, ear, tusk;
    head.Add(MakeBall(middle + glm::vec3(0, 0, -0.02f), {0.225f, 0.225f, 0.235f}), Coat);
    head.AddPair(MakeBall(middle + glm::vec3(0.130f, -0.110f, -0.06f), {0.120f, 0.125f, 0.150f}), Coat, 0.06f);
    for (float down : {0.0f, 0.08f})
    {
        head.AddPair(MakeLimb(middle + glm::vec3(0.17f, -0.08f - down, 0),
                              middle + glm::vec3(0.30f, -0.17f - down * 1.2f, 0.13f), 0.085f, 0.008f),
                     Coat, 0.04f);
    }
    head.Add(MakeLimb(middle + glm::vec3(0, -0.050f, -0.12f), nose + glm::vec3(0, 0.008f, 0), 0.155f, 0.090f), Coat,
             0.06f);
    head.Add(MakeBall(nose + glm::vec3(0, -0.005f, -0.035f), {0.112f, 0.105f, 0.042f}, {-10, 0, 0}), Coat, 0.012f);
    head.AddPair(MakeLimb(middle + glm::vec3(0.075f, 0.105f, -0.245f), middle + glm::vec3(0.190f, 0.125f, -0.14f),
                          0.040f, 0.030f),
                 Coat, 0.03f);
    // The mouth is captured by value, as the paint outlives this function's variables. The palate
    // comes last and so overrides hide and stripes.
    head.Paint = [mouth](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        PaintHead(point, normal, tone);
        PaintPalate(mouth, point, normal, tone);
    };

    const glm::vec3 root = middle + glm::vec3(0.150f, 0.140f, 0.02f), tip = middle + glm::vec3(0.290f, 0.310f, 0.05f),
                    wide = glm::mix(root, tip, 0.45f);
    ear.Add(MakeLimb(root, wide, 0.065f, 0.080f, {1, 1, 0.5f}), Coat);
    ear.Add(MakeLimb(wide, tip, 0.080f, 0.008f, {1, 1, 0.5f}), Coat, 0.02f);
    ear.Cut(MakeLimb(root + glm::vec3(0.01f, 0.03f, -0.050f), tip + glm::vec3(-0.02f, -0.04f, -0.030f), 0.050f, 0.008f),
            0.01f);

    // The lower piece leads outwards by 0.085; the upper one rises by 0.17 and goes only 0.02
    // further out, and that bend makes the curve. The tusks hang on Skull, so they stay when the
    // jaw opens.
    const glm::vec3 gum = nose + glm::vec3(0.080f, -0.035f, 0.12f), bow = gum + glm::vec3(0.085f, 0.035f, -0.03f),
                    point = gum + glm::vec3(0.105f, 0.205f, -0.02f);
    tusk.Add(MakeLimb(gum, bow, 0.034f, 0.036f), ivory);
    tusk.Add(MakeLimb(bow, point, 0.036f, 0.005f), ivory, 0.03f);
    auto paintJaw = [](const glm::vec3& at, const glm::vec3& normal, Tone& tone) { PaintHide(at, normal, tone); };
    return {{head, CoverLying(middle, nose, 0.16f, 20, 22, HangFrom(Skull), 1.7f)},
            MakeJaw(mouth, Jaw, paintJaw),
            {ear, {root, glm::mix(root, tip, 0.8f), 0.06f, 7, 8, HangFrom(Skull)}, true},
            {tusk, {glm::mix(gum, bow, 0.6f), glm::mix(bow, point, 0.9f), 0.04f, 9, 8, HangFrom(Skull)}, true}};
}

// A flame of bristles from the forehead to the middle of the back.
Lump MakeRidge(const std::vector<Joint>& joints)
{
    auto getRidge = [](float down)
    {
        // A level line at height 0.98 from z = -0.76 to 0.40, raised by an arch. The power of 0.75
        // moves the peak from the middle to about down = 0.4, where the ridge reaches 1.18 above
        // the shoulders.
        return glm::mix(Boar.Skull + glm::vec3(0, 0.16f, -0.08f), glm::vec3(0, 0.98f, 0.40f), down) +
               glm::vec3(0, 0.20f * std::sin(std::pow(down, 0.75f) * 3.14f), 0);
    };
    Sculpt ridge;
    for (int i = 0; i <= 9; ++i)
    {
        // Shorter at both ends: 0.15 at the forehead, 0.23 near down = 0.45, 0.12 on the back. The
        // roots follow each other by 0.13 in z with a radius of 0.095, so they overlap and form
        // one crest.
        float down = float(i) / 9, tall = 0.10f + 0.13f * std::sin(down * 2.6f + 0.4f);
        glm::vec3 from = getRidge(down);
        ridge.Add(MakeLimb(from - glm::vec3(0, 0.06f, 0.04f), from + glm::vec3(0, tall, tall * 0.95f), 0.095f, 0.008f,
                           {0.62f, 1, 1}),
                  Mane, 0.02f);
    }
    ridge.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Finds down again from z, which getRidge moves evenly. The height needs the clamp: a
        // negative down under the power of 0.75 would give no number.
        float first = getRidge(0).z, down = (point.z - first) / (getRidge(1).z - first),
              high = point.y - getRidge(std::clamp(down, 0.0f, 1.0f)).y;
        tone.Colour =
            glm::mix(Hide * 0.72f, Bristle, glm::smoothstep(-0.02f, 0.06f, high + 0.05f * Tuft(point, 0.05f)));
    };
    return {ridge, CoverLying(getRidge(0.04f), getRidge(1) + glm::vec3(0, 0.04f, 0), 0.12f, 34, 10,
                              Hang(joints, {Skull, Neck, Breast, Back}, 0.12f))};
}

std::vector<Lump> MakeLegs(const std::vector<Joint>& joints)
{
    auto addFoot = [](Sculpt& sculpt, const glm::vec3& foot)
    {
        for (float side : {-1.0f, 1.0f}) // cloven
        {
            sculpt.Add(MakeLimb(foot + glm::vec3(side * 0.026f, -0.01f, 0),
                                {foot.x + side * 0.034f, 0.028f, foot.z - 0.075f}, 0.050f, 0.036f),
                       {Claw, 0.2f, 0.5f}, 0.008f);
        }
        sculpt.CutGround();
        sculpt.Paint = [](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
        {
            if (tone.Colour != Claw)
            {
                // Looked up 0.2 higher, or the pale tone of the belly would begin on an upright
                // face at a height of about 0.48 and cover much of the leg. So it begins near
                // 0.28, where the dark foot takes over.
                PaintHide(point + glm::vec3(0, 0.2f, 0), normal, tone);
                tone.Colour = glm::mix(Hide * 0.60f, tone.Colour,
                                       glm::smoothstep(0.26f, 0.28f, point.y + 0.05f * Tuft(point, 0.05f)));
            }
        };
    };
    const auto& [shoulder, elbow, hand] = Boar.Front;
    const auto& [hip, hock, foot] = Boar.Hind;
    constexpr glm::vec3 ankle(0, 0.02f, 0);
    Sculpt front, hind;
    front.Add(MakeLimb(shoulder, elbow, 0.165f, 0.085f, {0.80f, 1, 1}), Coat);
    front.Add(MakeLimb(elbow, hand + ankle, 0.082f, 0.058f), Coat, 0.04f);
    addFoot(front, hand);
    hind.Add(MakeBall(hip - glm::vec3(0, 0.03f, 0), {0.135f, 0.210f, 0.195f}, {-12, 0, 0}), Coat);
    hind.Add(MakeLimb(hip - glm::vec3(0, 0.14f, 0), hock, 0.125f, 0.075f), Coat, 0.05f);
    hind.Add(MakeLimb(hock, foot + ankle, 0.072f, 0.056f), Coat, 0.04f);
    addFoot(hind, foot);
    // The nets name only the left bones; the creature's Mirror tells those of the other side.
    return {{front, CoverLeg(joints, UpperL, 0.09f, 13, 12), true},
            {hind, CoverLeg(joints, ThighL, 0.09f, 13, 12), true}};
}

Lump MakeTail(const std::vector<Joint>& joints)
{
    const glm::vec3 tuft = Boar.Brush - glm::vec3(0, 0.06f, 0), end(0, 0.56f, 0.90f);
    Sculpt tail;
    // Starts 0.06 in front of its joint, within the rump, so that no gap shows at the root.
    tail.Add(MakeLimb(Boar.Tail - glm::vec3(0, 0, 0.06f), Boar.Brush, 0.036f, 0.026f), Coat);
    tail.Add(MakeLimb(Boar.Brush, tuft, 0.026f, 0.055f), Mane, 0.02f);
    tail.Add(MakeLimb(tuft, end, 0.055f, 0.006f), Mane, 0.02f);
    return {tail, {Boar.Tail, end + glm::vec3(0, 0.04f, 0), 0.04f, 8, 7, Hang(joints, {Tail, Brush}, 0.05f)}};
}

// Charges with its head down, and tears up with the tusks.
std::vector<Moment> Gore(const Manner& manner)
{
    // Copies of the standing posture, so whatever is not set below stays as in standing.
    Posture ready = Stand(manner), low = ready, toss = ready, after = ready;
    low.Hips = {0, -0.14f, -0.10f};
    low.Rump = {8, 0, 0};
    low.Neck = {30, 0, 0};
    low.Skull = {16, 0, 0};
    // Copied only after low is filled, so the head stays down through the charge while the hips go
    // from -0.10 to 0.42.
    Posture charge = low;
    charge.Hips.z = 0.42f;
    charge.Feet = {{{0, 0, 0.46f}, {0, 0.06f, 0.40f}, {0, 0, 0.22f}, {0, 0.03f, 0.28f}}};
    toss.Hips = {0, 0.02f, 0.46f};
    toss.Rump = {-14, 0, 0};
    toss.Neck = {-24, 10, 0};
    toss.Skull = {-34, 6, 18};
    toss.Jaw = 24;
    toss.Feet = {{{0, 0.16f, 0.50f}, {0, 0.08f, 0.46f}, {0, 0, 0.24f}, {0, 0, 0.30f}}};
    after.Hips.z = 0.22f;
    after.Feet = {{{0, 0, 0.26f}, {0, 0.03f, 0.20f}, {0, 0.02f, 0.12f}, {0, 0, 0.14f}}};
    // toss comes twice, so that the posture holds from 0.38 to 0.48. The first and last moments
    // are the same posture, so the strike joins standing at both ends.
    return {{0, ready}, {0.14f, low}, {0.26f, charge}, {0.38f, toss}, {0.48f, toss}, {0.68f, after}, {0.90f, ready}};
}
}

Creature MakeBoar()
{
    constexpr Manner manner{.Neck = 8, .Look = 10, .Tail = 14, .Thick = 0.40f};
    Creature boar{.Joints = MakeJoints(Boar), .Mirror = Mirror};
    const std::vector<Joint>& joints = boar.Joints;
    // One part holds the whole animal, which the portrait in Animals.cpp relies on: it draws
    // Parts[0] alone.
    boar.Parts = {Assemble("Boar", 512,
                           {MakeHead(), MakeLegs(joints), {MakeTrunk(joints), MakeRidge(joints), MakeTail(joints)}})};
    boar.Actions = MakeActions(joints, manner,
                               {.Speed = 5.1f,
                                .Seconds = 0.42f,
                                .Ground = 0.40f,
                                .Lift = 0.20f,
                                .Heave = 0.045f,
                                .Rock = 6,
                                .Neck = 10,
                                .Nod = 5,
                                .Tail = 12},
                               {.Speed = 1.0f,
                                .Seconds = 0.80f,
                                .Ground = 0.58f,
                                .Lift = 0.11f,
                                .Heave = 0.012f,
                                .Sway = 3,
                                .Neck = 10,
                                .Nod = 3});
    // Must follow the assignment above, which sets Actions as a whole and would undo it.
    boar.Actions[Acting::Strike] = Play(joints, Gore(manner));
    return boar;
}
