/*
 * Supplies what a hero's head can look like: hair or headgear by style number, the faces, and the
 * dyes that a style allows. MakeHeroHair picks one maker; each of them starts with MakeHair, whose
 * cap of hair is Lumps[0], lays locks over it and pushes further lumps with their own covers. What
 * hangs loose behind follows the chain of bones from Swing, while what sits firmly uses HangFrom.
 * Hair that takes a dye is sculpted in a neutral grey; hood and helmet show auburn hair with the
 * dye switched off.
 */
#include "practice/art/people/Looks.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Undyed(0.82f), Auburn(0.50f, 0.25f, 0.13f), Middle = Body::HeadMiddle;
const Tone Strands{Undyed, 0.45f, 0.8f}, Band{{0.72f, 0.22f, 0.16f}, 0.05f, 0.8f},
    Silver{{0.80f, 0.80f, 0.86f}, 0.8f, 0.2f}, Jade{{0.25f, 0.62f, 0.56f}, 0.8f, 0.2f},
    Wool{{0.22f, 0.31f, 0.20f}, 0, 1}, Straw{{0.80f, 0.64f, 0.38f}, 0.05f, 0.9f},
    Teal{{0.22f, 0.50f, 0.51f}, 0.05f, 0.8f}, Orange{{0.86f, 0.45f, 0.22f}, 0.05f, 0.6f};

void Lock(Part& part, const glm::vec3& from, const glm::vec3& to, float thick, float end = 0.006f)
{
    AddLock(part, Undyed, from, to, thick, end);
}

// Swings from the back of the head.
Holds Swing()
{
    // Three points down the back, from the head to the end of the tail bones. Tails, long hair and
    // ribbons share this chain, so that they move together and don't pass through each other as
    // they would with chains of their own.
    return HangOnChain(
        {{Bone::Head, {0, 2.4f, 0.17f}}, {Bone::Tail, {0, 2.14f, 0.18f}}, {Bone::TailEnd, {0, 1.80f, 0.20f}}}, 0.09f);
}

// Root and end are points in the body's space, at heights around 2.2, whereas the points given to
// Lock are small offsets around the head.
void AddTail(Part& part, const glm::vec3& root, const glm::vec3& end, float thick, const Tone& tie)
{
    Sculpt tail, knot;
    // The tail keeps its thickness for the first 60 percent of its length and then narrows to a
    // fifth.
    tail.Add(MakeLimb(root, glm::mix(root, end, 0.6f), thick, thick * 0.95f), Strands);
    tail.Add(MakeLimb(glm::mix(root, end, 0.6f), end, thick * 0.95f, thick * 0.2f), Strands, 0.02f);
    tail.Relief = Strand;
    part.Lumps.push_back({tail, {root, glm::mix(root, end, 0.94f), thick, 10, 9, Swing()}, false, true});
    // The tie sits at a tenth of the length, a little thicker than the hair so that it shows. It
    // hangs on the same chain as the tail, or it would slip off when the tail swings.
    glm::vec3 place = glm::mix(root, end, 0.10f), way = glm::normalize(end - root) * 0.02f;
    knot.Add(MakeLimb(place - way, place + way, thick * 1.12f, thick * 1.12f), tie);
    part.Lumps.push_back({knot, {place - way, place + way, thick, 4, 9, Swing()}});
}

// Around the forehead, tied behind with two ends that fly.
void AddHeadband(Part& part)
{
    const glm::vec3 brow = Middle + glm::vec3(0, 0.105f, 0.018f), knot(0, 2.28f, 0.23f), end(0.05f, 1.66f, 0.26f);
    Sculpt ring, ribbon;
    // The angles are in degrees. The cover's two ends are shifted slightly in z to lean the same
    // way as the ring.
    ring.Add(MakeDrum(brow, {0.221f, 0.026f, 0.234f}, 0.012f, {-9, 0, 0}), Band);
    part.Lumps.push_back({ring,
                          {brow - glm::vec3(0, 0.016f, -0.002f),
                           brow + glm::vec3(0, 0.016f, -0.002f),
                           0.24f,
                           2,
                           20,
                           HangFrom(Bone::Head),
                           true,
                           true,
                           {0, 0, -1},
                           0.5f}});
    // Flattened to 0.22 in depth, which turns the round limb into a band of cloth. It starts at
    // the knot behind the head and widens towards the free end.
    ribbon.Add(MakeLimb(knot, end, 0.030f, 0.045f, {1, 1, 0.22f}), Band);
    part.Lumps.push_back({ribbon, {knot, end, 0.04f, 8, 6, Swing()}, true});
}

