/*
 * Builds a saddled horse with its actions. MakeHorse makes the joints first and hands them to the
 * functions that need them; each returns lumps, a sculpt together with the net that covers it and
 * ties it to the joints, and Assemble makes one part of them all. Bridle, girth and breast strap
 * are merely painted on the coat, while blanket, saddle and reins are shapes of their own, fitted
 * over the body. The actions come from MakeActions, and the strike among them is then replaced by
 * rearing.
 */
#include "practice/art/animals/Prowl.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace
{
using namespace Beast;

constexpr glm::vec3 Chestnut(0.70f, 0.40f, 0.23f), Cream(0.97f, 0.88f, 0.72f), Horn(0.36f, 0.28f, 0.25f);
constexpr glm::vec3 Gold(0.90f, 0.70f, 0.36f), Crimson(0.68f, 0.17f, 0.14f), Teal(0.17f, 0.42f, 0.45f);

// The head lies towards -z, the tail towards +z, and the ground is at y = 0. Head, legs and tail
// are placed from these points. Trunk, neck, blanket and saddle have their own numbers, which must
// be moved along by hand.
const Plan Horse{.Rump = {0, 1.32f, 0.50f},
                 .Back = {0, 1.36f, 0.14f},
                 .Breast = {0, 1.36f, -0.28f},
                 .Neck = {0, 1.56f, -0.56f},
                 .Skull = {0, 2.14f, -0.94f},
                 .Jaw = {0, 2.02f, -1.12f},
                 .Tail = {0, 1.50f, 0.84f},
                 .Brush = {0, 1.20f, 1.06f},
                 .Front = {{{0.185f, 1.12f, -0.46f}, {0.185f, 0.60f, -0.485f}, {0.185f, 0.17f, -0.45f}}},
                 .Hind = {{{0.190f, 1.20f, 0.50f}, {0.200f, 0.62f, 0.72f}, {0.200f, 0.17f, 0.63f}}},
                 .Head = 1.06f};

void PaintCoat(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    // A flank at y = 1.3 facing sideways gets 0 and stays plain chestnut. A belly at 1.0 facing
    // down gets -0.5 - 0.27 = -0.77 and is lightest; a back at 1.68 facing up gets 0.84 and is
    // darkest.
    float high = normal.y * 0.5f + (point.y - 1.3f) * 0.9f;
    tone.Colour = glm::mix(Chestnut * 1.16f, Chestnut, glm::smoothstep(-0.55f, -0.10f, high));
    tone.Colour = glm::mix(tone.Colour, Chestnut * glm::vec3(0.80f, 0.74f, 0.72f), glm::smoothstep(0.25f, 0.75f, high));
}

// Counted from the middle of the skull: down the nose, and up from it.
glm::vec2 GetOnHead(const glm::vec3& point)
{
    // The offsets repeat those of Middle, and nose is the direction from there to Nose in z and y.
    // It is almost of length 1, so the results are plain distances. The point Nose itself, 0.41
    // forward and 0.285 down, comes out as x = 0.34 + 0.16 = 0.50 and y = 0.
    glm::vec2 at(point.z - Horse.Skull.z + 0.08f, point.y - Horse.Skull.y - 0.07f), nose(-0.82f, -0.57f);
    return {glm::dot(at, nose), glm::dot(at, glm::vec2(-nose.y, nose.x)) * -1};
}

void PaintHead(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    PaintCoat(point, normal, tone);
    glm::vec2 at = GetOnHead(point);
    float side = std::abs(point.x);
    bool isFront = at.y > 0;
    // The blaze swells and narrows with the sine: 0.06 to each side at at.x = 0.17, but only about
    // 0.012 where it ends at 0.42. Without isFront it would show under the chin too.
    if (isFront && side < 0.030f + 0.030f * std::sin(at.x * 9) && at.x > -0.02f && at.x < 0.42f)
    {
        tone.Colour = Cream;
    }
    tone.Colour = glm::mix(tone.Colour, glm::vec3(0.55f, 0.36f, 0.30f), 0.75f * glm::smoothstep(0.39f, 0.47f, at.x));
    // Stretching y by 1.5 makes the nostril an oval, 0.022 long but less than 0.015 high from its
    // centre.
    if (glm::length((glm::vec2(at.x - 0.50f, at.y - 0.045f)) * glm::vec2(1, 1.5f)) < 0.022f && side > 0.04f)
    {
        tone.Colour = Horn * 0.5f; // nostrils
    }
    if (std::abs(at.y + 0.050f) < 0.006f && at.x > 0.42f)
    {
        tone.Colour = Horn * 0.7f;
    }
    // Distance to the nearer of two straps, one across the nose and a slanting one behind the
    // eyes. It is tested after the blaze, so the straps lie over it: crimson in the middle, gold
    // along both edges.
    float band = std::min(std::abs(at.x - 0.305f), std::abs(at.x + 0.035f + at.y * 0.25f));
    if (band < 0.020f)
    {
        tone = {band < 0.012f ? Crimson : Gold, 0.2f, 0.4f};
    }
    if (side > 0.07f)
    {
        // The minus turns the direction round, so that the first coordinate grows towards the back
        // of the head. Both eyes are painted, as the sign of x is not looked at.
        PaintEye({-(at.x - 0.085f), at.y - 0.045f}, 0.042f, {0.48f, 0.28f, 0.15f}, tone);
    }
}

float Strands(const glm::vec3& point)
{
    return 0.005f * std::sin(point.z * 30 + point.y * 10 + 1.2f * std::sin(point.y * 7));
}

// Paint functions recolour Coat and mostly leave its other two values as they are. Mane and tail
// have no paint function, so Hair is their final look.
const Tone Coat{Chestnut, 0.18f, 0.7f}, Hair{Cream, 0.2f, 0.15f};
// These are computed at start-up in the order they are written, so Horse has to stay above them.
const glm::vec3 Middle = Horse.Skull + glm::vec3(0, 0.07f, -0.08f), Nose = Middle + glm::vec3(0, -0.285f, -0.41f);

Lump MakeTrunk(const std::vector<Joint>& joints)
{
    Sculpt trunk;
    trunk.Add(MakeBall({0, 1.34f, 0.48f}, {0.325f, 0.345f, 0.37f}), Coat);
    trunk.Add(MakeBall({0, 1.30f, 0.06f}, {0.320f, 0.345f, 0.52f}), Coat, 0.15f);
    trunk.Add(MakeBall({0, 1.34f, -0.36f}, {0.290f, 0.360f, 0.34f}), Coat, 0.15f);
    trunk.AddPair(MakeBall({0.13f, 1.28f, -0.58f}, {0.15f, 0.19f, 0.13f}), Coat, 0.08f);
    // Where neck and legs begin the trunk swells, so that they grow out of it.
    trunk.Add(MakeLimb({0, 1.42f, -0.44f}, {0, 1.66f, -0.64f}, 0.285f, 0.215f, {0.80f, 1, 1}), Coat, 0.10f);
    trunk.AddPair(MakeBall({0.165f, 1.24f, 0.49f}, {0.155f, 0.27f, 0.25f}, {-14, 0, 0}), Coat, 0.12f);
    trunk.AddPair(MakeLimb({0.140f, 1.20f, -0.40f}, {0.155f, 1.00f, -0.42f}, 0.170f, 0.135f, {0.78f, 1, 1}), Coat,
                  0.12f);
    trunk.Paint = [](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        PaintCoat(point, normal, tone);
        // The girth runs only under the belly and the breast strap only in front. Elsewhere the
        // distance is set to 1, which is wider than either strap and so never matches.
        float girth = point.y < 1.3f ? std::abs(point.z + 0.02f) : 1;
        float strap = point.z < -0.25f ? std::abs(point.y - 1.36f + 0.05f * std::cos(point.x * 6)) : 1;
        if (girth < 0.050f || strap < 0.036f)
        {
            tone = {(girth < 0.050f ? girth > 0.036f : strap > 0.024f) ? Gold : Crimson, 0.2f, 0.5f};
        }
    };
    return {trunk, CoverLying({0, 1.33f, 0.48f}, {0, 1.33f, -0.38f}, 0.33f, 18, 20,
                              Hang(joints, {Rump, Back, Breast}, 0.16f))};
}

Lump MakeNeck(const std::vector<Joint>& joints)
{
    Sculpt neck;
    // Begins at the same point and with the same thickness as the stump on the trunk, so the two
    // overlap and no gap opens at the base.
    neck.Add(MakeLimb({0, 1.42f, -0.44f}, {0, 1.80f, -0.76f}, 0.285f, 0.195f, {0.80f, 1, 1}), Coat);
    neck.Add(MakeLimb({0, 1.80f, -0.76f}, {0, 2.16f, -0.96f}, 0.195f, 0.150f, {0.80f, 1, 1}), Coat, 0.08f);
    neck.Paint = PaintCoat;
    Net cover =
        CoverLying({0, 1.48f, -0.48f}, {0, 2.10f, -0.93f}, 0.19f, 9, 14, Hang(joints, {Breast, Neck, Skull}, 0.16f));
    // The lower end of the net lies inside that stump, out of sight.
    cover.OpenStart = true;
    return {neck, cover};
}

std::vector<Lump> MakeHead()
{
    // Head and lower jaw share this mouth, so that both halves agree on where it opens.
    const Mouth mouth{Horse.Jaw, Nose + glm::vec3(0, -0.062f, 0.045f), 0.080f};
    Sculpt head, ear;
    head.Add(MakeBall(Middle, {0.150f, 0.165f, 0.175f}), Coat);
    head.Add(MakeBall(Middle + glm::vec3(0, -0.13f, -0.03f), {0.120f, 0.145f, 0.140f}), Coat, 0.06f);
    head.Add(MakeLimb(Middle + glm::vec3(0, -0.06f, -0.10f), Nose, 0.130f, 0.090f, {0.92f, 1, 1}), Coat, 0.06f);
    head.Add(MakeBall(Nose + glm::vec3(0, -0.010f, -0.02f), {0.090f, 0.084f, 0.082f}), Coat, 0.05f);
    head.AddPair(MakeBall(Middle + glm::vec3(0.105f, 0.035f, -0.09f), {0.045f, 0.050f, 0.055f}), Coat, 0.05f);
    // The palate comes second because it has to cover the coat. The mouth is captured by copy, as
    // the function is kept in the sculpt after MakeHead has returned.
    head.Paint = [mouth](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        PaintHead(point, normal, tone);
        PaintPalate(mouth, point, normal, tone);
    };
    const glm::vec3 root = Middle + glm::vec3(0.080f, 0.125f, 0.035f), tip = Middle + glm::vec3(0.115f, 0.345f, 0.02f),
                    wide = glm::mix(root, tip, 0.4f);
    ear.Add(MakeLimb(root, wide, 0.050f, 0.055f, {1, 1, 0.7f}), Coat);
    ear.Add(MakeLimb(wide, tip, 0.055f, 0.008f, {1, 1, 0.7f}), Coat, 0.02f);
    ear.Cut(MakeLimb(root + glm::vec3(0, 0.04f, -0.045f), tip + glm::vec3(0, -0.04f, -0.03f), 0.036f, 0.008f), 0.01f);
    return {{head, CoverLying(Middle, Nose, 0.13f, 18, 20, HangFrom(Skull), 1.7f)},
            MakeJaw(mouth, Jaw, PaintHead),
            {ear, {root, glm::mix(root, tip, 0.8f), 0.045f, 8, 8, HangFrom(Skull)}, true}};
}

// Falls to both sides of the neck and over the forehead.
Lump MakeMane(const std::vector<Joint>& joints)
{
    Sculpt mane;
    const glm::vec3 top = Middle + glm::vec3(0, 0.155f, 0.03f), low(0, 1.73f, -0.40f);
    mane.Add(MakeLimb(top, low, 0.075f, 0.060f, {0.75f, 1, 1}), Hair);
    for (int i = 0; i < 8; ++i)
    {
        // 3.1 is just short of half a turn, so the arch is almost nothing at both ends of the row
        // and about 0.073 in its middle, where it lifts the locks up and back.
        float down = float(i) / 7, arch = 0.075f * std::sin(down * 3.1f);
        glm::vec3 from = glm::mix(top, low, down) + glm::vec3(0.015f, arch, arch * 0.8f);
        // The sine makes neighbours unequal without chance: the first four locks are about 0.40,
        // 0.44, 0.33 and 0.48 long.
        float length = 0.40f + 0.08f * std::sin(float(i) * 2.6f);
        glm::vec3 fold = from + glm::vec3(0.135f + 0.05f * down, -length * 0.45f, 0.02f);
        // Each lock goes out to the fold and then hangs to its tip. Both limbs are 0.070 thick at
        // the fold, so they join without a step.
        mane.AddPair(MakeLimb(from, fold, 0.080f, 0.070f), Hair, 0.05f);
        mane.AddPair(MakeLimb(fold, from + glm::vec3(0.160f + 0.07f * down, -length, 0.07f), 0.070f, 0.010f), Hair,
                     0.05f);
    }
    const glm::vec3 brow = Middle + glm::vec3(0.02f, 0.145f, -0.15f);
    // The forelock is a single lock, a little off the middle, so it is added without a twin.
    mane.Add(MakeLimb(top, brow, 0.070f, 0.050f), Hair, 0.03f);
    mane.Add(MakeLimb(brow, Middle + glm::vec3(0.035f, 0.02f, -0.255f), 0.050f, 0.008f), Hair, 0.03f);
    mane.Relief = Strands;
    return {mane, CoverLying(top - glm::vec3(0, 0.02f, 0.08f), low, 0.15f, 24, 20,
                             Hang(joints, {Skull, Neck, Breast}, 0.20f), 0.9f)};
}

Lump MakeTail(const std::vector<Joint>& joints)
{
    Sculpt tail;
    const glm::vec3 &root = Horse.Tail, &bend = Horse.Brush, full(0, 0.90f, 1.13f);
    tail.Add(MakeLimb(root - glm::vec3(0, 0, 0.08f), bend, 0.065f, 0.115f), Hair);
    tail.Add(MakeLimb(bend, full, 0.115f, 0.125f), Hair, 0.05f);
    tail.Add(MakeLimb(full, {0, 0.56f, 1.16f}, 0.125f, 0.012f), Hair, 0.05f);
    // Six ridges run around the tail, and the term with y twists them on the way down. The factor
    // of the angle must stay a whole number, or a seam would appear where atan2 jumps from one
    // half turn to the other.
    tail.Relief = [](const glm::vec3& point)
    { return 0.010f * std::sin(6 * std::atan2(point.x, point.z - 1.1f) + 3 * std::sin(point.y * 7)); };
    return {tail,
            {root + glm::vec3(0, -0.03f, 0.02f), {0, 0.62f, 1.14f}, 0.10f, 14, 12, Hang(joints, {Tail, Brush}, 0.14f)}};
}

void AddHoof(Sculpt& sculpt, const glm::vec3& foot)
{
    sculpt.Add(MakeBall(foot, {0.078f, 0.080f, 0.082f}), Coat, 0.03f);
    for (float turn : {-1.9f, -0.9f, 0.0f, 0.9f, 1.9f}) // hair over the hoof
    {
        // A turn of 0 points straight back, and 1.9 to the side and slightly forward, about (0.95,
        // -0.32). The front of the hoof stays bare.
        glm::vec3 out(std::sin(turn), 0, std::cos(turn));
        sculpt.Add(MakeLimb(foot + out * 0.04f, foot + out * 0.112f - glm::vec3(0, 0.10f, 0), 0.048f, 0.010f), Coat,
                   0.02f);
    }
    sculpt.Add(MakeLimb(foot - glm::vec3(0, 0.04f, 0.015f), {foot.x, 0.02f, foot.z - 0.045f}, 0.072f, 0.105f),
               {Horn, 0.3f, 0.6f}, 0.006f);
    // The hoof ends at y = 0.02 with a thickness of 0.105 and so reaches below the ground. Cutting
    // after it has been added gives it a flat sole.
    sculpt.CutGround();
    sculpt.Paint = [foot](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // The tone that comes in tells which shape the point belongs to. The hoof carries exactly
        // Horn and keeps it; the rest becomes coat with a cream sock up to about 0.42, ragged
        // around the leg.
        if (tone.Colour != Horn)
        {
            PaintCoat(point, normal + glm::vec3(0, 0.3f, 0), tone);
            float sock = point.y + 0.05f * Tuft({0, 0, std::atan2(point.x - foot.x, point.z - foot.z)}, 0.9f);
            tone.Colour = glm::mix(Cream, tone.Colour, glm::smoothstep(0.42f, 0.435f, sock));
        }
    };
}

std::vector<Lump> MakeLegs(const std::vector<Joint>& joints)
{
    const auto& [shoulder, knee, hand] = Horse.Front;
    const auto& [hip, hock, foot] = Horse.Hind;
    Sculpt front, thigh, shin;
    front.Add(MakeLimb(shoulder + glm::vec3(-0.045f, 0.06f, 0.06f), knee + glm::vec3(0, 0.06f, 0), 0.180f, 0.090f,
                       {0.75f, 1, 1}),
              Coat);
    front.Add(MakeBall(knee, {0.084f, 0.100f, 0.092f}), Coat, 0.04f);
    front.Add(MakeLimb(knee, hand, 0.070f, 0.062f), Coat, 0.03f);
    AddHoof(front, hand);
    thigh.Add(MakeBall(hip + glm::vec3(-0.01f, -0.02f, 0), {0.158f, 0.30f, 0.255f}, {-14, 0, 0}), Coat);
    thigh.Add(MakeLimb(hip + glm::vec3(0, -0.22f, 0.05f), hock, 0.150f, 0.080f, {0.85f, 1, 1}), Coat, 0.08f);
    thigh.Paint = PaintCoat;
    // The hind leg is two lumps that meet at the hock. This ball sits over the end of the thigh
    // and hides the joint.
    shin.Add(MakeBall(hock, {0.080f, 0.105f, 0.095f}), Coat);
    shin.Add(MakeLimb(hock, foot, 0.074f, 0.064f), Coat, 0.03f);
    AddHoof(shin, foot);
    const glm::vec3 sole = foot - glm::vec3(0, 0.07f, 0.02f);
    return {{front, CoverLeg(joints, UpperL, 0.10f, 18, 12), true},
            {thigh, {hip, hock, 0.14f, 10, 12, Hang(joints, {ThighL, ShinL}, 0.07f)}, true},
            {shin, {hock, sole, 0.08f, 13, 12, Hang(joints, {ShinL, FootL}, 0.05f)}, true}};
}

const Tone Leather{{0.50f, 0.27f, 0.17f}, 0.25f, 0.9f}, Brass{Gold, 0.8f, 0.3f};

Lump MakeBlanket(const std::vector<Joint>& joints)
{
    const Tone cloth{Teal, 0.05f, 0.8f};
    Sculpt blanket;
    // Both balls are larger than those of the trunk at nearly the same places, 0.360 against 0.320
    // in width, so the cloth lies over the coat.
    blanket.Add(MakeBall({0, 1.30f, 0.06f}, {0.360f, 0.380f, 0.64f}), cloth);
    blanket.Add(MakeBall({0, 1.32f, 0.46f}, {0.372f, 0.382f, 0.42f}), cloth, 0.15f);
    // The three cuts leave the cloth between z = -0.27 and 0.46 and above y = 1.12. The lines in
    // the paint below follow these edges and have to move with them.
    blanket.Cut(MakeBox({0, 1.3f, -0.77f}, {1, 1, 0.50f}, 0.01f), 0.02f);
    blanket.Cut(MakeBox({0, 1.3f, 0.96f}, {1, 1, 0.50f}, 0.01f), 0.02f);
    blanket.Cut(MakeBox({0, 0.60f, 0}, {1, 0.52f, 1}, 0.01f), 0.02f);
    blanket.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Distance to the nearest hem. At the rear, z = 0.42 gives 0.015 and is crimson, 0.39
        // gives 0.045 and is gold, and 0.35 gives 0.085 and stays cloth unless the wheel covers
        // it.
        float edge = std::min({point.y - 1.135f, point.z + 0.235f, 0.435f - point.z});
        float wheel = glm::length(glm::vec2(point.z - 0.290f, point.y - 1.30f));
        bool isGold = (edge > 0.034f && edge < 0.056f) || std::abs(wheel - 0.062f) < 0.008f || wheel < 0.020f;
        tone = edge < 0.034f ? Tone{Crimson, 0.05f, 0.7f} : isGold ? Tone{Gold, 0.3f, 0.4f} : tone;
    };
    return {blanket,
            CoverLying({0, 1.34f, 0.42f}, {0, 1.34f, -0.19f}, 0.36f, 12, 22, Hang(joints, {Rump, Back}, 0.16f))};
}

