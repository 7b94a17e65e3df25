/*
 * Builds the figure of a woman in a vest trimmed with wool, with a braid, a feather and a crook.
 * As with the other villagers, one Body gives the joints that clothes, gloves, boots and crook are
 * measured from. Curl is shared as the relief of all woollen surfaces, while Paint functions
 * divide a single Sculpt into several materials by position. Smaller things that stand off, such
 * as the collar, feather and hook, get lumps with nets of their own.
 */
#include "practice/art/people/Head.h"
#include "practice/art/people/VillagerFigures.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Sky(0.36f, 0.60f, 0.74f), Hide(0.56f, 0.36f, 0.22f), Wool(0.95f, 0.90f, 0.80f),
    Copper(0.74f, 0.34f, 0.14f), Skin(0.85f, 0.60f, 0.45f), Brown(0.33f, 0.22f, 0.16f), Coral(0.90f, 0.40f, 0.26f),
    Brass(0.92f, 0.72f, 0.36f);
const Tone Shirt{Sky, 0, 0.8f}, Leather{Hide, 0.12f, 0.9f}, Fleece{Wool, 0, 0.9f}, Boot{Brown, 0.12f, 0.9f},
    Red{Coral, 0.05f, 0.6f}, Metal{Brass, 0.5f, 0.3f, 0.2f}, Wood{{0.62f, 0.45f, 0.29f}, 0.1f, 0.9f};

// Curls of wool.
float Curl(const glm::vec3& point)
{
    // The product of two waves, so the height stays within 0.008 either way. The inner sine bends
    // the rows, which would otherwise form a regular grid.
    return 0.008f * std::sin(point.x * 42 + 1.5f * std::sin(point.y * 30)) * std::sin(point.y * 40 + point.z * 42 + 1);
}

Part MakeClothes(const Body& body)
{
    Sculpt trunk, fur, sleeve, leg, hem;
    AddTorso(trunk, body, Leather, 0.121f);
    trunk.Add(MakeDrum({0, 1.325f, 0.0f}, {0.188f, 0.040f, 0.166f}, 0.014f), Red, 0.004f);
    trunk.Add(MakeBall({0, 1.325f, -0.172f}, {0.042f, 0.042f, 0.018f}), Metal, 0.003f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Distance from the edge of the vest's opening, whose half width grows from 0.05 at a
        // height of 1.38 to 0.09 at 1.78. Inside it is shirt, then comes a border of wool 0.035
        // wide, then leather.
        float across = std::abs(point.x) - 0.050f - (point.y - 1.38f) * 0.10f;
        // The belt ends at 1.325 + 0.040 = 1.365, so a limit of 1.37 leaves it unpainted.
        if (point.z < 0 && point.y > 1.37f)
        {
            tone = across < 0 ? Shirt : across < 0.035f ? Fleece : tone;
        }
    };
    // A thick collar of wool over the shoulders.
    fur.Add(MakeDrum({0, 1.900f, 0.015f}, {0.225f, 0.062f, 0.178f}, 0.055f), Fleece);
    // Brings the collar down in front, melting widely to make one mass of wool.
    fur.Add(MakeBall({0, 1.855f, -0.125f}, {0.120f, 0.080f, 0.070f}), Fleece, 0.05f);
    fur.Relief = Curl;
    glm::vec3 shoulder = body.Get(Bone::ArmL), elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL),
              way = glm::normalize(wrist - shoulder);
    sleeve.Add(MakeLimb(shoulder, elbow, 0.094f, 0.088f), Shirt);
    sleeve.Add(MakeLimb(elbow, glm::mix(elbow, wrist, 0.6f), 0.090f, 0.060f), Shirt, 0.02f);
    AddLeg(leg, body, {Sky * 0.52f, 0, 0.9f}, 0.112f);
    sleeve.Relief = leg.Relief = [](const glm::vec3& point) { return Crease(point) * 1.4f; };
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Measured along the arm from the shoulder, so the bands run square to the slanting
        // sleeve: a wide one from 0.146 to 0.174 and a narrow one from 0.193 to 0.207.
        float along = glm::dot(point - shoulder, way);
        tone = std::abs(along - 0.16f) < 0.014f || std::abs(along - 0.20f) < 0.007f ? Red : tone;
    };
    hem.Add(MakeLimb({0, 1.31f, 0}, {0, 0.86f, 0.01f}, 0.170f, 0.262f, {1.08f, 1, 1}), Leather);
    // Below 0.95 the hem is wool, 0.02 thicker than the leather; Paint uses the same height, so
    // the step and the change of tone must move together.
    hem.Relief = [](const glm::vec3& point)
    { return point.y < 0.95f ? Curl(point) + 0.02f : Fold(point, 1.31f, 0.9f, 0.014f); };
    hem.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float across = std::abs(point.x) - 0.035f;
        // The strip down the front carries the woollen border of the vest on to the hem.
        tone = point.y < 0.95f || (point.z < 0 && across < 0) ? Fleece : tone;
    };
    Net arm = body.CoverArm(0.09f);
    // The net stops halfway down the forearm, where the glove already covers it: the cuff starts
    // at 0.36, so the two overlap and no gap shows.
    arm.End = glm::mix(elbow, wrist, 0.5f);
    return {"TrainerClothes",
            512,
            512,
            {{trunk, body.CoverTrunk(0.19f)},
             {fur, {{0, 1.885f, 0.015f}, {0, 1.91f, 0.015f}, 0.20f, 10, 24, HangFrom(Bone::Chest)}},
             {sleeve, arm, true},
             {leg, body.CoverLeg(0.11f, 0.95f), true},
             {hem, body.CoverSkirt(1.31f, 0.87f, 0.22f)}}};
}

