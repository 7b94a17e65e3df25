#include "practice/art/people/Head.h"
#include "practice/art/people/Roles.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Cream(0.88f, 0.82f, 0.70f), Teal(0.22f, 0.50f, 0.51f), Straw(0.80f, 0.64f, 0.38f),
    Ink(0.13f, 0.13f, 0.18f), Orange(0.86f, 0.45f, 0.22f);
const Tone Coat{Cream, 0.02f, 0.7f}, Robe{Teal, 0.05f, 0.8f}, Edge{Orange, 0.05f, 0.6f}, Black{Ink, 0.3f, 0.6f};

Part MakeCoat(const Body& body)
{
    Sculpt trunk, sleeve, skirt;
    trunk.Add(MakeBall({0, 1.18f, 0.01f}, {0.185f, 0.16f, 0.150f}), Coat);
    trunk.Add(MakeLimb({0, 1.24f, 0}, {0, 1.60f, 0}, 0.140f, 0.155f, {1.10f, 1, 0.92f}), Coat, 0.05f);
    trunk.Add(MakeBall({0, 1.69f, 0}, {0.228f, 0.170f, 0.155f}), Coat, 0.05f);
    AddShoulders(trunk, body, Coat, 0.086f);
    trunk.Add(MakeDrum({0, 1.37f, 0}, {0.176f, 0.055f, 0.152f}, 0.02f), Edge, 0.004f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float across = std::abs(point.x) - (0.02f + (point.y - 1.42f) * 0.20f);
        if (point.z < 0 && point.y > 1.425f)
        {
            tone = across < 0 ? Robe : across < 0.028f ? Edge : tone;
        }
    };
    glm::vec3 elbow = body.Get(Bone::ForearmL), way = glm::normalize(body.Get(Bone::HandL) - elbow),
              end = body.Get(Bone::HandL) + way * 0.02f;
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), elbow, 0.086f, 0.086f), Coat);
    sleeve.Add(MakeLimb(elbow, end, 0.086f, 0.130f, {1, 1, 0.9f}), Coat, 0.05f);
    sleeve.Relief = [](const glm::vec3& point) { return Crease(point) * 1.5f; };
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float before = glm::dot(end - point, way);
        tone = before < 0.07f ? Robe : before < 0.085f ? Edge : tone;
    };
    Net net = body.CoverArm(0.1f);
    net.End = end;
    net.OpenEnd = true;
    skirt.Add(MakeLimb({0, 1.36f, 0}, {0, 0.20f, 0.03f}, 0.150f, 0.32f, {1.05f, 1, 0.95f}), Coat);
    // The coat is open in front.
    auto gap = [](const glm::vec3& point) { return std::abs(point.x) - 0.02f - (1.36f - point.y) * 0.13f; };
    skirt.Relief = [=](const glm::vec3& point)
    {
        return Fold(point, 1.36f, 0.2f, 0.022f) -
               (point.z < 0 ? 0.018f * glm::smoothstep(0.006f, -0.006f, gap(point)) : 0);
    };
    skirt.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        bool isFront = point.z < 0;
        float wave = 0.33f + 0.03f * std::sin(std::atan2(point.x, -point.z) * 10);
        tone = isFront && gap(point) < 0                              ? Robe
               : (isFront && gap(point) < 0.022f) || point.y < 0.235f ? Edge
               : point.y < wave                                       ? Robe
                                                                      : tone;
    };
    return {"PoetCoat",
            512,
            512,
            {{trunk, body.CoverTrunk(0.17f)}, {sleeve, net, true}, {skirt, body.CoverSkirt(1.36f, 0.21f, 0.25f)}}};
}

Part MakeHandsAndShoes(const Body& body, const glm::vec3& skin)
{
    Sculpt fist, foot, leg;
    AddFist(fist, body, MakeSkin(skin));
    AddFoot(foot, body, Black);
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.09f, 0.07f), Robe);
    return {
        "PoetHands",
        128,
        128,
        {{fist, body.CoverFist(), true}, {foot, body.CoverFoot(), true}, {leg, body.CoverShaft(0.5f, 0.08f), true}}};
}