// Its horn is as high as the hands of a rider, and his feet stand in the stirrups.
const glm::vec3 SaddleHorn(0, 1.89f, -0.31f), Stirrup(0.470f, 1.085f, -0.16f);

std::vector<Lump> MakeSaddle()
{
    Sculpt seat, flap, horn, stirrup;
    seat.Add(MakeBall({0, 1.655f, 0.04f}, {0.200f, 0.070f, 0.27f}), Leather);
    seat.Add(MakeBall({0, 1.735f, -0.215f}, {0.110f, 0.095f, 0.050f}, {-18, 0, 0}), Leather, 0.04f);
    seat.Add(MakeBall({0, 1.735f, 0.300f}, {0.185f, 0.110f, 0.050f}, {20, 0, 0}), Leather, 0.04f);
    flap.Add(MakeBox({0.318f, 1.470f, 0.01f}, {0.045f, 0.185f, 0.150f}, 0.045f, {0, 0, 19}), Leather);
    const glm::vec3 root(0, 1.74f, -0.22f);
    horn.Add(MakeLimb(root, SaddleHorn, 0.045f, 0.030f), Leather);
    horn.Add(MakeBall(SaddleHorn, {0.052f, 0.030f, 0.052f}, {25, 0, 0}), Brass, 0.01f);

    const glm::vec3 loop(0.345f, 1.44f, -0.06f), top = Stirrup + glm::vec3(-0.01f, 0.13f, 0);
    stirrup.Add(MakeLimb(loop, top, 0.020f, 0.018f), Leather);
    // Two irons spread from the strap to the ends of the tread and make a triangle for the foot.
    for (float side : {-0.065f, 0.065f})
    {
        stirrup.Add(MakeLimb(top, Stirrup + glm::vec3(side, 0, 0), 0.016f, 0.016f), Brass, 0.004f);
    }
    stirrup.Add(MakeBox(Stirrup, {0.075f, 0.014f, 0.050f}, 0.012f), Brass, 0.004f);
    // All pieces of the saddle hang from Back alone, so it stays stiff while the blanket under it
    // bends between Rump and Back.
    return {{seat, CoverLying({0, 1.60f, 0.24f}, {0, 1.60f, -0.16f}, 0.17f, 14, 18, HangFrom(Back), 1.2f)},
            {horn, {root, SaddleHorn, 0.045f, 8, 8, HangFrom(Back)}},
            {flap,
             {{0.330f, 1.42f, 0.01f}, {0.300f, 1.52f, 0.01f}, 0.12f, 10, 16, HangFrom(Back), false, false, {1, 0, 0}},
             true},
            {stirrup, {loop, Stirrup, 0.03f, 9, 8, HangFrom(Back)}, true}};
}

