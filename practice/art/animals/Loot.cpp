/*
 * Builds models of small things such as potions, gems and weapons, as creatures with one bone and
 * a single unmoving pose. Shapes are joined into a Sculpt, which may get a Paint that picks the
 * tone by place, and paired with a cover to make a Lump. Lay then puts the lumps into one part and
 * adds the bone and its action. Up is y, with the ground at 0, and the chest and the boots face
 * negative z. Nothing is kept between calls, as the shared tones are constants.
 */
#include "practice/art/animals/Animals.h"
#include "practice/art/people/Looks.h"

#include <cmath>

namespace
{
const Tone Steel{{0.78f, 0.82f, 0.88f}, 0.9f, 0.3f}, Gold{{0.93f, 0.72f, 0.32f}, 0.8f, 0.4f},
    Wood{{0.50f, 0.33f, 0.20f}, 0.1f, 1}, PaleWood{{0.78f, 0.58f, 0.36f}, 0.1f, 1},
    Leather{{0.45f, 0.26f, 0.16f}, 0.2f, 1}, Ivory{{0.95f, 0.90f, 0.76f}, 0.5f, 0.5f},
    Paper{{0.96f, 0.89f, 0.70f}, 0, 0.6f}, Red{{0.78f, 0.18f, 0.15f}, 0.2f, 0.7f}, Cork{{0.68f, 0.48f, 0.30f}, 0, 1};

// All makers end here. The size goes to the one bone, and sink lowers a thing that was modelled
// high up, as the hat is by 2.30. The lumps come by value and are moved on, so a caller can hand
// over its own vector.
Creature Lay(std::vector<Lump> lumps, float size = 1, float sink = 0)
{
    const std::vector<Joint> joints{{PracticeMesh::Bone::NoParent, glm::vec3(0), size}};
    Puppet still(joints);
    still.Move({0, -sink, 0});
    // The action has the same pose at its start and its end, so the thing stays still whatever the
    // time.
    Creature thing{
        joints, {}, [](uint32_t joint) { return joint; }, {{1, {still, still}}}}; // a bone has its size from an action
    thing.Parts = {{"Thing", 128, 128, std::move(lumps)}};
    return thing;
}

// A stick between two points, or what is shaped like one.
Lump MakeStick(const glm::vec3& from, const glm::vec3& to, float thick, float end, const Tone& tone, uint32_t rows = 6,
               const glm::vec3& flat = glm::vec3(1))
{
    // The cover takes the greater of the two thicknesses, so that it suits the wide end: a blade
    // from 0.050 to 0.078 is covered with 0.078.
    Sculpt stick;
    stick.Add(MakeLimb(from, to, thick, end, flat), tone);
    return {stick, {from, to, std::max(thick, end), rows, 9, HangFrom(0)}};
}

Lump MakeLump(const Shape& shape, const Tone& tone, const glm::vec3& middle, float radius, uint32_t rows = 9)
{
    Sculpt body;
    body.Add(shape, tone);
    // A cover runs between two points, so a round thing gets a short upright line through its
    // middle. With a radius of 0.11 it goes from 0.033 below to 0.033 above.
    const glm::vec3 half(0, radius * 0.3f, 0);
    return {body, {middle - half, middle + half, radius, rows, 12, HangFrom(0)}};
}

Creature MakeBottle(const glm::vec3& potion)
{
    Sculpt glass;
    const Tone tone{potion, 0.9f, 0.2f, 0.12f};
    // The belly reaches from 0 to 0.48, so the neck, which starts at 0.40, begins inside it and is
    // blended in by 0.06.
    glass.Add(MakeBall({0, 0.24f, 0}, {0.25f, 0.24f, 0.25f}), tone);
    glass.Add(MakeLimb({0, 0.40f, 0}, {0, 0.62f, 0}, 0.095f, 0.080f), tone, 0.06f);
    glass.Add(MakeDrum({0, 0.63f, 0}, {0.115f, 0.028f, 0.115f}, 0.02f), tone);
    glass.CutGround();
    glass.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& surface)
    {
        // The gold ring and the brighter glass share the limit of 0.47 but do not overlap, so the
        // gold is never brightened.
        surface = point.y > 0.47f && point.y < 0.53f ? Gold : surface;
        surface.Colour *= point.y > 0.34f && point.y < 0.47f ? 1.5f : 1.0f; // above what it holds
    };
    return Lay({{glass, {{0, 0.10f, 0}, {0, 0.60f, 0}, 0.22f, 14, 14, HangFrom(0)}},
                MakeStick({0, 0.64f, 0}, {0, 0.74f, 0}, 0.070f, 0.078f, Cork, 4)});
}