// The left glove reaches to the elbow: birds land on it.
Part MakeGlovesAndBoots(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL), ankle = body.Get(Bone::FootL);
    glm::vec3 top = glm::mix(ankle, body.Get(Bone::ShinL), 0.78f);
    Sculpt cuff, shaft;
    cuff.Add(MakeLimb(glm::mix(elbow, wrist, 0.36f), wrist, 0.112f, 0.072f), Leather);
    cuff.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Share of the forearm, 0 at the elbow and 1 at the wrist. As the cuff starts at 0.36, the
        // first test gives a red edge up to 0.46 and the second a ring from 0.60 to 0.64.
        float along = glm::dot(point - elbow, glm::normalize(wrist - elbow)) / glm::distance(wrist, elbow);
        tone = along < 0.46f || std::abs(along - 0.62f) < 0.02f ? Red : tone;
    };
    shaft.Add(MakeLimb(top, ankle, 0.120f, 0.086f), Boot);
    shaft.Add(MakeDrum(top, {0.140f, 0.045f, 0.140f}, 0.03f), Fleece, 0.006f);
    // Only the woollen rim gets curls: it reaches 0.045 below top, and the shaft further down
    // stays smooth.
    shaft.Relief = [=](const glm::vec3& point) { return point.y > top.y - 0.05f ? Curl(point) : 0; };
    return {"TrainerBoots",
            128,
            256,
            {{cuff, body.CoverForearm(0.09f, 0.38f), true},
             MakeFist(body, Leather),
             {shaft, body.CoverShaft(0.53f, 0.115f), true},
             MakeFoot(body, Boot)}};
}

// A thick braid, with a feather behind the ear.
Part MakeBraid()
{
    Part part = MakeHair("TrainerHair", {Copper, 0.024f, 0.100f});
    glm::vec3 middle = Body::HeadMiddle;
    for (int i = 0; i < 4; ++i)
    {
        // Four locks across the forehead, at -0.10, -0.03, 0.04 and 0.11. The further from the
        // middle, the lower the tip hangs: 0.065 for the first and 0.079 for the second.
        float x = -0.10f + 0.07f * float(i);
        AddLock(part, Copper, {-0.05f + x * 0.3f, 0.225f, -0.12f},
                {x * 1.35f + 0.04f, 0.085f - 0.2f * std::abs(x), -0.195f}, 0.044f, 0.010f);
    }
    Sculpt braid, feather;
    glm::vec3 root(0, 2.17f, 0.185f), end(0, 1.58f, 0.250f);
    for (int i = 0; i < 7; ++i)
    {
        // down goes from 0 to 6/7 and never reaches 1, which leaves room for the red band just
        // above end. The balls thin from 0.080 to about 0.058.
        float down = float(i) / 7, thick = 0.080f - 0.026f * down;
        // Shifting and tilting the balls to alternate sides makes them look like crossing strands.
        glm::vec3 place = glm::mix(root, end, down) + glm::vec3(i % 2 ? 0.022f : -0.022f, 0, 0);
        braid.Add(MakeBall(place, {thick, 0.060f, thick * 0.85f}, {0, 0, i % 2 ? 24 : -24}), {Copper, 0.45f, 0.7f},
                  0.008f);
    }
    braid.Add(MakeBall(end + glm::vec3(0, 0.045f, 0), {0.050f, 0.022f, 0.050f}), Red, 0.003f);
    braid.Add(MakeLimb(end, end - glm::vec3(0, 0.10f, 0), 0.040f, 0.012f), {Copper, 0.45f, 0.7f}, 0.006f);
    glm::vec3 ear = middle + glm::vec3(-0.205f, 0.075f, 0.01f), tip = ear + glm::vec3(-0.12f, 0.30f, 0.20f);
    // Flattened to 0.4 in x, and widest at 0.6 of its length, where both pieces meet with the same
    // radius.
    feather.Add(MakeLimb(ear, glm::mix(ear, tip, 0.6f), 0.016f, 0.046f, {0.4f, 1, 1}), Shirt);
    feather.Add(MakeLimb(glm::mix(ear, tip, 0.6f), tip, 0.046f, 0.006f, {0.4f, 1, 1}), Fleece, 0.01f);
    const Holds hold = HangFrom(Bone::Head);
    // The braid hangs on a chain of three bones down its length and can swing, while the feather
    // stays fixed to the head.
    Holds swing = HangOnChain(
        {{Bone::Head, {0, 2.4f, 0.17f}}, {Bone::Tail, {0, 2.14f, 0.18f}}, {Bone::TailEnd, {0, 1.80f, 0.22f}}}, 0.09f);
    // Braid and feather are lumps of the hair part, so they also appear in the portrait.
    part.Lumps.push_back({braid, {root, end - glm::vec3(0, 0.06f, 0), 0.06f, 22, 10, swing}});
    part.Lumps.push_back({feather, {ear, glm::mix(ear, tip, 0.9f), 0.04f, 9, 7, hold}});
    return part;
}

