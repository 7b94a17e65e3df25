/*
 * Builds the clothes, gloves, shoes, brush and fan of one hero. DressPoet gathers the parts: what
 * is worn is shaped from the body's joints and girth, while brush and fan are modelled around
 * their own origin, pointing to -z. Each sculpt gets its shape first, then in places a relief and
 * a paint function that overrides the tone by position, and is paired with a net that has to span
 * the same stretch.
 */
#include "practice/art/people/Outfit.h"
#include "practice/land/Angles.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Cream(0.88f, 0.82f, 0.70f), Teal(0.22f, 0.50f, 0.51f), Ink(0.13f, 0.13f, 0.18f),
    Orange(0.86f, 0.45f, 0.22f);
const Tone Coat{Cream, 0.02f, 0.7f}, Robe{Teal, 0.05f, 0.8f}, Edge{Orange, 0.05f, 0.6f}, Black{Ink, 0.3f, 0.6f},
    Lacquer{{0.58f, 0.17f, 0.13f}, 0.5f, 0.4f}, Brass{{0.84f, 0.66f, 0.36f}, 0.8f, 0.3f};

Sculpt MakeJacket(const Body& body)
{
    const float waist = body.GetGirth().Waist;
    Sculpt trunk;
    AddTorso(trunk, body, Coat, 0.086f);
    trunk.Add(MakeDrum({0, 1.37f, 0}, {waist + 0.036f, 0.055f, waist + 0.012f}, 0.02f), Edge, 0.004f);
    trunk.Relief = Crease;
    trunk.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // The collar's half width grows from 0.02 at 1.42 by 0.20 per unit of height. At 1.72 it
        // is 0.08: a point 0.05 from the middle shows the robe, one at 0.10 the edge, one at 0.12
        // stays coat.
        float across = std::abs(point.x) - (0.02f + (point.y - 1.42f) * 0.20f);
        if (point.z < 0 && point.y > 1.425f)
        {
            tone = across < 0 ? Robe : across < 0.028f ? Edge : tone;
        }
    };
    return trunk;
}

// Of the long coat, which is open in front.
Sculpt MakeTails(const Body& body)
{
    Sculpt skirt;
    skirt.Add(MakeLimb({0, 1.36f, 0}, {0, 0.20f, 0.03f}, body.GetGirth().Waist + 0.010f, 0.32f, {1.05f, 1, 0.95f}),
              Coat);
    // Negative inside the front opening, whose half width grows from 0.02 at the waist to 0.15 one
    // unit lower. Behind it is a plain 1, so the back stays closed.
    auto gap = [](const glm::vec3& point)
    { return point.z < 0 ? std::abs(point.x) - 0.02f - (1.36f - point.y) * 0.13f : 1.0f; };
    // Sinks the opening by 0.018, so that the robe seems to lie beneath the coat. The lambdas copy
    // gap, since they leave this function with the skirt.
    skirt.Relief = [=](const glm::vec3& point)
    { return Fold(point, 1.36f, 0.2f, 0.022f) - 0.018f * glm::smoothstep(0.006f, -0.006f, gap(point)); };
    skirt.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        float wave = 0.33f + 0.03f * std::sin(std::atan2(point.x, -point.z) * 10);
        // The edge is decided first, so it wins over the wavy band. At the back, a height of 0.22
        // is edge, 0.25 is robe and 0.40 is coat; inside the opening all is robe.
        bool isEdge = gap(point) > 0 && (gap(point) < 0.022f || point.y < 0.235f);
        tone = isEdge ? Edge : gap(point) < 0 || point.y < wave ? Robe : tone;
    };
    return skirt;
}

Part MakeClothes(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), way = glm::normalize(body.Get(Bone::HandL) - elbow),
              end = body.Get(Bone::HandL) + way * 0.02f;
    Sculpt sleeve;
    sleeve.Add(MakeLimb(body.Get(Bone::ArmL), elbow, 0.086f, 0.086f), Coat);
    sleeve.Add(MakeLimb(elbow, end, 0.086f, 0.130f, {1, 1, 0.9f}), Coat, 0.05f);
    sleeve.Relief = [](const glm::vec3& point) { return Crease(point) * 1.5f; };
    sleeve.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Distance back from the cuff along the forearm; negative on the rounded end, which thus
        // gets the robe's tone too.
        float before = glm::dot(end - point, way);
        tone = before < 0.07f ? Robe : before < 0.085f ? Edge : tone;
    };
    // The nets repeat the sculpts' measures: the sleeve's end is shared, and the skirt's top and
    // hem follow those in MakeTails.
    return {"PoetClothes",
            512,
            512,
            {{MakeJacket(body), body.CoverTrunk(0.17f)},
             {sleeve, body.CoverSleeve(end), true},
             {MakeTails(body), body.CoverSkirt(1.36f, 0.21f, 0.25f)}}};
}

