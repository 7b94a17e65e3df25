#include "practice/art/people/Outfit.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Indigo(0.27f, 0.25f, 0.50f), Violet(0.47f, 0.34f, 0.62f), Pale(0.83f, 0.79f, 0.92f),
    Silver(0.74f, 0.75f, 0.84f), Light(0.62f, 0.96f, 0.98f);
const Tone Silk{Indigo, 0.12f, 0.7f}, Lining{Violet, 0.10f, 0.7f}, White{Pale, 0.06f, 0.5f}, Metal{Silver, 0.8f, 0.2f};

Sculpt MakeBodice(const Body& body)
{
    const float waist = body.GetGirth().Waist;
    Sculpt trunk;
    AddTorso(trunk, body, Silk, 0.078f);
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {waist + 0.020f, 0.070f, waist + 0.002f}, 0.02f), Lining, 0.004f);
    trunk.Add(MakeDrum({0, 1.385f, 0.0f}, {waist + 0.025f, 0.012f, waist + 0.007f}, 0.006f), Metal, 0.002f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Two edges that cross in front, over a lining.
        float down = 1.87f - point.y, across = std::abs(point.x) - (0.095f - down * 0.33f);
        if (point.z < 0.04f && point.y > 1.47f)
        {
            tone = across < -0.028f && down < 0.26f ? Lining : across < 0.0f ? White : across < 0.012f ? Metal : tone;
        }
    };
    return trunk;
}

Sculpt MakeRobe(const Body& body)
{
    Sculpt robe;
    robe.Add(MakeLimb({0, 1.36f, 0.0f}, {0, 0.06f, 0.03f}, body.GetGirth().Waist + 0.005f, 0.37f, {1.03f, 1, 0.95f}),
             Silk);
    robe.Relief = [](const glm::vec3& point) { return Fold(point, 1.36f, 0.1f, 0.030f); };
    robe.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float turn = std::atan2(point.x, -point.z), wave = 0.215f + 0.022f * std::sin(turn * 14);
        float across = std::abs(point.x) - 0.05f - (1.36f - point.y) * 0.105f;
        bool isFront = point.z < 0;
        if (point.y < 0.10f || std::abs(point.y - wave) < 0.009f || (isFront && std::abs(across) < 0.009f))
        {
            tone = Metal;
        }
        else if (point.y < wave || (isFront && across < 0))
        {
            tone = isFront && across < 0 ? White : Lining;
        }
    };
    return robe;
}

Part MakeClothes(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL), way = glm::normalize(wrist - elbow),
              end = wrist + way * 0.05f;
    Sculpt sleeve;
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), elbow, 0.076f, 0.074f), Silk);
    sleeve.Add(MakeLimb(elbow, end, 0.074f, 0.165f, {1, 1, 0.85f}), Silk, 0.05f);
    sleeve.Relief = [](const glm::vec3& point) { return Crease(point) * 1.6f; };
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float before = glm::dot(end - point, way);
        tone = before < 0.028f ? Metal : before < 0.100f ? White : before < 0.112f ? Metal : tone;
    };
    return {"MageClothes",
            512,
            512,
            {{MakeBodice(body), body.CoverTrunk(0.16f)},
             {sleeve, body.CoverSleeve(end), true},
             {MakeRobe(body), body.CoverSkirt(1.36f, 0.07f, 0.27f)}}};
}

Part MakeStaff()
{
    auto at = [](float forward, float up = 0, float side = 0) { return glm::vec3(side, up, -forward); };
    Sculpt shaft, orb;
    shaft.Add(MakeLimb(at(-0.85f), at(0.86f), 0.021f, 0.024f), {{0.52f, 0.40f, 0.38f}, 0.15f, 0.9f});
    shaft.Add(MakeBall(at(-0.86f), glm::vec3(0.034f)), Metal, 0.01f);
    shaft.Add(MakeBall(at(0.84f), {0.045f, 0.045f, 0.05f}), Metal, 0.02f);
    for (int i = 0; i < 5; ++i) // a cup of leaves
    {
        float turn = float(i) * 1.2566f, side = std::cos(turn), up = std::sin(turn);
        glm::vec3 bend = at(1.00f, up * 0.115f, side * 0.115f);
        shaft.Add(MakeLimb(at(0.86f, up * 0.03f, side * 0.03f), bend, 0.030f, 0.026f), Metal, 0.02f);
        shaft.Add(MakeLimb(bend, at(1.14f, up * 0.085f, side * 0.085f), 0.026f, 0.006f), Metal, 0.02f);
    }
    orb.Add(MakeBall(at(1.05f), glm::vec3(0.078f)), {Light, 0.9f, 0, 0.40f});
    return {"Staff",
            128,
            256,
            {{shaft, CoverLying(at(-0.86f), at(1.06f), 0.035f, 26, 10, HangFrom(0))},
             {orb, CoverLying(at(1.04f), at(1.06f), 0.078f, 7, 10, HangFrom(0))}}};
}
}

Outfit DressMage(const Body& body)
{
    Sculpt leg;
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.085f, 0.062f), White);
    return {.Clothes = MakeClothes(body),
            .Gloves = {"MageGloves", 128, 128, {MakeFist(body, BareHands)}},
            .Shoes = {"MageShoes", 128, 128, {MakeFoot(body, Lining), {leg, body.CoverShaft(0.60f, 0.08f), true}}},
            .Weapon = MakeStaff()};
}
