/*
 * Models the archer from simple shapes that are blended together, painted and tied to bones.
 * MakeArcher builds one Body and hands it to the makers of the single parts, so that their pieces
 * meet at the same joints; the bow goes into a list of its own. A maker fills Sculpts with shapes,
 * may give them functions for relief and paint, and pairs them with the nets that cover them.
 * Forward is -z, up is y and the left side is +x; limbs are modelled once, on the left, and
 * flagged to serve both sides.
 */
#include "practice/art/people/Head.h"
#include "practice/art/people/Roles.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Green(0.34f, 0.42f, 0.21f), DarkGreen(0.22f, 0.31f, 0.20f), Linen(0.80f, 0.73f, 0.58f),
    Tan(0.60f, 0.42f, 0.26f), Brown(0.36f, 0.24f, 0.17f), Auburn(0.50f, 0.25f, 0.13f), Brass(0.80f, 0.62f, 0.34f);
const Tone Tunic{Green, 0, 0.9f}, Shirt{Linen, 0, 0.7f}, Leather{Tan, 0.12f, 0.9f}, Boot{Brown, 0.12f, 0.9f},
    Metal{Brass, 0.8f, 0.3f};

// Sleeves and legs follow the joints of the body, while trunk, belt and hem stand at fixed
// heights. Whoever changes the build in MakeArcher has to check that they still meet.
Part MakeClothes(const Body& body)
{
    Sculpt trunk, sleeve, leg, hem;
    trunk.Add(MakeBall({0, 1.18f, 0.01f}, {0.185f, 0.16f, 0.150f}), Tunic);
    trunk.Add(MakeLimb({0, 1.24f, 0}, {0, 1.60f, 0}, 0.138f, 0.160f, {1.12f, 1, 0.92f}), Tunic, 0.05f);
    trunk.Add(MakeBall({0, 1.68f, -0.005f}, {0.232f, 0.175f, 0.165f}), Tunic, 0.05f);
    AddShoulders(trunk, body, Tunic, 0.088f);
    trunk.Add(MakeDrum({0, 1.325f, 0.0f}, {0.172f, 0.034f, 0.148f}, 0.012f), Boot, 0.004f);
    trunk.Add(MakeBox({0, 1.325f, -0.150f}, {0.036f, 0.036f, 0.014f}, 0.01f), Metal, 0.003f);
    trunk.AddPair(MakeBox({0.118f, 1.29f, -0.118f}, {0.040f, 0.050f, 0.030f}, 0.014f, {0, 42, 0}), Leather, 0.003f);
    // The strap's middle line climbs from the right hip to the left shoulder through x 0, y 1.62.
    // Dividing by 1.6, the length of (1, 1.25), turns the height over that line into the distance
    // from it: a point 0.08 higher is 0.05 away.
    auto strap = [](const glm::vec3& point) { return std::abs(point.y - 1.62f - point.x * 1.25f) / 1.6f; };
    // The edges are given in falling order: the strap is raised by the full 0.010 up to 0.026 from
    // its middle and fades out at 0.034, just outside the painted edge at 0.031.
    trunk.Relief = [=](const glm::vec3& point)
    { return Crease(point) + (point.y > 1.38f ? 0.010f * glm::smoothstep(0.034f, 0.026f, strap(point)) : 0); };
    trunk.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Tested before the collar, so that the strap crosses the opening instead of vanishing in
        // it. From 0.023 to 0.031 it has a dark border.
        if (point.y > 1.365f && strap(point) < 0.031f)
        {
            tone = strap(point) > 0.023f ? Boot : Leather;
        }
        else if (point.z < 0 && std::abs(point.x) < (point.y - 1.62f) * 0.35f)
        {
            // A wedge in front with its point at y 1.62; at y 1.82 it is 0.07 wide to each side.
            tone = Shirt;
        }
    };
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), body.Get(Bone::ForearmL), 0.086f, 0.078f), Shirt);
    sleeve.Add(MakeLimb(body.Get(Bone::ForearmL), body.Get(Bone::HandL), 0.080f, 0.054f), Shirt, 0.02f);
    leg.Add(MakeLimb(body.Get(Bone::ThighL), body.Get(Bone::ShinL), 0.098f, 0.082f), {{0.50f, 0.42f, 0.31f}, 0, 0.9f});
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.084f, 0.055f), {{0.50f, 0.42f, 0.31f}, 0, 0.9f},
            0.02f);
    sleeve.Relief = leg.Relief = Crease;
    // Goes by the distance from the shoulder along the arm: the tunic's short sleeve up to 0.085,
    // its trim up to 0.105, then the shirt. Joints are captured by value, because the function is
    // called after this one has returned.
    sleeve.Paint = [shoulder = body.Get(Bone::ArmL),
                    way = glm::normalize(body.Get(Bone::HandL) - body.Get(Bone::ArmL))](const glm::vec3& point,
                                                                                        const glm::vec3&, Tone& tone)
    {
        float along = glm::dot(point - shoulder, way);
        tone = along < 0.085f ? Tunic : along < 0.105f ? Leather : tone;
    };
    // Starts at 1.31, where the belt around 1.325 hides the seam with the trunk.
    hem.Add(MakeLimb({0, 1.31f, 0}, {0, 0.88f, 0.01f}, 0.154f, 0.242f, {1.10f, 1, 1}), Tunic);
    hem.Relief = [](const glm::vec3& point) { return Fold(point, 1.31f, 0.9f, 0.016f); };
    hem.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        if (point.y < 0.925f)
        {
            tone = Leather;
        }
    };
    return {"ArcherClothes",
            512,
            512,
            {{trunk, body.CoverTrunk(0.17f)},
             {sleeve, body.CoverArm(0.085f), true},
             {leg, body.CoverLeg(0.09f, 0.95f), true},
             {hem, body.CoverSkirt(1.31f, 0.90f, 0.2f)}}};
}

