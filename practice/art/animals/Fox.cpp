/*
 * Builds a fox, with its shape, fur colours and actions, from one table of points. MakeFox first
 * turns the table into joints, because MakeFur reads them to hang its surfaces on the skeleton,
 * and then makes the actions from the fox and the same table. MakeFur models the body out of balls
 * and limbs and gives each sculpt a paint function, which picks a colour from the place and normal
 * of a point. Those functions work in the coordinates of the shapes, so moving a shape means
 * moving its marks as well.
 */
#include "practice/art/animals/Beast.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
using namespace Beast;

constexpr glm::vec3 Red(0.93f, 0.47f, 0.17f), Snow(0.99f, 0.94f, 0.86f), Soot(0.27f, 0.16f, 0.14f);
constexpr float Axis = 0.62f;

// The nose points to -z, the tail to +z, and y counts up from the ground. Legs are given for the
// +x side alone. Head, legs and tail are placed from these points, but the trunk in MakeFur has
// numbers of its own, so a change here has to be repeated there by hand.
const Plan Fox{.Rump = {0, 0.62f, 0.28f},
               .Back = {0, 0.64f, 0.08f},
               .Breast = {0, 0.64f, -0.12f},
               .Neck = {0, 0.74f, -0.27f},
               .Skull = {0, 0.93f, -0.38f},
               .Jaw = {0, 0.92f, -0.50f},
               .Tail = {0, 0.66f, 0.42f},
               .Brush = {0, 0.68f, 0.74f},
               .Front = {{{0.095f, 0.56f, -0.20f}, {0.095f, 0.33f, -0.165f}, {0.095f, 0.07f, -0.205f}}},
               .Hind = {{{0.095f, 0.58f, 0.26f}, {0.100f, 0.28f, 0.345f}, {0.100f, 0.07f, 0.295f}}},
               .Size = 0.52f};

void PaintFur(const glm::vec3& point, const glm::vec3& normal, Tone& tone)
{
    float tuft = Tuft(point, 0.085f);
    // Without tuft or bib, a point at y = 0.45 facing down gets -0.5 - 0.22 = -0.72 and is white,
    // one at 0.62 facing sideways gets 0 and is red, and one at 0.80 facing up gets 0.73 and takes
    // the darker red of the back.
    float high = normal.y * 0.50f + (point.y - Axis) * 1.3f + 0.16f * tuft;
    // The bib raises the limit of the white. On the middle line below y = 0.93 it takes off the
    // full 0.55, so fur stays white up to high = 0.21. The edges of smoothstep are reversed, so
    // the bib fades out towards 0.20 on either side.
    float bib =
        point.z < -0.22f ? (point.y < 0.93f ? 0.55f : 0.0f) * glm::smoothstep(0.20f, 0.05f, std::abs(point.x)) : 0;
    tone.Colour = glm::mix(Snow, Red, glm::smoothstep(-0.34f, -0.29f, high - bib));
    tone.Colour = glm::mix(tone.Colour, Red * glm::vec3(0.84f, 0.76f, 0.72f), glm::smoothstep(0.52f, 0.57f, high));
}

