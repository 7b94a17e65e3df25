/*
 * Makes tied bags in several colours, and an invisible path for a jump. The sack and the two silk
 * bags share one shape from MakeBag, and hand it a Cloth with their colours, their size and a
 * function that paints the pattern. That function is called for points of the finished body, in
 * the measures of the unscaled shape. MakeJumpTrail stands apart: its movement is all that
 * matters, not its bead.
 */
#include "practice/art/animals/Animals.h"
#include "practice/art/Noise.h"
#include "practice/land/Angles.h"

#include <cmath>

namespace
{
constexpr float Knot = 0.84f; // height of the cord

float GetPleats(const glm::vec3& point)
{
    // The angle is 0 at the front, at negative z. The pleats are deepest at the cord and fade to
    // 0.37 of that at 0.16 above or below it. 13 has to be a whole number, or the folds would not
    // meet at the back.
    float turn = std::atan2(point.x, -point.z), near = std::exp(-std::pow((point.y - Knot) / 0.16f, 2.0f));
    return 0.022f * near * std::sin(turn * 13) +
           0.010f * Noise({(turn / TwoPi + 0.5f) * 6, point.y * 5}, {6, Endless.y}, 7);
}

struct Cloth
{
    glm::vec3 Colour, Cord;
    float Size;
    // Has to be set: MakeBag calls it without asking, and an empty std::function throws.
    std::function<void(const glm::vec3& point, Tone& tone)> Paint;
};

// A full bag, tied at its neck.
Creature MakeBag(const Cloth& cloth)
{
    const Tone skin{cloth.Colour, 0, 1.1f}, cord{cloth.Cord, 0.15f, 0.8f};
    Sculpt body;
    body.Add(MakeBall({0, 0.31f, 0}, {0.43f, 0.33f, 0.40f}), skin);
    body.Add(MakeBall({0.03f, 0.56f, 0.01f}, {0.29f, 0.27f, 0.28f}), skin, 0.16f);
    body.Add(MakeLimb({0.02f, 0.66f, 0}, {0, Knot, 0}, 0.20f, 0.085f), skin, 0.10f);
    body.Add(MakeLimb({0, Knot, 0}, {-0.02f, 1.06f, 0}, 0.080f, 0.190f, {1, 0.45f, 1}), skin, 0.03f);
    body.Cut(MakeBall({-0.02f, 1.17f, 0}, {0.16f, 0.10f, 0.16f}), 0.03f);
    body.CutGround(0.01f);
    body.Relief = GetPleats;
    body.Paint = [paint = cloth.Paint](const glm::vec3& point, const glm::vec3&, Tone& tone) { paint(point, tone); };

    Sculpt rope;
    rope.Add(MakeDrum({0, Knot, 0}, {0.125f, 0.036f, 0.125f}, 0.034f), cord);
    rope.Add(MakeBall({0.05f, Knot, -0.115f}, {0.055f, 0.045f, 0.045f}), cord, 0.01f);
    rope.Relief = [](const glm::vec3& point)
    { return 0.006f * std::sin(std::atan2(point.x, point.z) * 16 + point.y * 60); };
    // Makes one loose end of the cord. Both start in the same place, just below and in front of
    // the small ball that is the knot.
    auto hang = [&](const glm::vec3& to) -> Lump
    {
        Sculpt end;
        const glm::vec3 from(0.05f, Knot - 0.01f, -0.13f);
        end.Add(MakeLimb(from, to, 0.022f, 0.020f), cord);
        end.Add(MakeBall(to, {0.034f, 0.040f, 0.034f}), cord, 0.01f);
        return {end, {from, to, 0.03f, 7, 6, HangFrom(0)}};
    };
    // The size goes into the joint alone, so the numbers of the shape and of the patterns are the
    // same for a bag of 0.50 and a sack of 1.15.
    const std::vector<Joint> joints{{PracticeMesh::Bone::NoParent, glm::vec3(0), cloth.Size}};
    const Puppet still(joints);
    Creature bag{joints, {}, nullptr, {{1, {still, still}}}}; // a bone has its size from an action
    bag.Parts = {{"Bag",
                  256,
                  256,
                  {{body, {{0, 0.92f, 0}, {0, 0.34f, 0}, 0.30f, 18, 22, HangFrom(0)}},
                   {rope, {{0, Knot + 0.01f, 0}, {0, Knot - 0.01f, 0}, 0.12f, 6, 14, HangFrom(0)}},
                   hang({0.115f, 0.62f, -0.275f}),
                   hang({-0.015f, 0.60f, -0.290f})}}};
    return bag;
}

// A small one, with a band around it.
Creature MakeSilkBag(const glm::vec3& silk, const glm::vec3& band)
{
    auto paint = [=](const glm::vec3& point, Tone& tone)
    {
        float turn = std::atan2(point.x, -point.z) / TwoPi * 8;
        // A zigzag with eight points around the bag, between heights 0.30 and 0.35. At a point,
        // the broad band covers 0.33 to 0.37 and the thin one about 0.397 to 0.413.
        float wave = 0.30f + 0.05f * std::abs(turn - std::floor(turn) - 0.5f) * 2;
        if (point.y > 1.00f || std::abs(point.y - wave) < 0.020f || std::abs(point.y - wave - 0.055f) < 0.008f)
        {
            tone = {band, 0.5f, 0.5f};
        }
    };
    return MakeBag({silk, band, 0.50f, paint});
}
}