Part MakeHat(const Body& body)
{
    Part part = MakeHair("PoetHat", body, {Ink * 1.3f, 0.016f, 0.110f});
    for (float x : {-0.09f, 0.09f})
    {
        AddLock(part, Ink * 1.3f, {x * 0.2f, 0.20f, -0.15f}, {x * 1.6f, 0.0f, -0.175f}, 0.036f, 0.010f);
    }
    Sculpt hat, tail;
    glm::vec3 middle = Body::HeadMiddle + glm::vec3(0, 0.155f, 0.02f);
    for (int i = 0; i <= 7; ++i)
    {
        float up = float(i) / 7;
        float radius = 0.46f * (1 - up) + 0.03f;
        hat.Add(MakeDrum(middle + glm::vec3(0, 0.235f * up, 0), {radius, 0.022f, radius}, 0.018f), {Straw, 0.05f, 0.9f},
                0.045f);
    }
    hat.Relief = [=](const glm::vec3& point)
    {
        float far = std::hypot(point.x, point.z - middle.z), turn = std::atan2(point.x, point.z - middle.z);
        return 0.003f * std::sin(far * 160) + 0.003f * std::sin(turn * 40);
    };
    hat.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float far = std::hypot(point.x, point.z - middle.z);
        tone = far > 0.455f ? Robe : far > 0.185f && far < 0.235f && point.y > middle.y + 0.02f ? Edge : tone;
    };
    auto hold = [](const glm::vec3&) { return std::vector<Hold>{{Bone::Head, 1}}; };
    part.Lumps.push_back({hat,
                          {middle + glm::vec3(0, 0.005f, 0),
                           middle + glm::vec3(0, 0.03f, 0),
                           0.36f,
                           12,
                           24,
                           hold,
                           false,
                           false,
                           {0, 0, -1},
                           0.7f}});
    tail.Add(MakeLimb({0, 2.16f, 0.17f}, {0, 1.58f, 0.22f}, 0.070f, 0.030f), {Ink * 1.3f, 0.45f, 0.8f});
    tail.Add(MakeBall({0, 2.08f, 0.178f}, {0.072f, 0.022f, 0.072f}), Edge, 0.003f);
    tail.Relief = Strand;
    part.Lumps.push_back(
        {tail,
         {{0, 2.14f, 0.17f},
          {0, 1.60f, 0.22f},
          0.06f,
          10,
          9,
          HangOnChain(
              {{Bone::Head, {0, 2.4f, 0.17f}}, {Bone::Tail, {0, 2.14f, 0.18f}}, {Bone::TailEnd, {0, 1.80f, 0.20f}}},
              0.09f)}});
    return part;
}

// As long as he is, with ink on its tip.
Part MakeBrush(const Body& body)
{
    glm::vec3 grip = body.GetGrip(-1);
    auto at = [&](float forward) { return grip + glm::vec3(0, 0, -forward); };
    Sculpt brush;
    Tone lacquer{{0.58f, 0.17f, 0.13f}, 0.5f, 0.4f}, brass{{0.84f, 0.66f, 0.36f}, 0.8f, 0.3f};
    brush.Add(MakeLimb(at(-0.80f), at(0.74f), 0.022f, 0.026f), lacquer);
    brush.Add(MakeBall(at(-0.81f), {0.032f, 0.032f, 0.045f}), brass, 0.004f);
    brush.Add(MakeLimb(at(0.70f), at(0.80f), 0.034f, 0.052f), brass, 0.004f);
    brush.Add(MakeLimb(at(0.84f), at(0.94f), 0.052f, 0.070f), Coat, 0.02f);
    brush.Add(MakeLimb(at(0.94f), at(1.20f), 0.070f, 0.004f), Coat, 0.02f);
    brush.Relief = [=](const glm::vec3& point)
    {
        float turn = std::atan2(point.x - grip.x, point.y - grip.y);
        return grip.z - point.z > 0.85f ? 0.004f * std::sin(turn * 14) : 0;
    };
    brush.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float turn = std::atan2(point.x - grip.x, point.y - grip.y);
        tone = grip.z - point.z > 1.0f + 0.02f * std::sin(turn * 5) ? Black : tone;
    };
    return {"Brush", 128, 256, {{brush, {at(-0.82f), at(1.14f), 0.04f, 26, 9, HoldInRight, false, false, {0, 1, 0}}}}};
}
}

Figure MakePoet()
{
    Build shape{0.250f, 0.12f, 0.98f};
    Body body(shape);
    Face face{{0.95f, 0.78f, 0.66f}, {0.24f, 0.42f, 0.46f}, Ink * 1.2f, {0.78f, 0.45f, 0.40f}, false, 0.02f};
    return {shape,
            {MakeCoat(body), MakeHead("PoetHead", body, face), MakeHat(body), MakeHandsAndShoes(body, face.Skin)},
            {MakeBrush(body)},
            {{0.40f, -0.62f, 0.42f}, {0.24f, -0.72f, 0.30f}, {0.06f, 1, 0.05f}, {}, 0.25f, 0.8f}};
}