void PaintHead(const glm::vec3& point, const glm::vec3&, Tone& tone)
{
    // The same offset as for middle in MakeFur, so the marks are measured from the centre of the
    // head. Change both together.
    glm::vec3 at = point - Fox.Skull - glm::vec3(0, 0.09f, -0.08f);
    float side = std::abs(at.x), tuft = Tuft(point, 0.06f);
    // White cheeks, in a curve from the nose below the eyes to the sides.
    float mask = at.y + 0.035f - std::max(side - 0.06f, 0.0f) * 0.55f + 0.022f * tuft + (at.z + 0.16f) * 0.16f;
    tone.Colour = glm::mix(Snow, Red, glm::smoothstep(-0.008f, 0.004f, mask));
    if (at.y > 0.055f && std::abs(side - 0.075f) < 0.022f && at.z < -0.09f && at.y < 0.092f)
    {
        tone.Colour = glm::mix(Snow, Red, 0.35f); // brows
    }
    if (at.z < -0.375f && at.y > -0.085f)
    {
        tone = {{0.11f, 0.08f, 0.09f}, 0.6f, 0};
        return;
    }
    if (at.z < -0.07f && at.z > -0.24f)
    {
        // With side both halves of the face fall together, so one call paints two eyes. The 0.35
        // slants them, with the outer corner higher.
        PaintEye({side - 0.098f, at.y - 0.012f - (side - 0.098f) * 0.35f}, 0.039f, {0.80f, 0.46f, 0.16f}, tone);
    }
    // A wavy line for the mouth: at at.z = -0.35 it runs at -0.092 - 0.016 = -0.108, and by -0.20
    // it has risen to about -0.078.
    if (at.z < -0.20f && std::abs(at.y + 0.092f + 0.016f * std::cos(at.z * 18)) < 0.005f)
    {
        tone = {{0.20f, 0.11f, 0.10f}, 0, 0};
    }
}