Part MakeTopknot()
{
    Part hair = MakeHair("Topknot", {Undyed, 0.020f, 0.110f, true});
    // Five locks are combed back from the forehead. Their x is halved at the far end, so they draw
    // together towards the knot: 0.14 becomes 0.07.
    for (float x : {-0.14f, -0.07f, 0.0f, 0.07f, 0.14f})
    {
        Lock(hair, {x, 0.175f, -0.150f}, {x * 0.5f, 0.285f, 0.06f}, 0.040f, 0.050f);
    }
    Lock(hair, {0.0f, 0.27f, 0.10f}, {0, 0.36f, 0.13f}, 0.075f, 0.060f);
    Lock(hair, {0.0f, 0.38f, 0.14f}, {0, 0.40f, 0.26f}, 0.060f, 0.015f);
    Lock(hair, {0.07f, 0.19f, -0.17f}, {0.13f, 0.06f, -0.195f}, 0.028f);
    // The knot rises to about 0.40 above the middle of the head, so the cover of the cap is
    // stretched upwards, with more rows for the added length.
    hair.Lumps[0].Cover.End.y += 0.12f;
    hair.Lumps[0].Cover.Rows = 24;
    AddHeadband(hair);
    return hair;
}

// Stands up as it likes.
Part MakeShortHair()
{
    Part hair = MakeHair("ShortHair", {Undyed, 0.026f, 0.105f, true});
    // Each round adds three locks, at the forehead, on top and behind, with x from -0.14 to 0.14.
    // The remainder of i by 2 makes neighbours differ, so the tips don't form an even line.
    for (int i = 0; i < 5; ++i)
    {
        float x = -0.14f + 0.07f * float(i);
        Lock(hair, {x * 0.8f, 0.20f, -0.10f}, {x * 1.15f + 0.02f, 0.155f + 0.03f * float(i % 2), -0.225f}, 0.050f,
             0.012f);
        // Locks near the middle stand highest: the tip is at 0.315 for x = 0 and at 0.315 - 0.042
        // = 0.273 for x = 0.14.
        Lock(hair, {x * 0.9f, 0.22f, 0.02f}, {x * 1.35f, 0.315f - std::abs(x) * 0.3f, 0.05f * float(i % 2)}, 0.060f,
             0.010f);
        Lock(hair, {x, 0.14f, 0.16f}, {x * 1.35f, 0.15f - 0.04f * float(i % 2), 0.285f}, 0.060f, 0.010f);
    }
    return hair;
}

// Falls over the back, below a small crown.
Part MakeCrownedHair()
{
    Part hair = MakeHair("CrownedHair", {Undyed, 0.022f, 0.115f});
    for (float side : {-1.0f, 1.0f})
    {
        Lock(hair, {side * 0.02f, 0.215f, -0.14f}, {side * 0.175f, 0.03f, -0.135f}, 0.044f, 0.016f);
        Lock(hair, {side * 0.185f, 0.05f, -0.09f}, {side * 0.185f, -0.20f, -0.10f}, 0.032f, 0.008f);
    }
    Sculpt back, crown;
    // One broad limb, flattened in depth, stands for all the hair on the back, and narrows from
    // 0.180 to 0.075.
    back.Add(MakeLimb({0, 2.24f, 0.09f}, {0, 1.52f, 0.21f}, 0.180f, 0.075f, {1.08f, 1, 0.70f}), Strands);
    back.Relief = Strand;
    hair.Lumps.push_back({back, {{0, 2.20f, 0.10f}, {0, 1.55f, 0.20f}, 0.14f, 12, 14, Swing()}, false, true});
    const glm::vec3 top = Middle + glm::vec3(0, 0.300f, 0.05f);
    crown.Add(MakeDrum(top, {0.062f, 0.045f, 0.062f}, 0.01f), Silver);
    // The pin goes through the crown from side to side, and sticks out because it reaches 0.13
    // from the middle where the crown has a radius of only 0.062.
    crown.Add(MakeLimb(top + glm::vec3(-0.13f, 0.01f, 0), top + glm::vec3(0.13f, 0.01f, 0), 0.012f, 0.012f), Jade,
              0.003f);
    crown.Add(MakeBall(top + glm::vec3(0, 0.055f, -0.01f), {0.034f, 0.055f, 0.034f}), Silver, 0.01f);
    // Fixed to the head, unlike the hair behind, which swings.
    hair.Lumps.push_back(
        {crown, {top - glm::vec3(0, 0.03f, 0), top + glm::vec3(0, 0.06f, 0), 0.07f, 10, 16, HangFrom(Bone::Head)}});
    return hair;
}

