/*
 * Builds a small floating creature from a head, an ear and a tail, and gives it four actions that
 * end in the pose they began with. The constants at the top place the shapes as well as the
 * joints, so a lump and the joints that move it fit together. MakeSoul sets out the joints first,
 * because Float makes its poses from them. The head points towards negative z and the tail towards
 * positive z.
 */
#include "practice/art/animals/Beast.h"
#include "practice/land/Angles.h"

#include <cmath>

// The soul of a fox: a small light with ears, and a tail like a flame. It never touches the ground.
namespace
{
enum : uint32_t
{
    // Indices into the Joints of MakeSoul, so both have to keep the same order.
    Body,
    Tail,
    Tip
};

constexpr glm::vec3 Light(0.86f, 1.0f, 0.96f), Jade(0.46f, 0.84f, 0.80f), Deep(0.20f, 0.54f, 0.62f),
    Blush(1, 0.72f, 0.68f);
constexpr glm::vec3 Middle(0, 0.30f, 0), Root(0, 0.26f, 0.13f), Bend(0, 0.20f, 0.36f), End(0, 0.30f, 0.72f);

Lump MakeHead()
{
    Sculpt head;
    const Tone glow{Light, 0, 0.6f, 0.8f};
    head.Add(MakeBall(Middle, {0.225f, 0.195f, 0.195f}), glow);
    head.AddPair(
        MakeLimb(Middle + glm::vec3(0.12f, -0.05f, 0), Middle + glm::vec3(0.27f, -0.10f, 0.08f), 0.08f, 0.008f), glow,
        0.05f); // tufts of its cheeks
    head.Add(MakeLimb(Middle + glm::vec3(0, -0.04f, -0.13f), Middle + glm::vec3(0, -0.055f, -0.25f), 0.075f, 0.028f),
             glow, 0.06f);
    head.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        const glm::vec3 at = point - Middle;
        const float side = std::abs(at.x);
        // Height counts for less towards the face: the jade begins 0.04 up at z = 0, but only 0.16
        // up at z = -0.2, so the face stays light.
        tone.Colour = glm::mix(Light, Jade, glm::smoothstep(0.04f, 0.13f, at.y + at.z * 0.6f));
        if (glm::length(glm::vec2(side - 0.145f, at.y + 0.055f)) < 0.030f && at.z < 0)
        {
            tone.Colour = Blush;
        }
        // The nose is asked for first, since its points would pass the test for the eyes too. It
        // replaces the whole tone, not the colour alone.
        if (at.z < -0.235f)
        {
            tone = {{0.10f, 0.20f, 0.26f}, 0.4f, 0};
        }
        else if (at.z < -0.05f)
        {
            Beast::PaintEye({side - 0.098f, at.y - 0.015f}, 0.046f, {0.95f, 0.72f, 0.28f}, tone);
        }
    };
    return {head, CoverLying(Middle + glm::vec3(0, 0, 0.08f), Middle + glm::vec3(0, -0.03f, -0.16f), 0.16f, 20, 24,
                             HangFrom(Body), 1.8f)};
}

Lump MakeEar()
{
    const glm::vec3 root = Middle + glm::vec3(0.115f, 0.13f, 0.02f), tip = root + glm::vec3(0.07f, 0.27f, 0.03f);
    Sculpt ear;
    ear.Add(MakeLimb(root, tip, 0.095f, 0.008f, {1, 1, 0.5f}), {Jade, 0, 0.6f, 0.8f});
    ear.Paint = [=](const glm::vec3& point, const glm::vec3& normal, Tone& tone)
    {
        const float up = (point.y - root.y) / (tip.y - root.y);
        // The light field narrows with the ear: 0.055 to each side of its axis at the root, half
        // of that halfway up.
        const bool isInside = normal.z < -0.2f && std::abs(point.x - glm::mix(root.x, tip.x, up)) < 0.055f * (1 - up);
        tone.Colour = isInside ? Light : glm::mix(Jade, Deep, glm::smoothstep(0.45f, 0.75f, up));
    };
    return {ear, {root, tip - glm::vec3(0, 0.05f, 0), 0.06f, 8, 10, HangFrom(Body)}, true};
}

Lump MakeTail()
{
    Sculpt tail;
    const Tone glow{Jade, 0, 0.8f, 0.8f};
    tail.Add(MakeLimb(Root, Bend, 0.150f, 0.115f), glow);
    tail.Add(MakeLimb(Bend, End, 0.115f, 0.006f), glow, 0.06f);
    tail.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        const float lick = point.z + 0.07f * Beast::Tuft({0, 0, std::atan2(point.x, point.y - Bend.y)}, 0.8f);
        tone.Colour = glm::mix(Light, Jade, glm::smoothstep(0.16f, 0.24f, lick));
        tone.Colour = glm::mix(tone.Colour, Deep, glm::smoothstep(0.44f, 0.52f, lick));
    };
    return {tail, CoverLying(Root, End - glm::vec3(0, 0.02f, 0.08f), 0.10f, 16, 12,
                             HangOnChain({{Body, Root}, {Tail, Root}, {Tip, Bend}}, 0.10f))};
}

// How far it leans forwards, and how far it turns around itself.
Action Float(const std::vector<Joint>& joints, float seconds, float lean, float turns = 0, float leap = 0)
{
    constexpr float posesPerSecond = 15, heave = 0.06f;
    // 2.4 seconds give 36 steps and 37 poses. Below a fifteenth of a second, count would be 0 and
    // part 0 / 0.
    const int count = int(seconds * posesPerSecond);
    Action action{seconds, {}};
    for (int i = 0; i <= count; ++i)
    {
        // Wave goes round once and ease from 0 to 1, so the last pose equals the first as long as
        // turns is a whole number. With two turns, the first quarter of the time brings 112.5 of
        // the 720 degrees.
        const float part = float(i) / float(count), wave = part * TwoPi, ease = part * part * (3 - 2 * part);
        Puppet soul(joints);
        soul.Move({0, heave * std::sin(wave) + leap * std::sin(wave / 2), 0});
        soul.Turn(Body, MakeTurn({lean + 4 * std::cos(wave), 360 * turns * ease, 5 * std::sin(wave)}));
        // Tail and tip lag behind the body, the tip more, so the swing seems to travel outwards.
        soul.Turn(Tail, MakeTurn({7 * std::cos(wave - 1), 16 * std::sin(wave - 0.6f), 0}));
        soul.Turn(Tip, MakeTurn({9 * std::cos(wave - 2), 24 * std::sin(wave - 1.5f), 0}));
        action.Poses.push_back(soul);
    }
    return action;
}
}

Creature MakeSoul()
{
    // The joints lie in the plane x = 0, so each is its own mirror image.
    Creature soul{.Joints = {{PracticeMesh::Bone::NoParent, Middle}, {Body, Root}, {Tail, Bend}},
                  .Mirror = [](uint32_t joint) { return joint; }};
    soul.Parts = {{"Soul", 256, 256, {MakeHead(), MakeEar(), MakeTail()}}};
    soul.Actions.resize(Acting::Count);
    soul.Actions[Acting::Idle] = Float(soul.Joints, 2.4f, 0);
    soul.Actions[Acting::Run] = Float(soul.Joints, 1.2f, 16);
    soul.Actions[Acting::Fidget] = Float(soul.Joints, 1.6f, 0, 1);
    soul.Actions[Acting::Strike] = Float(soul.Joints, 0.9f, 0, 2, 0.35f);
    return soul;
}