// A ball from which facets are struck off: a flat top, a crown and a point below.
Creature MakeGem(const glm::vec3& colour)
{
    constexpr float size = 0.34f;
    const glm::vec3 middle(0, 0.36f, 0);
    Sculpt gem;
    // The ball must be larger than the distance of each cut, or a facet would miss it: the
    // farthest is 0.235, against a radius of 0.34.
    gem.Add(MakeBall(middle, glm::vec3(size)), {colour, 0.6f, 0, 0.15f});
    const auto strike = [&](float pitch, float turn, float away)
    {
        // The pitch is applied first and the turn after it, about the upright axis, so that facets
        // with one pitch form an even ring. A negative pitch looks up.
        const glm::quat way = glm::angleAxis(glm::radians(turn), glm::vec3(0, 1, 0)) *
                              glm::angleAxis(glm::radians(pitch), glm::vec3(1, 0, 0));
        // The block is a cube with half a side of 0.5, so moving its middle out by away + 0.5
        // leaves its near face exactly at away from the middle of the gem.
        Shape block = MakeBox(middle + way * glm::vec3(0, 0, away + 0.5f), glm::vec3(0.5f), 0.001f);
        block.Axes = glm::mat3_cast(way);
        gem.Cut(block, 0.001f);
    };
    // Straight up: this cuts the top flat at 0.36 + 0.19 = 0.55.
    strike(-90, 0, 0.19f);
    for (int i = 0; i < 6; ++i)
    {
        strike(-42, float(i) * 60, 0.235f);
        // Turned by 30 degrees, the lower facets lie between the upper ones. All six meet 0.205 /
        // sin(38) = 0.333 under the middle, just inside the ball, and so they make the point.
        strike(38, float(i) * 60 + 30, 0.205f);
    }
    gem.Paint = [=](const glm::vec3&, const glm::vec3& normal, Tone& tone)
    {
        // The light is painted in, by the way a facet faces, so that neighbours differ. Facing
        // away gives 0.45 of the colour, facing the light 1.5 times the colour plus 0.12, held at
        // 1: the red of the ruby goes from 0.405 to 1. The colour is captured by value, so the
        // paint does not depend on the caller's argument.
        const float light = glm::dot(normal, glm::normalize(glm::vec3(-0.5f, 0.7f, -0.6f)));
        tone.Colour = glm::mix(colour * 0.45f, glm::min(colour * 1.5f + 0.12f, 1.0f), 0.5f + 0.5f * light);
    };
    return Lay({{gem, {middle - glm::vec3(0, 0.04f, 0), middle + glm::vec3(0, 0.04f, 0), 0.26f, 20, 24, HangFrom(0)}}});
}
}

Creature MakeHealingPotion()
{
    return MakeBottle({0.86f, 0.14f, 0.16f});
}

Creature MakeManaPotion()
{
    return MakeBottle({0.16f, 0.38f, 0.88f});
}

Creature MakeJade()
{
    return MakeGem({0.25f, 0.80f, 0.52f});
}

Creature MakeRuby()
{
    return MakeGem({0.90f, 0.16f, 0.22f});
}

Creature MakeAmber()
{
    return MakeGem({0.98f, 0.62f, 0.16f});
}