Part MakePonytail()
{
    Part hair = MakeHair("Ponytail", {Undyed, 0.018f, 0.100f, true});
    for (int i = 0; i < 4; ++i)
    {
        // From -0.10 to 0.11. All locks start close together at one side of the parting, as x
        // counts only 0.3 there, and fan out to 1.35 times x at the tips.
        float x = -0.10f + 0.07f * float(i);
        Lock(hair, {-0.05f + x * 0.3f, 0.225f, -0.12f}, {x * 1.35f + 0.04f, 0.085f - 0.2f * std::abs(x), -0.195f},
             0.044f, 0.010f);
    }
    AddTail(hair, {0, 2.22f, 0.20f}, {0, 1.60f, 0.25f}, 0.066f, Teal);
    return hair;
}

Part MakeLongHair()
{
    Part hair = MakeHair("LongHair", {Undyed, 0.026f, 0.095f});
    for (int i = 0; i < 5; ++i) // swept to one side
    {
        // From -0.06 to 0.14, so most of the fringe falls to positive x; the single lock after the
        // loop covers the other side of the forehead.
        float x = -0.06f + 0.05f * float(i);
        Lock(hair, {0.02f + x * 0.4f, 0.225f, -0.13f}, {x * 1.25f + 0.02f, 0.088f - std::abs(x) * 0.32f, -0.208f},
             0.038f, 0.009f);
    }
    Lock(hair, {0.0f, 0.22f, -0.13f}, {-0.155f, 0.03f, -0.165f}, 0.042f, 0.012f);
    Sculpt back, lock, flower;
    back.Add(MakeLimb({0, 2.26f, 0.09f}, {0, 1.46f, 0.20f}, 0.192f, 0.095f, {1.12f, 1, 0.76f}), Strands);
    back.Relief = lock.Relief = Strand;
    hair.Lumps.push_back({back, {{0, 2.22f, 0.10f}, {0, 1.50f, 0.19f}, 0.15f, 12, 14, Swing()}, false, true});
    // The lock runs from the ear through a bend to the front of the chest, in two limbs that
    // narrow towards the tip.
    const glm::vec3 ear = Middle + glm::vec3(0.195f, 0.03f, -0.07f), bend = ear + glm::vec3(0.012f, -0.22f, -0.03f),
                    tip(0.150f, 1.72f, -0.17f);
    lock.Add(MakeLimb(ear, bend, 0.036f, 0.034f), Strands);
    lock.Add(MakeLimb(bend, tip, 0.034f, 0.008f), Strands, 0.03f);
    // The chain goes from the head to the chest, not to the tail bones, so the upper end turns
    // with the head while the lower end stays on the body.
    hair.Lumps.push_back(
        {lock,
         {ear, tip, 0.035f, 9, 7, HangOnChain({{Bone::Head, ear}, {Bone::Chest, {0.16f, 1.90f, -0.13f}}}, 0.10f)},
         true,
         true});
    const glm::vec3 middle = Middle + glm::vec3(0.20f, 0.12f, -0.09f); // over one ear
    for (int i = 0; i < 5; ++i)
    {
        // 1.2566 is a fifth of a full turn in radians, which spaces the five petals evenly.
        float turn = float(i) * 1.2566f;
        // The ring of petals stands almost upright, facing sideways from the head; the small share
        // of x tips it a little.
        glm::vec3 way(0.2f * std::cos(turn), std::sin(turn), 0.9f * std::cos(turn));
        flower.Add(MakeBall(middle + way * 0.036f, {0.022f, 0.028f, 0.028f}), {{0.95f, 0.62f, 0.72f}, 0, 0.3f}, 0.004f);
    }
    flower.Add(MakeBall(middle + glm::vec3(0.016f, 0, -0.004f), glm::vec3(0.016f)), {{0.95f, 0.82f, 0.45f}, 0, 0.2f},
               0.002f);
    // The two ends of the cover are only 0.008 apart in x, since the flower is a flat disc that
    // faces that way.
    hair.Lumps.push_back({flower, CoverLying(middle - glm::vec3(0.004f, 0, 0), middle + glm::vec3(0.004f, 0, 0), 0.05f,
                                             6, 15, HangFrom(Bone::Head))});
    return hair;
}

