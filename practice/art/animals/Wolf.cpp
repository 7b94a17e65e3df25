/*
 * Builds a wolf from one plan of joint places: its shape, its fur and its movements all start from
 * those numbers. MakeWolf turns the plan into joints, MakeFur sculpts the lumps around them and
 * hangs each on its bones, and then the shared functions for beasts make the actions from the
 * creature and the plan. The painters work by place and direction of the surface, and PaintFur is
 * the ground on which head and legs add their own marks.
 */
#include "practice/art/animals/Beast.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
using namespace Beast;

constexpr glm::vec3 Fur(0.56f, 0.55f, 0.57f), Dark(0.30f, 0.30f, 0.36f), Belly(0.90f, 0.87f, 0.82f);

// The wolf looks towards negative z and stands on the ground at y = 0. Legs are given at positive
// x only. MakeFur sets its shapes partly by these joints and partly by fixed numbers, so a change
// here needs a look at the trunk and head there.
const Plan Wolf{.Rump = {0, 0.98f, 0.52f},
                .Back = {0, 1.02f, 0.18f},
                .Breast = {0, 1.02f, -0.20f},
                .Neck = {0, 1.12f, -0.46f},
                .Skull = {0, 1.36f, -0.66f},
                .Jaw = {0, 1.30f, -0.78f},
                .Tail = {0, 1.02f, 0.70f},
                .Brush = {0, 0.84f, 0.98f},
                .Front = {{{0.145f, 0.92f, -0.36f}, {0.145f, 0.54f, -0.28f}, {0.145f, 0.10f, -0.34f}}},
                .Hind = {{{0.13f, 0.92f, 0.50f}, {0.14f, 0.52f, 0.42f}, {0.14f, 0.10f, 0.60f}}},
                .HindBend = -1,
                .Head = 1.12f};

void PaintFur(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    float tuft = Tuft(point, 0.075f);
    // One number picks the colour, from belly to dark back: how far the surface looks up, how high
    // it lies, and a tuft that makes the borders ragged. The top of the back, at y = 1.2 with a
    // normal straight up, has 0.55 + 0.275 = 0.825 before the tuft and is dark. A flank at 0.95
    // that looks sideways has 0 and is plain fur.
    float high = normal.y * 0.55f + (point.y - 0.95f) * 1.1f + 0.16f * tuft;
    glm::vec3 colour = glm::mix(Belly, Fur, glm::smoothstep(-0.22f, -0.17f, high));
    colour = glm::mix(colour, Fur * 0.80f, glm::smoothstep(0.20f, 0.25f, high));
    tone.Colour = glm::mix(colour, Dark, glm::smoothstep(0.55f, 0.60f, high));
}

void PaintHead(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    // The fur comes first, as each mark below paints over what is there: cheeks, nose, eyes and
    // then the mouth.
    PaintFur(point, normal, tone);
    glm::vec3 at = point - glm::vec3(0, 1.40f, -0.74f);
    float side = std::abs(at.x);
    if (at.y < -0.01f - side * 0.2f && at.z < 0.06f) // cheeks and chin
    {
        tone.Colour = glm::mix(tone.Colour, Belly, 0.85f);
    }
    // In the creature's own measures this is in front of z = -1.125 and above y = 1.315, so it
    // takes the end of the snout but not the lower jaw.
    if (at.z < -0.385f && at.y > -0.085f)
    {
        tone = {{0.10f, 0.09f, 0.11f}, 0.6f, 0};
    }
    glm::vec2 eye(side - 0.086f, at.y - 0.026f);
    // Shears the eye so that its outer corner is higher. Up to 1 is the iris, from 1 to 1.5 a dark
    // rim. The pupil is measured without the two radii, and so it stays round in the long eye.
    float slant = eye.y - eye.x * 0.55f;
    float inside = std::hypot(eye.x / 0.026f, slant / 0.017f);
    if (at.z < -0.08f && at.z > -0.25f && inside < 1.5f)
    {
        bool isPupil = std::hypot(eye.x, slant) < 0.0085f;
        tone = inside > 1 || isPupil ? Tone{{0.07f, 0.06f, 0.08f}, 0, 0} : Tone{{0.98f, 0.76f, 0.26f}, 0, 0, 0.7f};
    }
    // The line of the mouth, which the cosine bends up and down along the snout. It starts 0.20 in
    // front of the head's middle.
    if (at.z < -0.20f && std::abs(at.y + 0.100f + 0.02f * std::cos(at.z * 14)) < 0.006f)
    {
        tone = {{0.12f, 0.09f, 0.10f}, 0, 0};
    }
}