// Rolled up, with a red band and a seal.
Creature MakeScroll()
{
    constexpr float half = 0.36f, height = 0.13f;
    Sculpt roll;
    // The top of the roll is at 0.13 + 0.115 = 0.245, and the seal is centred at 0.25 to lie on
    // it. Move both together.
    roll.Add(MakeLimb({-half, height, 0}, {half, height, 0}, 0.115f, 0.115f), Paper);
    roll.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone) {
        // Past 0.39 the roll takes the wood of the rods, so that they seem to run through it.
        tone = std::abs(point.x) < 0.055f ? Red : std::abs(point.x) > half + 0.03f ? Wood : tone;
    };
    return Lay({{roll, CoverLying({-half, height, 0}, {half, height, 0}, 0.115f, 12, 12, HangFrom(0))},
                MakeStick({-half - 0.20f, height, 0}, {-half, height, 0}, 0.045f, 0.045f, Wood, 4),
                MakeStick({half, height, 0}, {half + 0.20f, height, 0}, 0.045f, 0.045f, Wood, 4),
                MakeLump(MakeBall({0, 0.25f, -0.02f}, {0.075f, 0.030f, 0.075f}), Gold, {0, 0.25f, -0.02f}, 0.07f, 5)},
               1.1f);
}

// A piece of meat on its bone.
Creature MakeFood()
{
    const Tone roast{{0.66f, 0.32f, 0.15f}, 0.45f, 1};
    const glm::vec3 from(-0.22f, 0.20f, 0), to(0.10f, 0.21f, 0);
    Sculpt meat;
    meat.Add(MakeLimb(from, to, 0.21f, 0.13f), roast);
    // Bumps of at most 0.010 in or out. The 1 added in the second sine keeps it from being zero
    // along z = 0, where the middle of the meat would otherwise stay smooth.
    meat.Relief = [](const glm::vec3& point) { return 0.010f * std::sin(point.x * 38) * std::sin(point.z * 20 + 1); };
    return Lay(
        {{meat, CoverLying(from, to, 0.19f, 12, 12, HangFrom(0))},
         MakeStick({0.16f, 0.21f, 0}, {0.46f, 0.25f, 0}, 0.045f, 0.050f, Ivory),
         MakeLump(MakeBall({0.50f, 0.29f, 0.04f}, glm::vec3(0.068f)), Ivory, {0.50f, 0.29f, 0.04f}, 0.06f, 6),
         MakeLump(MakeBall({0.51f, 0.23f, -0.04f}, glm::vec3(0.068f)), Ivory, {0.51f, 0.23f, -0.04f}, 0.06f, 6)});
}

Creature MakeFang()
{
    const glm::vec3 root(-0.24f, 0.13f, 0.06f), bend(0.04f, 0.19f, -0.07f), tip(0.36f, 0.08f, 0.06f);
    Sculpt fang;
    // Both limbs are 0.095 thick where they meet at the bend, so there is no step. Change the two
    // together.
    fang.Add(MakeLimb(root, bend, 0.115f, 0.095f), Ivory);
    fang.Add(MakeLimb(bend, tip, 0.095f, 0.012f), Ivory, 0.03f);
    // The root is stained and clears towards the tip: at x = -0.24 about 0.06 of the ivory shows,
    // and from -0.12 on all of it.
    fang.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    { tone.Colour = glm::mix(glm::vec3(0.62f, 0.30f, 0.20f), tone.Colour, glm::smoothstep(-0.26f, -0.12f, point.x)); };
    return Lay({{fang, CoverLying(root, glm::mix(bend, tip, 0.8f), 0.10f, 14, 10, HangFrom(0))}}, 1.25f);
}

// With a lid of bent planks, iron bands and a lock of gold.
Creature MakeChest()
{
    Sculpt box;
    box.Add(MakeBox({0, 0.17f, 0}, {0.36f, 0.17f, 0.24f}, 0.02f), Wood);
    box.Add(MakeLimb({-0.22f, 0.32f, 0}, {0.22f, 0.32f, 0}, 0.235f, 0.235f, {0.62f, 0.85f, 1}), PaleWood, 0.01f);
    box.CutGround();
    box.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The inner abs folds both sides into one, so a single test gives two upright bands, from
        // 0.195 to 0.265 on either side. The second test is the band along the seam, near the top
        // of the box at 0.34.
        const bool isBand = std::abs(std::abs(point.x) - 0.23f) < 0.035f || std::abs(point.y - 0.33f) < 0.018f;
        // The lock crosses the seam band and so has to be tested before it. Without z < 0 the back
        // would have a lock too.
        const bool isLock = std::abs(point.x) < 0.060f && std::abs(point.y - 0.31f) < 0.075f && point.z < 0;
        tone = isLock ? Gold : isBand ? Tone{{0.34f, 0.36f, 0.40f}, 0.7f, 0.5f} : tone;
    };
    return Lay({{box, {{0, 0.12f, 0}, {0, 0.34f, 0}, 0.32f, 18, 28, HangFrom(0)}}}, 1.05f);
}