// From the bit around the neck to the horn.
std::vector<Lump> MakeReins()
{
    const glm::vec3 bit = Horse.Skull + glm::vec3(0.100f, -0.160f, -0.385f), low(0.260f, 1.70f, -0.80f),
                    hand = SaddleHorn + glm::vec3(0.012f, 0.030f, 0);
    // Each hold sits at a point along the rein, so it follows head, neck, breast and back in turn.
    // Both pieces use the same holds, which keeps them together at low, where they meet.
    const Holds holds = HangOnChain(
        {{Skull, bit}, {Neck, glm::mix(bit, low, 0.5f)}, {Breast, low}, {Back, glm::mix(low, hand, 0.6f)}}, 0.16f);
    auto makeRein = [&](const glm::vec3& from, const glm::vec3& to) -> Lump
    {
        Sculpt rein;
        rein.Add(MakeLimb(from, to, 0.017f, 0.017f), {Crimson, 0.2f, 0.5f});
        return {rein, {from, to, 0.02f, 6, 5, holds}, true};
    };
    return {makeRein(bit, low), makeRein(low, hand)};
}

// On its hind legs.
std::vector<Moment> Rear(const Manner& manner)
{
    // The poses start as copies of the stand, so whatever is not set below stays as in standing.
    Posture stand = Stand(manner), rear = stand, paw = stand;
    rear.Hips = {0, -0.06f, 0.10f};
    rear.Rump = {-34, 0, 0};
    rear.Neck = {18, 0, 0};
    rear.Skull = {-14, 0, 0};
    rear.Jaw = 24;
    rear.Tail = {-16, 0, 0};
    // The first two feet are the front ones and leave the ground; the hind ones are only shifted
    // along z and carry the horse.
    rear.Feet = {{{0, 0.62f, 0.16f}, {0, 0.50f, 0.30f}, {0, 0, 0.06f}, {0, 0, -0.04f}}};
    paw = rear;
    paw.Rump = {-38, 0, 0};
    paw.Jaw = 10;
    // Swapping the front feet lets the hooves beat in turn: one sinks from 0.62 to 0.50 while the
    // other rises.
    std::swap(paw.Feet[0], paw.Feet[1]);
    // Begins and ends in the stand, so that the action has no jump at either end.
    return {{0, stand}, {0.26f, rear}, {0.42f, paw}, {0.56f, rear}, {0.90f, stand}};
}
}