// As long as its owner, with ink on its tip.
Part MakeBrush()
{
    // Turns a distance forwards into a point, as forwards is -z.
    auto at = [](float forward) { return glm::vec3(0, 0, -forward); };
    Sculpt brush;
    brush.Add(MakeLimb(at(-0.80f), at(0.74f), 0.022f, 0.026f), Lacquer);
    brush.Add(MakeBall(at(-0.81f), {0.032f, 0.032f, 0.045f}), Brass, 0.004f);
    brush.Add(MakeLimb(at(0.70f), at(0.80f), 0.034f, 0.052f), Brass, 0.004f);
    brush.Add(MakeLimb(at(0.84f), at(0.94f), 0.052f, 0.070f), Coat, 0.02f);
    brush.Add(MakeLimb(at(0.94f), at(1.20f), 0.070f, 0.004f), Coat, 0.02f);
    brush.Relief = [](const glm::vec3& point)
    { return point.z < -0.85f ? 0.004f * std::sin(std::atan2(point.x, point.y) * 14) : 0; };
    // Ink starts about 1.0 ahead of the grip, with five shallow waves around, and covers the last
    // 0.2 of the tip.
    brush.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone)
    { tone = -point.z > 1.0f + 0.02f * std::sin(std::atan2(point.x, point.y) * 5) ? Black : tone; };
    return {"Brush", 128, 256, {{brush, CoverLying(at(-0.82f), at(1.14f), 0.04f, 26, 9, HangFrom(0))}}};
}

// An open fan with a mountain and a sun; each blade has a net of its own.
Part MakeFan()
{
    constexpr glm::vec3 pivot(0, 0, 0.04f);
    Part part{"Fan", 256, 128, {}};
    for (int i = -4; i <= 4; ++i)
    {
        const glm::vec2 way = GetDirection(float(i) * 0.30f);
        // Each blade lies 0.0016 beside the next, so that overlapping ones don't share a plane.
        const glm::vec3 tip = pivot + glm::vec3(0.004f * float(i), way.y, -way.x) * 0.40f;
        Sculpt blade;
        blade.Add(MakeLimb(pivot, tip, 0.014f, 0.070f, {0.10f, 1, 1}), Coat);
        blade.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
        {
            // Measured from the pivot rather than along the blade, so one picture runs on across
            // all blades. The hill stays below 0.295 and the sun above 0.309, so they never touch.
            const glm::vec2 at(point.y, pivot.z - point.z);
            const float far = glm::length(at),
                        hill = 0.24f + 0.04f * std::sin(at.x * 16) + 0.015f * std::sin(at.x * 45);
            tone = far > 0.430f || far < 0.16f                   ? Lacquer
                   : glm::distance(at, {0.12f, 0.345f}) < 0.036f ? Edge
                   : at.y < hill                                 ? Robe
                                                                 : tone;
        };
        // The net's side vector is at right angles to the blade, within the plane of the fan, so
        // it turns along with each one.
        part.Lumps.push_back({blade, {pivot, tip, 0.10f, 9, 6, HangFrom(0), false, false, {0, way.x, way.y}, 0.5f}});
    }
    return part;
}
}

// Shoulder, Back and Finery stay empty. The lower legs belong to the shoes, in the robe's tone,
// and their net starts at a height of 0.5.
Outfit DressPoet(const Body& body)
{
    Sculpt leg;
    leg.Add(MakeLimb(body.Get(Bone::ShinL), body.Get(Bone::FootL), 0.09f, 0.07f), Robe);
    return {.Clothes = MakeClothes(body),
            .Gloves = {"PoetGloves", 128, 128, {MakeFist(body, BareHands)}},
            .Shoes = {"PoetShoes", 128, 128, {MakeFoot(body, Black), {leg, body.CoverShaft(0.5f, 0.08f), true}}},
            .Weapon = MakeBrush(),
            .Shield = MakeFan()};
}
