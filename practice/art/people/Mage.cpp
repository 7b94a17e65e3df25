#include "practice/art/people/Head.h"
#include "practice/art/people/Roles.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Indigo(0.27f, 0.25f, 0.50f), Violet(0.47f, 0.34f, 0.62f), Pale(0.83f, 0.79f, 0.92f),
    Silver(0.74f, 0.75f, 0.84f), Lilac(0.80f, 0.74f, 0.88f), Skin(0.97f, 0.80f, 0.70f), Light(0.62f, 0.96f, 0.98f);
const Tone Silk{Indigo, 0.12f, 0.7f}, Lining{Violet, 0.10f, 0.7f}, White{Pale, 0.06f, 0.5f}, Metal{Silver, 0.8f, 0.2f};

Part MakeDress(const Body& body)
{
    Sculpt trunk, sleeve, robe;
    trunk.Add(MakeLimb({0, 1.22f, 0.01f}, {0, 1.56f, 0}, 0.135f, 0.130f, {1.08f, 1, 0.90f}), Silk);
    trunk.Add(MakeBall({0, 1.70f, 0.005f}, {0.210f, 0.165f, 0.130f}), Silk, 0.06f);
    trunk.Add(MakeBall({0, 1.18f, 0.01f}, {0.185f, 0.15f, 0.150f}), Silk, 0.05f);
    AddShoulders(trunk, body, Silk, 0.078f);
    trunk.AddPair(MakeBall({0.072f, 1.645f, -0.085f}, {0.078f, 0.080f, 0.070f}), Silk, 0.05f);
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {0.150f, 0.070f, 0.132f}, 0.02f), Lining, 0.004f);
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {0.155f, 0.012f, 0.137f}, 0.006f), Metal, 0.002f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Two edges that cross in front, and skin between them.
        float down = 1.87f - point.y, across = std::abs(point.x) - (0.095f - down * 0.33f);
        if (point.z < 0.04f && point.y > 1.47f)
        {
            tone = across < -0.028f && down < 0.26f ? MakeSkin(Skin)
                   : across < 0.0f                  ? White
                   : across < 0.012f                ? Metal
                                                    : tone;
        }
    };

    glm::vec3 shoulder = body.Get(Bone::ArmL), elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL);
    glm::vec3 way = glm::normalize(wrist - elbow), end = wrist + way * 0.05f;
    sleeve.Add(MakeLimb(shoulder, elbow, 0.076f, 0.074f), Silk);
    sleeve.Add(MakeLimb(elbow, end, 0.074f, 0.165f, {1, 1, 0.85f}), Silk, 0.05f);
    sleeve.Relief = [](const glm::vec3& point) { return Crease(point) * 1.6f; };
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float before = glm::dot(end - point, way);
        tone = before < 0.028f ? Metal : before < 0.100f ? White : before < 0.112f ? Metal : tone;
    };
    Net sleeveNet = body.CoverArm(0.1f);
    sleeveNet.End = end;
    sleeveNet.OpenEnd = true;

    robe.Add(MakeLimb({0, 1.36f, 0.0f}, {0, 0.06f, 0.03f}, 0.135f, 0.37f, {1.03f, 1, 0.95f}), Silk);
    robe.Relief = [](const glm::vec3& point) { return Fold(point, 1.36f, 0.1f, 0.030f); };
    robe.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float turn = std::atan2(point.x, -point.z), wave = 0.215f + 0.022f * std::sin(turn * 14);
        bool isFront = std::abs(point.x) < 0.05f + (1.36f - point.y) * 0.105f && point.z < 0;
        float edge = std::abs(std::abs(point.x) - 0.05f - (1.36f - point.y) * 0.105f);
        if (point.y < 0.10f || std::abs(point.y - wave) < 0.009f || (edge < 0.009f && point.z < 0))
        {
            tone = Metal;
        }
        else if (isFront || point.y < wave)
        {
            tone = isFront ? White : Lining;
        }
    };
    return {"MageDress",
            512,
            512,
            {{trunk, body.CoverTrunk(0.16f)}, {sleeve, sleeveNet, true}, {robe, body.CoverSkirt(1.36f, 0.07f, 0.27f)}}};
}

Part MakeHandsAndShoes(const Body& body)
{
    Sculpt fist, foot;
    AddFist(fist, body, MakeSkin(Skin));
    AddFoot(foot, body, Lining);
    return {"MageHands", 128, 128, {{fist, body.CoverFist(), true}, {foot, body.CoverFoot(), true}}};
}

