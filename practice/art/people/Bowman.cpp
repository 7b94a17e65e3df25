/*
 * Dresses a given body as a bowman. Clothes, gloves and shoes follow the joints and the girth of
 * that body, whereas bow and quiver are made around an origin of their own and hang from bone 0.
 * The drawn string and its arrow are lumps of the gloves, since they hang from the bones BowTips
 * and Nock, which DrawBow in Acting.cpp shrinks to nothing while nothing is drawn. GetBowPlace
 * gives the curve of the wood to the bow and to both strings, so that their ends agree.
 */
#include "practice/art/people/Outfit.h"

#include <cmath>
#include <glm/geometric.hpp>

namespace
{
constexpr glm::vec3 Green(0.34f, 0.42f, 0.21f), Linen(0.80f, 0.73f, 0.58f), Tan(0.60f, 0.42f, 0.26f),
    Brown(0.36f, 0.24f, 0.17f), Brass(0.80f, 0.62f, 0.34f);
const Tone Tunic{Green, 0, 0.9f}, Shirt{Linen, 0, 0.7f}, Leather{Tan, 0.12f, 0.9f}, Boot{Brown, 0.12f, 0.9f},
    Metal{Brass, 0.8f, 0.3f}, Trousers{{0.50f, 0.42f, 0.31f}, 0, 0.9f}, Feathers{{0.86f, 0.36f, 0.24f}, 0, 0.5f};

// Belt, buckle and pouches are placed from the waist, so they stay on the surface of a thinner or
// stouter body. A waist of 0.138 gives a belt of 0.172 by 0.148 and puts the buckle at z -0.150.
Sculpt MakeJerkin(const Body& body)
{
    const float waist = body.GetGirth().Waist;
    Sculpt trunk;
    AddTorso(trunk, body, Tunic, 0.088f);
    trunk.Add(MakeDrum({0, 1.325f, 0.0f}, {waist + 0.034f, 0.034f, waist + 0.010f}, 0.012f), Boot, 0.004f);
    trunk.Add(MakeBox({0, 1.325f, -waist - 0.012f}, {0.036f, 0.036f, 0.014f}, 0.01f), Metal, 0.003f);
    trunk.AddPair(MakeBox({waist - 0.020f, 1.29f, 0.020f - waist}, {0.040f, 0.050f, 0.030f}, 0.014f, {0, 42, 0}),
                  Leather, 0.003f);
    // Of the quiver.
    auto strap = [](const glm::vec3& point) { return std::abs(point.y - 1.62f - point.x * 1.25f) / 1.6f; };
    // The relief ends at 0.034 from the middle of the strap, slightly beyond the paint at 0.031,
    // so the painted border lies on raised leather.
    trunk.Relief = [=](const glm::vec3& point)
    { return Crease(point) + (point.y > 1.38f ? 0.010f * glm::smoothstep(0.034f, 0.026f, strap(point)) : 0); };
    trunk.Paint = [=](const glm::vec3& point, const glm::vec3&, Tone& tone)
    {
        // Above the belt only. The strap takes precedence over the open collar, which it crosses.
        if (point.y > 1.365f && strap(point) < 0.031f)
        {
            tone = strap(point) > 0.023f ? Boot : Leather;
        }
        else if (point.z < 0 && std::abs(point.x) < (point.y - 1.62f) * 0.35f)
        {
            tone = Shirt;
        }
    };
    return trunk;
}

Part MakeClothes(const Body& body)
{
    Sculpt sleeve, leg, hem;
    AddArm(sleeve, body, Shirt, 0.087f);
    AddLeg(leg, body, Trousers, 0.098f);
    sleeve.Relief = leg.Relief = Crease;
    // Measured along the line from shoulder to hand: a short sleeve of the tunic, a trim 0.020
    // wide, and the shirt from 0.105 on.
    sleeve.Paint = [shoulder = body.Get(Bone::ArmL),
                    way = glm::normalize(body.Get(Bone::HandL) - body.Get(Bone::ArmL))](const glm::vec3& point,
                                                                                        const glm::vec3&, Tone& tone)
    {
        float along = glm::dot(point - shoulder, way);
        tone = along < 0.085f ? Tunic : along < 0.105f ? Leather : tone;
    };
    // The upper end is 0.016 wider than the waist and lies behind the belt; the lower end has a
    // fixed width, so a stouter body gets a straighter skirt.
    hem.Add(MakeLimb({0, 1.31f, 0}, {0, 0.88f, 0.01f}, body.GetGirth().Waist + 0.016f, 0.242f, {1.10f, 1, 1}), Tunic);
    hem.Relief = [](const glm::vec3& point) { return Fold(point, 1.31f, 0.9f, 0.016f); };
    hem.Paint = [](const glm::vec3& point, const glm::vec3&, Tone& tone) { tone = point.y < 0.925f ? Leather : tone; };
    return {"BowmanClothes",
            512,
            512,
            {{MakeJerkin(body), body.CoverTrunk(0.17f)},
             {sleeve, body.CoverArm(0.085f), true},
             {leg, body.CoverLeg(0.09f, 0.95f), true},
             {hem, body.CoverSkirt(1.31f, 0.90f, 0.2f)}}};
}

// Where the wood ends, from the grip.
constexpr float BowTip = 0.79f;
// Gives a place relative to the grip, with the bow lying along z. The factors -0.70 and 0.714 make
// a direction of length 1, so `bend` is a true distance: about 0.107 at BowTip.
glm::vec3 GetBowPlace(float up)
{
    float far = std::abs(up), bend = 0.30f * far * far - 0.42f * std::max(far - 0.60f, 0.0f);
    return {-0.70f * bend, 0.714f * bend, -up};
}

// Between both hands, while it is drawn.
void AddDrawnString(Part& gloves, const Body& body)
{
    // The grip is in the left hand and the nock in the right, both as the body stands at rest; the
    // bones carry them from there.
    const glm::vec3 grip = body.GetGrip(), nock = body.GetGrip(-1);
    for (float side : {-1.0f, 1.0f})
    {
        Sculpt string;
        const glm::vec3 tip = grip + GetBowPlace(side * BowTip);
        string.Add(MakeLimb(tip, nock, 0.006f, 0.006f), Shirt);
        // Each half of the string goes wholly with one bone, without blending, so the string stays
        // straight between the bow's tip and the drawing hand. Both places are captured by value,
        // because the net keeps the function beyond this loop.
        Holds holds = [=](const glm::vec3& point)
        {
            float share = glm::distance(point, tip) < glm::distance(point, nock) ? 0.0f : 1.0f;
            return std::vector<Hold>{{Bone::BowTips, 1 - share}, {Bone::Nock, share}};
        };
        gloves.Lumps.push_back({string, {tip, nock, 0.006f, 1, 4, holds, true, true, {0, 1, 0}, 0.2f}});
    }
    Sculpt arrow;
    // The arrow has to lie along -z from the nock: DrawBow turns the bone Nock from exactly that
    // direction towards the bow.
    const glm::vec3 head = nock - glm::vec3(0, 0, 0.86f);
    arrow.Add(MakeLimb(nock, head, 0.010f, 0.010f), Shirt);
    arrow.Add(MakeLimb(nock - glm::vec3(0, 0, 0.03f), nock - glm::vec3(0, 0, 0.14f), 0.030f, 0.022f), Feathers, 0.004f);
    arrow.Add(MakeLimb(head, head - glm::vec3(0, 0, 0.08f), 0.024f, 0.003f), Metal, 0.002f);
    gloves.Lumps.push_back(
        {arrow, CoverLying(nock, head - glm::vec3(0, 0, 0.06f), 0.02f, 9, 6, HangFrom(Bone::Nock), 0.5f)});
}

Part MakeBracers(const Body& body)
{
    glm::vec3 elbow = body.Get(Bone::ForearmL), wrist = body.Get(Bone::HandL);
    // Leaves the upper third of the forearm to the sleeve.
    glm::vec3 high = glm::mix(elbow, wrist, 0.34f), way = glm::normalize(wrist - elbow);
    Sculpt bracer;
    bracer.Add(MakeLimb(high, wrist, 0.084f, 0.064f), Leather);
    for (float share : {0.15f, 0.5f, 0.85f})
    {
        glm::vec3 ring = glm::mix(high, wrist, share);
        bracer.Add(MakeLimb(ring, ring + way * 0.012f, 0.089f - 0.020f * share, 0.089f - 0.020f * share), Boot, 0.002f);
    }
    // Must exist before AddDrawnString, which appends its three lumps to it.
    Part gloves{"BowmanGloves", 128, 256, {{bracer, body.CoverForearm(0.08f), true}, MakeFist(body, Boot)}};
    AddDrawnString(gloves, body);
    return gloves;
}

Part MakeBoots(const Body& body)
{
    // The shaft ends a tenth of the shin below the knee.
    glm::vec3 ankle = body.Get(Bone::FootL), top = glm::mix(ankle, body.Get(Bone::ShinL), 0.9f);
    Sculpt shaft;
    shaft.Add(MakeLimb(top, ankle, 0.102f, 0.074f), Boot);
    shaft.Add(MakeDrum(top - glm::vec3(0, 0.03f, 0), {0.116f, 0.050f, 0.116f}, 0.02f), Leather, 0.003f);
    shaft.Relief = Crease;
    return {"BowmanShoes", 256, 128, {{shaft, body.CoverShaft(0.585f, 0.1f), true}, MakeFoot(body, Boot)}};
}

Part MakeQuiver()
{
    Sculpt quiver, arrows;
    // Heights count from the quiver's own origin, not from the ground: the mouth is 0.20 above it
    // and the bottom 0.30 below.
    glm::vec3 top(-0.150f, 0.20f, 0.080f), low(0.115f, -0.30f, 0.060f), way = glm::normalize(top - low);
    quiver.Add(MakeLimb(low, top, 0.060f, 0.074f), Leather);
    quiver.Add(MakeLimb(top - way * 0.01f, top + way * 0.01f, 0.082f, 0.082f), Metal, 0.002f);
    quiver.Add(MakeLimb(low + way * 0.06f, low + way * 0.08f, 0.070f, 0.070f), Boot, 0.002f);
    for (int i = 0; i < 4; ++i)
    {
        glm::vec3 foot = top + glm::vec3(0.035f * std::cos(float(i) * 1.7f), 0, 0.035f * std::sin(float(i) * 1.7f)),
                  end = foot + way * (0.20f + 0.03f * float(i % 2));
        // The shaft starts at the mouth; what would be hidden in the quiver is not modelled.
        arrows.Add(MakeLimb(foot, end, 0.008f, 0.008f), Shirt);
        arrows.Add(MakeLimb(end - way * 0.09f, end - way * 0.01f, 0.026f, 0.020f), Feathers, 0.004f);
    }
    return {"Quiver",
            128,
            128,
            {{quiver, {low, top, 0.07f, 10, 10, HangFrom(0)}},
             {arrows, {top, top + way * 0.20f, 0.05f, 6, 12, HangFrom(0)}}}};
}

// Bent towards the archer, with tips that turn away again.
Part MakeBow()
{
    constexpr glm::vec3 front(0, 1, 0);
    Part part{"Bow", 128, 128, {}};
    constexpr float places[] = {-0.80f, -0.66f, -0.45f, -0.22f, 0.0f, 0.22f, 0.45f, 0.66f, 0.80f};
    for (size_t i = 0; i + 1 < std::size(places); ++i)
    {
        const glm::vec3 a = GetBowPlace(places[i]), b = GetBowPlace(places[i + 1]);
        const glm::vec3 into = glm::normalize(b - a) * 0.03f; // the next one: their round ends stay inside
        auto thick = [](float up) { return 0.030f - 0.022f * std::abs(up); };
        Sculpt wood;
        // Thickness falls from 0.030 at the grip to 0.0124 at 0.80. The dark tone covers the two
        // pieces from -0.22 to 0.22.
        wood.Add(MakeLimb(a - into, b + into, thick(places[i]), thick(places[i + 1])),
                 std::abs(places[i] + places[i + 1]) < 0.3f ? Boot : Tone{{0.66f, 0.36f, 0.20f}, 0.35f, 0.8f});
        part.Lumps.push_back({wood, CoverLying(a - into, b + into, 0.022f, 5, 6, HangFrom(0))});
    }
    Sculpt string;
    // A straight line between the tips, which lie 0.107 towards the archer from the grip, so it
    // passes clear of the hand.
    const glm::vec3 low = GetBowPlace(-BowTip), high = GetBowPlace(BowTip);
    string.Add(MakeLimb(low, high, 0.005f, 0.005f), Shirt);
    part.Lumps.push_back({string, {low, high, 0.006f, 1, 4, HangFrom(0), true, true, front, 0.2f}});
    return part;
}
}

Outfit DressBowman(const Body& body)
{
    // The names have to stay in the order in which Outfit declares them, as the language demands.
    return {.Clothes = MakeClothes(body),
            .Gloves = MakeBracers(body),
            .Shoes = MakeBoots(body),
            .Weapon = MakeBow(),
            .Back = MakeQuiver()};
}