Creature MakeTool()
{
    // The handle ends in the middle of the iron, and the iron and its cover are both placed from
    // this point, so moving it moves the whole head.
    const glm::vec3 head(0.34f, 0.16f, 0);
    return Lay(
        {MakeStick({-0.46f, 0.07f, 0}, head, 0.045f, 0.045f, PaleWood),
         {[&]
          {
              Sculpt iron;
              iron.Add(MakeBox(head, {0.10f, 0.10f, 0.22f}, 0.02f), Steel);
              return iron;
          }(),
          CoverLying(head - glm::vec3(0, 0, 0.12f), head + glm::vec3(0, 0, 0.12f), 0.12f, 12, 16, HangFrom(0))}});
}

Creature MakeEgg()
{
    const glm::vec3 middle(0, 0.26f, 0);
    Sculpt egg;
    egg.Add(MakeBall(middle, {0.20f, 0.26f, 0.20f}), {{0.97f, 0.86f, 0.68f}, 0.3f, 0.5f});
    egg.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The product lies between -1 and 1, and what exceeds 0.28 becomes a spot. The sine within
        // the first sine bends the rows, so that the spots do not form a grid.
        const float spots =
            std::sin(point.x * 31 + 2 * std::sin(point.y * 17)) * std::sin(point.y * 26) * std::sin(point.z * 29 + 1);
        tone.Colour = spots > 0.28f ? glm::vec3(0.86f, 0.46f, 0.24f) : tone.Colour;
    };
    return Lay({{egg, {{0, 0.16f, 0}, {0, 0.34f, 0}, 0.20f, 14, 14, HangFrom(0)}}});
}

// It sticks in the ground, as all long weapons do: so one sees from above what they are.
Creature MakeSword()
{
    // The tip is under the ground. Swapping x and y with one sign changed gives a direction square
    // to the blade, so the guard stays square if tip or hilt moves. It reaches 0.19 to each side.
    const glm::vec3 tip(0.10f, -0.05f, 0), hilt(-0.10f, 0.80f, 0),
        along = glm::normalize(hilt - tip), end = hilt + along * 0.24f,
        across = glm::normalize(glm::vec3(along.y, -along.x, 0)) * 0.19f;
    return Lay({MakeStick(tip, hilt, 0.050f, 0.078f, Steel, 8, {1, 1, 0.30f}),
                MakeStick(hilt - across, hilt + across, 0.042f, 0.042f, Gold, 6),
                MakeStick(hilt, end, 0.040f, 0.040f, Leather, 5),
                MakeLump(MakeBall(end, glm::vec3(0.062f)), Gold, end, 0.06f, 6)});
}

Creature MakeBow()
{
    std::vector<Lump> lumps;
    // A share from -1 to 1 runs along an arc from the lower end to the upper. Since sin(1.25) is
    // about 0.95, the division makes the ends lie 0.56 from the middle: at -0.04, in the ground,
    // and at 1.08.
    const auto at = [](float share)
    { return glm::vec3(0.30f * std::cos(share * 1.25f) - 0.16f, 0.52f + 0.56f * std::sin(share * 1.25f) / 0.95f, 0); };
    constexpr int pieces = 8;
    for (int i = 0; i < pieces; ++i)
    {
        const float from = float(i) / pieces * 2 - 1, to = float(i + 1) / pieces * 2 - 1;
        // The two middle pieces, 3 and 4 of 8, cover the shares from -0.25 to 0.25. The number of
        // pieces has to stay even for the grip to be centred.
        const bool isGrip = i == pieces / 2 - 1 || i == pieces / 2;
        const float thick = isGrip ? 0.048f : 0.038f;
        lumps.push_back(MakeStick(at(from), at(to), thick, thick, isGrip ? Leather : PaleWood, 3));
    }
    lumps.push_back(MakeStick(at(-1), at(1), 0.010f, 0.010f, Ivory, 3));
    return Lay(std::move(lumps));
}