Part MakeHighTail()
{
    Part hair = MakeHair("HighTail", {Undyed, 0.020f, 0.100f});
    for (float side : {-1.0f, 1.0f})
    {
        Lock(hair, {side * 0.03f, 0.21f, -0.15f}, {side * 0.150f, 0.045f, -0.180f}, 0.040f, 0.010f);
        Lock(hair, {side * 0.185f, 0.06f, -0.10f}, {side * 0.190f, -0.17f, -0.115f}, 0.026f);
    }
    Lock(hair, {0, 0.22f, 0.08f}, {0, 0.32f, 0.19f}, 0.090f, 0.060f);
    // Makes room in the cover for the thick lock above, which rises to 0.32 where the tail begins.
    hair.Lumps[0].Cover.End.y += 0.06f;
    AddTail(hair, {0, 2.52f, 0.20f}, {0, 1.62f, 0.34f}, 0.072f, Band);
    AddHeadband(hair);
    return hair;
}

Part MakeBuns()
{
    Part hair = MakeHair("Buns", {Undyed, 0.022f, 0.080f});
    for (int i = 0; i < 5; ++i) // a straight fringe
    {
        // From -0.12 to 0.12. The tips share one height, and the outer ones lie further back, at
        // -0.194 instead of -0.212, to follow the round forehead.
        float x = -0.12f + 0.06f * float(i);
        Lock(hair, {x * 0.7f, 0.20f, -0.14f}, {x, 0.070f, -0.212f + std::abs(x) * 0.15f}, 0.038f, 0.020f);
    }
    Sculpt bun, ribbon;
    const glm::vec3 place = Middle + glm::vec3(0.165f, 0.265f, 0.04f), low = place + glm::vec3(0.03f, -0.07f, 0);
    bun.Add(MakeBall(place, {0.092f, 0.088f, 0.092f}), Strands);
    // The coil is measured from the bun's own middle, so that it winds around the bun and not
    // around the head.
    bun.Relief = [=](const glm::vec3& point) { return 0.006f * Coil(point - place); };
    hair.Lumps.push_back(
        {bun,
         {place - glm::vec3(0, 0.02f, 0), place + glm::vec3(0, 0.02f, 0), 0.09f, 9, 13, HangFrom(Bone::Head)},
         true,
         true});
    // Squeezed to 0.3 in x, so the ribbon is flat against the side of the head and widens
    // downwards.
    ribbon.Add(MakeLimb(low, low + glm::vec3(0.05f, -0.24f, 0.02f), 0.022f, 0.034f, {0.3f, 1, 1}), Orange);
    hair.Lumps.push_back(
        {ribbon, {low, low + glm::vec3(0.05f, -0.24f, 0.02f), 0.03f, 5, 6, HangFrom(Bone::Head)}, true});
    return hair;
}

Part MakeBob()
{
    Part hair = MakeHair("Bob", {Undyed, 0.034f, 0.085f});
    for (int i = 0; i < 4; ++i)
    {
        float x = -0.09f + 0.07f * float(i);
        Lock(hair, {-0.04f + x * 0.3f, 0.225f, -0.12f}, {x * 1.3f, 0.070f - 0.2f * std::abs(x), -0.210f}, 0.044f,
             0.014f);
    }
    // Two thick locks on each side, one before and one behind the ear, end near the same height of
    // about -0.19. The single wide lock after the loop closes the gap at the back.
    for (float side : {-1.0f, 1.0f})
    {
        Lock(hair, {side * 0.19f, 0.06f, -0.05f}, {side * 0.185f, -0.185f, -0.10f}, 0.060f, 0.020f);
        Lock(hair, {side * 0.18f, 0.02f, 0.06f}, {side * 0.175f, -0.20f, 0.02f}, 0.075f, 0.030f);
    }
    Lock(hair, {0, 0.0f, 0.12f}, {0, -0.19f, 0.12f}, 0.130f, 0.070f);
    return hair;
}