// Its rider follows the joint Seat, and is drawn (0, 0.68, 0.05) from where the horse stands.
Creature MakeHorse()
{
    constexpr Manner manner{.Neck = 4, .Look = 10, .Tail = 7, .Thick = 0.26f, .Fury = 0};
    Creature horse{.Joints = MakeJoints(Horse), .Mirror = Mirror};
    const std::vector<Joint>& joints = horse.Joints;
    // Assemble takes groups of lumps. The functions that give one lump are gathered in a group of
    // their own; the others return groups already.
    horse.Parts = {
        Assemble("Horse", 512,
                 {{MakeTrunk(joints), MakeNeck(joints), MakeMane(joints), MakeTail(joints), MakeBlanket(joints)},
                  MakeHead(),
                  MakeLegs(joints),
                  MakeSaddle(),
                  MakeReins()})};
    // The faster gait comes first, then the slower. Values that are not named keep their defaults,
    // such as Sway in the first and Rock in the second.
    horse.Actions = MakeActions(joints, manner,
                                {.Speed = 6.7f,
                                 .Seconds = 0.60f,
                                 .Ground = 0.36f,
                                 .Lift = 0.30f,
                                 .Heave = 0.05f,
                                 .Rock = 5,
                                 .Neck = 18,
                                 .Nod = 5},
                                {.Speed = 1.2f,
                                 .Seconds = 1.10f,
                                 .Ground = 0.60f,
                                 .Lift = 0.13f,
                                 .Heave = 0.010f,
                                 .Sway = 2,
                                 .Neck = 8,
                                 .Nod = 3,
                                 .Tail = 6});
    // Must come after MakeActions, whose result replaces the whole list and would wipe this entry
    // out.
    horse.Actions[Acting::Strike] = Play(joints, Rear(manner));
    return horse;
}