Part MakeGlovesAndBoots(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL), ankle = body.Get(Bone::FootL);
    glm::vec3 high = glm::mix(elbow, wrist, 0.34f), top = glm::mix(ankle, body.Get(Bone::ShinL), 0.9f),
              way = glm::normalize(wrist - elbow);
    Sculpt bracer, fist, shaft, foot;
    bracer.Add(MakeLimb(high, wrist, 0.084f, 0.064f), Leather);
    for (float share : {0.15f, 0.5f, 0.85f})
    {
        glm::vec3 ring = glm::mix(high, wrist, share);
        // The bracer thins by 0.020 towards the wrist, and the rings do the same, so they stand
        // out by 0.005 everywhere: 0.079 over 0.074 at a share of 0.5.
        bracer.Add(MakeLimb(ring, ring + way * 0.012f, 0.089f - 0.020f * share, 0.089f - 0.020f * share), Boot, 0.002f);
    }
    // The same skin colour as the face in MakeArcher; change both together.
    AddFist(fist, body, MakeSkin({0.94f, 0.75f, 0.61f}));
    shaft.Add(MakeLimb(top, ankle, 0.102f, 0.074f), Boot);
    shaft.Add(MakeDrum(top - glm::vec3(0, 0.03f, 0), {0.116f, 0.050f, 0.116f}, 0.02f), Leather, 0.003f);
    shaft.Relief = Crease;
    AddFoot(foot, body, Boot);
    return {"ArcherBoots",
            256,
            256,
            {{bracer, body.CoverForearm(0.08f), true},
             {fist, body.CoverFist(), true},
             {shaft, body.CoverShaft(0.60f, 0.1f), true},
             {foot, body.CoverFoot(), true}}};
}

// Its point hangs down behind.
Part MakeHood(const Body& body)
{
    Part part = MakeHair("ArcherHood", body, {Auburn, 0.016f, 0.115f});
    for (float x : {-0.10f, -0.03f, 0.05f, 0.11f})
    {
        // Locks further from the middle end lower: at x 0.11 the height is 0.050, at -0.03 it is
        // 0.063.
        AddLock(part, Auburn, {x * 0.6f - 0.02f, 0.20f, -0.15f}, {x * 1.3f, 0.068f - 0.02f * std::abs(x) * 8, -0.205f},
                0.036f, 0.008f);
    }
    Tone wool{DarkGreen, 0, 1};
    Sculpt hood, cowl;
    glm::vec3 middle = Body::HeadMiddle;
    hood.Add(MakeBall(middle + glm::vec3(0, 0.045f, 0.035f), {0.262f, 0.275f, 0.262f}), wool);
    hood.Add(MakeLimb(middle + glm::vec3(0, 0.17f, 0.14f), middle + glm::vec3(0, 0.16f, 0.42f), 0.15f, 0.03f), wool,
             0.10f);
    hood.Add(MakeBall(middle + glm::vec3(0, -0.16f, 0.04f), {0.20f, 0.14f, 0.20f}), wool, 0.08f);
    // Opens the hood for the face. The cut comes after the wool, which it must go through, and
    // before the dark ball inside, which reaches into the cut and would lose its front to it.
    hood.Cut(MakeBall(middle + glm::vec3(0, -0.05f, -0.25f), {0.190f, 0.255f, 0.23f}), 0.02f);
    hood.Add(MakeBall(middle + glm::vec3(0, 0.00f, 0.03f), glm::vec3(0.13f)), {DarkGreen * 0.5f, 0, 0});
    hood.Relief = [](const glm::vec3& point) { return Crease(point) * 1.8f; };
    Net net = body.CoverHead();
    net.Radius = 0.26f;
    net.Rows = 20;
    net.Columns = 26;
    part.Lumps.push_back({hood, net});
    cowl.Add(MakeBall({0, 1.865f, 0.015f}, {0.235f, 0.085f, 0.190f}), wool);
    cowl.Add(MakeBall({0, 1.935f, 0.015f}, {0.165f, 0.060f, 0.150f}), wool, 0.02f);
    cowl.Relief = [](const glm::vec3& point) { return Crease(point) * 2.0f; };
    // The cowl hangs from the chest alone, so it stays on the shoulders when the head turns.
    part.Lumps.push_back({cowl, {{0, 1.84f, 0.015f}, {0, 1.92f, 0.015f}, 0.18f, 9, 18, [](const glm::vec3&) {
                                     return std::vector<Hold>{{Bone::Chest, 1}};
                                 }}});
    return part;
}