Part MakeHat(bool woman)
{
    Part hat = MakeHair(woman ? "HatWoman" : "HatMan", {Undyed, 0.016f, 0.110f});
    for (float x : {-0.09f, 0.09f})
    {
        Lock(hat, {x * 0.2f, 0.20f, -0.15f}, {x * 1.6f, 0.0f, -0.175f}, 0.036f, 0.010f);
    }
    // The hat is one more lump over thin hair. It is pushed after the fringe, and the tail comes
    // out below it.
    hat.Lumps.push_back(MakeStrawHat());
    AddTail(hat, {0, 2.16f, 0.17f}, {0, woman ? 1.40f : 1.56f, 0.24f}, woman ? 0.085f : 0.065f, Orange);
    return hat;
}

// Its point hangs down behind. The fringe keeps its colour.
Part MakeHood(bool woman)
{
    Part part = MakeHair(woman ? "HoodWoman" : "HoodMan", {Auburn, 0.016f, 0.115f});
    // Without this the dye would recolour the hair that is meant to stay auburn.
    part.Lumps[0].Dyed = false;
    for (float x : {-0.10f, -0.03f, 0.05f, 0.11f})
    {
        // The outer locks end lower: the tip is at 0.068 - 0.16 * 0.11, about 0.050, for x = 0.11,
        // and at about 0.063 for x = -0.03.
        AddLock(part, Auburn, {x * 0.6f - 0.02f, 0.20f, -0.15f}, {x * 1.3f, 0.068f - 0.02f * std::abs(x) * 8, -0.205f},
                0.036f, 0.008f);
    }
    for (float side : {-1.0f, 1.0f})
    {
        AddLock(part, Auburn, {side * 0.14f, 0.08f, -0.16f}, {side * 0.135f, woman ? -0.14f : 0.0f, -0.165f}, 0.034f,
                0.012f);
    }
    Sculpt hood, cowl;
    hood.Add(MakeBall(Middle + glm::vec3(0, 0.045f, 0.035f), {0.262f, 0.275f, 0.262f}), Wool);
    hood.Add(MakeLimb(Middle + glm::vec3(0, 0.17f, 0.14f), Middle + glm::vec3(0, 0.16f, 0.42f), 0.15f, 0.03f), Wool,
             0.10f);
    hood.Add(MakeBall(Middle + glm::vec3(0, -0.16f, 0.04f), {0.20f, 0.14f, 0.20f}), Wool, 0.08f);
    // Opens the front for the face. A cut acts on what has been added so far, so the ball, the
    // point and the neck of the hood have to come first.
    hood.Cut(MakeBall(Middle + glm::vec3(0, -0.05f, -0.25f), {0.190f, 0.255f, 0.23f}), 0.02f);
    // Fills the inside with a darker tone, so that the opening shows shade behind the hair. It
    // comes after the cut, which reaches back to z = -0.02 and would otherwise take the front of
    // this ball away.
    hood.Add(MakeBall(Middle + glm::vec3(0, 0.00f, 0.03f), glm::vec3(0.13f)), {Wool.Colour * 0.5f, 0, 0});
    hood.Relief = [](const glm::vec3& point) { return Crease(point) * 1.8f; };
    // Starts from the common cover for heads and widens it, with a finer grid, because the hood is
    // larger than the head it was made for.
    Net net = CoverHead();
    net.Radius = 0.26f;
    net.Rows = 20;
    net.Columns = 26;
    part.Lumps.push_back({hood, net});
    cowl.Add(MakeBall({0, 1.865f, 0.015f}, {0.235f, 0.085f, 0.190f}), Wool);
    cowl.Add(MakeBall({0, 1.935f, 0.015f}, {0.165f, 0.060f, 0.150f}), Wool, 0.02f);
    cowl.Relief = [](const glm::vec3& point) { return Crease(point) * 2.0f; };
    // The cowl belongs to the chest, so it rests on the shoulders while the hood above turns with
    // the head.
    part.Lumps.push_back({cowl, {{0, 1.84f, 0.015f}, {0, 1.92f, 0.015f}, 0.18f, 9, 18, HangFrom(Bone::Chest)}});
    return part;
}