// Of a mage, and of a poet, whose brush is as long.
Creature MakeStaff()
{
    // The stone is about 0.10 from the top and has a radius of 0.115, so the end of the staff is
    // hidden in it.
    const glm::vec3 foot(0.12f, -0.05f, 0), top(-0.12f, 1.05f, 0), stone = top + glm::vec3(-0.02f, 0.10f, 0);
    return Lay({MakeStick(foot, top, 0.034f, 0.046f, Wood, 8),
                MakeStick(glm::mix(foot, top, 0.88f), glm::mix(foot, top, 0.98f), 0.062f, 0.072f, Gold, 4),
                MakeLump(MakeBall(stone, glm::vec3(0.115f)), {{0.30f, 0.70f, 0.95f}, 1, 0.2f, 0.3f}, stone, 0.11f)});
}

// As it is worn, without a head.
Creature MakeHat()
{
    Lump hat = MakeStrawHat();
    // The lump comes bound to the bones of its wearer. Here there is one joint, so it has to hang
    // from joint 0.
    hat.Cover.Bones = HangFrom(0);
    return Lay({hat}, 1, 2.30f);
}

// One beside the other.
Creature MakeBoots()
{
    Sculpt boot;
    boot.Add(MakeLimb({0.14f, 0.12f, 0.06f}, {0.14f, 0.48f, 0.07f}, 0.095f, 0.115f), Leather);
    // The foot reaches 0.015 below the ground at the heel, and cutting it there gives a flat sole.
    boot.Add(MakeLimb({0.14f, 0.075f, 0.04f}, {0.15f, 0.070f, -0.17f}, 0.090f, 0.080f), Leather, 0.05f);
    boot.CutGround();
    boot.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone) {
        tone = point.y > 0.47f || (point.y > 0.20f && point.y < 0.24f) ? Gold : point.y < 0.03f ? Wood : tone;
    };
    return Lay({{boot, {{0.14f, 0.08f, 0.02f}, {0.14f, 0.50f, 0.07f}, 0.11f, 16, 14, HangFrom(0)}, true}}, 1.1f);
}

// On a small cushion, or nobody would see it.
Creature MakeRing()
{
    const Tone silk{{0.36f, 0.20f, 0.46f}, 0.2f, 0.8f};
    Sculpt cushion;
    cushion.Add(MakeBox({0, 0.10f, 0}, {0.22f, 0.045f, 0.22f}, 0.045f), silk);
    cushion.Add(MakeBall({0, 0.11f, 0}, {0.23f, 0.10f, 0.23f}), silk, 0.04f);
    cushion.CutGround();
    std::vector<Lump> lumps{{cushion, {{0, 0.08f, 0}, {0, 0.12f, 0}, 0.24f, 12, 20, HangFrom(0)}}};
    constexpr int pieces = 10;
    const auto at = [](int number)
    {
        // Point 0 is the lowest and point 10 falls on it again, so the last stick closes the ring.
        // The lowest point is at 0.195, under the cushion's top at 0.21, so the ring is held by
        // it.
        const float turn = float(number) * 6.2832f / pieces;
        return glm::vec3(0.145f * std::sin(turn), 0.34f - 0.145f * std::cos(turn), 0);
    };
    for (int i = 0; i < pieces; ++i) // it stands
    {
        lumps.push_back(MakeStick(at(i), at(i + 1), 0.032f, 0.032f, Gold, 3));
    }
    const glm::vec3 stone(0, 0.53f, 0);
    lumps.push_back(
        MakeLump(MakeBall(stone, glm::vec3(0.075f)), {{0.25f, 0.85f, 0.60f}, 1, 0.1f, 0.3f}, stone, 0.07f, 7));
    return Lay(std::move(lumps));
}