Part MakeQuiver(const Body&)
{
    Sculpt quiver, arrows;
    // Slants across the back, with its mouth behind the right shoulder.
    glm::vec3 top(-0.150f, 1.80f, 0.235f), low(0.115f, 1.30f, 0.215f), way = glm::normalize(top - low);
    quiver.Add(MakeLimb(low, top, 0.060f, 0.074f), Leather);
    quiver.Add(MakeLimb(top - way * 0.01f, top + way * 0.01f, 0.082f, 0.082f), Metal, 0.002f);
    quiver.Add(MakeLimb(low + way * 0.06f, low + way * 0.08f, 0.070f, 0.070f), Boot, 0.002f);
    auto hold = [](const glm::vec3&) { return std::vector<Hold>{{Bone::Chest, 1}}; };
    for (int i = 0; i < 4; ++i)
    {
        // Steps of 1.7 radians spread the four arrows around the mouth, and their lengths
        // alternate between 0.20 and 0.23.
        glm::vec3 foot = top + glm::vec3(0.035f * std::cos(float(i) * 1.7f), 0, 0.035f * std::sin(float(i) * 1.7f)),
                  end = foot + way * (0.20f + 0.03f * float(i % 2));
        arrows.Add(MakeLimb(foot, end, 0.008f, 0.008f), Shirt);
        arrows.Add(MakeLimb(end - way * 0.09f, end - way * 0.01f, 0.026f, 0.020f), {{0.86f, 0.36f, 0.24f}, 0, 0.5f},
                   0.004f);
    }
    return {"Quiver",
            128,
            128,
            {{quiver, {low, top, 0.07f, 10, 10, hold}}, {arrows, {top, top + way * 0.20f, 0.05f, 6, 12, hold}}}};
}

Part MakeBow(const Body& body)
{
    glm::vec3 grip = body.GetGrip(1), way = glm::normalize(body.Get(Bone::HandL) - body.Get(Bone::ForearmL));
    auto hold = [](const glm::vec3&) { return std::vector<Hold>{{Bone::HandL, 1}}; };
    auto at = [&](float up) // bent towards the archer, with tips that turn away again
    {
        float far = std::abs(up);
        // The square bends the wood, and from 0.60 on the second term takes the bend back: it is
        // 0.108 at 0.60 and again at 0.80, where the square alone would give 0.192.
        return grip + glm::vec3(0, 0, -up) - way * (0.30f * far * far - 0.42f * std::max(far - 0.60f, 0.0f));
    };
    Part part{"Bow", 128, 128, {}};
    constexpr float places[] = {-0.80f, -0.66f, -0.45f, -0.22f, 0.0f, 0.22f, 0.45f, 0.66f, 0.80f};
    for (size_t i = 0; i + 1 < std::size(places); ++i)
    {
        glm::vec3 a = at(places[i]), b = at(places[i + 1]);
        auto thick = [](float up) { return 0.030f - 0.022f * std::abs(up); };
        Sculpt wood;
        // The two pieces that meet at 0 have sums of 0.22 and get the dark grip; the next ones,
        // with 0.67, are plain wood.
        wood.Add(MakeLimb(a, b, thick(places[i]), thick(places[i + 1])),
                 std::abs(places[i] + places[i + 1]) < 0.3f ? Boot : Tone{{0.66f, 0.36f, 0.20f}, 0.35f, 0.8f});
        part.Lumps.push_back({wood, {a, b, 0.022f, 5, 6, hold, false, false, {0, 1, 0}}});
    }
    Sculpt string;
    string.Add(MakeLimb(at(-0.79f), at(0.79f), 0.005f, 0.005f), Shirt);
    part.Lumps.push_back({string, {at(-0.79f), at(0.79f), 0.006f, 1, 4, hold, true, true, {0, 1, 0}, 0.2f}});
    return part;
}
}

Figure MakeArcher()
{
    Build shape{0.255f, 0.12f, 1.0f};
    Body body(shape);
    Face face{{0.94f, 0.75f, 0.61f}, {0.32f, 0.48f, 0.24f}, {0.38f, 0.19f, 0.11f}, {0.76f, 0.42f, 0.35f}, false, 0.16f};
    return {shape,
            {MakeClothes(body), MakeHead("ArcherHead", body, face), MakeHood(body), MakeGlovesAndBoots(body),
             MakeQuiver(body)},
            {MakeBow(body)},
            {{0.26f, -0.90f, 0.10f}, {0.42f, -0.74f, 0.34f}, {}, {0.10f, 0.90f, 0.42f}, 1, 0.4f, true}};
}