// A lacquered bowl with ribs of bronze, and a guard for neck and ears.
Part MakeHelmet(bool woman)
{
    const Tone shell{Teal.Colour, 0.5f, 0.5f}, bronze{{0.84f, 0.64f, 0.33f}, 0.8f, 0.3f},
        lacquer{{0.63f, 0.19f, 0.14f}, 0.35f, 0.6f};
    Part part = MakeHair(woman ? "HelmetWoman" : "HelmetMan", {Auburn, 0.010f, 0.100f, !woman});
    part.Lumps[0].Dyed = false;
    Sculpt bowl, guard, knob;
    bowl.Add(MakeBall(Middle + glm::vec3(0, 0.070f, 0.022f), {0.250f, 0.262f, 0.262f}), shell);
    // Takes away the lower part of the ball, so that a bowl remains. The box is tilted by 8
    // degrees.
    bowl.Cut(MakeBox(Middle + glm::vec3(0, -0.235f, 0), {0.5f, 0.335f, 0.5f}, 0.01f, {-8, 0, 0}), 0.01f);
    // Added after the cut for the same reason as the lining of the hood: it closes the bowl from
    // below and would be cut off if it came earlier.
    bowl.Add(MakeBall(Middle + glm::vec3(0, 0.05f, 0.02f), glm::vec3(0.15f)), shell);
    bowl.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        const glm::vec3 place = point - Middle;
        // The upper limit of the rim falls from front to back: 0.128 + 0.028 = 0.156 at z = -0.2,
        // and 0.100 at z = 0.2. The rib runs over the middle, from front to back.
        const bool isRim = place.y + 0.14f * place.z < 0.128f, isRib = std::abs(place.x) < 0.022f;
        tone = isRim || isRib ? bronze : tone;
    };
    // The rib stands out by 0.010 and fades between 0.020 and 0.028 from the middle, around the
    // edge of the bronze at 0.022.
    bowl.Relief = [](const glm::vec3& point)
    { return 0.010f * (1 - glm::smoothstep(0.020f, 0.028f, std::abs(point.x - Middle.x))); };
    Net net = CoverHead();
    net.Radius = 0.26f;
    net.Rows = 20;
    net.Columns = 26;
    part.Lumps.push_back({bowl, net});
    // Rows of plates around neck and ears, open in front.
    guard.Add(MakeLimb(Middle + glm::vec3(0, 0.10f, 0.035f), Middle + glm::vec3(0, -0.15f, 0.06f), 0.245f, 0.275f),
              lacquer);
    // The first cut opens the guard for the face, the second one trims its lower end to a level
    // edge at about 0.20 below the middle of the head.
    guard.Cut(MakeBox(Middle + glm::vec3(0, -0.10f, -0.30f), {0.5f, 0.5f, 0.33f}, 0.01f), 0.01f);
    guard.Cut(MakeBox(Middle + glm::vec3(0, -0.50f, 0), {0.6f, 0.30f, 0.6f}, 0.01f), 0.01f);
    // A sawtooth that repeats every 0.07 going down: each row starts 0.008 high, sinks to zero and
    // jumps up again. Counting from 0.2 above the middle keeps the number positive on the guard,
    // so the rows don't mirror.
    guard.Relief = [](const glm::vec3& point)
    { return 0.008f * (1 - std::abs(std::fmod((Middle.y + 0.2f - point.y) / 0.07f, 1.0f))); };
    part.Lumps.push_back({guard,
                          {Middle + glm::vec3(0, 0.08f, 0.05f), Middle + glm::vec3(0, -0.17f, 0.07f), 0.26f, 12, 20,
                           HangFrom(Bone::Head)}});
    const glm::vec3 top = Middle + glm::vec3(0, 0.345f, 0.03f);
    knob.Add(MakeLimb(top - glm::vec3(0, 0.04f, 0), top + glm::vec3(0, 0.05f, 0), 0.034f, 0.020f), bronze);
    part.Lumps.push_back(
        {knob, {top - glm::vec3(0, 0.03f, 0), top + glm::vec3(0, 0.05f, 0), 0.03f, 5, 9, HangFrom(Bone::Head)}});
    return part;
}

// The order matters: a style that allows one dye gets the first of these.
constexpr std::array<glm::vec3, 9> DyeColours{{{0.19f, 0.15f, 0.16f},
                                               {0.40f, 0.25f, 0.17f},
                                               {0.64f, 0.32f, 0.17f},
                                               {0.95f, 0.75f, 0.43f},
                                               {0.86f, 0.88f, 0.96f},
                                               {0.80f, 0.26f, 0.22f},
                                               {0.95f, 0.86f, 1.00f},
                                               {0.30f, 0.44f, 0.62f},
                                               {0.36f, 0.56f, 0.42f}}};