Part MakeFur(const std::vector<Joint>& joints)
{
    auto get = [&](uint32_t joint) { return joints[joint].Place; };
    Tone fur{Fur, 0, 1.5f};
    Sculpt trunk, head, ear, front, hind, tail;
    trunk.Add(MakeBall({0, 0.98f, 0.46f}, {0.190f, 0.210f, 0.255f}), fur);
    trunk.Add(MakeBall({0, 1.00f, 0.12f}, {0.185f, 0.205f, 0.36f}), fur, 0.12f);
    trunk.Add(MakeBall({0, 1.00f, -0.24f}, {0.235f, 0.290f, 0.30f}), fur, 0.12f);
    trunk.Add(MakeLimb({0, 1.10f, -0.38f}, {0, 1.33f, -0.64f}, 0.225f, 0.150f, {0.95f, 1, 1}), fur, 0.10f);
    // Seven pairs of tufts go down from the neck to the breast, from height 1.30 to 0.82. They
    // come closer to the middle as they go, and the sine moves them to and fro so that they don't
    // stand in a row.
    for (int i = 0; i < 7; ++i) // the mane
    {
        float down = float(i) / 6, out = 0.19f - 0.10f * down;
        glm::vec3 root(out, 1.30f - 0.48f * down, -0.50f + 0.04f * std::sin(float(i) * 2.4f));
        trunk.AddPair(MakeLimb(root, root + glm::vec3(0.055f - 0.03f * down, -0.11f, 0.15f), 0.062f, 0.006f), fur,
                      0.03f);
    }
    trunk.Relief = [](const glm::vec3& point) { return Shag(point, 0.9f) * (point.z < 0.0f ? 2.0f : 1.2f); };
    trunk.Paint = PaintFur;

    head.Add(MakeBall({0, 1.41f, -0.72f}, {0.150f, 0.135f, 0.165f}), fur);
    head.AddPair(MakeBall({0.105f, 1.355f, -0.70f}, {0.075f, 0.080f, 0.095f}, {0, 0, 20}), fur, 0.05f);
    for (float down : {0.0f, 0.055f}) // cheeks
    {
        head.AddPair(MakeLimb({0.120f, 1.370f - down, -0.72f}, {0.215f, 1.315f - down * 1.4f, -0.60f}, 0.050f, 0.006f),
                     fur, 0.03f);
    }
    head.Add(MakeLimb({0, 1.385f, -0.82f}, {0, 1.345f, -1.10f}, 0.082f, 0.046f, {1, 0.95f, 1}), fur, 0.05f);
    head.Add(MakeLimb({0, 1.320f, -0.80f}, {0, 1.295f, -1.04f}, 0.060f, 0.036f), fur, 0.015f);
    head.Add(MakeBall({0, 1.372f, -1.135f}, {0.034f, 0.026f, 0.026f}), fur, 0.01f);
    head.AddPair(MakeLimb({0.045f, 1.475f, -0.835f}, {0.125f, 1.455f, -0.80f}, 0.024f, 0.018f), fur, 0.03f);
    // The shag ends at z = -0.80, which leaves the snout smooth.
    head.Relief = [](const glm::vec3& point) { return point.z > -0.80f ? Shag(point, 0.9f) * 0.9f : 0; };
    head.Paint = PaintHead;

    glm::vec3 root(0.092f, 1.480f, -0.655f), tip(0.140f, 1.690f, -0.640f);
    ear.Add(MakeLimb(root, tip, 0.088f, 0.008f, {1, 1, 0.50f}), {Dark, 0, 1});
    // The hollow of the ear: a thinner limb, moved forwards, is cut out of the front and leaves
    // the back standing.
    ear.Cut(MakeLimb(root + glm::vec3(0.004f, 0.02f, -0.045f), tip + glm::vec3(0, -0.03f, -0.03f), 0.058f, 0.008f,
                     {1, 1, 0.7f}),
            0.008f);

    // Shapes a leg around the joints upper, upper + 1 and upper + 2, so the three joints of a leg
    // have to follow each other in the list.
    auto limb = [&](Sculpt& sculpt, uint32_t upper, float thick)
    {
        sculpt.Add(MakeLimb(get(upper) + glm::vec3(0, 0.02f, 0), get(upper + 1), thick, 0.070f, {0.72f, 1, 1}), fur);
        sculpt.Add(MakeLimb(get(upper + 1), get(upper + 2) + glm::vec3(0, 0.05f, 0), 0.066f, 0.046f), fur, 0.05f);
        sculpt.Add(MakeBall(get(upper + 2) + glm::vec3(0, -0.045f, -0.045f), {0.066f, 0.052f, 0.090f}),
                   {Belly * 0.9f, 0, 0.8f}, 0.03f);
        sculpt.Cut(MakeBox({0, -0.5f, 0}, {1, 0.504f, 2}, 0.001f), 0.005f);
        sculpt.Relief = [](const glm::vec3& point) { return point.y > 0.5f ? Shag(point, 0.9f) * 0.7f : 0; };
        sculpt.Paint = [](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
        {
            // Near 0 at x = 0.123 and 0.163, which gives two dark lines between the toes. 0.143
            // lies between the 0.145 of the front paw and the 0.14 of the hind one, so both can
            // share it.
            float toe = std::abs(std::abs(point.x - 0.143f) - 0.020f);
            PaintFur(point, normal + glm::vec3(0, 0.1f, 0), tone);
            // Below 0.10 the leg is pale, above 0.50 it has the colour of the fur. This has to
            // come after PaintFur, whose colour it mixes in.
            tone.Colour = glm::mix(Belly * 0.92f, tone.Colour, glm::smoothstep(0.10f, 0.50f, point.y));
            tone.Colour *= point.y < 0.09f && toe < 0.004f && normal.z < 0 ? 0.45f : 1.0f;
        };
    };
    limb(front, UpperL, 0.125f);
    limb(hind, ThighL, 0.165f);
    tail.Add(MakeLimb(get(Tail) + glm::vec3(0, 0, -0.06f), get(Brush), 0.060f, 0.100f), fur);
    tail.Add(MakeLimb(get(Brush), {0, 0.60f, 1.16f}, 0.100f, 0.014f), fur, 0.04f);
    tail.Relief = [](const glm::vec3& point) { return Shag(point, 0.9f) * 1.4f; };
    tail.Paint = PaintFur;

    auto chain = [&](std::vector<uint32_t> bones, float soft) { return Hang(joints, std::move(bones), soft); };
    // Head and ears hang on the same bone, so they can't drift apart when the head moves.
    Holds skull = HangOn(Skull);
    auto leg = [&](uint32_t upper, float thick) -> Net // bent at rest, so the net's line is between the bones
    {
        glm::vec3 low = get(upper + 2) - glm::vec3(0, 0.03f, 0.01f);
        return {get(upper), low, thick, 15, 12, chain({upper, upper + 1, upper + 2}, 0.06f)};
    };
    return {"Wolf",
            512,
            512,
            {{trunk,
              {{0, 1.0f, 0.50f},
               {0, 1.10f, -0.42f},
               0.22f,
               24,
               22,
               chain({Rump, Back, Breast, Neck}, 0.12f),
               false,
               false,
               {0, 1, 0}}},
             {head, {{0, 1.39f, -0.70f}, {0, 1.345f, -1.03f}, 0.10f, 18, 20, skull, false, false, {0, 1, 0}, 1.6f}},
             {ear, {root, tip - glm::vec3(0, 0.04f, 0), 0.06f, 8, 10, skull}, true},
             {front, leg(UpperL, 0.08f), true},
             {hind, leg(ThighL, 0.09f), true},
             {tail, {get(Tail), {0, 0.66f, 1.12f}, 0.08f, 12, 10, chain({Tail, Brush}, 0.08f)}}}};
}
}

Creature MakeWolf()
{
    // The joints have to be there first: MakeFur reads them, and the actions are made from the
    // whole creature.
    Creature wolf{MakeJoints(Wolf), {}, Mirror, {}};
    wolf.Parts = {MakeFur(wolf.Joints)};
    wolf.Actions.resize(Acting::Count);
    wolf.Actions[Acting::Idle] = Stand(wolf, Wolf, {4, 18, 10});
    wolf.Actions[Acting::Run] =
        Move(wolf, Wolf, {0.50f, 1.05f, 0.24f, 0.40f, {0.12f, 0, 0.60f, 0.48f}, 0.05f, 8, 2, 16, 3}, 12);
    wolf.Actions[Acting::Walk] =
        Move(wolf, Wolf, {0.95f, 0.48f, 0.12f, 0.50f, {0, 0.5f, 0.56f, 0.06f}, 0.02f, 0, 5, 12, 3}, 12);
    wolf.Actions[Acting::Strike] = Bite(wolf, Wolf, 1);
    wolf.Actions[Acting::Hit] = Hurt(wolf, Wolf);
    wolf.Actions[Acting::Die] = Die(wolf, Wolf);
    return wolf;
}