Part MakeLongHair(const Body& body)
{
    Part hair = MakeHair("MageHair", body, {Lilac, 0.026f, 0.095f});
    for (int i = 0; i < 5; ++i) // swept to one side
    {
        float x = -0.06f + 0.05f * float(i);
        AddLock(hair, Lilac, {0.02f + x * 0.4f, 0.225f, -0.13f},
                {x * 1.25f + 0.02f, 0.088f - std::abs(x) * 0.32f, -0.208f}, 0.038f, 0.009f);
    }
    AddLock(hair, Lilac, {0.0f, 0.22f, -0.13f}, {-0.155f, 0.03f, -0.165f}, 0.042f, 0.012f);
    Tone tone{Lilac, 0.45f, 0.8f};
    Sculpt back, lock;
    back.Add(MakeLimb({0, 2.26f, 0.09f}, {0, 1.46f, 0.20f}, 0.192f, 0.095f, {1.12f, 1, 0.76f}), tone);
    back.Relief = Strand;
    hair.Lumps.push_back(
        {back,
         {{0, 2.22f, 0.10f},
          {0, 1.50f, 0.19f},
          0.15f,
          12,
          14,
          HangOnChain(
              {{Bone::Head, {0, 2.4f, 0.1f}}, {Bone::Tail, {0, 2.08f, 0.12f}}, {Bone::TailEnd, {0, 1.80f, 0.16f}}},
              0.12f)}});
    glm::vec3 ear = Body::HeadMiddle + glm::vec3(0.195f, 0.03f, -0.07f), tip(0.150f, 1.72f, -0.17f);
    lock.Add(MakeLimb(ear, ear + glm::vec3(0.012f, -0.22f, -0.03f), 0.036f, 0.034f), tone);
    lock.Add(MakeLimb(ear + glm::vec3(0.012f, -0.22f, -0.03f), tip, 0.034f, 0.008f), tone, 0.03f);
    lock.Relief = Strand;
    hair.Lumps.push_back(
        {lock,
         {ear, tip, 0.035f, 9, 7, HangOnChain({{Bone::Head, ear}, {Bone::Chest, {0.16f, 1.90f, -0.13f}}}, 0.10f)},
         true});

    // Blossoms over one ear.
    Sculpt flower;
    glm::vec3 middle = Body::HeadMiddle + glm::vec3(0.20f, 0.12f, -0.09f);
    for (int i = 0; i < 5; ++i)
    {
        float turn = float(i) * 1.2566f;
        flower.Add(MakeBall(middle + glm::vec3(0.2f * std::cos(turn), std::sin(turn), 0.9f * std::cos(turn)) * 0.036f,
                            {0.022f, 0.028f, 0.028f}),
                   {{0.95f, 0.62f, 0.72f}, 0, 0.3f}, 0.004f);
    }
    flower.Add(MakeBall(middle + glm::vec3(0.016f, 0, -0.004f), glm::vec3(0.016f)), {{0.95f, 0.82f, 0.45f}, 0, 0.2f},
               0.002f);
    hair.Lumps.push_back({flower,
                          {middle - glm::vec3(0.004f, 0, 0),
                           middle + glm::vec3(0.004f, 0, 0),
                           0.05f,
                           6,
                           15,
                           [](const glm::vec3&) {
                               return std::vector<Hold>{{Bone::Head, 1}};
                           },
                           false,
                           false,
                           {0, 1, 0}}});
    return hair;
}

Part MakeStaff(const Body& body)
{
    glm::vec3 grip = body.GetGrip(-1);
    auto at = [&](float forward, float up = 0, float side = 0) { return grip + glm::vec3(side, up, -forward); };
    Sculpt shaft, orb;
    Tone wood{{0.52f, 0.40f, 0.38f}, 0.15f, 0.9f};
    shaft.Add(MakeLimb(at(-0.85f), at(0.86f), 0.021f, 0.024f), wood);
    shaft.Add(MakeBall(at(-0.86f), glm::vec3(0.034f)), Metal, 0.01f);
    shaft.Add(MakeBall(at(0.84f), {0.045f, 0.045f, 0.05f}), Metal, 0.02f);
    for (int i = 0; i < 5; ++i) // a cup of leaves
    {
        float turn = float(i) * 1.2566f, side = std::cos(turn), up = std::sin(turn);
        shaft.Add(MakeLimb(at(0.86f, up * 0.03f, side * 0.03f), at(1.00f, up * 0.115f, side * 0.115f), 0.030f, 0.026f),
                  Metal, 0.02f);
        shaft.Add(
            MakeLimb(at(1.00f, up * 0.115f, side * 0.115f), at(1.14f, up * 0.085f, side * 0.085f), 0.026f, 0.006f),
            Metal, 0.02f);
    }
    orb.Add(MakeBall(at(1.05f), glm::vec3(0.078f)), {Light, 0.9f, 0, 0.40f});
    return {"Staff",
            128,
            256,
            {{shaft, {at(-0.86f), at(1.06f), 0.035f, 26, 10, HoldInRight, false, false, {0, 1, 0}}},
             {orb, {at(1.04f), at(1.06f), 0.078f, 7, 10, HoldInRight, false, false, {0, 1, 0}}}}};
}
}

Figure MakeMage()
{
    Build shape{0.225f, 0.11f, 0.94f};
    Body body(shape);
    Face face{Skin, {0.42f, 0.40f, 0.80f}, {0.42f, 0.34f, 0.48f}, {0.84f, 0.42f, 0.45f}, true, 0.06f};
    return {shape,
            {MakeDress(body), MakeHead("MageHead", body, face), MakeLongHair(body), MakeHandsAndShoes(body)},
            {MakeStaff(body)},
            {{0.42f, -0.62f, 0.42f}, {0.28f, -0.80f, 0.28f}, {0.04f, 1, 0.06f}, {}, 0.25f, 0.8f}};
}