// As the screen for new roles names them: calm, stern, curious, cheerful, proud and dreamy men, ...
const std::array<Face, 6> MenFaces{{
    {.Skin = {0.93f, 0.72f, 0.58f},
     .Eyes = {0.34f, 0.24f, 0.17f},
     .Brows = {0.20f, 0.13f, 0.10f},
     .Lips = {0.76f, 0.42f, 0.35f},
     .BrowTilt = 0.16f},
    {.Skin = {0.86f, 0.62f, 0.47f},
     .Eyes = {0.36f, 0.24f, 0.16f},
     .Brows = {0.30f, 0.15f, 0.08f},
     .Lips = {0.70f, 0.36f, 0.31f},
     .BrowTilt = 0.46f,
     .Breadth = 1.08f,
     .Nose = 1.35f,
     .EyeOpen = 0.8f,
     .BrowThick = 1.6f,
     .Growth = Face::Beard::Full},
    {.Skin = {0.97f, 0.80f, 0.68f},
     .Eyes = {0.20f, 0.48f, 0.56f},
     .Brows = {0.62f, 0.32f, 0.16f},
     .Lips = {0.80f, 0.45f, 0.40f},
     .BrowTilt = -0.10f,
     .Breadth = 0.88f,
     .Nose = 0.75f,
     .EyeSize = 1.35f,
     .BrowThick = 0.8f,
     .BrowLift = 0.014f,
     .Sign = Face::Mark::Freckles},
    {.Skin = {0.95f, 0.74f, 0.60f},
     .Eyes = {0.32f, 0.48f, 0.24f},
     .Brows = {0.24f, 0.13f, 0.08f},
     .Lips = {0.80f, 0.40f, 0.34f},
     .BrowTilt = 0.0f,
     .Breadth = 1.14f,
     .Nose = 1.2f,
     .BrowLift = 0.008f,
     .Smile = 1,
     .Blush = 3.2f,
     .Growth = Face::Beard::Moustache},
    {.Skin = {0.62f, 0.40f, 0.28f},
     .Eyes = {0.24f, 0.17f, 0.13f},
     .Brows = {0.10f, 0.07f, 0.06f},
     .Lips = {0.52f, 0.27f, 0.24f},
     .BrowTilt = 0.30f,
     .Breadth = 0.94f,
     .Sign = Face::Mark::Scar,
     .Growth = Face::Beard::Goatee},
    {.Skin = {0.98f, 0.86f, 0.78f},
     .Eyes = {0.38f, 0.42f, 0.70f},
     .Brows = {0.36f, 0.31f, 0.30f},
     .Lips = {0.82f, 0.52f, 0.48f},
     .BrowTilt = -0.24f,
     .Breadth = 0.86f,
     .EyeOpen = 0.62f,
     .BrowThick = 1.3f,
     .Growth = Face::Beard::Long},
}};
// ... and calm, lively, curious, gentle, proud and dreamy women.
const std::array<Face, 6> WomenFaces{{
    {.Skin = {0.96f, 0.78f, 0.66f},
     .Eyes = {0.40f, 0.28f, 0.18f},
     .Brows = {0.30f, 0.19f, 0.15f},
     .Lips = {0.82f, 0.38f, 0.36f},
     .Soft = true,
     .BrowTilt = 0.06f},
    {.Skin = {0.88f, 0.66f, 0.51f},
     .Eyes = {0.28f, 0.50f, 0.30f},
     .Brows = {0.28f, 0.15f, 0.10f},
     .Lips = {0.70f, 0.27f, 0.24f},
     .Soft = true,
     .BrowTilt = 0.20f,
     .Breadth = 0.96f,
     .BrowThick = 1.7f,
     .Smile = 0.9f,
     .Sign = Face::Mark::Strokes},
    {.Skin = {0.98f, 0.82f, 0.71f},
     .Eyes = {0.42f, 0.40f, 0.84f},
     .Brows = {0.56f, 0.34f, 0.24f},
     .Lips = {0.86f, 0.45f, 0.44f},
     .Soft = true,
     .BrowTilt = -0.06f,
     .Breadth = 0.94f,
     .EyeSize = 1.24f,
     .BrowLift = 0.012f,
     .Sign = Face::Mark::Freckles},
    {.Skin = {0.98f, 0.80f, 0.68f},
     .Eyes = {0.26f, 0.50f, 0.60f},
     .Brows = {0.40f, 0.25f, 0.16f},
     .Lips = {0.92f, 0.30f, 0.34f},
     .Soft = true,
     .BrowTilt = -0.04f,
     .Breadth = 1.16f,
     .Smile = 0.45f,
     .Blush = 2.1f},
    {.Skin = {0.62f, 0.40f, 0.28f},
     .Eyes = {0.34f, 0.22f, 0.14f},
     .Brows = {0.12f, 0.08f, 0.07f},
     .Lips = {0.66f, 0.16f, 0.18f},
     .Soft = true,
     .BrowTilt = 0.20f,
     .BrowThick = 1.3f,
     .Sign = Face::Mark::Shadow},
    {.Skin = {1.0f, 0.89f, 0.83f},
     .Eyes = {0.62f, 0.40f, 0.24f},
     .Brows = {0.74f, 0.58f, 0.52f},
     .Lips = {0.88f, 0.52f, 0.54f},
     .Soft = true,
     .BrowTilt = -0.26f,
     .Breadth = 0.92f,
     .EyeOpen = 0.58f,
     .Blush = 1.4f},
}};
}