Creature MakeSack()
{
    constexpr glm::vec3 jute(0.76f, 0.62f, 0.42f), patch(0.38f, 0.52f, 0.55f);
    auto paint = [=](const glm::vec3& point, Tone& tone)
    {
        glm::vec2 at(point.x + 0.10f, point.y - 0.34f);
        // Below zero inside a slightly slanted patch, and zero on its rim. The seam runs from
        // 0.008 to 0.024 inside the rim, and the sine cuts it into stitches.
        float edge = std::max(std::abs(at.x + at.y * 0.2f) - 0.12f, std::abs(at.y - at.x * 0.2f) - 0.11f);
        bool isStitch = std::abs(edge + 0.016f) < 0.008f && std::sin((at.x + at.y) * 110) > 0;
        // The patch is found by x and y alone, so without the test of z it would show on the back
        // too.
        if (point.z < 0 && edge < 0)
        {
            tone.Colour = isStitch ? jute * 1.2f : patch;
        }
    };
    return MakeBag({jute, {0.52f, 0.36f, 0.22f}, 1.15f, paint});
}

// Nobody sees it: who rides on it goes from a dragon's back down to the ground, in a somersault's arc.
Creature MakeJumpTrail()
{
    constexpr float back = 2, ground = -7, ahead = -2.2f, seconds = 1.2f;
    constexpr int count = 18;
    Creature trail{.Joints = {{PracticeMesh::Bone::NoParent, glm::vec3(0)}, {0, {0, back, 0}}}};
    Sculpt bead;
    bead.Add(MakeBall({0, back, 0}, glm::vec3(0.05f)), {glm::vec3(1), 0, 1});
    trail.Parts = {{"Bead", 16, 16, {{bead, {{0, back + 0.02f, 0}, {0, back - 0.02f, 0}, 0.04f, 4, 4, HangFrom(1)}}}}};
    Action jump{seconds, {}};
    for (int i = 0; i <= count; ++i)
    {
        const float part = float(i) / float(count);
        Puppet puppet(trail.Joints);
        // The fall grows with the square of the time, from back to ground, and the sine adds a
        // leap that is gone at the end. Halfway, the height has changed by -2.25 + 1.2 = -1.05.
        // The puppet is only moved here, never turned.
        puppet.Move({0, (ground - back) * part * part + 1.2f * std::sin(part * TwoPi / 2), ahead * part});
        jump.Poses.push_back(puppet);
    }
    trail.Actions.resize(Acting::Count);
    trail.Actions[Acting::Idle] = {1, {Puppet(trail.Joints), Puppet(trail.Joints)}};
    trail.Actions[Acting::Jump] = jump;
    return trail;
}

Creature MakeDrop()
{
    return MakeSilkBag({0.74f, 0.18f, 0.16f}, {0.97f, 0.76f, 0.34f});
}

Creature MakeEquipmentDrop()
{
    return MakeSilkBag({0.15f, 0.32f, 0.60f}, {0.84f, 0.88f, 0.93f});
}