// A shepherd's crook with a bell.
Part MakeCrook(const Body& body)
{
    glm::vec3 grip = body.GetGrip(-1);
    // Forward is towards negative z, side along x; the hook bends to negative x.
    auto at = [&](float forward, float side = 0) { return grip + glm::vec3(side, 0, -forward); };
    Sculpt shaft, bell;
    shaft.Add(MakeLimb(at(-0.86f), at(0.80f), 0.024f, 0.026f), Wood);
    shaft.Add(MakeLimb(at(0.52f), at(0.60f), 0.034f, 0.034f), Red, 0.004f);
    Part part{"Crook", 128, 256, {{shaft, CoverLying(at(-0.86f), at(0.80f), 0.03f, 12, 7, HangFrom(Bone::HandR))}}};
    glm::vec3 last = at(0.79f);
    for (int i = 1; i <= 6; ++i) // a hook has no middle, so each of its pieces has a net of its own
    {
        // The hook follows a circle of radius 0.15 whose centre lies 0.15 to the side of the
        // shaft. A turn of 0 would give the starting point itself, so counting begins at 1. Six
        // steps of 0.60 radians make 3.6, a little over half a circle, while the wood thins from
        // 0.026 to 0.016.
        float turn = 0.60f * float(i), thick = 0.028f - 0.002f * float(i);
        glm::vec3 next = at(0.79f + 0.15f * std::sin(turn), -0.15f + 0.15f * std::cos(turn));
        Sculpt piece;
        piece.Add(MakeLimb(last, next, thick, thick - 0.002f), Wood);
        part.Lumps.push_back({piece, CoverLying(last, next, thick, 4, 7, HangFrom(Bone::HandR))});
        // The next piece starts where this one ends, and after the loop last is the tip from which
        // the bell hangs.
        last = next;
    }
    // Positive z points back along the shaft, so the bell hangs inside the line of the hook's end,
    // not ahead of it.
    glm::vec3 middle = last + glm::vec3(0, 0, 0.085f);
    bell.Add(MakeLimb(last, middle, 0.010f, 0.010f), Boot);
    bell.Add(MakeBall(middle, {0.050f, 0.050f, 0.050f}), Metal, 0.01f);
    // Widens from the radius of the ball, 0.050, to 0.066 at the mouth.
    bell.Add(MakeLimb(middle, middle + glm::vec3(0, 0, 0.045f), 0.050f, 0.066f), Metal, 0.01f);
    part.Lumps.push_back(
        {bell, CoverLying(middle, middle + glm::vec3(0, 0, 0.03f), 0.05f, 9, 10, HangFrom(Bone::HandR))});
    return part;
}
}

Figure MakeTrainer()
{
    const Build shape{0.285f, 0.125f, 1.02f, {0.262f, 0.150f}};
    Body body(shape);
    Face face{Skin, {0.30f, 0.44f, 0.26f}, Copper * 0.60f, {0.74f, 0.40f, 0.32f}, false, 0.0f};
    // The hair has to be third, after clothes and head, for PaintVillager. The crook is in the
    // list of things carried, so the portrait leaves it out.
    return {shape,
            {MakeClothes(body), MakeHead("TrainerHead", face), MakeBraid(), MakeGlovesAndBoots(body)},
            {MakeCrook(body)},
            {Carry::Waves, {0.42f, -0.58f, 0.44f}, {0.30f, -0.76f, 0.22f}, {0.06f, 1, 0.05f}, {}, 0.25f, 1},
            Grounds::Water,
            {0, -28, 3}};
}