Lump MakeStrawHat()
{
    // It sits back on the head: the game looks down on people, and wants to see their eyes.
    constexpr float lean = 16;
    const glm::vec3 middle = Middle + glm::vec3(0, 0.160f, 0.02f);
    // A positive turn about x moves the hat's axis towards positive z, which is the back, and so
    // raises the brim in front.
    const glm::quat turn = glm::angleAxis(glm::radians(lean), glm::vec3(1, 0, 0));
    const glm::vec3 up = turn * glm::vec3(0, 1, 0);
    Sculpt cone;
    // Eight drums stacked along the tilted axis shrink from a radius of 0.49 at the brim to 0.03
    // at the top, and the wide blend of 0.045 melts the steps into a cone. Each drum gets the same
    // lean, or the discs would lie level on a slanted axis.
    for (int i = 0; i <= 7; ++i)
    {
        float share = float(i) / 7, radius = 0.46f * (1 - share) + 0.03f;
        cone.Add(MakeDrum(middle + up * 0.235f * share, {radius, 0.022f, radius}, 0.018f, {lean, 0, 0}), Straw, 0.045f);
    }
    // Undoes the lean, so that Relief and Paint can work with plain rings around the y axis. Both
    // keep a copy of it, as they outlive this function.
    auto find = [=](const glm::vec3& point) { return glm::inverse(turn) * (point - middle); }; // as if it sat straight
    cone.Relief = [=](const glm::vec3& point)
    {
        const glm::vec3 place = find(point);
        // Two weaves are added: rings about 0.04 apart from the middle outwards, and 40 ribs
        // around the axis.
        return 0.003f * std::sin(std::hypot(place.x, place.z) * 160) +
               0.003f * std::sin(std::atan2(place.x, place.z) * 40);
    };
    cone.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        const glm::vec3 place = find(point);
        const float far = std::hypot(place.x, place.z);
        // Teal is the outermost edge of the brim, orange a ribbon around the crown. The height
        // test keeps the ribbon off points near or below the brim's level.
        tone = far > 0.455f ? Teal : far > 0.185f && far < 0.235f && place.y > 0.02f ? Orange : tone;
    };
    return {cone,
            {middle + up * 0.005f,
             middle + up * 0.03f,
             0.36f,
             12,
             24,
             HangFrom(Bone::Head),
             false,
             false,
             {0, 0, -1},
             0.7f}};
}

// Numbers 1 to 4 name a different haircut for women and men; hat, helmet and hood serve both, with
// the flag passed on. Any number without a case, zero included, gives the hood.
Part MakeHeroHair(bool woman, uint32_t style)
{
    switch (style)
    {
    case 1: return woman ? MakeLongHair() : MakeTopknot();
    case 2: return woman ? MakeHighTail() : MakeShortHair();
    case 3: return woman ? MakeBuns() : MakeCrownedHair();
    case 4: return woman ? MakeBob() : MakePonytail();
    case 5: return MakeHat(woman);
    case HelmetStyle: return MakeHelmet(woman);
    default: return MakeHood(woman);
    }
}

// A reference to a constant table, so it stays valid and nothing is copied.
const std::array<Face, 6>& GetFaces(bool woman)
{
    return woman ? WomenFaces : MenFaces;
}

// A view into DyeColours, which lasts as long as the program. Styles from HoodStyle upwards get a
// single entry, so a caller that goes through the dyes makes one version; the others get all nine.
std::span<const glm::vec3> GetDyes(uint32_t style)
{
    return std::span(DyeColours).first(style >= HoodStyle ? 1 : DyeColours.size());
}