Part MakeFur(const std::vector<Joint>& joints)
{
    const Tone fur{Red, 0, 1.3f};
    Sculpt trunk, head, ear, front, hind, tail;
    trunk.Add(MakeBall({0, 0.60f, 0.25f}, {0.165f, 0.175f, 0.20f}), fur);
    trunk.Add(MakeBall({0, 0.61f, 0.03f}, {0.150f, 0.160f, 0.27f}), fur, 0.10f);
    trunk.Add(MakeBall({0, 0.63f, -0.17f}, {0.175f, 0.205f, 0.20f}), fur, 0.10f);
    trunk.Add(MakeLimb({0, 0.72f, -0.25f}, {0, 0.94f, -0.38f}, 0.170f, 0.140f), fur, 0.08f);
    for (int i = 0; i < 4; ++i) // the bib
    {
        // Dividing by 3 puts the first and last of the four tufts on the ends of the row, from
        // (0.075, 0.78) down to (0.025, 0.62), so the two rows close in towards the bottom.
        float down = float(i) / 3;
        glm::vec3 root(0.075f - 0.05f * down, 0.78f - 0.16f * down, -0.36f + 0.03f * down);
        trunk.AddPair(MakeLimb(root, root + glm::vec3(-0.01f, -0.13f, -0.035f), 0.060f, 0.008f), fur, 0.03f);
    }
    // Where the legs begin the trunk swells, so that they grow out of it.
    trunk.AddPair(MakeBall({0.090f, 0.53f, 0.27f}, {0.080f, 0.135f, 0.125f}, {-12, 0, 0}), fur, 0.08f);
    trunk.AddPair(MakeLimb({0.085f, 0.56f, -0.19f}, {0.092f, 0.46f, -0.18f}, 0.090f, 0.070f, {0.80f, 1, 1}), fur,
                  0.08f);
    trunk.Relief = [](const glm::vec3& point)
    { return Shag(point, Axis) * 0.45f * glm::smoothstep(-0.36f, -0.20f, point.z); };
    trunk.Paint = PaintFur;

    glm::vec3 middle = Fox.Skull + glm::vec3(0, 0.09f, -0.08f);
    head.Add(MakeBall(middle + glm::vec3(0, 0.01f, 0.01f), {0.178f, 0.150f, 0.160f}), fur);
    head.AddPair(MakeBall(middle + glm::vec3(0.105f, -0.050f, -0.01f), {0.085f, 0.075f, 0.095f}), fur, 0.05f);
    for (float down : {0.0f, 0.05f}) // cheeks end in tufts
    {
        head.AddPair(MakeLimb(middle + glm::vec3(0.130f, -0.035f - down, -0.01f),
                              middle + glm::vec3(0.265f - down, -0.075f - down * 1.3f, 0.075f), 0.058f, 0.006f),
                     fur, 0.03f);
    }
    head.Add(MakeLimb(middle + glm::vec3(0, -0.035f, -0.10f), middle + glm::vec3(0, -0.060f, -0.36f), 0.082f, 0.030f),
             fur, 0.06f);
    head.Add(MakeBall(middle + glm::vec3(0, -0.045f, -0.39f), {0.032f, 0.026f, 0.026f}), fur, 0.008f);
    head.Paint = PaintHead;

    glm::vec3 root = middle + glm::vec3(0.105f, 0.100f, 0.02f), tip = middle + glm::vec3(0.175f, 0.360f, 0.03f);
    ear.Add(MakeLimb(root, tip, 0.098f, 0.010f, {1, 1, 0.50f}), fur);
    ear.Cut(MakeLimb(root + glm::vec3(0.004f, 0.025f, -0.055f), tip + glm::vec3(-0.004f, -0.05f, -0.035f), 0.066f,
                     0.008f, {1, 1, 0.7f}),
            0.008f);
    ear.Paint = [=](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // The strip inside the ear follows its slant and narrows to nothing at the tip. Halfway
        // up, its centre is at x = 0.140 and it reaches 0.031 to each side.
        bool isInside = std::abs(point.x - glm::mix(root.x, tip.x, (point.y - root.y) / (tip.y - root.y))) <
                        0.062f * (1 - (point.y - root.y) / (tip.y - root.y));
        tone.Colour = normal.z < -0.2f && isInside                  ? Snow * 0.92f
                      : point.y > tip.y - 0.12f || normal.z > 0.35f ? Soot
                                                                    : Red;
    };

    auto paintLeg = [](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // Shifting point and normal upwards keeps the white belly off the legs. At y = 0.33,
        // facing sideways, high would be -0.38 and white; with the shift it is -0.05 and red.
        PaintFur(point + glm::vec3(0, 0.12f, 0), normal + glm::vec3(0, 0.35f, 0), tone);
        tone.Colour = glm::mix(Soot, tone.Colour, glm::smoothstep(0.30f, 0.32f, point.y + 0.05f * Tuft(point, 0.05f)));
        bool isToe = std::abs(std::abs(point.x - 0.10f) - 0.016f) < 0.004f && point.y < 0.07f && normal.z < 0;
        tone.Colour *= isToe ? 0.5f : 1.0f;
    };
    auto addPaw = [&](Sculpt& sculpt, const glm::vec3& paw)
    {
        sculpt.Add(MakeBall(paw + glm::vec3(0, -0.025f, -0.030f), {0.056f, 0.044f, 0.072f}), fur, 0.03f);
        // The box reaches up to y = 0.503 - 0.5 = 0.003 and gives the paw a flat sole. It has to
        // follow the ball that it trims.
        sculpt.Cut(MakeBox({0, -0.5f, 0}, {1, 0.503f, 2}, 0.001f), 0.005f);
        sculpt.Paint = paintLeg;
    };
    const auto& arm = Fox.Front;
    const auto& leg = Fox.Hind;
    front.Add(MakeLimb(arm[0], arm[1], 0.095f, 0.056f, {0.75f, 1, 1}), fur);
    front.Add(MakeLimb(arm[1], arm[2], 0.054f, 0.042f), fur, 0.04f);
    addPaw(front, arm[2]);
    hind.Add(MakeBall(leg[0] + glm::vec3(0.005f, -0.05f, 0.01f), {0.085f, 0.150f, 0.135f}, {-12, 0, 0}), fur);
    hind.Add(MakeLimb(leg[0] + glm::vec3(0, -0.12f, 0.02f), leg[1], 0.085f, 0.046f), fur, 0.05f);
    hind.Add(MakeLimb(leg[1], leg[2], 0.046f, 0.042f), fur, 0.03f);
    addPaw(hind, leg[2]);

    // As thick as its trunk, with a white tip.
    glm::vec3 end(0, 0.84f, 1.12f);
    tail.Add(MakeLimb(Fox.Tail - glm::vec3(0, 0, 0.08f), Fox.Tail + glm::vec3(0, -0.02f, 0.12f), 0.050f, 0.085f), fur);
    tail.Add(MakeLimb(Fox.Tail + glm::vec3(0, -0.02f, 0.12f), Fox.Brush, 0.085f, 0.145f), fur, 0.06f);
    tail.Add(MakeLimb(Fox.Brush, Fox.Brush + glm::vec3(0, 0.06f, 0.16f), 0.145f, 0.125f), fur, 0.06f);
    tail.Add(MakeLimb(Fox.Brush + glm::vec3(0, 0.06f, 0.16f), end, 0.125f, 0.010f), fur, 0.06f);
    tail.Relief = [](const glm::vec3& point) { return Shag(point, 0.70f) * 1.1f; };
    tail.Paint = [](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        // The tuft depends on the angle around the tail, so the white tip begins with a ragged
        // edge instead of a straight ring.
        float along = point.z + 0.07f * Tuft({0, 0, std::atan2(point.x, point.y - 0.72f)}, 0.7f);
        tone.Colour = glm::mix(Red, Red * glm::vec3(0.80f, 0.70f, 0.66f), glm::smoothstep(0.3f, 0.5f, normal.y));
        tone.Colour = glm::mix(tone.Colour, Snow, glm::smoothstep(0.925f, 0.935f, along));
    };

    // Needs the three joints of a leg to follow one another in the list, starting at upper.
    auto cover = [&](uint32_t upper, float thick) -> Net
    {
        glm::vec3 low = joints[upper + 2].Place - glm::vec3(0, 0.02f, 0.01f);
        return {joints[upper].Place, low, thick, 14, 10, Hang(joints, {upper, upper + 1, upper + 2}, 0.035f)};
    };
    constexpr glm::vec3 up(0, 1, 0);
    Holds spine = Hang(joints, {Rump, Back, Breast, Neck}, 0.09f), brush = Hang(joints, {Tail, Brush}, 0.12f);
    // Head and ears hang on the skull alone and turn as one piece, while trunk and tail bend over
    // several joints. The lone true goes with the lumps modelled on the +x side only.
    return {
        "Fox",
        256,
        512,
        {{trunk, {{0, 0.61f, 0.26f}, {0, 0.72f, -0.28f}, 0.18f, 20, 18, spine, false, false, up}},
         {head, {middle, middle + glm::vec3(0, -0.055f, -0.30f), 0.10f, 20, 22, HangOn(Skull), false, false, up, 1.9f}},
         {ear, {root, tip - glm::vec3(0, 0.05f, 0), 0.06f, 8, 10, HangOn(Skull)}, true},
         {front, cover(UpperL, 0.06f), true},
         {hind, cover(ThighL, 0.07f), true},
         {tail, {Fox.Tail, end - glm::vec3(0, 0.03f, 0.05f), 0.11f, 15, 14, brush, false, false, up}}}};
}
}

Creature MakeFox()
{
    Creature fox{MakeJoints(Fox), {}, Mirror, {}};
    fox.Parts = {MakeFur(fox.Joints)};
    // The list needs its full length before its entries are set by index.
    fox.Actions.resize(Acting::Count);
    fox.Actions[Acting::Idle] = Stand(fox, Fox, {4, 16, 16});
    fox.Actions[Acting::Run] =
        Move(fox, Fox, {0.37f, 0.86f, 0.18f, 0.28f, {0.12f, 0, 0.62f, 0.5f}, 0.050f, 9, 2, 24, 3}, 8);
    fox.Actions[Acting::Walk] =
        Move(fox, Fox, {0.60f, 0.46f, 0.10f, 0.55f, {0, 0.5f, 0.56f, 0.06f}, 0.010f, 0, 4, 6, 2}, 9);
    fox.Actions[Acting::Strike] = Bite(fox, Fox, 1);
    fox.Actions[Acting::Hit] = Hurt(fox, Fox);
    fox.Actions[Acting::Die] = Die(fox, Fox);
    return fox;
}
